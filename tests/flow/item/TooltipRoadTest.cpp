#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "tests/flow/Road.h"
#include "tests/sample/BothSides.h"

using namespace sample;

namespace {

class TooltipRoad : public Road, public testing::WithParamInterface<engine::Size> {
protected:
    const std::string character = Tcvn3("Vân") + "\xD9Phong";  // as the server knows it

    static KItemList& Items() { return ClientPlayer().m_ItemList; }
    void Pass(engine::Seconds time) { stage.step(50ms, static_cast<int>(time / 50ms)); }

    /// Taps the item in the bag, and leaves a picture of its tooltip.
    void Read(uint32_t itemId, const std::string& picture) {
        const engine::Node* const item = stage.find("item_" + std::to_string(itemId));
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

TEST_P(TooltipRoad, ThePlayerReadsWearsAndDrinks) {
    UseDisplay(GetParam());
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    server.Calm();
    const uint32_t helm = server.GiveItem(character, ItemId::LeatherHelm);
    const uint32_t ring = server.GiveGoldItem(character, GoldIndex::Ring);
    const uint32_t mask = server.GiveItem(character, ItemId::Mask);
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
