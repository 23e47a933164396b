#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/flow/Road.h"
#include "tests/sample/BothSides.h"

using namespace sample;

namespace {

class TooltipRoad : public Road, public testing::WithParamInterface<engine::Size> {
protected:
    const std::string character = Tcvn3("Vân") + "\xD9Phong";  // as the server knows it

    static KItemList& Items() { return ClientPlayer().m_ItemList; }
    static auto PlaceOf(uint32_t itemId) { return Items().Slot(Items().SearchItemsIdx(itemId)).pos.place; }
    void Pass(engine::Seconds time) { stage.step(50ms, static_cast<int>(time / 50ms)); }

    /// Taps an item in a bag, or a box of the sheet, and leaves a picture of the tooltip.
    void Read(uint32_t itemId, const std::string& picture) { Read("item_" + std::to_string(itemId), picture); }
    void Read(const std::string& name, const std::string& picture) {
        const engine::Node* const item = stage.find(name);
        ASSERT_TRUE(item) << picture;
        Tap(item->worldBounds().center());
        ASSERT_TRUE(Reaches("tooltip")) << picture;
        SavePicture("tooltip-" + picture);
    }
    void Press(const std::string& button) {
        Tap(button);
        Pass(1s);
        EXPECT_FALSE(stage.find("tooltip")) << button;
        EXPECT_EQ(Items().Hand(), 0) << button;
        EXPECT_EQ(Differences(server, character), "") << button;
    }
};

}  // namespace

TEST_P(TooltipRoad, ThePlayerReadsWearsTakesOffStowsAndDrinks) {
    UseDisplay(GetParam());
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    server.Calm();
    const uint32_t helm = server.GiveItem(character, ItemId::LeatherHelm);
    const uint32_t ring = server.GiveGoldItem(character, GoldIndex::Ring);
    const uint32_t mask = server.GiveItem(character, ItemId::Mask);
    const uint32_t ore = server.GiveItem(character, ItemId::Ore);
    const uint32_t potions = server.GiveItem(character, ItemId::LifePotion, 2, 5);
    Pass(1s);
    Tap("items");
    Pass(0.5s);

    Read(ring, "gold");
    EXPECT_EQ(stage.findAll("set").size(), 5u);
    Press("Rao");
    Read(mask, "mask");
    EXPECT_TRUE(stage.find("mount picture"));
    Press("Ném");
    EXPECT_EQ(Items().SearchID(mask), 0);

    Read(helm, "plain");
    EXPECT_EQ(stage.textOf("name"), "Mũ da[Lv1]");
    Press("Sử dụng");
    EXPECT_EQ(Item[Items().GetEquipment(EquipPart::Head)].m_ID, helm);
    SavePicture("tooltip-worn");
    const uint32_t hat = server.GiveItem(character, ItemId::ClothHelm);
    Pass(1s);
    Read(hat, "replacing");
    Press("Sử dụng");
    EXPECT_EQ(Item[Items().GetEquipment(EquipPart::Head)].m_ID, hat);
    EXPECT_EQ(PlaceOf(helm), pos_equiproom);

    Tap("role");
    Read("Horse", "mount");
    Tap(engine::Vec2{1030, 300});
    Read("Cap", "taking-off");
    Press("Tháo ra");
    EXPECT_EQ(PlaceOf(hat), pos_equiproom);
    g_GameWorld->windows().PressClose(WorldWindowTag::RoleState);

    Tap("inventory-expand");
    Read(ore, "ore");
    Press("Chuyển qua");
    EXPECT_EQ(PlaceOf(ore), pos_partnerroom);
    Read(ore, "partner-bag");
    Press("Lấy ra");
    EXPECT_EQ(PlaceOf(ore), pos_equiproom);
    g_GameWorld->windows().PressClose(WorldWindowTag::PartnerBag);

    server.Hurt(character, 60);
    Pass(0.5s);
    const int life = OwnNpc()->m_nCurLife;
    Read(potions, "potion");
    Press("Sử dụng");
    Pass(2s);
    EXPECT_EQ(Item[Items().SearchID(potions)].m_StackCount, 4);
    EXPECT_GT(OwnNpc()->m_nCurLife, life + 20);

    Read(potions, "potion");
    Tap("Tách");
    SavePicture("tooltip-split");
    const int stacks = Items().GetItemCount();
    Press("btn_confirm_small");
    EXPECT_EQ(Items().GetItemCount(), stacks + 1);

    g_GameWorld->openers().OpenItenLinkDialog(Items().SearchID(ring));
    Pass(0.1s);
    SavePicture("tooltip-link");
    ExpectNoComplaints();
}

INSTANTIATE_TEST_SUITE_P(Displays, TooltipRoad, testing::ValuesIn(kDisplays));
