#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatBoxes.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatLayout.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/windows/Openers.h"
#include "tests/game/StandIns.h"

#include <gtest/gtest.h>

using namespace engine;

static std::function<void(GameFolder&)> WithLayout(std::string text) {
    return [text](GameFolder& folder) {
        folder.AddLoose("ui/ui3/main_chat.ini", text);
        folder.AddLoose("ui/spr/main_chat/moveimg.spr", TestSprite{}.Bytes());
        folder.AddLoose("ui/chat/nearby.spr", TestSprite{.width = 30, .height = 30}.Bytes());
        folder.AddLoose("ui/chat/world.spr", TestSprite{.width = 32, .height = 30}.Bytes());
    };
}

static const auto kAboveTheStick = WithLayout("[Panel]\nY=200\n");

static void Tap(GameRig& rig, const char* name) {
    rig.stage.tap(name);
    rig.Frames();
}

static void Drag(GameRig& rig, Vec2 from, Vec2 way) {
    rig.stage.drag(from, from + way);
    rig.Frames();
}

// --- The layout ---

TEST(ChatHistory, WithoutALayoutFile) {
    StandInRig rig(WithLayout(""));
    const ChatHistory& history = rig.world().chat().history();
    EXPECT_EQ(history.GetMainChatPanelRect(), (Rect{{52, 42}, {430, 215}}));
    EXPECT_EQ(history.list(ChatListTag::Other).bounds(), (Rect{{0, 62}, {420, 215}}));
    const struct {
        const char* name;
        float x, width;
    } tabs[] = {
        {"TabAll", 0, 58}, {"TabPrivate", 46, 52}, {"TabTeam", 86, 54}, {"TabTong", 128, 82}, {"TabOther", 198, 58}};
    for (const auto& [name, x, width] : tabs) {
        EXPECT_EQ(rig.stage.find(name)->bounds(), (Rect{{x, 24}, {width, 36}})) << name;
        EXPECT_EQ(rig.stage.textOf(name), name);
    }
    EXPECT_EQ(rig.stage.find("chat collapse")->position(), (Vec2{286, 69}));
    EXPECT_EQ(rig.stage.find("chat handle")->position(), (Vec2{309, 42}));
}

TEST(ChatHistory, ALongRowOfTabsKeepsItsButtonsInside) {
    StandInRig rig(WithLayout(Tcvn3("[TabAll]\nWidth=194\nText=Tất cả\n")));
    EXPECT_EQ(rig.stage.textOf("TabAll"), "Tất cả");
    EXPECT_EQ(rig.stage.find("chat collapse")->position(), (Vec2{382, 69}));
    EXPECT_EQ(rig.stage.find("chat handle")->position(), (Vec2{405, 42}));
}

TEST(ChatHistory, ItsLayoutIsMadeFitForUse) {
    const auto read = [](std::string_view text) {
        KIniFile file;
        file.LoadText(text);
        return ChatLayout::Read(file, {{44, 0}, {952, 585}});
    };
    EXPECT_EQ(read("[Tabs]\nHeight=50\n").list.bottom(), 92);
    EXPECT_EQ(read("[ChatList]\nHeight=300\nWidth=10\n").list.size, (Size{10, 300}));
    EXPECT_EQ(read("[Tabs]\nFontSize=10\n").fontSize, 14);
    EXPECT_EQ(read("[Panel]\nX=900\nY=900\n").panel.origin, (Vec2{558, 362}));
    EXPECT_EQ(read("[Panel]\nX=900\nWidth=2000\n").panel.left(), 52);
    EXPECT_EQ(read("[Panel]\nActiveR=1\nActiveG=2\n[Tabs]\nActiveG=3\n").active, (Color{1, 3, 0}));
}

TEST(ChatHistory, BearsAnyNumbersInItsLayout) {
    for (const std::string number : {"2147483647", "-2147483648", "0"}) {
        std::string text;
        for (const std::string section : {"Panel", "ChatList", "Tabs", "TabAll", "TabOther"}) {
            text += "[" + section + "]\nText=\n";
            for (const std::string key : {"X", "Y", "Width", "Height", "Gap", "FontSize"})
                text += key + "=" + number + "\n";
        }
        StandInRig rig(WithLayout(text));
        rig.world().chat().history().onMainChatResizeClicked();
        rig.Frames();
        EXPECT_TRUE(rig.stage.find("TabOther"));
    }
}

TEST(ChatHistory, KeepsClearOfTheEdges) {
    test::Stage stage;
    stage.setScreen({1280, 600});
    EXPECT_FLOAT_EQ(MainChatSafeRect().left(), 44.8f);
    stage.setScreen({2000, 600}, {{70, 20}, {1930, 580}});
    EXPECT_EQ(MainChatSafeRect(), (Rect{{70, 20}, {1868, 580}}));
}

// --- The history ---

TEST(ChatHistory, ATabShowsItsListAndChoosesItsChannel) {
    StandInRig rig(kAboveTheStick);
    rig.channels = {{"CH_NEARBY", 1}, {"CH_TONG", 2}};
    ChatPanel& chat = rig.world().chat();
    const auto caption = [&](const char* tab) { return rig.stage.find(tab)->children()[0]->color(); };

    Tap(rig, "TabTong");
    EXPECT_EQ(chat.currentChannel(), 1);
    EXPECT_TRUE(chat.history().list(ChatListTag::Tong).isVisible());
    EXPECT_FALSE(chat.history().list(ChatListTag::All).isVisible());
    EXPECT_EQ(caption("TabTong"), (Color{255, 220, 0}));
    EXPECT_EQ(caption("TabAll"), (Color{0, 255, 255}));

    Tap(rig, "TabPrivate");
    EXPECT_EQ(chat.channelTitle(), "CH_TONG");
    Tap(rig, "TabOther");
    EXPECT_EQ(chat.currentChannel(), -1);
    EXPECT_EQ(rig.Told(), "pad.EnsureActivateChannel(CH_CITY)");
}

TEST(ChatHistory, IsMovedFoldedAndEnlarged) {
    StandInRig rig(kAboveTheStick);
    ChatHistory& history = rig.world().chat().history();
    const Node &panel = *rig.stage.find("chat history"), &button = *rig.stage.find("chat collapse");

    Drag(rig, rig.stage.find("chat handle")->worldBounds().center(), {50, 300});
    EXPECT_EQ(panel.position(), (Vec2{102, 585 - 215}));
    const Vec2 place = button.worldBounds().origin;
    EXPECT_EQ(place, (panel.position() + Vec2{286, 69}));

    Tap(rig, "chat collapse");
    EXPECT_FALSE(panel.isVisible());
    EXPECT_EQ(button.worldBounds().left(), 46);
    Tap(rig, "chat collapse");
    EXPECT_TRUE(panel.isVisible());
    EXPECT_EQ(button.worldBounds().origin, place);

    auto* const resize = MenuItem::create(Size{}, {});
    rig.stage.find("chat history")->add(Menu::create({resize}), 0, 735902);
    history.onMainChatResizeClicked();
    EXPECT_EQ(history.GetMainChatPanelRect(), (Rect{{102, 585 - 240}, {430, 240}}));
    EXPECT_EQ(history.list(ChatListTag::Team).contentSize().height, 240);
    EXPECT_EQ(resize->normal()->children()[0]->children()[0]->shownText(), "v");
    history.onMainChatResizeClicked();
    EXPECT_EQ(history.GetMainChatPanelRect(), (Rect{{102, 200}, {430, 215}}));
    EXPECT_EQ(history.list(ChatListTag::Team).contentSize().height, 215);
}

TEST(ChatHistory, IsNotDraggedUnderTheStick) {
    StandInRig rig(kAboveTheStick);
    const struct {
        Vec2 way, place;
    } rows[] = {{{0, -150}, {52, 195}}, {{300, -100}, {352, 95}}, {{-300, 0}, {260, 95}}, {{-200, 200}, {60, 295}}};
    for (const auto& [way, place] : rows) {
        Drag(rig, rig.stage.find("chat handle")->worldBounds().center(), way);
        EXPECT_EQ(rig.stage.find("chat history")->position(), place);
    }
}

// --- The bar ---

TEST(ChatBar, IsDraggedSidewaysByItsRim) {
    StandInRig rig(kAboveTheStick);
    const Node& bar = rig.world().chat().bar().node();
    Drag(rig, bar.toWorld({90, 30}), {50, 0});
    EXPECT_EQ(bar.position(), (Vec2{315.5f, 0}));
    Drag(rig, bar.toWorld({20, 30}), {600, 40});
    EXPECT_EQ(bar.position(), (Vec2{1040 - 409, 0}));
    Drag(rig, bar.toWorld({20, 30}), {-645, 0});
    EXPECT_EQ(bar.position(), (Vec2{260, 0})) << "beside the stick";
}

TEST(ChatBar, OffersItsChannels) {
    StandInRig rig(kAboveTheStick);
    Tap(rig, "chat channel");
    EXPECT_EQ(rig.Told(), "pad.QueryAllChannel()");
    Tap(rig, "chat channel");
    EXPECT_FALSE(rig.stage.find("chat channels"));

    rig.channels = {{"CH_NEARBY", 1}, {"CH_WORLD", 2}};
    Tap(rig, "chat channel");
    Tap(rig, "CH_WORLD");
    EXPECT_FALSE(rig.stage.find("chat channels"));
    EXPECT_EQ(rig.world().chat().currentChannel(), 1);
    EXPECT_EQ(rig.stage.find("chat channel")->contentSize().width, 32) << "the picture of that channel";
}

TEST(ChatBar, TakesEmoticonsAndOneLink) {
    StandInRig rig(kAboveTheStick);
    ChatPanel& chat = rig.world().chat();
    const EditBox& input = chat.bar().input();
    Tap(rig, "chat face");
    rig.PressClose("facePicker");
    EXPECT_EQ(input.text(), "(:07)");
    Tap(rig, "chat face");
    EXPECT_FALSE(rig.stage.find("facePicker"));

    Tap(rig, "chat face");
    rig.stage.find("facePicker")->remove();  // by itself
    Tap(rig, "chat face");
    EXPECT_TRUE(rig.stage.find("facePicker"));

    nlinkItemData = {7, "Nhẫn"};
    EXPECT_TRUE(chat.setInputMsg(Tcvn3("<Nhẫn>")));
    EXPECT_FALSE(chat.setInputMsg("<Cap>"));
    EXPECT_EQ(input.text(), "(:07)<Nhẫn> ");
    for (const char* typed : {"see <Nhẫn>", "see"}) {
        EXPECT_EQ(nlinkItemData.itemId, 7u);
        rig.stage.setEdit("chat input", typed);
        rig.Frames();
    }
    EXPECT_EQ(nlinkItemData.itemId, 0u);

    rig.world().openers().playerfunCallbackMain();
    rig.Told();
    EXPECT_TRUE(chat.setInputMsg("<Cap>"));
    chat.setchatInputText("/Bob : ");
    EXPECT_EQ(rig.Told(), "pad.setIuPitText_(<Cap>) pad.setIuPitText(/Bob : )");
    EXPECT_EQ(input.text(), "/Bob : ");
}
