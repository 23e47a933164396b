#pragma once

#include "assistant/core/AutoSettings.h"
#include "assistant/native/KMobileAutoLogic.h"
#include "assistant/nav/PathPort.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KThiefSkill.h"
#include "core/player/KPlayer.h"
#include "tests/core/ItemServer.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"
#include "tests/scene/SceneRig.h"

#include <cmath>
#include <gtest/gtest.h>

namespace Request = practice::GameRequest;
using practice::Goods;
using practice::ItemPlace;

/// No path is searched, so a walk order shows its goal at once.
struct StraightWays : PathPort {
    bool HasPathGrid() const override { return false; }
};

/// The native rules on a character in a field, map 2, with a server that keeps the books of its items. All settings are off.
struct NativeRig : testing::Test, SceneRig {
    static constexpr int kTown = 1, kField = 2;
    static constexpr int kHealing = 93, kLeap = 20, kCharge = 21, kVolley = 22;  ///< on foot, on horseback, with a bow
    static constexpr int kJump = 23;                                             ///< at nobody
    static constexpr MapPoint kStart{5376, 10752};

    static constexpr Goods kLifePotion{.genre = 1, .detail = 0, .largestStack = 200};
    static constexpr Goods kManaPotion{.genre = 1, .detail = 1, .largestStack = 200};
    static constexpr Goods kPortal{.genre = 5}, kRing{.detail = 3}, kSword{.height = 3, .parts = 1 << 3};

    AutoSettings settings;
    KMobileAutoLogic logic;
    ItemServer server{*this};

    NativeRig()
        : SceneRig([](GameFolder& folder) {
              AddItemTables(folder);
              SkillTables::Usual()
                  .Skill(kHealing, {{"SkillStyle", 2}, {"TargetSelf", 1}, {"Attrib", 2}})
                  .Skill(kJump, {{"Attrib", 2}})
                  .Skill(kLeap, {{"TargetEnemy", 1}, {"AttackRadius", 300}, {"Attrib", 2}, {"HorseLimit", 1}})
                  .Skill(kCharge, {{"TargetEnemy", 1}, {"AttackRadius", 300}, {"Attrib", 2}, {"HorseLimit", 2}})
                  .Skill(kVolley, {{"TargetEnemy", 1}, {"Attrib", 2}, {"EqtLimit", 100}})
                  .Thief()(folder);
          }) {
        Plug<StraightWays>(g_pAssistant);
        ShowWorld();
        EnterWorld({.map = kField}, {{53},
                                     {SkillTables::kFireball},
                                     {SkillTables::kVigour},
                                     {SkillTables::kAura},
                                     {SkillTables::kBlessing},
                                     {kHealing},
                                     {kLeap},
                                     {kCharge},
                                     {kVolley},
                                     {kJump},
                                     {kThiefSkillId}});
        settings.Pick.PickJewelry = false;
        logic.Start();
    }

    static KNpc& Own() { return *OwnNpc(); }
    static MapPoint Beside(int x, int y = 0) { return {kStart.x + x, kStart.y + y}; }
    static int ItemOf(uint32_t id) { return ClientPlayer().m_ItemList.SearchID(id); }

    KNpc& MeetAt(int x, ServerSays::Npc npc = {}) {
        npc.id = m_nextId++;
        npc.x = kStart.x + x;
        npc.y = kStart.y;
        return Npc[Meet(npc)];
    }
    uint32_t Give(const Goods& goods, int amount = 1, ItemPlace place = ItemPlace::Bag) {
        return server.Give(goods, amount, *server.bag.FreeSpot(goods, place));
    }

    /// One tick of so many seconds, in which the world stands still. Answers whether a process has acted.
    bool Tick(float seconds = 0.05f) {
        Wait(std::chrono::milliseconds(std::lround(1000 * seconds)));
        return logic.Update(seconds, settings);
    }
    size_t Asked(practice::MessageKind request) const { return Wire(request.id).size(); }
    /// Where the character has been sent since the last call; (0, 0): nowhere.
    static MapPoint TakeRunOrder() {
        const bool runs = std::exchange(Own().m_nCmdKind, NPCCMD::None) == NPCCMD::Run;
        return runs ? MapPoint{Own().m_nCmdParam1, Own().m_nCmdParam2} : MapPoint{};
    }

private:
    uint32_t m_nextId = 20001;
};
