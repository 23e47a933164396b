#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorldSet.h"
#include "engine/widget/Menu.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "tests/game/GameRig.h"
#include "ui/common/Captions.h"
#include "ui/common/RowList.h"
#include "ui/dialog/KuiCometoMapVN.h"
#include "ui/dialog/RankingPage.h"
#include "ui/dialog/unopened/KuiEscInfo.h"
#include "ui/dialog/unopened/KuiLockscree.h"
#include "ui/dialog/unopened/Kuilaotou.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Activity : public testing::Test, public GameRig {
protected:
    static constexpr char kTempFile[] = "index_and_rank_datatmp.ini";

    void AddSprite(const std::string& name, int width = 40, int height = 20) {
        folder.AddLoose(Gbk(name + ".spr"), TestSprite{.width = width, .height = height, .frames = 3}.Bytes());
    }
    Activity() {
        AddSprite("ui/spr/bxh", 700, 400);
        for (const std::string name : {"calendarpage", "pagebutton", "progressbar"})
            AddSprite("spr/ui3/activityguide/" + name);
        AddSprite("ui/task/btn_cancel_small");
    }

    template <class Window>
    Window& Open(Window* window) {
        world.add(window, 55);
        Frames();
        return *window;
    }
    KuiCometoMapVN& OpenRankings(const std::string& list = "") {
        if (!list.empty()) folder.AddLoose("ui/ui3/world_rank.ini", list);
        auto* const window = KuiCometoMapVN::create([this] { closings++; });
        window->showRankPage();
        return Open(window);
    }
    void Press(const test::Target& target) {
        stage.tap(target);
        Frames(2);
    }
    RowList& Index() { return *static_cast<RowList*>(stage.find("rankings")); }
    std::string Texts(std::string_view name) {
        std::string all;
        for (const Node* node : stage.findAll(name)) all += node->shownText() + "|";
        return all;
    }
    /// The number at the end of each message of this kind.
    std::vector<uint32_t> Sent(ClientMessageId id) {
        std::vector<uint32_t> numbers;
        for (const Bytes& message : sent)
            if (ClientMessageId(message[0]) == id)
                numbers.push_back(PacketReader(message).at(std::max<size_t>(message.size(), 5) - 4).u32());
        return numbers;
    }
    using Numbers = std::vector<uint32_t>;

    KgameWorldVN& world = Play();
    int closings = 0;
};

}  // namespace

TEST_F(Activity, TheIndexComesFromTheListFileOrIsBuiltIn) {
    const struct {
        const char* file;
        size_t entries;
        const char *first, *last;
    } rows[] = {
        {"", 21, "Thap dai cao thu", "Con Lon"},
        {"[Main]\nList=2\n[0]\nID=2\n[1]\nID=77\nName=Own\n[10270]\nName=Ten\n", 3, "Tai phu", "Ten"},
        {"[Main]\nList=1\n[0]\nID=10270\nName=Best\n", 1, "Best", "Best"},
        {"[Main]\nList=2000000000\n", 1001, "", "Thap dai cao thu"},
    };
    for (const auto& row : rows) {
        folder.AddLoose("ui/ui3/world_rank.ini", row.file);
        RankingStore store;
        store.ArrangeDefaultData();
        ASSERT_EQ(store.Index().size(), row.entries);
        EXPECT_EQ(store.Current()->name, row.first);
        EXPECT_EQ(store.Index().back().name, row.last);
    }
}

TEST_F(Activity, ARankingIsAskedForUntilItHasCome) {
    const size_t objects = stage.objects();
    KuiCometoMapVN& window =
        OpenRankings("[Main]\nList=3\n[0]\nName=Heading\n[1]\nID=5\n[2]\nID=6\nName=Six\nUnit=kg\n");
    EXPECT_EQ(Texts("ranking"), "Phuc duyen|Six|Thap dai cao thu|");
    EXPECT_FALSE(stage.find("page button 1")->isShown() || stage.find("page 1")->isShown());

    const KRankMessage page[] = {{.name = "Ann", .nameLength = 30000, .value = 7}, {}, {.name = "Bob", .value = 3}};
    window.NewRankArrive(6, page);
    Frames();
    EXPECT_EQ(Texts("ranked"), "");
    Press(Index().row(1));
    EXPECT_EQ(Texts("place") + Texts("ranked") + Texts("value"), "1|2|Ann|Bob|7 kg|3 kg|");
    for (int tap = 0; tap < 2; tap++) Press(Index().row(2));
    EXPECT_EQ(Texts("ranked"), "");
    EXPECT_EQ(Sent(ClientMessageId::QueryLadder), (Numbers{5, 10270}));
    stage.step(3s);
    for (int tap = 0; tap < 2; tap++) Press(Index().row(2));
    EXPECT_EQ(Sent(ClientMessageId::QueryLadder), (Numbers{5, 10270, 10270}));
    for (int answer = 0; answer < 2; answer++) window.NewRankArrive(10270, page);
    Press(Index().row(2));
    EXPECT_EQ(Texts("ranked"), "Ann|Bob|");
    EXPECT_EQ(Sent(ClientMessageId::QueryLadder).size(), 3u);

    window.NewIndexArrive(std::array{KRankIndex{2, 3, 6}});
    Frames();
    EXPECT_EQ(Texts("ranking"), "Phuc duyen|Six|Thap dai cao thu|Six|");
    KIniFile file;
    file.Load(kTempFile);
    EXPECT_EQ(file.GetInteger("Index", "Count"), 5);
    EXPECT_EQ(file.GetInteger("Index", "5_SortFlag"), 3);
    EXPECT_EQ(file.GetString("6", "3").substr(0, 8), "426F6200");

    Press("close");
    EXPECT_EQ(closings, 1);
    EXPECT_EQ(fileSize(storage() + kTempFile), -1);
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(Activity, OnlyPlayersNamesHaveAByteOfTheirOwnForBlanks) {
    const std::pair<int, const char*> rows[] = {{5, "Kim Lan|"}, {10, "KimỄLan|"}, {12, "KimỄLan|"}};
    KuiCometoMapVN& window = OpenRankings("[Main]\nList=3\n[0]\nID=5\n[1]\nID=10\n[2]\nID=12\n");
    for (int row = 0; const auto& [ladder, shown] : rows) {
        window.NewRankArrive(ladder, std::array{KRankMessage{.name = "Kim\xD9Lan"}});
        Press(Index().row(row++));
        EXPECT_EQ(Texts("ranked"), shown) << ladder;
    }
}

TEST_F(Activity, RankingsHaveAnEnd) {
    RankingStore store;
    store.ArrangeDefaultData();
    const int first = store.Current()->rankIndex.id;
    const std::vector<KRankIndex> entries(700, {.id = 77});
    std::vector<KRankMessage> page(700, {.name = "Ann"});
    int value = 0;
    for (int batch = 0; batch < 3; batch++) {
        store.NewIndexArrive(entries);
        for (KRankMessage& row : page) row.value = value++;
        store.NewRankArrive(first, page);
    }
    EXPECT_EQ(store.Index().size(), 1000u);
    EXPECT_EQ(store.Rows().size(), 1000u);
    store.UpdateRankData();
    EXPECT_EQ(store.Rows().size(), 1000u) << "of the file";

    const auto stored = [] { return fileSize(storage() + kTempFile); };
    for (int ladder = 2000; ladder < 3000; ladder++) store.NewRankArrive(ladder, std::array{page[0]});
    const int64_t full = stored();
    store.NewRankArrive(3000, std::array{page[0]});
    EXPECT_EQ(stored(), full);
}

TEST_F(Activity, AValueIsWrittenInTheUnitOfItsRanking) {
    const std::string level = KeyText("Label_Level");
    const std::tuple<std::string, int, std::string> rows[] = {
        {"Cap", 12, level + " 12"},
        {Tcvn3("Cấp"), 0, level + " --"},
        {Tcvn3("Lượng"), 35000, MoneyText(35000, 0)},
        {"", 9, "9 " + KeyText("Label_Point_0")},
        {"%s", 9, "9 %s"},
    };
    for (const auto& [unit, value, text] : rows) EXPECT_EQ(RankValueText({.name = "Ann", .value = value}, unit), text);
}

TEST_F(Activity, AHeadingUnfoldsTheEntriesThatExistAndFoldsThemAgain) {
    OpenRankings("[Main]\nList=3\n[0]\nName=Heading\nCount=9\n[1]\nID=5\n[2]\nID=10270\n");
    Index().clear();
    static_cast<RankingPage*>(stage.find("page 4"))->AddIndexRow(0);
    for (const int rows : {3, 1}) {
        Press(Index().row(0));
        EXPECT_EQ(Index().count(), rows);
    }
}

TEST_F(Activity, TheHiddenPagesListTheirFilesAndKeepWhenAnAwardWasTaken) {
    folder.AddLoose("ui/ui3/uiactivityguide/activitycalendar.ini", "[Main]\nA=1\n");
    folder.AddLoose("update10/ui/ui3/uiactivityguide/recommendmap_vn.ini",
                    "[ValueConfig]\nlvlCount=1\n[recommend_1]\nmaps=0,4\n[map_4]\nMapName=Cave\nMapId=404\n");
    folder.AddLoose("settings/task/tasklist.ini", "[List]\nCount=3\n[Task_1]\nIsShow=0\n");
    KuiCometoMapVN& window = OpenRankings();
    EXPECT_TRUE(stage.find(404)->shownText().starts_with("Cave"));
    EXPECT_EQ(static_cast<RowList*>(stage.find("events"))->count(), 2);

    const auto passUntil = [&](int minute) {
        while (g_SubWorldSet.GetGameTime() < minute * 60u * kFramesPerSecond) g_SubWorldSet.MainLoop();
        Frames();
    };
    const auto taken = [] { return g_pCoreShell->GetGameData(GameDataKind::ActivityTimeText{}).values; };
    Node* const button = stage.find("page button 1");
    button->setVisible(true);
    button->setContentSize({20, 20});
    Press(button);
    for (const int minute : {30, 60, 61}) {
        passUntil(minute);
        for (const std::string award : {"award 2", "award 3"}) Tap(stage.find(award)->worldBounds().center());
        EXPECT_EQ(taken(), (std::array{0, minute, minute < 60 ? 0 : 60, 0}));
    }
    window.remove();
}

TEST_F(Activity, TheBattlePanelFitsTheSafeAreaAndStaysInIt) {
    Open(KuiCometoMapVN::createTongKim({}));
    const Node& panel = *stage.find("glass")->parent();
    EXPECT_EQ(stage.find("glass")->opacity(), 140);
    stage.drag({520, 380}, {1030, 580});
    Frames(2);
    EXPECT_EQ(panel.bounds().origin, Vec2(1030 - 750, 575 - 350));

    stage.setScreen({1040, 585}, {{100, 0}, {395, 585}});
    Frames();
    EXPECT_EQ(panel.scaleX(), 0.5f);
    EXPECT_EQ(panel.bounds().left(), 110);
}

TEST_F(Activity, TheBattleReportFollowsTheCoreFiveTimesASecond) {
    folder.AddLoose(Gbk("ui/ui3/即时战报界面.ini"), "[Main]\nLeft_Right=3\n");
    Open(KuiCometoMapVN::createTongKim({}));
    BattleLadder& ladder = ClientPlayer().m_BattleLadder;
    ladder.self = {.battleName = "A long battle name", .sideScores = {7, 9}, .results = {.npcKills = {4, 40}}};
    ladder.rows[1] = {.side = 1, .name = std::string(31, 'W'), .inUse = 1, .results = {.grade = 75, .deaths = 2}};
    Frames(10);
    EXPECT_EQ(stage.textOf("cell 1 3"), "0");
    Frames(3);
    std::string cells;
    for (const char* cell : {"0 2", "0 3", "1 0", "1 2", "1 3", "1 9"})
        cells += stage.textOf(std::string("cell ") + cell) + "|";
    EXPECT_EQ(cells, "||Tống|--|75|2|");
    EXPECT_EQ(Texts("event points"), "0|40|0|0|0|");
    EXPECT_EQ(stage.textOf("Label_Event_KimSide figure"), " 9");
    EXPECT_NE(stage.find("cell 2 3")->color(), stage.find("cell 3 3")->color());

    const Node* const name = stage.find("fighter");
    EXPECT_NEAR(name->bounds().size.width, 150, 0.01);
    Frames(13);
    EXPECT_EQ(stage.find("fighter"), name);
}

TEST_F(Activity, TheLinesOfTheBattleReportAreAsThickFromEndToEnd) {
    constexpr float kPixel = 1040.f / 1920;
    stage.setDisplay({1920, 1080});
    Open(KuiCometoMapVN::createTongKim({}));
    for (const Node* const line : stage.findAll("line"))
        for (const float x : {1.f, 350.f, 709.f}) {
            int lit = 0;
            for (int row = -3; row <= 5; row++)
                lit += stage.pixel(line->toWorld({x, kPixel * (0.5f + row)})) == Color{0, 255, 255};
            EXPECT_EQ(lit, 2) << x;
        }
}

// --- The older windows -----------------------------------------------------------------------------------------------

TEST_F(Activity, TheOlderSystemMenuStepsAsideForTheSettings) {
    AddSprite("spr/ui3/系统/系统2", 120, 190);
    for (const std::string name : {"退出", "帮助", "选项", "离线托管", "返回"}) AddSprite("spr/ui3/系统/系统－" + name);
    AddPicture(folder, "ui/spr/option_style_a.png", 350, 281);
    KuiEscInfo& menu = Open(KuiEscInfo::create([this] { closings++; }));
    Press(menu.menu().child(2));
    Press(menu.menu().child(3));
    ASSERT_FALSE(menu.frame().isShown());
    static_cast<GameWindow*>(menu.children().back())->buttonCallBackFunc();
    EXPECT_EQ(closings, 0);
    Press(menu.menu().child(4));
    EXPECT_EQ(closings, 1);
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(Activity, TheOlderRewardChooserSendsThePicturesNumber) {
    AddSprite("spr/quest/main", 433, 286);
    for (const std::string picture : {"7", "8", "9"}) AddSprite("spr/quest/" + picture);
    Open(Kuilaotou::create("Choose", {7, 8, 9}, [this] { closings++; }));
    Tap({20, 300});
    Press(Open(Kuilaotou::create("Choose", {7, 8, 9}, [this] { closings++; })).menu().child(2));
    EXPECT_EQ(closings, 2);
    EXPECT_EQ(Sent(ClientMessageId::DaTau), Numbers{8});
}

TEST_F(Activity, TheLockScreenSwallowsTouchesUntilAFingerGoesDownOnItsButton) {
    for (const std::string name : {"特殊对话条/输入文字条－确定", "特殊对话条/输入文字条－取消", "买卖/摆摊/托管"})
        AddSprite("spr/ui3/" + name);
    AddPicture(folder, "ui/textbg.png", 150, 20);
    KuiLockscree& cover = Open(KuiLockscree::create([this] { closings++; }));
    EXPECT_EQ(stage.whoGets({700, 400}), &cover);
    Press("hosting");
    EXPECT_EQ(sent.size(), 1u);
    stage.down(stage.find("unlock")->worldBounds().center());
    Frames();
    EXPECT_EQ(closings, 1);
}
