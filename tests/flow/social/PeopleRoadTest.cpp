// Two players: the card and its actions, PK mode and enmity, friends, the party; and the prompt after a death.

#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"
#include "tests/sample/Guest.h"
#include "ui/chat/ChatHeads.h"
#include "ui/social/RelationLists.h"

using namespace sample::MapId;
using engine::Node;
using practice::Message;
using practice::Realm;
using Kind = NotifyMessageKind;

namespace {

// Sets the player in the field beside a second character, whom a Guest plays by sending and
// reading raw messages. The client is worked by taps on named nodes; what the guest receives and
// what the realm has stored serve as the check from the other side.
class PeopleRoad : public PlayRoad {
protected:
    // The byte between the words is added apart from the conversion of the two. On the screen it
    // appears as a blank: the chat bar is expected to show "/Bích Ngọc : ".
    const std::string other = Tcvn3("Bích") + "\xD9" + Tcvn3("Ngọc");
    std::optional<Guest> guest;

    // The order counts: the player has to stand in the field before a free point near him is
    // sought, and the other must be admitted and placed before his guest enters.
    void SetUp() override {
        PlayRoad::SetUp();
        PutAt(Field, "arrival");
        server.Admit(other, !IsWoman(), 2);
        server.Put(other, Field, FreePointNearby(110));
        GuestComes();
    }
    void TearDown() override {
        // Windows that a test may have left open are closed first, while the world is still there.
        g_GameWorld->windows().Close({WorldWindowTag::PlayerSelect, WorldWindowTag::Team, WorldWindowTag::FriendList});
        PlayRoad::TearDown();
    }
    void GuestComes() {
        // emplace ends an earlier guest before it makes the new one, so this also serves for
        // coming back after a cut.
        guest.emplace(server, lockstep, other);
        ASSERT_TRUE(Until([&] { return NpcSet.SearchName(other); }, 1s));
        Pass(0.3s);
    }
    // Looked up anew at every call, because he may have another index after he has left and
    // returned.
    KNpc& Other() const { return Npc[NpcSet.SearchName(other)]; }
    uint32_t OtherId() const { return Other().m_dwServerId; }

    // --- The client's hand ---
    void TapAt(const Node* node) {
        // find may answer null, and this turns a missing node into a failure instead of a crash.
        ASSERT_TRUE(node);
        Tap(node->worldBounds().center());
        Pass(0.3s);
    }
    void TapAt(std::string_view name) { TapAt(stage.find(name)); }
    // The cast is unchecked: the name must belong to a ListView.
    void TapRow(std::string_view list, int row) { TapAt(static_cast<engine::ListView*>(stage.find(list))->row(row)); }
    void Unfold() {
        // While the card is still shown, a second tap on the character is spared. The tap on the
        // card itself follows in both cases.
        if (!stage.find("target card")) TapCharacter(Other());
        TapAt("target card");
    }
    void Choose(std::string_view entry) {
        Unfold();
        TapAt(entry);
    }
    void CloseCard() { g_GameWorld->windows().Close({WorldWindowTag::PlayerSelect}); }
    // Opens the request at the front and checks its kind before answering. When several are
    // waiting, the calls must therefore come in the order of the requests.
    void Answer(Kind kind, std::string_view button) {
        Pass(0.3s);
        TapAt("message");
        EXPECT_EQ(g_GameWorld->requests().GetKind_TalkDialog1(), kind);
        if (kind == Kind::TeamInvite) SavePicture("social-invitation");
        TapAt(button);
    }

    // --- The guest's ---
    /// Since the last call.
    bool GuestHeard(const Message& message) {
        const std::span<const uint8_t> bytes = message;
        // TakePayloads hands over what has come in and leaves nothing for the next call, so asking
        // twice for one message fails the second time. The bytes may lie anywhere in a payload,
        // since several messages can share one.
        return std::ranges::any_of(guest->TakePayloads(),
                                   [&](const auto& payload) { return !std::ranges::search(payload, bytes).empty(); });
    }
    void GuestSays(const Message& request) {
        guest->Send(request);
        Pass(0.3s);
    }
    // The kind is at byte 3 and the id takes bytes 4 to 7, which fills the 8.
    static Message AboutParty(int kind, uint32_t id) { return Message({83}, 8).Put<uint8_t>(3, kind).Put(4, id); }
    void GuestAnswersInvitation(bool accepts) {
        const uint32_t own = Own().m_dwServerId;
        // The invitation ends with the inviter's name from byte 8 on, so its size follows the
        // name: ten letters make 18 bytes.
        EXPECT_TRUE(
            GuestHeard(Message({105}, 8 + character.size()).Put<uint8_t>(3, 12).Put(4, own).Text(8, character)));
        // The answer is one byte longer than AboutParty's messages: the yes or no at byte 4 moves
        // the id to bytes 5 to 8.
        GuestSays(Message({83}, 9).Put<uint8_t>(3, 11).Put(4, accepts).Put(5, own));
    }
    Message AboutFriend(int kind, size_t size = 38) const {
        // The name starts at byte 6 and has 32 bytes up to the size of 38. An answer asks for 39
        // and puts its refusal at byte 38.
        return Message({252}, size).Put<uint8_t>(3, 7).Put<uint8_t>(4, kind).Text(6, character);
    }

    // --- What both sides know ---
    std::vector<uint32_t> Party() {
        std::vector<uint32_t> shown, booked;
        for (const KUiPlayerItem& member : g_Team.GetMemberInfo()) shown.push_back(member.id);
        // Without a party on the server the list stays empty, as it does on the client.
        server.Do(character, [&](Realm&, practice::Player& own) { booked = own.party ? own.party->members : booked; });
        // The order is compared too. The tests rely on it, since the captain comes first.
        EXPECT_EQ(shown, booked);
        // The preview has to be there exactly when the party has members.
        EXPECT_EQ(stage.find("party preview") != nullptr, !shown.empty());
        return shown;
    }
    // A copy, so a list taken earlier does not change with the next message.
    static std::vector<RelationInfo> Listed(FriendListPage page) { return g_RelationLists[page].entries; }
};

using Ids = std::vector<uint32_t>;
using Relations = std::vector<RelationInfo>;

}  // namespace

TEST_P(PeopleRoad, WhispersViewsFollowsAndFightsAnEnmity) {
    Unfold();
    SavePicture("social-card");
    TapAt("Tán gẫu");
    EXPECT_EQ(g_GameWorld->chat().bar().input().text(), "/Bích Ngọc : ");

    Choose("Tin tức");
    EXPECT_TRUE(g_GameWorld->windows().IsOpen(WorldWindowTag::ViewRoleState));
    g_GameWorld->windows().Close({WorldWindowTag::ViewRoleState});

    Own().m_nAttackTarget = 0;  // only the entry is to begin it
    Choose("Theo sau");
    const Point start = Here();
    // The leading colons choose the free function, which takes a character's name; the fixture's
    // own one looks around the player.
    guest->Run(::FreePointNearby(server, other, 350));
    Pass(5s);
    // Two checks, for he must have left his place and also have come near the other, who ran about
    // 350 away.
    EXPECT_FALSE(IsWithin(Here(), start, 50));
    EXPECT_TRUE(IsWithin(Here(), PointOf(Other()), 150));
    CloseCard();

    TapAt("attack_mode");
    SavePicture("social-pk");
    TapAt("btn_pk_1");
    EXPECT_EQ(ClientPlayer().m_PK.GetNormalPKState(), PKState::Fight);
    EXPECT_EQ(Own().m_nPKState, 1);

    const auto isHurtByGuest = [&] {
        // The life is read before the cast, so that a quick hit is not missed.
        const int life = Own().m_nCurLife;
        guest->Cast(sample::SkillId::Fireball, Here());
        return bool(Until([&] { return Own().m_nCurLife < life; }, 2s));
    };
    // The guest has run off, so he is brought back near the player before the enmity is declared.
    server.Put(other, Field, FreePointNearby(110));
    guest->Arrive();
    Own().m_nAttackTarget = 0;
    Pass(1s);
    Choose("Cừu sát");
    CloseCard();
    // A reference, so the waits below see the state change.
    const EnmityState& state = ClientPlayer().m_PK.m_EnmityState;
    ASSERT_EQ(state, EnmityState::CountingDown);
    // The same spell that must hurt once the enmity is open may do nothing during the countdown.
    EXPECT_FALSE(isHurtByGuest());
    ASSERT_TRUE(Until([&] { return state == EnmityState::Open; }, 10s));
    EXPECT_TRUE(isHurtByGuest());
    EXPECT_EQ(Listed(FriendListPage::Enemies), (Relations{{1, other}}));

    // With one point of life left, the first hit kills and so ends the enmity.
    server.Do(other, [](Realm&, practice::Player& player) { player.life = 1; });
    TapCharacter(Other());
    EXPECT_FALSE(stage.find("target card")) << "a tap on an enemy attacks";
    EXPECT_TRUE(Until([&] { return state == EnmityState::None; }));
    EXPECT_TRUE(Until([&] { return Other().IsDead(); }, 1s));
    PutAt(Village, "arrival");
}

TEST_P(PeopleRoad, ALongPressOnALineOfTheChatWindowOffersFriendship) {
    for (int line = 0; line < 5; line++)  // the popup rises from the finger, and needs the room
        server.SendLine(character, "World", other, Tcvn3("Ai kết bạn không?"));
    Pass(0.3s);
    g_GameWorld->openers().playerfunCallbackMain();
    const auto& page = dynamic_cast<engine::ListView&>(*stage.find("chat window")->child(int(ChatWindowPage::All)));
    // The newest line is the last row. The finger stays down for 0.6 s, which makes it a long
    // press.
    stage.down(page.row(page.count() - 1)->child("chat text")->worldBounds().center());
    Pass(0.6s);
    stage.up();
    SavePicture("social-name-popup");
    // Another button is called friend as well, so the popup's own is reached through its
    // neighbour, the blacklist entry.
    TapAt(stage.find("blacklist")->parent()->child("friend"));
    EXPECT_TRUE(GuestHeard(AboutFriend(0)));
    g_GameWorld->chat().ShowPad(false);
}

TEST_P(PeopleRoad, BecomesFriendsAndParts) {
    for (const bool refuses : {true, false}) {
        // In the second round this also shows that the refusal has left no entry.
        EXPECT_EQ(Listed(FriendListPage::Friends), Relations{});
        Choose("Hảo hữu");
        EXPECT_TRUE(GuestHeard(AboutFriend(0)));
        GuestSays(AboutFriend(1, 39).Put(38, refuses));
    }
    EXPECT_EQ(Listed(FriendListPage::Friends), (Relations{{1, other}}));
    CloseCard();

    TapAt("friend");
    TapRow("relations", 0);
    SavePicture("social-friends");
    TapAt("btn_del_1");
    EXPECT_EQ(Listed(FriendListPage::Friends), Relations{});
    EXPECT_TRUE(GuestHeard(AboutFriend(3)));
    TapAt("btn_soden");
    EXPECT_TRUE(stage.shows("Hắc Phong"));
    TapAt("close");

    for (const bool refuses : {true, false}) {
        // Now the guest asks and the player answers; the guest must hear the same 39 bytes that he
        // sent himself above.
        GuestSays(AboutFriend(0));
        Answer(Kind::FriendApply, refuses ? "refuse" : "agree");
        EXPECT_TRUE(GuestHeard(AboutFriend(1, 39).Put(38, refuses)));
        EXPECT_EQ(Listed(FriendListPage::Friends).size(), refuses ? 0u : 1u);
    }
    server.Cut(other);
    Pass(0.3s);
    // A friend who has gone stays listed, and the leading 1 turns into 0.
    EXPECT_EQ(Listed(FriendListPage::Friends), (Relations{{0, other}}));
    GuestComes();
    ASSERT_TRUE(LeaveWorld());
    // Leaving the world empties the client's list, so the entry found after the return has come
    // from the server.
    EXPECT_EQ(Listed(FriendListPage::Friends), Relations{});
    ASSERT_TRUE(EnterAgain());
    Pass(0.5s);
    EXPECT_EQ(Listed(FriendListPage::Friends), (Relations{{1, other}}));
}

TEST_P(PeopleRoad, FormsAPartyFromTheCardAndFromTheWindow) {
    const uint32_t own = Own().m_dwServerId, mate = OtherId();
    GuestSays(AboutParty(2, 0));  // who is alone in his party can join another
    for (const bool accepts : {false, true}) {
        Choose("Tổ đội");
        GuestAnswersInvitation(accepts);
        // The invitation itself founds the party, so after a refusal the player remains in it
        // alone.
        EXPECT_EQ(Party(), accepts ? (Ids{own, mate}) : Ids{own});
    }
    const auto isTold = [&](std::string_view words) {
        return std::ranges::any_of(stage.findAll("chat text"), [&](const Node* line) {
            return line->shownText().find(words) != std::string::npos;
        });
    };
    EXPECT_TRUE(isTold("Đã mời Bích Ngọc") && isTold("Bích Ngọc từ chối"));
    CloseCard();
    server.Do(other, [](Realm&, practice::Player& player) { player.life = player.mostLife / 2; });
    Pass(1.1s);
    // The second bar belongs to the mate, whose life was halved; the second's pause lets the news
    // reach the preview.
    EXPECT_NEAR(stage.findAll("blood")[1]->scaleX(), 0.5, 0.05);

    TapAt("team");
    TapRow("members", 1);
    TapAt("btn_kick");
    EXPECT_EQ(Party(), Ids{own});
    TapAt("btn_leave");
    EXPECT_EQ(Party(), Ids{});

    // Finds the mate's row by counting the players listed before him: with two ahead of him, row 2
    // is tapped. Counting on after the tap does no harm.
    for (int row = 0; const KUiPlayerItem& player : NpcSet.GetAroundPlayerForTeamInvite())
        player.id == mate ? TapRow("nearby", row) : void(row++);
    TapAt("btn_invite");
    GuestAnswersInvitation(true);
    TapRow("members", 1);
    SavePicture("social-party");
    TapAt("btn_appoint");
    TapAt("close");
    PutAt(Village, "arrival");
    Pass(1.5s);
    // The mate is captain now and stands first, and the party has outlasted the player's change of
    // map.
    EXPECT_EQ(Party(), (Ids{mate, own}));
    EXPECT_TRUE(ClientPlayer().m_Team.IsMember());
    GuestSays(AboutParty(7, own));
    EXPECT_EQ(Party(), Ids{});

    // The player has a party of his own, so a refusal must leave him in it and an acceptance must
    // move him into the mate's.
    ClientPlayer().m_Team.ApplyCreate();
    for (const bool accepts : {false, true}) {
        GuestSays(AboutParty(10, own));
        Answer(Kind::TeamInvite, accepts ? "agree" : "refuse");
        EXPECT_EQ(Party(), accepts ? (Ids{mate, own}) : Ids{own});
    }
    server.Cut(other);
    Pass(0.3s);
    EXPECT_EQ(Party(), Ids{}) << "the captain has left";

    // Not GuestComes: the player is in the village and the guest was left in the field, so the
    // wait to see him would fail.
    guest.emplace(server, lockstep, other);
    GuestSays(AboutParty(2, 0));
    GuestSays(AboutParty(10, own));
    // The inviter goes before the answer is given, so the acceptance reaches nobody and the player
    // must be told.
    server.Cut(other);
    Answer(Kind::TeamInvite, "agree");
    EXPECT_TRUE(stage.shows("Người này không trực tuyến."));
}

TEST_P(PeopleRoad, IsVisitedAndFillsAPartyWhosePreviewCoversNoButton) {
    PutAt(Village, "elder");
    TapAt("talk");
    ASSERT_TRUE(Reaches("answer_2"));
    TapAt("answer_2");
    // The visitor's invitation comes before his wish for friendship, and the two are answered in
    // that order.
    Answer(Kind::TeamInvite, "agree");
    Answer(Kind::FriendApply, "agree");
    EXPECT_EQ(Party().size(), 2u);
    EXPECT_EQ(Listed(FriendListPage::Friends).size(), 1u);
    TapAt("team");
    TapAt("btn_leave");
    TapAt("has party");
    TapAt("close");

    for (const bool accepts : {false, true}) {
        server.Visit(character);
        Answer(Kind::TeamApply, accepts ? "agree" : "refuse");
        EXPECT_EQ(Party().size(), accepts ? 2u : 1u);
        // The visitor's other requests would otherwise stand before the next one's application.
        g_GameWorld->requests().Clear();
    }

    server.Crowd(60);
    Pass(1s);
    TapAt("team");
    // The party has two members already, and 2 + 7 would make 9; it must stop at 8.
    for (int invitation = 0; invitation < 7; invitation++) {
        TapRow("nearby", 0);
        TapAt("btn_invite");
    }
    EXPECT_EQ(Party().size(), 8u);
    SavePicture("social-party-full");
    TapAt("close");
    TapAt(stage.findAll("background").back());
    EXPECT_TRUE(stage.find("target card"));
    SavePicture("social-preview");
    CloseCard();

    const engine::Rect preview = stage.find("party preview")->worldBounds();
    for (const std::string_view piece : {"chat history", "chat collapse", "chat handle"})
        EXPECT_FALSE(preview.intersects(stage.find(piece)->worldBounds())) << piece;
    // The members from the crowd go away, and the party must shrink with them.
    server.Crowd(0);
    Pass(1.5s);
    EXPECT_LT(Party().size(), 8u);
    PutAt(Village, "arrival");
}

TEST_P(PeopleRoad, LosesThePromptWhenTheServerRevives) {
    server.Hurt(character, 100'000);
    ASSERT_TRUE(Reaches("return"));
    // Nobody taps the prompt: the server moves him to the village by itself, and the prompt has to
    // vanish with that.
    ASSERT_TRUE(Until([] { return SubWorld.m_nMapId == Village; }));
    Pass(0.5s);
    EXPECT_FALSE(stage.find("return"));
}

INSTANTIATE_TEST_SUITE_P(As, PeopleRoad, testing::Values(0, 1), PlayRoad::SexName);
