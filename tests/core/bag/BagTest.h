/*
 * Puts a player with an item list into the world and an `ItemServer` beside it, for the tests of
 * the bag. Items come in through `server.Give`, or through `Own`, which passes the server by. What
 * the client then does is read from `rig.wire`, the requests, and from `rig.changes`, which
 * `Notices` and `Showed` both empty.
 */
#pragma once

#include "base/text/CoreStrings.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "tests/core/ItemServer.h"
#include "tests/core/ItemTables.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using namespace TestItems;
using practice::Goods;
using practice::ItemPlace;
using practice::Spot;
using Lines = std::vector<std::string>;

inline ItemPos InBag(int x, int y) { return {pos_equiproom, x, y}; }
inline ItemPos On(EquipPart part) { return {pos_equip, static_cast<int>(part)}; }
// GoogleTest finds this function by its name and prints positions with it when an expectation
// fails.
inline void PrintTo(const ItemPos& pos, std::ostream* out) {
    *out << "place " << pos.place << " (" << pos.x << ", " << pos.y << ")";
}

/// An item of the test tables as the server knows it.
constexpr Goods Stack(const ItemRecipe& recipe, int largest = 200) {
    return {.genre = static_cast<uint8_t>(recipe.genre),
            .detail = static_cast<uint16_t>(recipe.detail),
            .particular = static_cast<uint16_t>(recipe.particular),
            .largestStack = largest};
}
constexpr Goods Wearable(const ItemRecipe& recipe, int width, int height, std::initializer_list<EquipPart> parts) {
    Goods goods = Stack(recipe, 0);
    goods.width = width;
    goods.height = height;
    // Each part sets a bit of its own, so a ring, which fits two fingers, has two bits set.
    for (const EquipPart part : parts) goods.parts |= 1u << static_cast<int>(part);
    return goods;
}
inline constexpr Goods kPotions = Stack(kLifePotion);
inline constexpr Goods kOneLetter = Stack(kLetter, 0);
inline constexpr Goods kOneSword = Wearable(kSword, 1, 3, {EquipPart::Weapon});
inline constexpr Goods kOneRing = Wearable(kRing, 1, 1, {EquipPart::Ring1, EquipPart::Ring2});

/// A player in the world, with the test tables, an empty item list and a server for it.
struct BagTest : testing::Test {
    // A derived fixture that passes its own function has to call `AddItemTables` itself, as the
    // default is then not used.
    explicit BagTest(const std::function<void(GameFolder&)>& addFiles = AddItemTables) : rig(addFiles) {}
    // Runs after each test, while the members still live, so a test may not leave the list in
    // disorder even if its own expectations hold.
    void TearDown() override { EXPECT_EQ(InconsistenciesOfItemList(), ""); }

    /// A pool record with an id.
    int Make(ItemRecipe recipe, int count = 1, GenerationKind kind = {}) {
        const int item = ItemSet.AddServerItem(kind, recipe);
        ItemSet.SetID(item);
        Item[item].m_StackCount = count;
        return item;
    }
    /// Straight into the list: the server knows nothing of it.
    int Own(const ItemRecipe& recipe, const ItemPos& pos, int count = 1, GenerationKind kind = {}) {
        const int item = Make(recipe, count, kind);
        // `Add` answers 0 when it could not place the item, for instance if an earlier case left
        // something in the cell.
        EXPECT_NE(list.Add(item, pos), 0);
        // What the preparation caused is dropped, so that a test finds only the notices and
        // requests of its own steps.
        rig.Forget();
        return item;
    }
    ItemPos PlaceOf(int item) const { return list.Slot(list.FindSame(item)).pos; }
    int CountAt(const ItemPos& pos) const { return Item[list.ItemAt(pos)].m_StackCount; }
    // The free spot is sought anew after each letter, until there is none.
    void FillBag() {
        while (const auto spot = server.bag.FreeSpot(kOneLetter)) server.Give(kOneLetter, 1, *spot);
    }
    void StartTrade() {
        server.StartTrade();
        server.Run(100ms);
        rig.Forget();
    }

    /// The item notices since the last call: "6 +3 c5 1,2" is change 6, item 3 has come to container 5, cell (1, 2).
    Lines Notices() {
        using namespace CoreDataChangedId;
        Lines lines;
        const auto add = [&](int number, const KUiObjAtContRegion& record, bool present) {
            std::ostringstream line;
            line << number << (present ? " +" : " -") << record.obj.id << " c" << static_cast<int>(record.container)
                 << " " << record.x << "," << record.y << (record.flag ? " flag" : "");
            lines.push_back(line.str());
        };
        // The changes are taken out as they are read, so a second call gives only newer ones.
        // Changes of other kinds yield no line.
        for (const CoreChange& change : std::exchange(rig.changes, {})) {
            if (const auto* cell = std::get_if<ItemContainer>(&change)) add(6, cell->item, cell->present);
            if (const auto* hand = std::get_if<HeldItem>(&change))
                add(1, hand->item.value_or(KUiObjAtContRegion{}), hand->present);
            if (const auto* offer = std::get_if<TradeTargetItem>(&change)) add(16, offer->object, offer->added);
        }
        return lines;
    }
    /// Whether the text of a key is the one system message since the last call.
    bool Showed(std::string_view key) {
        // The text must not be empty, or a missing key could pass for an empty message. Two
        // messages fail as well, even if one of them is right.
        const bool showed = !strCoreInfo[key].empty() && rig.SystemMessages() == Lines{SystemText(strCoreInfo[key])};
        // Item notices go too, so `Notices` has to be called before this if both matter.
        rig.changes.clear();
        return showed;
    }

    // The members are made in this order, and it matters: the scene is plugged in before the
    // character enters the world, the player is fetched after that, and the server needs the rig.
    // They are destroyed in reverse, so the server goes before its rig.
    CoreRig rig;
    RecordingGameWorld& scene = rig.Plug<RecordingGameWorld>(g_pGameWorld);
    KNpc& own = Npc[rig.EnterWorld()];
    KPlayer& player = ClientPlayer();
    KItemList& list = player.m_ItemList;
    ItemServer server{rig};
};
