#pragma once

#include "core/npc/NpcEnums.h"
#include "core/player/MenuState.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KSprControl.h"
#include "scene/npc/KNpcBlur.h"
#include "scene/npc/KNpcResList.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

class KNpc;

/// A sprite that is being played.
class NpcSprite : public KSprControl {
public:
    void Play(const SpriteEntry& sprite);  ///< the one that plays goes on; one without a name ends it
    void Stop() { Play({}); }
    void PlayOnce();  ///< on to the frame that is due, whenever it was last drawn; after the last one it stops
    SpriteName Name() const { return m_name; }
    bool Plays() const { return !m_name.empty(); }

private:
    SpriteName m_name;
};

/// The effect of a state or a title.
struct KStateSpr {
    int id = 0;  ///< of its graphic; 0: the slot is empty
    int firstBehind = 0, endBehind = 0;
    NpcSprite sprite;

    void Show(int graphicId, const StateGraphic& graphic);
    void Release();
    bool IsBehind() const { return sprite.CurrentFrame() >= firstBehind && sprite.CurrentFrame() < endBehind; }
};

/// The picture of one character: the sprites of its parts and its shadow, its effects, its sign, its ghost trail and the sound
/// of its action. The character tells it in each logic frame what it does and wears. What needs a kind does nothing before
/// `Init`; what a kind lacks is not drawn.
class KNpcRes {
public:
    // --- Body (KNpcRes.cpp) ---
    bool Init(std::string_view kind);  ///< false: there is no such kind
    void SetAction(NpcAction doing);
    void SetRideHorse(bool riding);
    void ChangeFeature(std::string_view kind, const NpcFeature& feature);
    void SetPartInfo(int layer, PartGroup group, int style);  ///< a cloak of style 0 is none
    void SetHorse(int style);                                 ///< until the next change of the action

    int Action() const { return m_action; }  ///< as the kind's tables number them
    const NpcSprite& Part(int part, int layer = 0) const { return m_parts[layer][part]; }

    void SetPos(int npc, MapPoint point, int height, bool focus);  ///< with `focus` the view follows
    void Remove(int npc);                                          ///< out of the place, with all its nodes
    void StopSound() const;

    // --- Effects (NpcEffects.cpp) ---
    void SetState(std::span<const uint8_t> graphics);  ///< six at most over the head, on the body, under the feet
    void SetStateGraphic(int graphic);                 ///< of its title; 0: none
    void SetSprState(int title);
    void SetSpecialSpr(std::string_view file);  ///< plays once
    void ClearSpecialSpr() { m_special.Stop(); }
    void SetMenuStateSpr(MenuState state);
    void SetBlur(bool on) { m_blur = on; }

    bool HasActiveMobileCombatVisual() const;
    bool HasMenuStateDrawable() const { return m_menuSign.Plays(); }

    // --- Drawing (NpcDraw.cpp) ---
    /// `frame` of the `frames` of its doing; with none each sprite runs at its own pace. `dir` is one of 64.
    void Draw(const KNpc& npc, int dir, int frames, int frame);
    void DrawMenuState(const KNpc& npc, int height);
    void DrawBlur(int slot) const { m_trail.Draw(slot); }

private:
    static constexpr int kStyledGroups = 5;  // all but the wings
    static constexpr int kStatePlaces = 3, kStatesPerPlace = 6;
    struct Pose {
        int direction = 0, frame = 0;  ///< by which the parts are ordered
    };

    int& Style(int layer, PartGroup group) { return m_styles[layer][static_cast<int>(group)]; }
    bool UpdateAction(bool force);  // true: all parts were loaded
    void UpdateActionNormal();
    void LoadGroup(int layer, PartGroup group, int style);
    void StopGroup(int layer, PartGroup group);

    std::span<KStateSpr> StatesAt(StatePlace place);
    KStateSpr& TitleAt(StatePlace place) { return m_titles[static_cast<int>(place)]; }

    Pose ShowFrame(int dir, int frames, float frame);
    Pose StepFrames(int dir);
    void StepEffects();
    void SoundAction(int frames, int frame);
    KRUImage ImageOf(const NpcSprite& sprite, int height) const;
    void DrawEffect(const KNpc& npc, const NpcSprite& sprite, int height) const;
    int BodyEffectHeight() const;
    int HeadEffectHeight(const KNpc& npc) const;
    int HeadTitleHeight(const KNpc& npc) const;
    void DrawEffectsBehind(const KNpc& npc);
    void DrawBody(const KNpc& npc) const;
    void DrawEffectsInFront(const KNpc& npc);
    std::span<const KRUImage> PartImages() const;

    KNpcResList::Kind m_kind;
    NpcAction m_doing = NpcAction::FightStand;
    int m_action = 0;
    bool m_riding = false;
    int m_horseStyle = 0;
    std::array<std::array<int, kStyledGroups>, kPartLayers> m_styles{};
    MapPoint m_point;
    int m_height = 0;

    std::array<std::array<NpcSprite, kParts>, kPartLayers> m_parts;
    NpcSprite m_shadow;
    const PartOrder* m_order = nullptr;  ///< of the last drawing; the kind's

    std::array<KStateSpr, kStatePlaces * kStatesPerPlace> m_states;
    std::array<KStateSpr, kStatePlaces> m_titles;
    NpcSprite m_special, m_framed, m_menuSign;
    bool m_blur = false;
    KNpcBlur m_trail;

    std::string_view m_sound;  ///< the last one started; the kind's
    int m_soundAction = -1;
    bool m_soundPlayed = false;  ///< in this round of the action

    // Nothing calls these yet.
public:
    /// As SetSpecialSpr, but at a place of its own. `interval`, in milliseconds, stands in for an absurd one in the file.
    void SetFrameSpr(std::string_view file, MapPoint point, int height, int interval);

    // --- NpcExtras.cpp ---
    void SetLook(PartGroup group, int style);   ///< in both layers, until the next change of the action
    void DrawBorder() const;                    ///< its parts once more
    int GetNormalNpcStandDir(int frame) const;  ///< the share of its standing that a frame is, in 64ths
    void clearBlur() { m_trail.Remove(); }
};

KNpcRes& NpcRes(int npc);  ///< 0 to kMaxNpc - 1
void ForgetNpcPictures();
