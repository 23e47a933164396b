#pragma once

#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KSubWorld.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>
#include <map>

inline void PrintTo(const MapPoint& point, std::ostream* out) { *out << "(" << point.x << ", " << point.y << ")"; }

/// What the scene would show of each character.
struct Pictures : NpcPicturePort {
    struct Body {
        NpcAction action{};
        int dir = 0, frames = 0, frame = 0;
        bool operator==(const Body&) const = default;
    };
    struct Picture {
        std::string kind, special;
        NpcFeature feature;
        MapPoint point;
        int height = 0, title = 0, instant = 0, iconHeight = 0;
        bool trail = false, bubbleRemoved = false;
        MenuState icon{};
        std::vector<int> states;
        std::optional<Body> body;
        std::map<int, std::pair<int, int>> damage;  ///< by slot: value and height
    };
    std::map<int, Picture> all;

    Picture& Of(const KNpc& npc) { return all[npc.m_nPoolIndex]; }

    void Init(int npc, std::string_view kind) override { all[npc] = {.kind = std::string(kind)}; }
    void ChangeFeature(int npc, std::string_view, const NpcFeature& feature) override { all[npc].feature = feature; }
    void SetPos(int npc, MapPoint point, int height, bool) override {
        all[npc].point = point, all[npc].height = height;
    }
    void SetState(int npc, std::span<const uint8_t, 18> ids) override {
        all[npc].states.assign(ids.begin(), ids.end());
    }
    void SetBlur(int npc, bool on) override { all[npc].trail = on; }
    void SetSpecialSpr(int npc, std::string_view sprite) override { all[npc].special = sprite; }
    void SetInstantSpr(int npc, int effect) override { all[npc].instant = effect; }
    void SetSprState(int npc, int title) override { all[npc].title = title; }
    void SetStateGraphic(int npc, int graphic) override { all[npc].title = graphic; }
    void SetMenuStateSpr(int npc, MenuState icon) override { all[npc].icon = icon; }
    void DrawMenuState(int npc, int height) override { all[npc].iconHeight = height; }
    void removeShowMssg(int npc) override { all[npc].bubbleRemoved = true; }
    void Draw(int npc, NpcAction action, int dir, int frames, int frame) override {
        all[npc].body = {action, dir, frames, frame};
    }
    void DrawDamage(int npc, int slot, int value, MapPoint, int height) override {
        all[npc].damage[slot] = {value, height};
    }
    void RemoveDamage(int npc, int slot) override {
        std::erase_if(all[npc].damage, [slot](const auto& number) { return slot < 0 || number.first == slot; });
    }
};

struct CoolDowns : RecordingGameWorld {
    std::map<int, uint32_t> readyAt;  ///< by skill
    void setSkillNextUseTime(uint32_t frame, int skill) override { readyAt[skill] = frame; }
};

/// The skills of NpcRig. Whatever strikes leaves one missile, which stands still for 30 frames.
enum TestSkill {
    kBolt = 3,  ///< costs 30 mana; cools down for 40 frames, or 90 on a horse
    kSlash,
    kInstant,
    kBlur,
    kLongRun,
    kShortRun,
    kJumpAttack,
    kThreeHits,
    kNoHits,
    kLeap,
    kDash,
    kNoForm,
    kMasters,  ///< asks for level 50
    kAura,     ///< as a state it shows effect 7
    kLastSkill = kAura,
};

/// A world with walls and pictures, in which the own character stands at kHome and knows every skill. In the character table,
/// row 0 is a monster, 1 a person, 2 a ghost that only the client knows, 3 a companion, 4 and 5 are the uniform looks.
struct NpcRig : CoreRig {
    static constexpr MapPoint kHome{5376, 10752};

    explicit NpcRig(const std::function<void(GameFolder&)>& addFiles = {});

    KNpc& Monster(MapPoint at = {5400, 10752}, int row = 0);
    KNpc& OtherPlayer(int row = kMalePlayerRow);
    KItem& Wear(EquipPart, EquipmentKind);             ///< a new, blank piece
    void Cast(KNpc& caster, int skill, int x, int y);  ///< as the server commands it, for the next frame
    int StepUntilReady(KNpc& npc);                     ///< and standing; the number of frames, 1000 at most

    WalledPlace& place = Plug<WalledPlace>(g_pPlace);
    Pictures& pictures = Plug<Pictures>(g_pNpcPicture);
    CoolDowns& buttons = Plug<CoolDowns>(g_pGameWorld);
    KNpc& own;

private:
    uint32_t m_nextId = 20001;
};

/// Each placed character is in its region's list alone, and each cell counts exactly those who hold it.
void ExpectCellsInOrder();
