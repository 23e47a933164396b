#include "core/item/KItem.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"
#include "ui/item/KuiItemVN.h"

using namespace sample::ItemId;

static engine::Vec2 BagCell(int x, int y) {
    const auto& bag = dynamic_cast<KuiItemVN&>(*g_GameWorld->windows().Find(WorldWindowTag::Inventory));
    return bag.frame().toWorld(bag.grid().PlaceOf(x, y, 1, 1).center());
}

static const KItem& ItemAt(int x, int y) { return Item[ClientPlayer().m_ItemList.ItemAt({pos_equiproom, x, y})]; }

using BagRoad = PlayRoad;
INSTANTIATE_TEST_SUITE_P(As, BagRoad, testing::Values(0, 1), PlayRoad::SexName);

TEST_P(BagRoad, DragsMergesThrowsAwayAndArrangesTheBag) {
    const auto expectSameItems = [&] {
        Pass(1s);
        EXPECT_EQ(Differences(), "");
        EXPECT_EQ(ClientPlayer().m_ItemList.Hand(), 0);
    };
    const auto drag = [&](engine::Vec2 from, engine::Vec2 to) {
        stage.drag(from, to);
        expectSameItems();
    };
    const auto cellOf = [](uint32_t id) {
        const KItemList& list = ClientPlayer().m_ItemList;
        const ItemPos pos = list.Slot(list.SearchItemsIdx(id)).pos;
        return BagCell(pos.x, pos.y);
    };

    Tap("items");
    const uint32_t potions = ItemAt(0, 0).m_ID, more = server.GiveItem(character, LifePotion, 1, 5);
    const uint32_t armor = server.GiveItem(character, PlateArmor, 10), ring = server.GiveItem(character, Ring);
    server.GiveGoldItem(character, 0);
    server.GiveItem(character, Staff);
    server.Do(character, [](practice::Realm&, practice::Player& player) {
        player.bag.money.carried = 123456;
        player.Send(player.bag.TellMoney());
    });
    expectSameItems();

    drag(cellOf(armor), BagCell(4, 7));
    EXPECT_EQ(ItemAt(4, 7).m_ID, armor);
    drag(cellOf(potions), BagCell(5, 0));
    drag(cellOf(more), BagCell(5, 0));
    EXPECT_EQ(ItemAt(5, 0).m_StackCount, 25);
    drag(cellOf(ring), {520, 300});
    EXPECT_EQ(Loot().size(), 1u);

    Tap(BagCell(5, 0));
    Tap("Phím 1");
    Tap("inventory-expand");
    Pass(0.5s);
    SavePicture("30-bag");
    EXPECT_EQ(stage.findAll("inventory-locked-grid").back()->children().size(), 40u);
    Tap(stage.findAll("close").back());

    Tap("inventory-arrange");
    Pass(5s);
    expectSameItems();
    EXPECT_EQ(ItemAt(0, 0).m_ID, potions);
    EXPECT_NE(ItemAt(4, 7).m_ID, armor);
    SavePicture("31-bag-arranged");
    Tap("close");

    Tap(stage.find("color_1")->parent());
    expectSameItems();
    EXPECT_EQ(stage.textOf("stack_1"), "24");
    SavePicture("32-quick-use-bar");
}
