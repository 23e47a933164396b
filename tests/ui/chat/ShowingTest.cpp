// Rows and their taps, the picker, news and bubbles.

#include "base/common/KTimer.h"
#include "base/text/EncodedText.h"
#include "base/text/PlayerName.h"
#include "core/item/KItemSet.h"
#include "core/records/DialogRecords.h"
#include "engine/widget/EditBox.h"
#include "game/chat/ChatBar.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/text/BitmapTextNode.h"
#include "tests/core/Allocations.h"
#include "tests/ui/chat/ChatRig.h"
#include "ui/chat/ChannelLine.h"
#include "ui/chat/ChatRowTouchHandler.h"
#include "ui/chat/Emoticon.h"
#include "ui/chat/KuiFlyDialog.h"
#include "ui/chat/KuiTopchat.h"
#include "ui/item/ChatItemLink.h"

#include <gtest/gtest.h>
#include <map>
#include <random>
#include <set>

using namespace std::literals;
using namespace TestItems;
using engine::Color;
using engine::ListView;
using engine::Node;
using engine::Vec2;
using enum ChatRig::Channel;

namespace {

struct Showing : testing::Test {
    Showing() { rig.ActivateAll(); }

    std::map<std::string, ListView*> Lists() const {
        using Tab = ChatListTag;
        using Page = ChatWindowPage;
        return {{"list", &rig.ChatList()},
                {"tab:all", &rig.Tab()},
                {"tab:private", &rig.Tab(Tab::Private)},
                {"tab:team", &rig.Tab(Tab::Team)},
                {"tab:tong", &rig.Tab(Tab::Tong)},
                {"tab:other", &rig.Tab(Tab::Other)},
                {"all", &rig.Page(Page::All)},
                {"near", &rig.Page(Page::Near)},
                {"world", &rig.Page(Page::World)},
                {"city", &rig.Page(Page::City)},
                {"team", &rig.Page(Page::Team)},
                {"private", &rig.Page(Page::Private)},
                {"tong", &rig.Page(Page::Tong)},
                {"faction", &rig.Page(Page::Faction)},
                {"notify", &rig.Page(Page::Notify)}};
    }

    Node& LastText() const { return ChatRig::LastText(rig.Tab()); }
    /// The first part of the last row that shows this.
    Node* Run(std::string_view text) const {
        for (Node* const run : LastText().children())
            if (run->shownText().find(text) != std::string::npos) return run;
        return nullptr;
    }
    void Tap(const Node& node) { rig.Tap(node.worldBounds().center()); }
    std::string Input() const { return rig.chat.bar().input().text(); }

    static std::string LinkTo(const ItemRecipe& recipe, GenerationKind kind = GenerationKind::Ordinary) {
        const int index = ItemSet.AddServerItem(kind, recipe);
        const std::string link = ChatItemLink(Item[index]);
        ItemSet.Remove(index);
        return link;
    }

    ChatRig rig;
    engine::test::Stage& stage = rig.stage;
};

}  // namespace

// --- Rows ------------------------------------------------------------------------------------------------------------

TEST_F(Showing, EachLineReachesExactlyItsLists) {
    const auto on = [&](uint32_t channel, const std::string& sender = "Bob") {
        return [=, this] { rig.Hear(channel, sender, "hi"); };
    };
    const struct {
        std::function<void()> arrive;
        std::string lists;
        std::string shown;  // in the first tab
        Color color;
    } cases[] = {
        {on(kNear), "all list near tab:all", "Bob:hi", {255, 255, 255}},
        {on(kParty), "all list tab:all team", "Bob:hi", {64, 190, 255}},
        {on(kWorld), "all list tab:all world", "Bob:hi", {146, 255, 143}},
        {on(kFaction), "all faction list tab:all", "Bob:hi", {255, 244, 0}},
        {on(kGuild), "all list tab:all tong", "Bob:hi", {255, 244, 0}},
        {on(kCity), "all city list tab:all", "Bob:hi", {169, 255, 224}},
        {on(kSystem, PlayerNameToWire("Lan Anh")), "all list tab:all", "Lan Anh:hi", {255, 255, 0}},
        {on(kWorld, Tcvn3("Cáo thị")), "all list notify tab:all", "Cáo thịhi", {255, 0, 0}},
        {[&] { rig.Receive(practice::ChannelLine(kWorld, "K_MESSAGE_SYSTEM_ANNOUCE_HEAD", "hi", 77)); },
         "all list tab:all world",
         "Loan tinhi",
         {146, 255, 143}},
        {on(kNoChannelId), "tab:all", "Hệ thốnghi", {255, 0, 0}},
        {[&] {
             rig.chat.list().addmsg({kAnnouncer, "hi", 4});
         },
         "list tab:all",
         "Loan tinhi",
         {255, 0, 0}},
        {[&] { rig.Receive(practice::WhisperLine("Bob", "hi")); },
         "list private tab:all tab:private",
         "Bob:hi",
         {255, 226, 168}},
        {[&] { g_pChat->OnSendSomeoneMessage("Vân", "hi"); },
         "list private tab:all tab:private",
         "gửi Vân:hi",
         {255, 190, 70}},
        {on(999), "", "gửi Vân:hi", {255, 190, 70}},
    };
    for (const auto& [arrive, lists, shown, color] : cases) {
        std::map<std::string, int> before;
        for (const auto& [name, list] : Lists()) before[name] = list->count();
        arrive();
        std::string reached;
        for (const auto& [name, list] : Lists())
            for (int i = before[name]; i < list->count(); i++) reached += (reached.empty() ? "" : " ") + name;
        EXPECT_EQ(reached, lists);
        EXPECT_EQ(LastText().shownText(), shown) << lists;
        EXPECT_EQ(LastText().children().back()->color(), color) << lists;
    }
    EXPECT_EQ(ChatRig::LastText(rig.Page(ChatWindowPage::Private)).shownText(), "gửi Vân:hi");
}

TEST_F(Showing, APlayerNamedAsTheSystemSpeaksAsAnyOther) {
    using Lines = std::map<std::string, std::string>;
    const auto speakOn = [&](uint32_t channel) {
        return [=, this](const std::string& name) { rig.Receive(practice::ChannelLine(channel, name, "hi", 77)); };
    };
    const std::function<void(const std::string&)> roads[] = {
        speakOn(kWorld), speakOn(kGuild), speakOn(kSystem),
        [&](const std::string& name) { rig.Receive(practice::WhisperLine(name, "hi")); }};
    const auto lastLines = [&] {
        Lines last;
        for (const auto& [name, list] : Lists())
            if (list->count() > 0) last[name] = ChatRig::LastText(*list).shownText();
        return last;
    };
    for (const auto& speak : roads) {
        speak("Bob");
        const Lines expected = lastLines();
        for (const std::string name : {"Hệ thống", "Cáo thị", "Loan tin"}) {
            speak(Tcvn3(name));
            Lines lines = lastLines();
            for (auto& [list, line] : lines)
                if (const size_t at = line.find(name); at != line.npos) line.replace(at, name.size(), "Bob");
            EXPECT_EQ(lines, expected) << &speak - roads;
        }
        speak("Bob");
    }
    constexpr ChannelResource kOfOtherData{7};
    EXPECT_EQ(ChannelLine::Of(kOfOtherData, {Tcvn3("Hệ thống"), false}).head, Tcvn3("Hệ thống: "));
}

TEST_F(Showing, ALongLineBreaksBetweenWordsAndKeepsItsColoursAndEmoticons) {
    std::string words;
    for (int i = 0; i < 15; i++) words += "seventeen ";
    rig.Hear(kNear, "Bob", TEncodeText("<c=red>" + words + "<pic=0>still<c> <pic=77>(: end").bytes());
    EXPECT_EQ(LastText().shownText(), "Bob:" + words + "still (: end");
    EXPECT_EQ(Run("still")->color(), (Color{255, 0, 0}));
    EXPECT_EQ(Run("end")->color(), Color{});
    EXPECT_TRUE(LastText().child("emoticon"));
    EXPECT_TRUE(Run("seventeen")->shownText().ends_with("seventeen "));

    rig.Hear(kNear, std::string(32, 'N'), std::string(255, 'w'));
    for (ListView* const list : {&rig.Tab(), &rig.ChatList(), &rig.Page(ChatWindowPage::Near)})
        for (const Node* const run : ChatRig::LastText(*list).children())
            EXPECT_LE(run->bounds().right(), list->contentSize().width);
}

TEST_F(Showing, NoLineOfAPlayerPassesForSeveral) {
    std::string breaks;
    for (int i = 0; i < 60; i++) breaks += i % 2 ? "<enter>" : "\n";
    const std::string speech = "ok" + breaks + "<c=red>" + breaks + "[Hệ thống] hi<c>";
    const EncodedText encoded = TEncodeText(Tcvn3(speech));
    rig.Hear(kNear, "Bob", encoded.bytes());
    rig.Receive(practice::WhisperLine("Ann", encoded.bytes()));
    const engine::Ref<KuiTopchat> bubble = KuiTopchat::create(encoded, "Bob", {0, 100});
    std::vector<const Node*> texts{bubble->child("bubble")->children()[0]};
    for (const char* list : {"list", "tab:all", "tab:private", "near", "private"})
        texts.push_back(&ChatRig::LastText(*Lists()[list]));
    for (const Node* const text : texts) {
        EXPECT_TRUE(text->shownText().ends_with("ok\n\n\n\n [Hệ thống] hi")) << text->shownText();
        const Node &first = *text->children().front(), &last = *text->children().back();
        EXPECT_GT(last.bounds().left(), first.bounds().left() + 10);
    }

    rig.Hear(kNoChannelId, "", TEncodeText("1<enter>2<enter>3<enter>4<enter>5<enter>6").bytes());
    EXPECT_TRUE(LastText().shownText().ends_with("1\n2\n3\n4\n5\n6"));
}

TEST_F(Showing, AnEmoticonMovesByTheClockAndComesFromItsFolderOnly) {
    rig.Hear(kNear, "Bob", "(:3)");
    const auto* const emoticon = LastText().child<Emoticon>("emoticon");
    std::set<const engine::Texture*> frames;
    for (int i = 0; i < 5; i++) {
        stage.step(100ms);
        frames.insert(emoticon->texture());
    }
    EXPECT_EQ(frames.size(), 3u);

    rig.Hear(kNear, "Bob", "(:../secret)(:..\\secret)(:\\spr\\ui3\\secret)(:0|\\spr\\ui3\\secret.spr)");
    EXPECT_FALSE(LastText().child("emoticon"));
}

TEST_F(Showing, ATapBeginsAWhisperUnlessTheFingerLeft) {
    for (const char* name : {"Bob",
                             "Lan\xD9"
                             "Anh"})
        rig.Receive(practice::WhisperLine(name, "psst"));
    rig.Hear(kSystem, "Keeper", "closing");
    const Node &first = *rig.Tab().row(0), &second = *rig.Tab().row(1);
    Tap(*rig.Tab().row(2));
    const Vec2 point = first.worldBounds().center();
    stage.down(point);
    stage.move(point + Vec2{600, 0});
    stage.move(point);
    stage.up();
    rig.Frames();
    EXPECT_EQ(Input(), "");

    Tap(first);
    Tap(second);
    EXPECT_EQ(Input(), "/Lan Anh : ");
    EXPECT_FALSE(first.child(ChatRowHighlightTag)->isVisible());
    EXPECT_TRUE(second.child(ChatRowHighlightTag)->isVisible());
}

// --- Links -----------------------------------------------------------------------------------------------------------

TEST_F(Showing, ALinkNamesTheItemThatWasLinked) {
    using enum GenerationKind;
    ItemRecipe blue = kSword;
    blue.magicLevels = {{3, 3}};
    const struct {
        ItemRecipe recipe;
        GenerationKind kind;
        int color;
    } cases[] = {{kArmor, Ordinary, 1},         {blue, Ordinary, 4},   {kGoldHelm, Gold, 5},
                 {kPlatinumSword, Platinum, 5}, {kToken, Ordinary, 1}, {kManaPotion, Ordinary, 1},
                 {kFirework, Ordinary, 1},      {kLetter, Ordinary, 1}};
    for (const auto& [recipe, kind, color] : cases) {
        const KItem& owned = Item[ItemSet.AddServerItem(kind, recipe)];
        const LinkedText linked = BuildChatItemLink("a" + ChatItemLink(owned) + "b");
        ASSERT_TRUE(linked.item) << owned.m_Name;
        EXPECT_EQ(linked.text, "a<c=" + std::to_string(linked.item->color()) + ">" + owned.m_Name + " <c>b");
        EXPECT_TRUE(!owned.IsEquipment() || linked.item->color() == color) << owned.m_Name;
    }

    const std::string rest = ",0,1,0,4,0,0,0,0,0,0,0,0,0,0,0,0,0,0";
    EXPECT_TRUE(BuildChatItemLink("<item=0,0,0,0,0" + rest + ",0,>").item);
    for (const std::string& text :
         {"<item=0,0,0,0,0" + rest + ">", "<item=0,,0,0,0" + rest + ",0>", "<item=0,0,0,16,-1" + rest + ",0>",
          "<item=0,0,0,2,0" + rest + ",0>", "<item=0,0,0,0,0" + rest + ",0", "<item=>"s})
        EXPECT_EQ(BuildChatItemLink(text).text, text);
}

TEST_F(Showing, ALinkedPieceHasTheFiguresOfItsOwners) {
    using enum GenerationKind;
    for (auto [recipe, kind] :
         {std::pair{kBlade, Ordinary}, {kBlade, Purple}, {kGoldSword, Gold}, {kPlatinumSword, Platinum}}) {
        SCOPED_TRACE(int(kind));
        recipe.magicLevels = {{1, 2, 3, 4, 5, 6}};
        recipe.series = 2;
        recipe.luck = 7;
        recipe.seed = 0x9ABCDEF1;
        KItem& owned = Item[ItemSet.AddServerItem(kind, recipe)];
        owned.m_Durability = 9;
        const LinkedText linked = BuildChatItemLink(ChatItemLink(owned));
        ASSERT_TRUE(linked.item);

        const KItem& shown = Item[ItemSet.FindFreeItemSet()];
        linked.item->OpenTooltip();
        EXPECT_EQ(shown.m_Name, owned.m_Name);
        EXPECT_EQ(shown.m_Series, owned.m_Series);
        EXPECT_EQ(shown.m_Durability, owned.m_Durability);
        EXPECT_EQ(shown.m_MagicLevels, owned.m_MagicLevels);
        EXPECT_EQ(shown.m_BaseAttribs, owned.m_BaseAttribs);
        EXPECT_EQ(shown.m_MagicAttribs, owned.m_MagicAttribs);
    }
}

TEST_F(Showing, ALinkedItemHasARecordOnlyWhileItsTooltipIsOpen) {
    const int records = ItemSet.GetCount();
    rig.Hear(kNear, "Bob", "look " + LinkTo(kGoldSword, GenerationKind::Gold));
    EXPECT_EQ(ItemSet.GetCount(), records);
    rig.Frames();
    const size_t objects = stage.objects();

    Tap(*LastText().children().back());
    EXPECT_TRUE(stage.find("tooltip"));
    EXPECT_EQ(ItemSet.GetCount(), records + 1);
    EXPECT_EQ(Input(), "");
    rig.Tap({1000, 300});
    rig.Frames(2);
    EXPECT_FALSE(stage.find("tooltip"));
    EXPECT_EQ(ItemSet.GetCount(), records);
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(Showing, HostileLinesAreOnlyShown) {
    std::mt19937 random(15);
    const auto pick = [&](const auto& among) { return among[random() % std::size(among)]; };
    const std::string pieces[] = {"%s%n",        "\n\n\n\n", "(:3)(:1)", "(:",     "(:../secret)", "<c=",
                                  "<c=99>",      "<c>",      "<item=",   "\2\xFF", "\6",           "\7\xFF\xFF",
                                  "<pic=65535>", "<br",      "\0"s,      "word ",  LinkTo(kRing)};
    const char* const numbers[] = {"0",  "0",  "1",          "2",           "4",
                                   "-1", "10", "2147483647", "-2147483648", "99999999999999999999"};
    const int kinds[] = {0, 0, 16, 32, 64, 48, 1, 4, 5, 6, 7, 8, 15};
    const auto line = [&] {
        std::string text;
        if (random() % 3 == 0) {
            text = "<item=0,0,0," + std::to_string(pick(kinds));
            for (int i = 4; i < 24; i++)
                text += ","s + (i == 8 ? "4" : numbers[random() % (i < 7 ? 2 + random() % 9 : 10)]);
            return text + ">";
        }
        const std::string same = pick(pieces);
        for (int style = random() % 3, count = random() % 40; count > 0; count--)
            text += style == 0 ? same : style == 1 ? pick(pieces) : std::string(1, char(random()));
        return text;
    };

    const int records = ItemSet.GetCount();
    int tooltips = 0;
    size_t objectsWhenFull = 0;
    stage.setPainting(false);
    for (int i = 0; i < 2400; i++) {
        const std::string sender = i % 5 ? "Bob" : line(), text = line();
        if (i % 8 == 0)
            rig.Receive(practice::WhisperLine(sender, text));
        else
            rig.Hear(pick(std::array{kNear, kWorld, kGuild, kSystem}), sender, text);
        if (i % 4 != 1) continue;
        const auto parts = LastText().children();
        Tap(parts.empty() ? LastText() : *parts.back());
        if (stage.find("tooltip")) {
            tooltips++;
            rig.Tap({1035, 5});
            rig.Frames(2);
        }
        if (i < 1200) objectsWhenFull = stage.objects();
    }
    EXPECT_GT(tooltips, 10);
    EXPECT_EQ(ItemSet.GetCount(), records);
    EXPECT_EQ(rig.Tab().count(), 1000);
    EXPECT_EQ(rig.ChatList().count(), 1000);
    EXPECT_EQ(rig.Page(ChatWindowPage::World).count(), 50);
    EXPECT_LT(stage.objects(), objectsWhenFull * 5 / 4);
    EXPECT_TRUE(rig.Wire(251).empty());
}

// --- The chat window and the picker ----------------------------------------------------------------------------------

TEST_F(Showing, TheWindowTurnsItsPagesOffersContactsAndOnlyHides) {
    rig.world.openers().playerfunCallbackMain();
    for (const char* name : {"Ann", "Bob"}) rig.Hear(kWorld, name, "hi");
    rig.Receive(practice::WhisperLine("Bob", "psst"));
    stage.tap("CHAT_CHANNEL_WORLD");
    rig.Frames();
    EXPECT_EQ(rig.chat.channelTitle(), "CH_WORLD");
    const ListView& page = rig.Page(ChatWindowPage::World);
    EXPECT_TRUE(page.isShown());
    EXPECT_FALSE(rig.Page(ChatWindowPage::All).isShown());

    const auto pressLong = [&](int row) {
        stage.down(page.row(row)->worldBounds().center());
        stage.step(300ms, 3);
        stage.up();
        rig.Frames();
        return stage.find("chat window")->child(1001);
    };
    EXPECT_FALSE(pressLong(0));  // the own name
    EXPECT_TRUE(pressLong(1));
    EXPECT_EQ(stage.textOf("chat window input"), "/Ann : ");

    stage.tap("btn_new");
    rig.Frames();
    EXPECT_EQ(page.count(), 0);
    EXPECT_EQ(rig.Page(ChatWindowPage::Private).count(), 1);
    stage.tap("btn_close_3");
    rig.Frames();
    EXPECT_FALSE(page.isShown());
    EXPECT_EQ(rig.pad().GetChannelCount(), 7);
}

TEST_F(Showing, ThePickedEmoticonIsTheOneThatArrives) {
    rig.Frames();
    const size_t objects = stage.objects();
    const Vec2 button = stage.find("chat face")->worldBounds().center();
    for (const Vec2 closing : {button, Vec2{1000, 300}}) {
        rig.Tap(button);
        ASSERT_TRUE(stage.find("emoticons"));
        rig.Tap(stage.find("emoticons")->toWorld({closing == button ? 12.f : 38.f, 12}));
        rig.Tap(closing);
        EXPECT_FALSE(stage.find("emoticons"));
    }
    EXPECT_EQ(Input(), "(:00)(:01)");
    rig.Frames();
    EXPECT_LE(stage.objects(), objects + 2);  // the typed text

    rig.Hear(kNear, "Ann", g_pChat->EncodeUtf8(Input(), kLongestOnChannel));
    const auto parts = LastText().children();
    EXPECT_EQ(parts[parts.size() - 2]->contentSize().width, 24);
    EXPECT_EQ(parts.back()->contentSize().width, 25);
}

TEST(ChatWithoutFiles, WarnsAndBearsAHugeListOfEmoticons) {
    ChatRig rig([](GameFolder& folder) {
        folder.AddLoose("ui/ui3/uiplayerfunvn.ini", "PACK, but damaged");
        folder.AddLoose(Gbk("ui/表情大全.ini"), "[List]\nCount=2000000000\n");
    });
    EXPECT_TRUE(rig.pad().channels().resources().empty());
    rig.chat.bar().onMainChatFaceClicked();
    EXPECT_EQ(rig.stage.find("emoticons")->children().size(), 1000u);
}

TEST(ChatWithoutFiles, NamesWhomAnOwnWhisperWentTo) {
    for (const std::string text : {"", "G_MESSAGE_SYSTEM_SELF_CHAT\tthì thầm\r\n"}) {
        ChatRig rig([&](GameFolder& folder) {
            folder.AddLoose("update10/stringtable_core.txt", Tcvn3("key\tvalue\r\n" + text));
        });
        g_pChat->OnSendSomeoneMessage("Vân", "hi");
        EXPECT_EQ(ChatRig::LastText(rig.Tab()).shownText(), "Vân:hi");
        EXPECT_EQ(ChatRig::LastText(rig.ChatList()).shownText(), "Vânhi");
    }
}

// --- News and bubbles ------------------------------------------------------------------------------------------------

TEST_F(Showing, NewsRunOnceEachTheNewestFirst) {
    rig.Frames();
    const size_t objects = stage.objects();
    const auto tell = [&](const EncodedText& text) { rig.world.openers().OpenFlyNewsDialog(NewsBar::B, {0, text}); };
    tell(FilterTextColor(TEncodeText("<c=red>one<c>(:1)!")));
    rig.Frames();
    tell(EncodedText(Tcvn3("hai nữa")));
    tell(EncodedText("three"));
    auto& bar = dynamic_cast<KuiFlyDialog&>(*rig.world.windows().Find(WorldWindowTag::FlyNewsB));
    bar.AddMessage({1, EncodedText("over")}, 0, IR_GetCurrentTime());
    bar.AddMessage({2, EncodedText("of no kind")});
    EXPECT_TRUE(stage.find("emoticon"));
    EXPECT_EQ(AllocationsIn([&] {
                  bar.update(16ms);
                  rig.chat.SendQueued();
              }),
              0u);

    std::vector<std::string> shown;
    int halfSeconds = 0;
    for (; stage.find("news") && halfSeconds < 100; halfSeconds++, stage.step(500ms))
        if (shown.empty() || shown.back() != stage.textOf("news")) shown.push_back(stage.textOf("news"));
    EXPECT_EQ(shown, (std::vector<std::string>{"one!", "three", "hai nữa"}));
    EXPECT_NEAR(halfSeconds, 49, 3);  // (400 + width) / 56 seconds each
    EXPECT_FALSE(rig.world.windows().IsOpen(WorldWindowTag::FlyNewsB));
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(Showing, ABubbleGrowsWithItsSpeechAndRestsWhileThatStays) {
    const EncodedText speech = TEncodeText("<c=red>Hel<c=green>lo <pic=2> there<c>");
    const engine::Ref<KuiTopchat> bubble = KuiTopchat::create(speech, "<color=red>Bob", {0, 100});
    const Node &picture = *bubble->child("bubble"), &text = *picture.children()[0];
    EXPECT_EQ(text.shownText(), "Bob:Hello  there");
    EXPECT_TRUE(text.child("emoticon"));
    EXPECT_EQ(AllocationsIn([&] { g_pChat->ShowBubble(*bubble, speech, "Bob", {0, 100}); }), 0u);

    bubble->Show(EncodedText(std::string(255, 'x')), "Bob");
    bubble->Show(EncodedText(std::string(255, 'X')), "Bob");
    EXPECT_EQ(text.shownText(), "Bob:" + std::string(255, 'x'));
    EXPECT_LE(text.bounds().right(), 200);
    EXPECT_LE(text.bounds().top(), picture.contentSize().height);
    EXPECT_GT(picture.position().y, 200);
}
