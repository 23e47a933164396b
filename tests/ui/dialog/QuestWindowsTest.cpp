#include "base/text/EncodedText.h"
#include "core/item/ClientItemMove.h"
#include "core/player/ScriptDialog.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/TextRuns.h"
#include "ui/dialog/KuiGiveVN.h"
#include "ui/dialog/KuiTalkDialog.h"
#include "ui/dialog/KuiTaskInfoVN.h"
#include "ui/dialog/KuiTaskRewardVN.h"
#include "ui/dialog/Kuitasktrace.h"
#include "ui/item/KuiEffect.h"
#include "ui/item/KuiItemdescVN.h"

using namespace engine;

namespace {

struct QuestWindows : ItemWindowTest {
    QuestWindows() {
        AddSprite("spr/ui3/talk2", 460, 260);
        AddSprite("spr/ui3/表情/03", 24, 24);
        AddSprite("spr/datau/main", 10, 10);
        AddSprite("spr/datau/close", 40, 20);
        AddSprite("spr/datau/ring", 30, 30);
        AddSprite("ui/task/tasklistbox", 540, 290);
        AddSprite("ui/spr/banggiao", 214, 367);
        g_DialogWindows.give = KuiGiveVN::create;
    }
    ~QuestWindows() override { g_DialogWindows = {}; }

    void AddSprite(const std::string& name, int width, int height) {
        rig.folder.AddLoose(g_StrLower(Gbk(name + ".spr")), TestSprite{width, height}.Bytes());
    }
    void AddPng(const std::string& name, int width, int height) {
        const Image image{width, height, Bytes(4 * width * height, 255)};
        rig.folder.AddLoose(g_StrLower(Gbk(name)), asText(writePng(image)));
    }
    template <class Window>
    Window& Open(Window* window) {
        if (!window) throw std::runtime_error("no window");
        world.add(window, 100);
        rig.Frames();
        rig.Forget();
        return *window;
    }
    ListView& List(std::string_view name) const { return dynamic_cast<ListView&>(*stage.find(name)); }
    std::string Kinds(const RichText& text) const {
        std::string kinds;
        for (const RichText::Element& element : text.elements())
            kinds += element.kind == RichText::Element::Kind::NewLine ? "/" : "[" + element.nodes[0]->shownText() + "]";
        return kinds;
    }

    int closed = 0;
    const OnClose onClose = [this] { closed++; };
};

constexpr uint8_t kAnswer = 95, kGift = 137;

}  // namespace

// --- Rewards and talks -----------------------------------------------------------------------------------------------

TEST_F(QuestWindows, ARewardShowsItsPictureElseAWordAndIsAnsweredAfterTheClose) {
    rig.folder.AddLoose("ui/picturelist.ini", "[Picture]\n12=\\spr\\datau\\ring.spr\n");
    const struct {
        std::string answer, name, word;  // no word: a picture
    } cases[] = {{"a/12", "a", ""},
                 {"a/\\spr\\gone\\ring.spr", "a", ""},
                 {"a/13", "a", "a"},
                 {"nothing", "", "1"},
                 {"a/..\\..\\root\\spr\\item\\test.spr", "a", "a"}};
    for (const auto& [answer, name, word] : cases) {
        auto& window = Open(KuiTaskRewardVN::create({EncodedText("Pick"), {answer, "b/", "c/"}}, onClose));
        const auto& button = dynamic_cast<MenuItem&>(*window.menu().children()[0]);
        EXPECT_EQ(button.name(), name);
        EXPECT_EQ(button.normal()->shownText(), word) << answer;
        Tap("close");
        EXPECT_TRUE(rig.Wire(kAnswer).empty());
    }
    EXPECT_FALSE(KuiTaskRewardVN::create({EncodedText("Pick"), {"a", "b"}}, onClose));

    g_bUISelLastSelCount = 3;
    g_bUISelIntelActiveWithServer = true;
    Open(KuiTaskRewardVN::create({TEncodeText("Pick <color=red>one<color>"), {"a/", "b/", "c/"}},
                                 [&] { EXPECT_TRUE(rig.Wire(kAnswer).empty()); }));
    EXPECT_EQ(stage.textOf("reward question"), "Pick one");
    Tap("c");
    ASSERT_EQ(rig.Wire(kAnswer).size(), 1u);
    EXPECT_EQ(rig.Wire(kAnswer)[0][1], 2);
}

TEST_F(QuestWindows, OnlyALastPageThatAsksIsAnsweredAfterTheClose) {
    g_bUISpeakActiveWithServer = true;
    AddSprite("out", 24, 24);
    for (const bool lastAsks : {false, true}) {
        const KUiInformationParam pages[] = {
            {TEncodeText("<color=red>a<color><pic=0>b<enter>c(:3)(:9)(:0|out)d(:e"), true}, {{}, lastAsks}};
        const size_t objects = stage.objects();
        const auto& window = Open(KuiTalkDialog::create(pages, [&] { closed += rig.Wire(kAnswer).empty(); }));
        EXPECT_EQ(Kinds(*window.frame().child<TextRuns>("page")), "[ab]/[c][][d(:e ]");
        Tap(Vec2{5, 5});
        EXPECT_EQ(stage.textOf("page"), "");
        Tap(Vec2{5, 5});
        EXPECT_EQ(std::exchange(closed, 0), 1);
        EXPECT_EQ(rig.Wire(kAnswer).size(), size_t{lastAsks});
        EXPECT_EQ(stage.objects(), objects);
    }
}

TEST_F(QuestWindows, ARunBreaksAtWordsAndLineEnds) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"ab\tc", "[ab ][c]"}, {"a\r\nb\rc\n", "[a]/[b]/[c]/"}, {"abcdefghijk", "[abcde][fghij][k]"}};
    for (const auto& [run, elements] : cases) {
        auto* const text = RichText::create(32);
        ZqTalkRichText::Push(*text, run, 14, {}, 32);
        EXPECT_EQ(Kinds(*text), elements);
    }
}

// --- The log and the tracker -----------------------------------------------------------------------------------------

TEST_F(QuestWindows, CategoriesUnfoldOneByOneAndFoldTogether) {
    for (const std::string look : {"1", "2"}) AddPng("ui/common/bg_btn_" + look + ".png", 9, 9);
    EXPECT_EQ(Open(KuiTaskInfoVN::create(onClose)).frame().child<ListView>("quests")->count(), 0) << "no list file";
    stage.find("quests")->parent()->parent()->remove();

    rig.folder.AddLoose("ui/uitasklist_vn.ini",
                        "[0]\nName=A\nCount=1\n[1]\nName=a\nTaskId=1\n[2]\nName=Empty\n"
                        "[3]\nName=B\nCount=2000000000\n[4]\nName=b\nTaskId=2\n");
    auto& log = Open(KuiTaskInfoVN::create(onClose));
    const Vec2 category = List("quests").row(0)->worldBounds().center();
    stage.drag(category, category + Vec2{0, 12});
    rig.Frames(60);
    EXPECT_EQ(List("quests").count(), 3) << "it only scrolls";
    const std::pair<int, std::string_view> taps[] = {
        {2, "A Empty B b "}, {0, "A a Empty B b "}, {0, "A Empty B "}, {0, "A a Empty B "}, {2, "A Empty B "}};
    for (const auto& [row, expected] : taps) {
        log.addmsgInfo(EncodedText("old"), 0, 0);
        Tap(List("quests").row(row));
        std::string names;
        for (int i = 0; i < List("quests").count(); i++)
            names += List("quests").row(i)->child("caption")->shownText() + " ";
        EXPECT_EQ(names, expected);
        EXPECT_EQ(List("quest details").count(), 0);
    }
}

TEST_F(QuestWindows, TheQuestsOfTheLastOfManyCategoriesComeIntoView) {
    for (const std::string look : {"1", "2"}) AddPng("ui/common/bg_btn_" + look + ".png", 9, 9);
    std::string index;
    for (int category = 0; category < 12; category++) index += "[" + std::to_string(category) + "]\nCount=2\n";
    rig.folder.AddLoose("ui/uitasklist_vn.ini", index + "[12]\nTaskId=1\n[13]\nTaskId=2\n");
    Open(KuiTaskInfoVN::create(onClose));
    Tap(List("quests").row(11));
    for (const int quest : {12, 13}) Tap(List("quests").row(quest));  // fails where something else would get it
}

TEST_F(QuestWindows, ALineWalksOnlyWithATargetThatCameBeforeOrAfterIt) {
    struct Walker : AssistantPort {
        bool HasPathGrid() const override { return ++asked, false; }
        mutable int asked = 0;
    };
    const auto& walker = rig.Plug<Walker>(g_pAssistant);
    auto& log = Open(KuiTaskInfoVN::create(onClose));
    const int here = ServerSays::Own{}.map;
    const struct {
        int hasTarget, key;
        bool walks;
    } lines[] = {{1, 1, true}, {1, 2, true}, {0, 1, false}, {1, 3, false}, {1, 4, false}, {1, 600, false}};
    log.addmsgBtnInfo({.key = 1, .mapId = here});
    for (const auto& line : lines) log.addmsgInfo(TEncodeText("a<color=red>b<color>c"), line.hasTarget, line.key);
    log.addmsgBtnInfo({.key = 2, .mapId = here});
    log.addmsgBtnInfo({.key = 3, .mapId = 0});
    EXPECT_EQ(stage.textOf("quest line"), "abc");
    const Vec2 line = List("quest details").row(0)->worldBounds().center();
    stage.drag(line, line + Vec2{0, 12});
    rig.Frames(60);
    EXPECT_EQ(walker.asked, 0) << "it only scrolls";
    for (int row = 0; const auto& line : lines) {
        walker.asked = 0;
        Tap(List("quest details").row(row++)->worldBounds().center());
        EXPECT_EQ(walker.asked > 0, line.walks) << row;
    }
    log.addmsgBtnInfo({.key = 600, .mapId = here});
    EXPECT_TRUE(stage.find(int(WorldWindowTag::MessageBox)));
}

TEST_F(QuestWindows, TheTrackerKeepsEightyColouredLinesAndTellsOfTracedValues) {
    AddPng("ui/main/任务追踪底板_1.png", 200, 120);
    auto& tracker = Open(Kuitasktrace::create(onClose));
    for (int line = 0; line < 80; line++) tracker.addmsgIntolist(EncodedText(std::to_string(line)), 0, 0);
    tracker.addmsgIntolist(TEncodeText("a<color=red>b(:3)(:9)<color>c(:"), 0, 0);
    ListView& lines = List("tracked lines");
    ASSERT_EQ(lines.count(), 80);
    EXPECT_EQ(lines.row(0)->shownText(), "1 ");
    const auto& pieces = dynamic_cast<RichText&>(*lines.row(79)).elements();
    ASSERT_EQ(pieces.size(), 4u);
    EXPECT_EQ(pieces[1].color, (Color{255, 0, 0}));
    EXPECT_EQ(pieces[2].kind, RichText::Element::Kind::Picture);
    EXPECT_EQ(pieces[3].text, "c(: ");

    tracker.openTaskNoTrace({{1, 2, 3}, 9});
    tracker.openTaskNoTrace({{3, 4, 5}, 7});
    tracker.upTaskdata(6);
    tracker.upTaskdata(3);
    EXPECT_TRUE(Said("--updata--:7 3"));
    tracker.closeTaskNoTrace(7);
    EXPECT_EQ(tracker.checkTaskNo(3), 9);
}

// --- Giving ----------------------------------------------------------------------------------------------------------

namespace {

struct Giving : QuestWindows {
    void Ask() { world.openers().openGive({.prompt = "Give <color=red>all<color>", .title = Tcvn3("Đổi Xu")}, 1); }
    KuiGiveVN* Window() const { return dynamic_cast<KuiGiveVN*>(world.windows().Find(WorldWindowTag::Give)); }
    Node* InBox(int item) const { return Window()->frame().child(ItemView::KeyOf(Item[item])); }
    void PutIn(int item) {
        g_pCoreShell->OperationRequest(OperationKind::LockItem{{{{UiObjKind::Item, item}}}, room_give});
    }
    int FreeCells() const { return list.GetFreePositionCount(1, 1, room_give); }

    /// Answers the item's id.
    uint32_t AskToDiscard() {
        const uint32_t id = server.Give(kToken, 1, {ItemPlace::Hand});
        world.openers().openGive({.confirmFunction = kHandDiscardConfirmKey}, 1);
        return id;
    }
};

}  // namespace

TEST_F(Giving, AnItemThatGoesLeavesTheBoxAndItsSuccessorIsNotHandedIn) {
    const int gone = Give(kPotions, {0, 0}), kept = Give(kArmor, {2, 1});
    Ask();
    EXPECT_EQ(stage.textOf("give title"), "Đổi Xu");
    EXPECT_EQ(stage.textOf("give prompt"), "Give all");
    for (const int item : {gone, kept, kept}) PutIn(item);
    EXPECT_EQ(FreeCells(), 24 - 7) << "put in twice, it has moved";
    for (const auto& message : server.bag.Take(Item[gone].m_ID)) rig.Receive(message);
    ASSERT_EQ(Give(kManaPotions, {5, 5}), gone);
    rig.Frames();
    EXPECT_EQ(FreeCells(), 24 - 6);

    Tap("btn_confirm_small");
    EXPECT_EQ(rig.Wire(kGift), (std::vector<CoreRig::Bytes>{{kGift, 15, 0, 0, 0, 0, 0, 1, 0, 0, 0, 3, 2, 1, 2, 0}}));
    EXPECT_FALSE(Window());
}

TEST_F(Giving, ASecondTapWithin35FramesTakesBackAndANewRequestReturnsTheRest) {
    const int potions = Give(kPotions, {0, 0}), armor = Give(kArmor, {2, 1});
    Ask();
    for (const int item : {potions, armor}) PutIn(item);
    world.windows().Close({WorldWindowTag::Inventory});
    const Vec2 place = InBox(potions)->worldBounds().center();
    for (const int frames : {1, 36, 35}) {
        rig.Step(frames);
        Window()->touchBegan({.point = place});
        EXPECT_EQ(Window()->IsDialogOpen(kItemTooltipTag), frames != 35) << frames;
        Window()->CloseDialog(kItemTooltipTag);
    }
    EXPECT_FALSE(InBox(potions) || list.getLock(potions));
    EXPECT_EQ(FreeCells(), 24 - 6);

    rig.Forget();
    Ask();
    EXPECT_FALSE(InBox(armor) || list.getLock(armor));
    EXPECT_TRUE(rig.Wire(kAnswer).empty());
}

TEST_F(Giving, HoweverItEndsNothingStaysLocked) {
    const int armor = Give(kArmor, {2, 1});
    const auto tint = [&] {
        const Node& bag = *world.windows().Find(WorldWindowTag::Inventory)->child("frame");
        return bag.child<KuiEffect>(ItemView::KeyOf(Item[armor]) + "_color")->getDialogColor();
    };
    const std::pair<std::string_view, std::function<void()>> endings[] = {
        {"handed in, not taken", [&] { Tap("btn_confirm_small"); }},
        {"cancelled", [&] { Tap("btn_cancel_small"); }},
        {"removed", [&] { world.windows().Close({WorldWindowTag::Give}); }}};
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        Ask();
        const Color free = tint();
        PutIn(armor);
        ASSERT_NE(tint(), free);
        end();
        EXPECT_FALSE(Window() || list.getLock(armor));
        EXPECT_EQ(FreeCells(), 24);
        EXPECT_EQ(tint(), free);
    }
}

TEST_F(Giving, RewardLogAndGiveDialogLeaveNoObjectBehind) {
    for (const std::string look : {"1", "2"}) AddPng("ui/common/bg_btn_" + look + ".png", 9, 9);
    AddSprite("ui/common/btn_close_1", 18, 18);
    rig.folder.AddLoose("ui/uitasklist_vn.ini", "[0]\nName=A\nCount=1\n[1]\nName=a\nTaskId=1\n");
    const int armor = Give(kArmor, {0, 0});
    const struct {
        std::function<void()> open;
        std::string closeButton;
    } windows[] = {{[&] {
                        Open(KuiTaskRewardVN::create({EncodedText("Pick"), {"a/ring.spr", "b/", "c/"}}, onClose));
                    },
                    "b"},
                   {[&] {
                        auto& log = Open(KuiTaskInfoVN::create(onClose));
                        Tap(List("quests").row(0));
                        log.addmsgInfo(EncodedText("a(:3)"), 1, 1);
                    },
                    "close"},
                   {[&] {
                        Ask();
                        PutIn(armor);
                        world.windows().Close({WorldWindowTag::Inventory});
                    },
                    "btn_confirm_small"}};
    for (const auto& [open, closeButton] : windows) {
        const auto objectsAfterAVisit = [&] {
            open();
            rig.Frames();
            Tap(closeButton);
            return stage.objects();
        };
        const size_t objects = objectsAfterAVisit();  // the first one fills the caches of pictures
        EXPECT_EQ(objectsAfterAVisit(), objects) << closeButton;
    }
}

TEST_F(Giving, ANoticeIsFittedIntoTheBoxOrRefused) {
    const int armor = Give(kArmor, {0, 0});
    Ask();
    Window()->UpdateGiveItem({{UiObjKind::Item, armor}, 3, 9, 8, 0}, true);
    EXPECT_EQ(InBox(armor)->position(), (Vec2{23 + 86, 367 - 191 - 29 - 43}));  // 6 x 3 cells from (0, 1)
    Window()->UpdateGiveItem({{UiObjKind::Item, 1024}}, true);
    EXPECT_TRUE(stage.find(int(WorldWindowTag::MessageBox)));
}

TEST_F(Giving, OnlyTheItemThatWasAskedAboutIsDiscarded) {
    world.openers().openGive({.confirmFunction = kHandDiscardConfirmKey}, 1);
    EXPECT_FALSE(Window()) << "an empty hand";

    const uint32_t first = AskToDiscard();
    ASSERT_TRUE(Window() && InBox(list.Hand()));
    for (const auto& message : server.bag.Take(first)) rig.Receive(message);
    const uint32_t second = server.Give(kToken, 1, {ItemPlace::Hand});
    rig.Forget();
    Tap("btn_confirm_small");
    EXPECT_TRUE(Window() && Said("Vat pham tren tay da thay doi. Khong the huy."));
    Tap("btn_cancel_small");
    EXPECT_TRUE(!Window() && rig.Wire(kAnswer).empty());
    EXPECT_EQ(FreeCells(), 24);

    world.openers().openGive({.confirmFunction = kHandDiscardConfirmKey}, 1);
    Tap("btn_confirm_small");
    server.Settle();
    EXPECT_FALSE(Window() || server.bag.Find(second) || list.Hand());
}
