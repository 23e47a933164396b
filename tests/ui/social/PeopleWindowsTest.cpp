// The action menu, the two popups, the friend lists and the party's windows, over the real scene and core.

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/EditBox.h"
#include "game/GameLink.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/Allocations.h"
#include "tests/core/FriendlyServer.h"
#include "tests/game/GameRig.h"
#include "ui/WindowPorts.h"
#include "ui/common/RowList.h"
#include "ui/social/ActionList.h"
#include "ui/social/ActionMenuLayout.h"
#include "ui/social/KuiSelPKStateVN.h"
#include "ui/social/KuiSelPlayerChatFunVN.h"
#include "ui/social/KuiTeamInfo.h"
#include "ui/social/RelationLists.h"

#include <gtest/gtest.h>

using namespace engine;
using enum WorldWindowTag;
using practice::Get;
using practice::Message;
using Texts = std::vector<std::string>;

namespace {

constexpr uint32_t kOwn = 10001, kBob = 10002, kCat = 10003;
// The requests must carry exactly these bytes, while the windows show "Linh Đan", with a space for
// \xD9. Comparing both forms catches a name that was sent back as it is shown.
const std::string kBobName = "Linh\xD9" + Tcvn3("Đan");  // as it travels; by chance these bytes are valid UTF-8

struct People : testing::Test {
    // Handed to the rig's constructor, so the files are in the folder before the game starts. It
    // is static because the fixture's members do not exist yet at that point.
    static void AddFiles(GameFolder& folder) {
        const auto add = [&](const std::string& name, int width, int height, int frames = 2) {
            // Some paths hold Chinese folder names, so names are turned into GBK and lower case
            // before they become keys in the folder.
            folder.AddLoose(g_StrLower(Gbk(name + ".spr")), TestSprite{width, height, {}, frames}.Bytes());
        };
        for (const std::string name :
             {"interaction/button_a", "btn/btn_pk_0", "btn/btn_pk_2", "selname/chat", "selname/friend",
              "selname/blacklist", "selname/searchname", "friend/btn_haohuu", "friend/btn_cuunhan", "friend/btn_soden",
              "common/btn_del_1", "common/btn_close_2"})
            add("ui/" + name, 60, 20);
        for (const std::string name : {"close", "invite", "kick", "appoint", "refesh", "leave", "team"})
            add("ui/team/btn_" + name, 36, 18, 3);
        add("ui/friend/friendbg", 130, 390);
        add("ui/team/teambox", 340, 260);
        add("spr/ui4/主界面/组队预览/background", 120, 28);
        add("spr/ui4/主界面/组队预览/blood", 90, 3);
        for (const std::string icon : {"chat", "team"})
            AddPicture(folder, "ui/interaction/icon_" + icon + ".png", 8, 8);
        FillSocialPort();
    }
    ~People() override { g_SocialWindows = {}; }

    void Tap(const test::Target& target) {
        stage.tap(target);
        rig.Frames(2);
    }
    Vec2 At(std::string_view name) const { return stage.find(name)->worldBounds().center(); }
    std::string Input() const { return world.chat().bar().input().text(); }

    // --- The card ---
    void OpenCard() { world.openers().OpenSelNpcDialog(bob); }
    // The card is opened anew each time, so a test may change the player or Bob and call this
    // again to get the entries for the new state.
    void Unfold() {
        OpenCard();
        rig.Tap(At("target card"));
    }
    // The entries' node exists while the menu is folded and is merely hidden, so its presence
    // alone says nothing.
    bool IsUnfolded() const { return stage.find("actions")->isVisible(); }
    Texts Entries() {
        Unfold();
        Texts captions;
        for (const Node* entry : stage.find("actions")->children()) captions.push_back(entry->name());
        return captions;
    }

    // --- Lists ---
    RowList& List(std::string_view name) const { return *static_cast<RowList*>(stage.find(name)); }
    Texts Rows(std::string_view name) const {
        Texts texts;
        for (int row = 0; row < List(name).count(); row++) {
            // A button either has its own caption node or is itself the text, depending on the
            // list, so both forms are read.
            const Node* const button = List(name).row(row)->child("TextButton");
            texts.push_back((button->child("caption") ? button->child("caption") : button)->shownText());
        }
        return texts;
    }
    void TapRow(std::string_view list, int row) { rig.Tap(List(list).row(row)->worldBounds().center()); }

    // --- The party ---
    static Message PartySays(int kind, size_t size) { return Message({105}, size).Put<uint8_t>(3, kind); }
    // The founding and the leaving of the player himself, Leaves(kOwn), are what starts and ends a
    // party here. A request alone changes nothing until such an answer comes.
    void FoundParty() { rig.Receive(PartySays(4, 8).Put(4, 7)); }
    // The size 41 is the name's offset 9 plus a field of 32 bytes.
    void Joins(uint32_t id, const std::string& name) { rig.Receive(PartySays(8, 41).Put(5, id).Text(9, name)); }
    void Leaves(uint32_t id) { rig.Receive(PartySays(9, 8).Put(4, id)); }
    using Asked = std::vector<std::pair<int, uint32_t>>;
    // Kinds of party request, found in byte 3 of protocol 83. The id of the player meant follows
    // at byte 4 and is 0 for kCreate and kLeave, which concern nobody else.
    enum { kCreate = 2, kLeave = 6, kKick = 7, kAppoint = 8, kInvite = 10 };
    Asked TakeAsked() {
        Asked asked;
        for (const auto& request : rig.Wire(83)) asked.emplace_back(request[3], Get<uint32_t>(request, 4));
        // Forgetting makes each call report just what was asked since the one before.
        rig.Forget();
        return asked;
    }
    // Unlike TakeAsked this leaves the record alone, so names from earlier taps of the same test
    // are still in the result.
    Texts FriendRequests(int kind) const {
        Texts names;
        for (const auto& request : rig.Wire(252))
            if (request[4] == kind) names.push_back(practice::GetText(request, 6, 32));
        return names;
    }

    // The order matters: the server needs the rig's folder, the world comes from Play, and Bob can
    // only be met in a running world. bob is his index in Npc, not his id.
    GameRig rig{AddFiles};
    const FriendlyServer server{rig.folder};
    test::Stage& stage = rig.stage;
    KgameWorldVN& world = rig.Play();
    const int bob = rig.Meet(ServerSays::OtherPlayer(kBob, kBobName));
};

}  // namespace

// --- The action menu -------------------------------------------------------------------------------------------------

TEST(ActionMenuLayout, GrowsByRowsAndStaysOnTheScreen) {
    const Rect wide{{}, {1040, 585}}, low{{10, 20}, {300, 200}};
    EXPECT_EQ(ActionMenuLayout::Unfolded(wide, 8).frame, (Size{218, 194}));
    EXPECT_EQ(ActionMenuLayout::Unfolded(wide, 1).frame, (Size{218, 107}));
    EXPECT_NEAR(ActionMenuLayout::Folded(wide).origin.y, 585 - 140 - 68 * 0.7, 0.01);

    // The screen ends at 310 on the right and 20 at the bottom. Ten entries are too tall for it,
    // so the menu is scaled until 128 high, with its right side at 302 and its lower side at 28.
    // It grows downwards from a head of 68, hence the term 68 - height.
    const auto [frame, scale, origin] = ActionMenuLayout::Unfolded(low, 10);
    EXPECT_NEAR(frame.height * scale, 128, 0.01);
    EXPECT_NEAR(origin.x + frame.width * scale, low.right() - 8, 0.01);
    EXPECT_NEAR(origin.y + (68 - frame.height) * scale, low.bottom() + 8, 0.01);
}

TEST_F(People, TheCardFollowsItsPlayerAndGoesWithHim) {
    // The life bar is 50 / 200 = 0.25. A maximum of -1 must give an empty bar and not a negative
    // width.
    Npc[bob].m_nLevel = 12, Npc[bob].m_nCurLife = 50, Npc[bob].m_nCurLifeMax = 200, Npc[bob].m_nCurManaMax = -1;
    OpenCard();
    const Node& card = *stage.find("target card");
    EXPECT_EQ(card.child("name")->shownText(), "Linh Đan");
    EXPECT_EQ(card.child("level")->shownText(), "Cấp 12");
    EXPECT_EQ(stage.find("life bar")->scaleX(), 0.25f);
    EXPECT_EQ(stage.find("mana bar")->scaleX(), 0);
    // More life than the maximum is written out as it came, but the bar stops at 1.
    Npc[bob].m_nCurLife = 900;
    rig.Frames();
    EXPECT_EQ(card.child("life")->shownText(), "900/200");
    EXPECT_EQ(stage.find("life bar")->scaleX(), 1);

    rig.Receive(Message(ServerSays::Answer::RemoveNpc).Put(1, kBob));
    // The newcomer gets Bob's freed index. The card has to notice that another player is there, or
    // it would go on with Cat's figures.
    ASSERT_EQ(rig.Meet(ServerSays::OtherPlayer(kCat, std::string(63, 'W'))), bob);
    rig.Frames();
    EXPECT_FALSE(world.windows().IsOpen(PlayerSelect)) << "another one has his place";
    OpenCard();
    EXPECT_LE(stage.find("target card")->child("name")->bounds().size.width, 80.01f);

    world.openers().OpenSelNpcDialog(rig.Meet({.row = 1, .kind = 3}));
    rig.Frames();
    EXPECT_FALSE(world.windows().IsOpen(PlayerSelect)) << "a person to talk to";
}

TEST_F(People, TheEntriesDependOnDistancePartyGuildAndTrade) {
    EXPECT_EQ(Entries(), (Texts{"Tán gẫu", "Hảo hữu", "Tổ đội", "Theo sau", "Tin tức", "Cừu sát", "Sổ đen"}));
    EXPECT_TRUE(stage.find("Tán gẫu")->child("icon"));

    KPlayer& player = ClientPlayer();
    // As a plain member of a party the player cannot invite to it, so "Tổ đội" goes. His guild
    // rank brings "Mời vào bang", and Bob's open trade brings "Giao dịch".
    player.m_Team.m_bInTeam = player.m_Tong.m_bInTong = true;
    player.m_Team.m_Figure = TeamFigure::Member;
    OwnNpc()->m_nTongFigure = TongFigure::Manager;
    Npc[bob].SetMenuState(MenuState::TradeOpen);
    EXPECT_EQ(Entries(),
              (Texts{"Tán gẫu", "Hảo hữu", "Theo sau", "Tin tức", "Mời vào bang", "Cừu sát", "Giao dịch", "Sổ đen"}));
    EXPECT_FALSE(stage.find("Mời vào bang")->child("icon")) << "no room";

    Npc[bob].m_szTongDisplay = "Lotus";
    Npc[bob].m_nTongFigure = TongFigure::Master;
    EXPECT_EQ(Entries().size(), 7u) << "both have a guild";
    // With Bob a guild master and the player in no guild, the offer turns round: he may now apply,
    // in the place where the invitation stood.
    player.m_Tong.m_bInTong = false;
    EXPECT_EQ(Entries()[4], "Xin vào bang");
    player.m_Team.m_bInTeam = false;
    OwnNpc()->m_nLevel = 200, OwnNpc()->m_cCurrentCamp = NpcCamp::Free;
    rig.Tap(At("Xin vào bang"));
    EXPECT_EQ(rig.Wire(253).size(), 1u);

    // This one stands far off, which leaves two entries of the menu.
    world.openers().OpenSelNpcDialog(rig.Meet(ServerSays::OtherPlayer(kCat, "Far", 5376, 10752 + 1024)));
    rig.Tap(At("target card"));
    EXPECT_EQ(stage.find("actions")->children().size(), 2u);
}

TEST_F(People, OnlyACleanTapOfTheFirstFingerChoosesAnEntry) {
    rig.Frames(10);
    const size_t objects = stage.objects();
    Unfold();
    const Vec2 entry = At("Hảo hữu");
    stage.down(entry);
    // A finger that strays by 19 and comes back no longer counts as a tap, and neither does a
    // cancelled touch.
    stage.move(entry + Vec2{19, 0});
    stage.move(entry);
    stage.up();
    stage.down(entry);
    stage.cancel();
    rig.Tap(At("Sổ đen"));
    EXPECT_TRUE(IsUnfolded() && rig.wire.empty());

    stage.down(entry);
    // While the first finger rests on "Hảo hữu", a second one taps another entry and then the open
    // ground. Neither may choose or fold anything; lifting the first finger still chooses its own
    // entry.
    for (const Vec2 second : {At("Tin tức"), Vec2{400, 300}}) stage.down(second, 2), stage.up(2);
    stage.up();
    rig.Frames();
    EXPECT_EQ(FriendRequests(0), Texts{kBobName});
    EXPECT_TRUE(rig.Wire(120).empty());
    EXPECT_FALSE(IsUnfolded());

    for (const bool byCross : {true, false}) {
        rig.Tap(At("target card"));
        ASSERT_TRUE(IsUnfolded());
        rig.Tap(byCross ? At("fold") : Vec2{400, 300});
        ASSERT_FALSE(IsUnfolded());
    }
    // With the menu folded, a tap outside closes the whole card; while it was unfolded the same
    // tap only folded it.
    rig.Tap({400, 300});
    EXPECT_FALSE(world.windows().IsOpen(PlayerSelect));
    rig.Frames();
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(People, ItInvitesAsThePartyWindowDoes) {
    const auto invite = [&] {
        rig.Forget();
        Unfold();
        rig.Tap(At("Tổ đội"));
        return rig.SystemMessages();
    };
    const Texts sent{SystemText(FormatText(strCoreInfo["MSG_TEAM_SEND_INVITE"], PlayerNameInText(kBobName)))};
    EXPECT_EQ(invite(), sent);
    // There is no party yet, so one is asked for first and the invitation waits. The player is
    // told at once that it was sent, and Bob's id goes out when the founding is confirmed.
    EXPECT_EQ(TakeAsked(), (Asked{{kCreate, 0}}));
    FoundParty();
    EXPECT_EQ(TakeAsked(), (Asked{{kInvite, kBob}}));
    EXPECT_EQ(invite(), sent);
    EXPECT_EQ(TakeAsked(), (Asked{{kInvite, kBob}}));
    // A party that is closed to newcomers answers with its own message and sends no invitation.
    rig.Receive(PartySays(6, 5));
    EXPECT_EQ(invite(), Texts{SystemText(strCoreInfo["MSG_TEAM_CLOSE"])});
    EXPECT_EQ(TakeAsked(), Asked{});
}

// --- The popups ------------------------------------------------------------------------------------------------------

TEST_F(People, ThePkSwitchAsksOnlyForAnotherModeAndLetsOutsideTouchesThrough) {
    const auto open = [&] { world.add(KuiSelPKStateVN::create({600, 300}), 55, "popup"); };
    for (const std::string button : {"btn_pk_0", "btn_pk_2"}) {  // the picture of the third is missing
        open();
        Tap(button);
        EXPECT_FALSE(stage.find("popup"));
    }
    // Both taps closed the popup, but mode 0 is the one already set, so a single request for mode
    // 2 went out.
    EXPECT_EQ(rig.Wire(118), (std::vector<CoreRig::Bytes>{{118, 2}}));

    open();
    const MapPoint start = OwnNpc()->GetMpsPos();
    // Inside comes first because the outside tap closes the popup. That tap also reaches the world
    // and makes the player walk, so his x changes within the 20 frames.
    for (const bool inside : {true, false}) {
        rig.Tap(inside ? Vec2{685, 375} : Vec2{700, 250});
        rig.Frames(20);
        EXPECT_EQ(stage.find("popup") != nullptr, inside);
        EXPECT_EQ(OwnNpc()->GetMpsPos().x == start.x, inside);
    }
}

TEST_F(People, TheNamePopupWhispersAndAsksForFriendship) {
    const auto choose = [&](const std::string& name, const std::string& button) {
        world.add(KuiSelPlayerChatFunVN::create(name, {600, 300}), 55, "popup");
        // The button is looked up inside the popup itself and not by name over the whole stage.
        Tap(stage.find("popup")->children()[0]->children()[0]->child(button));
        EXPECT_FALSE(stage.find("popup"));
    };
    choose(kBobName, "chat");
    // An empty name must leave the input as the tap before had filled it.
    choose("", "chat");
    for (const std::string idle : {"blacklist", "searchname"}) choose("Cat", idle);
    EXPECT_EQ(Input(), "/Linh Đan : ");
    EXPECT_TRUE(rig.wire.empty());
    // 31 letters are the longest name that leaves room for an end mark in the field of 32 bytes.
    choose(std::string(31, 'x'), "friend");
    EXPECT_EQ(FriendRequests(0), Texts{std::string(31, 'x')});

    const Rect& visible = screen().visible;
    // Opened 5 from the upper right corner, the popup would stick out. It is pushed back until its
    // button touches both edges.
    world.add(KuiSelPlayerChatFunVN::create("Cat", {visible.right() - 5, visible.top() - 5}), 55, "popup");
    const Rect first = stage.find("popup")->children()[0]->children()[0]->child("chat")->worldBounds();
    EXPECT_NEAR(first.right(), visible.right(), 0.01f);
    EXPECT_NEAR(first.top(), visible.top(), 0.01f);
}

// --- Friends ---------------------------------------------------------------------------------------------------------

TEST_F(People, TheListsKeepOneEntryANameUntilThePlayerLeaves) {
    using Entries = std::vector<RelationInfo>;
    const auto entries = [](FriendListPage page) { return g_RelationLists[page].entries; };
    g_pFriendList->AddList("Friend", "Bo", 0);
    // Bo is known already and keeps his state 0, whereas Al is new and starts with 1.
    g_pFriendList->AddFriend("Bo");
    g_pFriendList->AddFriend("Al");
    // List names must match exactly: "enemy" in small letters and "Other" are ignored, so the page
    // of enemies stays empty.
    for (const char* list : {"BlackList", "enemy", "Other"}) g_pFriendList->AddList(list, "Bo", 0);
    EXPECT_EQ(entries(FriendListPage::Friends), (Entries{{0, "Bo"}, {1, "Al"}}));
    g_pFriendList->AddList("Friend", "Al", 0);
    EXPECT_EQ(entries(FriendListPage::Friends), (Entries{{0, "Bo"}, {0, "Al"}}));
    EXPECT_EQ(entries(FriendListPage::Enemies), Entries{});
    // A state or a removal goes by name through the lists, so Bo changes on the black list as
    // well.
    g_pFriendList->SyncState("Bo", 2);
    EXPECT_EQ(entries(FriendListPage::BlackList), (Entries{{2, "Bo"}}));
    g_pFriendList->EraseFriend("Bo");
    EXPECT_EQ(entries(FriendListPage::BlackList), Entries{});

    world.link()._quitGame(true);
    EXPECT_EQ(entries(FriendListPage::Friends), (Entries{{0, "Al"}})) << "a cut";
    world.link()._quitGame(false);
    EXPECT_EQ(entries(FriendListPage::Friends), Entries{});
}

TEST_F(People, AListTakesTwoThousandNames) {
    const auto& entries = g_RelationLists[FriendListPage::Friends].entries;
    // The 2001st name is refused, so the last entry is number 1999.
    for (int i = 0; i < 2001; i++) g_pFriendList->AddFriend("Friend " + std::to_string(i));
    EXPECT_EQ(entries.back().name, "Friend 1999");
    g_pFriendList->EraseFriend("Friend 7");
    g_pFriendList->AddFriend("Bo");
    // After the removal "Friend 1999" has moved up from 1999 to 1998. The new state must reach him
    // at that place and not Bo, who now follows him.
    g_pFriendList->SyncState("Friend 1999", 5);
    EXPECT_EQ(entries.size(), 2000u);
    EXPECT_EQ(entries[1998], (RelationInfo{5, "Friend 1999"}));
    EXPECT_EQ(entries[1999], (RelationInfo{1, "Bo"}));
}

TEST_F(People, TheFriendWindowShowsPagesAndDeletesByTheBytesThatCame) {
    g_pFriendList->AddList("Enemy", kBobName, 0);
    g_pFriendList->AddFriend("Al");
    world.openers().mFriendCallback();
    EXPECT_EQ(rig.sent, (std::vector<CoreRig::Bytes>{{252, 6, 0, 7, 4, 255, 1}}));
    EXPECT_TRUE(rig.wire.empty());
    // Nobody is chosen, so this request goes out with an empty name, the first one checked below,
    // and Al stays listed.
    Tap("btn_del_1");
    EXPECT_EQ(Rows("relations"), Texts{"Al"});

    Tap("btn_cuunhan");
    EXPECT_EQ(Rows("relations"), Texts{"Linh Đan"});
    EXPECT_EQ(stage.find("TextButton")->child("caption")->color(), (Color{150, 150, 150}));
    const Vec2 row = List("relations").row(0)->worldBounds().center();
    // A drag of 12 counts as scrolling, so the row under the finger is not tapped.
    stage.drag(row, row + Vec2{0, 12});
    rig.Frames(60);
    EXPECT_EQ(Input(), "") << "it only scrolls";
    TapRow("relations", 0);
    EXPECT_EQ(Input(), "/Linh Đan : ");
    // The chosen name outlives the change of page, and the request carries it in the bytes that
    // came.
    Tap("btn_soden");
    Tap("btn_del_1");
    EXPECT_EQ(FriendRequests(3), (Texts{"", kBobName}));
    Tap("close");
    EXPECT_FALSE(world.windows().IsOpen(FriendList));
}

TEST_F(People, TheFriendPageIsBuiltOnceAFrameAndOnlyForItsOwnList) {
    g_pFriendList->AddFriend("Al");
    world.openers().mFriendCallback();
    // The weak reference tells whether the row was rebuilt: a change to the enemies must leave the
    // shown page of friends alive.
    const Weak<Node> row = List("relations").row(0);
    g_pFriendList->AddList("Enemy", "Bo", 1);
    rig.Frames(2);
    EXPECT_TRUE(row);

    const size_t objects = stage.objects();
    for (int i = 0; i < 300; i++) g_pFriendList->AddFriend("Friend " + std::to_string(i));
    // Three hundred changes only mark the page; the rows are made once, in the next frame: Al and
    // 300 more.
    EXPECT_EQ(stage.objects(), objects);
    rig.Frames();
    EXPECT_EQ(List("relations").count(), 301);
}

// --- The party -------------------------------------------------------------------------------------------------------

TEST_F(People, AnInvitationWithoutAPartyWaitsForItsFounding) {
    testing::internal::CaptureStderr();
    world.openers().mTeamCallback();
    EXPECT_EQ(Rows("nearby"), Texts{"Linh Đan"});
    Tap("btn_invite");
    EXPECT_EQ(testing::internal::GetCapturedStderr().find("gb_song"), std::string::npos)
        << "a package need not have it";
    EXPECT_EQ(TakeAsked(), Asked{}) << "nobody is chosen";
    TapRow("nearby", 0);
    Tap("btn_invite");
    EXPECT_EQ(TakeAsked(), (Asked{{kCreate, 0}}));
    FoundParty();
    EXPECT_EQ(TakeAsked(), (Asked{{kInvite, kBob}}));

    Joins(kBob, kBobName);
    EXPECT_EQ(Rows("members"), (Texts{"Ann", "Linh Đan"}));
    EXPECT_EQ(Rows("nearby"), Texts{"Không có ai ở gần "});
    TapRow("members", 1);
    // The window was opened without a party, so these buttons stay without effect even though a
    // member is chosen now.
    for (const std::string button : {"btn_invite", "btn_kick", "btn_leave"}) rig.Tap(At(button));
    EXPECT_EQ(TakeAsked(), Asked{}) << "the buttons keep their first state";

    EXPECT_TRUE(static_cast<CheckBox*>(stage.find("has party"))->isSelected());
    Tap("has party");
    Leaves(kOwn);
    Tap("has party");
    EXPECT_EQ(TakeAsked(), (Asked{{kLeave, 0}, {kCreate, 0}}));
    EXPECT_EQ(Rows("members"), Texts{});
}

TEST_F(People, TheTickStandsForThePartyThatThePlayerLeads) {
    FoundParty();
    rig.Receive(PartySays(6, 5));  // it takes nobody
    world.openers().mTeamCallback();
    const auto& box = *static_cast<CheckBox*>(stage.find("has party"));
    Tap("has party");
    EXPECT_TRUE(box.isSelected()) << "the server has not ended it";
    Leaves(kOwn);
    EXPECT_FALSE(box.isSelected());
    Tap("has party");
    EXPECT_FALSE(box.isSelected()) << "the server has founded none";
    FoundParty();
    EXPECT_TRUE(box.isSelected());
    EXPECT_EQ(TakeAsked(), (Asked{{kLeave, 0}, {kCreate, 0}}));
}

TEST_F(People, KickAndAppointHitTheChosenMemberOrNobody) {
    FoundParty();
    Joins(kBob, kBobName);
    Joins(kCat, "Cat");
    Joins(kCat + 1, "Dan");
    world.openers().mTeamCallback();
    // Row 2 is Cat, after Ann and Bob. When Bob leaves she moves to row 1, and the choice must
    // follow her by id. Once she has left too, kicking must hit nobody, not Dan in her place.
    TapRow("members", 2);
    Leaves(kBob);
    Tap("btn_appoint");
    Tap("btn_kick");
    Leaves(kCat);
    Tap("btn_kick");
    EXPECT_EQ(TakeAsked(), (Asked{{kAppoint, kCat}, {kKick, kCat}}));

    const Rect frame = stage.find("frame")->worldBounds();
    // The first drag begins 30 beside the frame and must not move it; the second grips it near its
    // upper left corner and shifts it by 20.
    stage.drag({frame.right() + 30, frame.top() - 10}, {frame.right() + 60, frame.top() - 10});
    stage.drag({frame.left() + 10, frame.top() - 10}, {frame.left() + 30, frame.top() - 10});
    rig.Frames();
    EXPECT_NEAR(stage.find("frame")->worldBounds().left(), frame.left() + 20, 0.01) << "only its frame drags it";
}

TEST_F(People, ThePreviewShowsBarsOfThoseInSightAndOpensTheirCards) {
    FoundParty();
    Joins(kBob, kBobName);
    const auto rows = stage.find("party preview")->children();
    ASSERT_EQ(std::ranges::count_if(rows, &Node::isVisible), 2);
    EXPECT_EQ(rows[0]->child("member name")->color(), (Color{255, 255, 0}));
    EXPECT_EQ(rows[1]->child("member name")->shownText(), "Linh Đan");

    const Node& bar = *rows[1]->child("blood");
    // Life above the maximum fills the bar, a maximum of 0 must not lead to a division, and 50 of
    // 200 gives a quarter.
    for (const auto& [life, most, share] : {std::tuple{300, 200, 1.f}, {0, 0, 0.f}, {50, 200, 0.25f}}) {
        Npc[bob].m_nCurLife = life, Npc[bob].m_nCurLifeMax = most;
        rig.Frames();
        EXPECT_EQ(bar.scaleX(), share) << life;
    }
    // Row 0 is the player himself and row 2 is empty, so neither opens a card. Bob's row comes
    // last because his card stays open afterwards.
    for (const int row : {0, 2, 1}) {
        rig.Tap(rows[row]->worldBounds().center());
        EXPECT_EQ(world.windows().IsOpen(PlayerSelect), row == 1);
    }
    rig.Receive(Message(ServerSays::Answer::RemoveNpc).Put(1, kBob));
    rig.Frames();
    // Bob is out of sight but still in the party, so his bar keeps the last known share.
    EXPECT_EQ(bar.scaleX(), 0.25f);
    Leaves(kOwn);
    EXPECT_FALSE(stage.find("party preview"));
}

TEST_F(People, AFrameInWhichNothingChangedMakesNothing) {
    FoundParty();
    Joins(kBob, kBobName);
    g_pFriendList->AddFriend("Al");
    world.openers().mFriendCallback();
    world.openers().mTeamCallback();
    Unfold();
    // Two frames take up the changes made above. Recording is then switched off, and just the
    // three windows' own updates are measured, not a whole frame of the rig.
    rig.Frames(2);
    rig.recording = false;
    const auto frame = [&] {
        for (const auto tag : {PlayerSelect, TopControl, FriendList}) world.child(int(tag))->update(16ms);
    };
    EXPECT_EQ(AllocationsIn(frame), 0u);
}
