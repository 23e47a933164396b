#pragma once

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "tests/core/ClientRecords.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"

#include <gtest/gtest.h>

using Id = ServerMessageId;
using Numbers = std::vector<int>;

inline constexpr uint32_t kOwn = 10001, kBob = 10002, kGoblin = 20001, kNobody = 99999;

/// Items, and the skills 3 and 4.
inline void AddTables(GameFolder& folder) {
    AddItemTables(folder);
    SkillTables::Usual().Skill(3, {{"Attrib", 2}}).Skill(4)(folder);
}

/// Ann stands at (5376, 10752), in the middle of region (10, 10), with a goblin and Bob beside her.
struct InWorld : testing::Test {
    CoreRig rig{AddTables};
    KNpc& own = Npc[rig.EnterWorld()];
    KNpc& goblin = Npc[rig.Meet()];
    KNpc& bob = Npc[rig.Meet(ServerSays::OtherPlayer(kBob, "Bob"))];
    KPlayer& player = ClientPlayer();

    InWorld() { rig.Step(); }

    /// What the rig has written down afterwards comes from this record alone.
    void Hear(std::span<const uint8_t> record) {
        rig.Forget();
        rig.ReceiveRecords(record);
    }

    template <class Change>
    Change Only() const {
        const auto changes = rig.Changes<Change>();
        EXPECT_EQ(changes.size(), 1u) << "change " << Change::kNumber;
        return changes.empty() ? Change{} : changes[0];
    }

    /// The pool index of a new item in the bag.
    int Own(uint32_t id, const ItemRecipe& recipe, uint8_t x = 0, int durability = 1) {
        Message sync = Record(Id::SyncItem);
        sync.Put(1, 1).Put(17, id).Put<uint8_t>(22, static_cast<uint8_t>(recipe.genre)).Put(23, recipe.detail);
        sync.Put<uint8_t>(32, 1).Put<uint8_t>(33, pos_equiproom).Put(34, x).Put<uint16_t>(152, recipe.version);
        Hear(sync.Put(154, durability));
        return player.m_ItemList.SearchID(id);
    }
};
