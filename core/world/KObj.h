#pragma once

#include "core/Pools.h"
#include "core/world/KSprControl.h"
#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class KLuaScript;
class KPolygon;

enum class ObjKind : int {
    MapObj = 0,
    Body = 1,
    Box = 2,
    Item = 3,
    Money = 4,
    LoopSound = 5,
    RandSound = 6,
    Light = 7,
    Door = 8,
    Trap = 9,
    Prop = 10,
};

struct ObjNameColor {
    uint8_t red = 255, green = 255, blue = 255;
    bool operator==(const ObjNameColor&) const = default;
};

/// What the server tells of the item or the money that an object is.
struct GroundItem {
    int dataWord = 0;
    int money = 0;              ///< the amount, or an item's price
    int width = 0, height = 0;  ///< bag cells
    int genre = 0, detail = 0;
    int itemId = -1;
};

/// A thing on the map that is neither character nor missile: loot, a box, a door, a corpse, decoration.
class KObj {
public:
    static constexpr int kOpen = 1;  ///< the state of a box or a door; 0 is closed
    enum class Playing { Still, SecondImage, FirstImage };

    int m_nIndex = 0;     ///< in the pool; 0: free
    uint32_t m_dwId = 0;  ///< the server's; 0: free, or the client's own
    int m_nDataId = 0;    ///< its row of the object table, less 1
    ObjKind m_Kind = ObjKind::MapObj;
    Place m_Place;
    int m_nRegionId = kNoRegion;
    int m_nDir = 0;  ///< 0..63
    int m_nState = 0;
    int m_nLifeTime = 0;  ///< logic frames
    int m_nOpenTime = 0;

    // Protection by the server. The pickup's skip marks and the farming's given-up pair are these same three.
    bool m_bProtected = false;
    uint32_t m_dwOwnerId = 0;  ///< server id of a character; 0: anyone may take it
    int m_nProtectFrames = 0;

    std::string m_Name;
    std::string m_OtherName;  ///< the secondary name
    int m_nColorIndex = 0;    ///< the item's grade, which selects the colour of its name
    ObjNameColor m_NameColor;
    GroundItem m_Item;
    uint32_t m_dwScriptId = 0;

    KSprControl m_Image, m_SecondImage;  ///< the second is an item's flash
    Playing m_Playing = Playing::Still;
    std::string m_SoundFile;
    bool m_bHidden = false;
    bool m_bNodeCleared = false;  ///< set by the scene when it has dropped the object's nodes; cleared when it is drawn
    int m_nLayer = 1;
    int m_nHeight = 0;       ///< pixels; a touch finds it so much further up
    int m_nLightRadius = 0;  ///< this and the next two are only kept, for the drawing
    std::array<int, 4> m_LightColor{255, 255, 255, 255};
    int m_nLightKind = 0;
    std::array<uint8_t, 15> m_Bar{};  ///< obstacle bytes

    void Release() { *this = {}; }
    void SetWorldID(int id) { m_dwId = id < 0 ? 0 : id; }
    void SetIndex(int index) { m_nIndex = index < 0 ? 0 : index; }
    void SetScriptFile(std::string_view path);

    bool IsLoot() const { return m_Kind == ObjKind::Item || m_Kind == ObjKind::Money; }
    MapPoint GetMpsPos() const { return m_Place.Point(); }

    void SetState(int state, bool withSound = false);  ///< a negative one is ignored
    bool SetDir(int direction64);                      ///< false: out of range, or no change
    void SetImageDir(int direction);
    void PlaySound() const;

    void Activate();  ///< its step in a logic frame
    void Draw() const;
    void DrawInfo() const;  ///< the name of loot

    /// Takes it out of the scene, and unless `keepRecord` out of its region and the set. Money may clink.
    void Remove(bool withSound, bool keepRecord = false);

private:
    void Animate();
    void AnimateItem();
    bool Age();
    bool IsDrawn() const;

    // Nothing calls these yet.
public:
    void BoxOpen() { Switch(kOpen); }
    void BoxClose() { Switch(0); }
    void DoorOpen() { Switch(kOpen); }
    void DoorClose() { Switch(0); }
    int GetSoundPan() const;  ///< negative to the left of the own character

    /// Obstacle bytes for a grid of cells, row after row from (0, 0): 1 where the middle of a cell lies in the outline.
    static void PolygonChangeToBar(const KPolygon& outline, int columns, std::span<uint8_t> bar);

    // The object's script, with the globals "PlayerIndex", "PlayerId" and "ObjIndex" set.
    void ExecScript(int player, int a, int b) const;  ///< its function "main"
    int ExecScriptFiled(int player, const char* function, int a, int b, const std::string& text1,
                        const std::string& text2, int value) const;

private:
    void Switch(int state);
    KLuaScript* ScriptFor(int player) const;
};

extern std::array<KObj, kMaxObject> Object_;
