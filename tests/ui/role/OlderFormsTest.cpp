/*
 * Drives the older role forms through the stage: the paged sheet with its attribute points, worn
 * pieces and meridians, the effect menu, the popup and the clipped map. The fixture adds the
 * pictures a form needs, puts the form into the world and lets a frame pass before anything is
 * tapped. Files, saved task values and item data therefore have to be in place before Open or
 * OpenPages. Refusals are read from the message box, requests from what the rig has sent.
 */
#include "core/npc/KNpc.h"
#include "core/player/KPlayerTask.h"
#include "engine/text/Label.h"
#include "game/hud/MapPictures.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/role/unopened/KuiAttackSkillsMenu.h"
#include "ui/role/unopened/KuiEffectMenu.h"
#include "ui/role/unopened/PopupLayer.h"
#include "ui/role/unopened/RolePages.h"
#include "widgets/MessageBox.h"

#include <numbers>

using namespace engine;

namespace {

struct OlderForms : ItemWindowTest {
    // The name is written in UTF-8 here and converted, since the folder keeps these paths in GBK.
    void AddSprite(const std::string& name, int width = 24, int height = 20) {
        rig.folder.AddLoose(Gbk("spr/" + name + ".spr"),
                            TestSprite{.width = width, .height = height, .frames = 3}.Bytes());
    }
    template <class Window>
    Window& Open(Window* window) {
        world.add(window, 55);
        rig.Frames();
        return *window;
    }
    void OpenPages(bool allPages) {
        AddSprite("ui3/状态与装备/角色信息底图", 320, 460);
        for (const char* name : {"ui3/状态与装备/分页", "ui3/状态与装备/状态加点按钮改", "ui3/主界面/卸下装备",
                                 "ui3/主界面/内力条", "ui4/主界面/经脉系统/经脉点"})
            AddSprite(name);
        Open(RolePages::create({}, allPages));
    }
    // Returns the text of the message box, or an empty string if none is up. The box is removed as
    // well, so that the next row of a table cannot read an older refusal.
    std::string TakeBox() {
        Node* const box = stage.find(KuiWarnInfo::kTag);
        if (box) box->remove();
        return box ? box->shownText() : "";
    }
};

}  // namespace

TEST_F(OlderForms, ThePagedSheetSpendsUpToTenPointsOnEachAttribute) {
    rig.folder.AddLoose("settings/rolevip/rolevipsetting.txt", "LevelExp\n400\n");
    // The share is the saved 100 out of the 400 in the table, 25 percent.
    ClientPlayer().m_Task.SetSaveVal(19, 100);
    ClientPlayer().m_nAttributePoints = 12;
    OpenPages(false);
    EXPECT_EQ(stage.textOf("vip share"), "%25");
    EXPECT_FALSE(stage.find("Label_Meridians"));
    const struct {
        const char *first, *third, *refusal;
        // With 12 points to spend, -1 is no valid number, 11 exceeds the ten allowed for one
        // attribute, and 7 + 6 = 13 exceeds the total. 10 + 2 spends exactly 12 and sends one
        // request for each of the two attributes. Rows that are refused send nothing.
        size_t requests;
    } rows[] = {{"-1", "", "Input_Invalid_Number", 0},
                {"11", "", "ROLE_STATE_INVALID_ADDPOINT", 0},
                {"7", "6", "ROLE_STATE_INVALID_OVERPOINT", 0},
                {"10", "2", "", 2}};
    for (const auto& row : rows) {
        rig.Forget();
        stage.setEdit("points 1", row.first);
        stage.setEdit("points 3", row.third);
        Tap("add points");
        EXPECT_EQ(TakeBox(), *row.refusal ? KeyText(row.refusal) : "");
        EXPECT_EQ(rig.sent.size(), row.requests);
    }
}

TEST_F(OlderForms, ThePagedSheetTakesAPieceOffByItsButtonOrByADrag) {
    OpenPages(false);
    Tap("Label_Equipment");
    // No piece has been chosen yet, so the button answers with a refusal.
    Tap("take off");
    EXPECT_EQ(TakeBox(), KeyText("Item_Miss_Error"));
    for (const bool drags : {false, true}) {
        // Given again in each round, because the round before has taken it off.
        Give(kArmor, {int(EquipPart::Body), 0}, 1, ItemPlace::Worn);
        rig.Frames();
        const Vec2 piece = stage.find("Cloth")->worldBounds().center();
        if (drags) {
            stage.drag(piece, {700, 300});
        } else {
            for (int touch = 0; touch < 2; touch++) rig.Tap(piece);
            Tap("take off");
        }
        Pass(2s);
        EXPECT_EQ(list.GetEquipment(EquipPart::Body), 0) << drags;
    }
}

TEST_F(OlderForms, OnlyThePointAfterTheLitOnesOfAMeridianIsOffered) {
    rig.folder.AddLoose(Gbk("ui/ui3/玩家装备与人物状态_经脉.ini"), "[Label_Meridians_2]\nLeft=60\nTop=100\n");
    rig.folder.AddLoose(Gbk("ui/ui3/meridian/任脉.ini"), "[AcupPos]\nAcup_1=100,200\nAcup_2=150,200\n");
    // With this saved value the first point is the next to be opened and raises the box for
    // meridians, while the second raises a plain modal one.
    ClientPlayer().m_Task.SetSaveVal(TaskId::Meridians + 2, 0x0100);
    OpenPages(true);
    Tap("Label_Meridians");
    Tap("Label_Meridians_2");
    for (const auto& [point, mode] :
         {std::pair{"imgBreathPoint_1", MessageBoxMode::Meridian}, {"imgBreathPoint_2", MessageBoxMode::Modal}}) {
        Tap(point);
        auto* const box = static_cast<KuiWarnInfo*>(stage.find(KuiWarnInfo::kTag));
        ASSERT_TRUE(box);
        EXPECT_EQ(box->mode(), mode);
        // Otherwise the next round would find this box in place of its own.
        box->remove();
    }
}

TEST_F(OlderForms, TheEffectMenuGlowsOnItsLastItemWhileTheAssistantPlays) {
    AddSprite("glow");
    int taps = 0;
    MenuItem* const item = MenuItem::create({40, 40}, [&](MenuItem&) { taps++; });
    item->setPosition(600, 300);
    item->setName("box");
    KuiEffectMenu& menu = Open(KuiEffectMenu::menuWithItem(item));
    menu.setEffect("\\spr\\glow.spr", 0, KuiEffectMenu::Frames::Sprite);
    menu.SetBoxToggle(true);
    Tap(item);
    const Sprite& effect = *menu.child<Sprite>("effect");
    // The switch is on and the picture loaded, yet the glow stays hidden until m_bAutoPlay is set.
    EXPECT_TRUE(taps == 1 && item->isPressed() && effect.texture() && !effect.isVisible());
    OwnNpc()->m_bAutoPlay = true;
    rig.Frames();
    EXPECT_TRUE(effect.isVisible() && effect.position() == item->position());

    server.StartTrade();
    server.Settle();
    // During a trade the menu takes no taps, so the count stays at 1.
    rig.Tap(item->position());
    EXPECT_EQ(taps, 1);
    // Two equal points have no direction and give 0. Straight down gives three quarters of a turn,
    // not minus a quarter, so the angle is counted from 0 upwards.
    EXPECT_EQ(KuiEffectMenu::getRad({3, 3}, {3, 3}), 0);
    EXPECT_FLOAT_EQ(KuiEffectMenu::getRad({}, {0, -2}), 1.5f * std::numbers::pi_v<float>);
}

TEST_F(OlderForms, APopupIsLaidOutByItsPictureOrItsSizeAndTellsItsButton) {
    AddPicture(rig.folder, "board.png", 200, 100);
    EXPECT_FALSE(PopupLayer::create("\\spr\\missing.spr", true));
    // An empty size means that of the picture, 200 x 100. The title then stands 35 below an upper
    // edge that is 50 above the middle, or 100 above it for the size 300 x 200. The text is 20
    // narrower than the popup: 180 or 280.
    for (const Size size : {Size{}, Size{300, 200}}) {
        PopupLayer* const popup = PopupLayer::create("board.png", false);
        // The callback keeps a reference to this local, so the popup has to be tapped before the
        // round ends.
        int told = 0;
        popup->setContentSize(size);
        popup->setTitle("Title", 20);
        popup->setContentText("Text", 14, 10, 30);
        popup->addButton("board.png", "", "OK", 7007);
        popup->setCallbackFunc([&](Node& button) { told = button.tag(); });
        Open(popup);
        EXPECT_EQ(stage.find("title")->position().y, 292.5f + (size.height ? 100 : 50) - 35);
        EXPECT_EQ(stage.find("text")->contentSize().width, size.width ? 280 : 180);
        Tap(7007);
        EXPECT_TRUE(told == 7007 && !stage.find("title"));
    }
}

TEST_F(OlderForms, TheClippedMapPulsesOnceItWasTouched) {
    AddPicture(rig.folder, "mask.png", 360, 380);
    AddPicture(rig.folder, "chart.png", 400, 400);
    maxMapPicPath = "chart.png";
    _nbPicMapType = MapPictureKind::File;
    const Node& frame = Open(KuiAttackSkillsMenu::create({})).frame();
    // This touch starts the pulsing; 25 frames later the opacity has sunk below half of 255.
    stage.drag({600, 300}, {650, 300});
    rig.Frames(25);
    EXPECT_EQ(frame.position().x, 570);
    EXPECT_LT(stage.find("clipped map")->opacity(), 128);
}
