#include "sample/server/game/Items.h"
#include "tests/flow/storage/StorageRoad.h"

using namespace sample::ItemId;
using enum WorldWindowTag;

namespace {

class StoreBoxRoad : public StorageRoad {
protected:
    static ITEM_POSITION PlaceOf(uint32_t itemId) { return Items().Slot(Items().SearchItemsIdx(itemId)).pos.place; }
    static int Stored() { return Items().Room(room_repository).Money(); }
    bool IsShut() const { return stage.find("warehouse-locked-grid")->isVisible(); }

    void MoveMoney(const std::string& button, std::string_view amount) {
        Tap(button);
        Type("amount", amount);
        SavePicture("storage-money");
        Tap("btn_confirm_small");
        Settle();
    }
    void TypeCodes(const std::string& button, std::initializer_list<std::pair<const char*, const char*>> fields) {
        Tap(button);
        for (const auto& [field, code] : fields) Type(field, code);
        SavePicture("storage-codes-" + std::to_string(fields.size()));
        Tap("confirm");
        Settle();
    }
    void Leave() {
        Tap("close storage");
        Tap("close");
    }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, StoreBoxRoad, testing::Values(0, 1), PlayRoad::SexName);

TEST_P(StoreBoxRoad, KeepsItemsAndMoneyBehindACode) {
    const uint32_t armor = server.GiveItem(character, PlateArmor),
                   potions = server.GiveItem(character, LifePotion, 2, 9);
    server.Do(character, [](practice::Realm&, practice::Player& player) { GiveMoney(player, 200'000); });
    TalkTo("keeper", {0});

    for (const auto& [page, place] :
         {std::pair{"page_3", pos_exbox2room}, {"page_2", pos_exbox1room}, {"page_1", pos_repositoryroom}}) {
        Tap(page);
        for (const uint32_t item : {armor, potions}) {
            Press(Inventory, item, "Cất vào");
            EXPECT_EQ(PlaceOf(item), place);
            if (place == pos_repositoryroom) continue;
            Press(StoreBox, item, "Lấy ra");
            EXPECT_EQ(PlaceOf(item), pos_equiproom);
        }
    }
    MoveMoney("deposit", "150000");
    MoveMoney("withdraw", "26544");
    EXPECT_EQ(Stored(), 123'456);
    Tap(stage.find("item_" + std::to_string(armor))->worldBounds().center());
    SavePicture("storage");
    Tap(engine::Vec2{600, 20});

    TypeCodes("lock", {{"code", "1234"}, {"again", "1234"}});
    TypeCodes("change code", {{"old code", "1234"}, {"code", "2468013579"}, {"again", "2468013579"}});
    Leave();
    ASSERT_TRUE(LeaveWorld());
    ASSERT_TRUE(EnterAgain());

    TalkTo("keeper", {0});
    TypeCodes("lock", {{"code", "1234"}});
    EXPECT_TRUE(IsShut());
    MoveMoney("withdraw", "5");
    EXPECT_EQ(Stored(), 123'456);
    TypeCodes("lock", {{"code", "2468013579"}});
    ASSERT_FALSE(IsShut());
    for (const uint32_t item : {armor, potions}) {
        Press(StoreBox, item, "Lấy ra");
        EXPECT_EQ(PlaceOf(item), pos_equiproom);
    }
    Leave();
    SavePicture("storage-keeper");
}
