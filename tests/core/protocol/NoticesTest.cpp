#include "core/item/KItem.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/FriendListPort.h"
#include "tests/core/protocol/InWorld.h"

using namespace std::string_view_literals;
using CoreDataChangedId::SystemMessage;

namespace {

struct Notices : InWorld {
    Lines Told(uint16_t kind, std::string_view text = {}) {
        Hear(Record(Id::ShowMsg, 5 + text.size()).Put(3, kind).Text(5, text));
        return rig.SystemMessages();
    }
    Lines Told(uint16_t kind, uint32_t number) {
        Hear(Record(Id::ShowMsg, 9).Put(3, kind).Put(5, number));
        return rig.SystemMessages();
    }
    MessageHead Head() const { return Only<SystemMessage>().message.head; }
    static Lines Red(const std::string& text) { return {SystemText("<c=red>" + text + "<c>")}; }
};

struct ChatScene : GameWorldPort {
    Lines heard;
    std::optional<int> width;

    void Note(const std::string& where, const ChatLine& line) {
        heard.push_back(FormatText("%s %s %d: %s%s", where, line.sender, static_cast<int>(line.senderId),
                                   line.text.bytes(), line.accepted ? "" : " (off)"));
    }
    void ChannelMessageArrival(uint32_t id, const ChatLine& line) override { Note(FormatText("#%d", id), line); }
    void LinuxChannelMessageArrival(uint32_t id, const ChatLine& line) override { Note(FormatText("~%d", id), line); }
    void PrivateMessageArrival(std::string_view to, const ChatLine& line) override {
        Note(FormatText("@%s", to), line);
    }
    void addmsgmain(const ChatLine& line, int wide) override { Note(FormatText("main %d", wide), line); }
    std::optional<int> MainChatWidth() const override { return width; }
    void NotifyChannelID(std::string_view key, uint32_t id, int costKind, int kind) override {
        heard.push_back(FormatText("open %s %d %d %d", key, id, costKind, kind));
    }
};

struct Friends : FriendListPort {
    Lines heard;
    void AddFriend(std::string_view name) override { heard.push_back(FormatText("add %s", name)); }
    void EraseFriend(std::string_view name) override { heard.push_back(FormatText("erase %s", name)); }
    void SyncState(std::string_view name, int state) override { heard.push_back(FormatText("%s %d", name, state)); }
    void AddList(std::string_view list, std::string_view name, int state) override {
        heard.push_back(FormatText("%s: %s %d", list, name, state));
    }
};

Message Chat(uint8_t kind, size_t size) { return Record(Id::ExtendChat, size).Put(3, kind); }
constexpr std::string_view kRed = "a\x02\xFF\0\0b"sv;  // as encoded text holds a red letter
Message Friend(uint8_t kind, size_t size) { return Record(Id::ExtendFriend, size).Put<uint8_t>(3, 7).Put(4, kind); }

}  // namespace

TEST_F(Notices, AKindWithoutATextOfItsOwnShowsTheServersInRed) {
    for (uint16_t kind = 7; kind <= 60; kind++) {
        if (kind == 12 || kind == 15) continue;  // they name somebody
        const bool isRed = (kind >= 37 && kind <= 52 && kind != 46) || kind == 55 || kind == 60;
        const Lines lines = Told(kind, "text");
        ASSERT_EQ(lines.size(), 1u) << kind;
        EXPECT_EQ(lines == Red("text"), isRed) << kind;
        EXPECT_NE(lines[0], "") << kind;
    }
    EXPECT_EQ(Told(3), Red(""));
    EXPECT_EQ(Told(55, std::string(300, 'x')), Red(std::string(245, 'x')));
    EXPECT_EQ(Told(44, 0u), Lines{"Vat pham dang bi khoa, khong the di chuyen/giao dich."});
}

TEST_F(Notices, OfTheParty) {
    EXPECT_EQ(Told(1), Lines{});
    EXPECT_EQ(Told(2, kBob), Lines{});
    g_Team.CreateTeam(7, "Cy", 1, 1);
    g_Team.AddMember(kBob, 1, "Bob");
    player.m_Team.m_bInTeam = true;
    EXPECT_EQ(Told(1), Lines{Said("MSG_TEAM_DISMISS_CAPTAIN")});
    player.m_Team.m_Figure = TeamFigure::Member;
    EXPECT_EQ(Told(1), Lines{Said("MSG_TEAM_DISMISS_MEMBER", "Cy")});
    EXPECT_EQ(Head(), MessageHead::Team);

    EXPECT_EQ(Told(0, "Ann"), Lines{Said("MSG_TEAM_BE_KICKEN")});
    EXPECT_EQ(Head(), MessageHead::Team);
    EXPECT_EQ(Told(0, "Anna"), Lines{Said("MSG_TEAM_KICK_ONE", "Anna")});
    EXPECT_EQ(Head(), MessageHead::System);
    EXPECT_EQ(Told(4), Lines{Said("MSG_TEAM_SELF_ADD", "Cy")});
    EXPECT_EQ(Head(), MessageHead::Team);

    EXPECT_EQ(Told(2, kOwn), Lines{Said("MSG_TEAM_LEAVE_SELF_MSG", "Cy")});
    EXPECT_EQ(Told(2, kBob), Lines{Said("MSG_TEAM_LEAVE", "Bob")});
    EXPECT_EQ(Told(2, kNobody), Lines{Said("MSG_TEAM_LEAVE", "Member")});
    EXPECT_EQ(Told(2, "abc"), Lines{});

    const std::string failed = Said("MSG_TEAM_CHANGE_CAPTAIN_FAIL1");
    EXPECT_EQ(Told(5, kBob), (Lines{failed, Said("MSG_TEAM_CHANGE_CAPTAIN_FAIL2", "Bob")}));
    EXPECT_EQ(Told(6, kBob), (Lines{failed, Said("MSG_TEAM_CHANGE_CAPTAIN_FAIL3")}));
    EXPECT_EQ(Told(5, kNobody), Lines{});
}

TEST_F(Notices, OfItemsTradeAndGuild) {
    const std::string name = Item[Own(7, TestItems::kRing)].m_Name;
    player.m_Trade.m_PartnerName = "Cy";
    EXPECT_EQ(Told(9, 250u), Lines{Said("MSG_DEC_MONEY", 250)});
    EXPECT_EQ(Told(11), Lines{Said("MSG_TRADE_DEST_ROOM_FULL", "Cy")});
    EXPECT_EQ(Told(12, kBob), Lines{Said("MSG_TRADE_REFUSE_APPLY", "Bob")});
    EXPECT_EQ(Told(12, kNobody), Lines{});
    EXPECT_EQ(Told(14, 7u), Lines{Said("MSG_ITEM_DAMAGED", name)});
    EXPECT_EQ(Told(14, 8u), Lines{Said("MSG_ITEM_DAMAGED", "")});
    EXPECT_EQ(Told(15, 7u), Lines{Said("MSG_ADD_ITEM", 1, name)});
    EXPECT_EQ(Told(15, 8u), Lines{});
    EXPECT_EQ(Told(26, std::string(40, 'x')), Lines{Said("MSG_DEATH_LOSE_ITEM", std::string(31, 'x'))});
    EXPECT_EQ(Told(27, "%s%n"), Lines{Said("MSG_TONG_REFUSE_ADD", "%s%n")});
    EXPECT_EQ(Told(28), Lines{Said("MSG_TONG_BE_KICKED")});
    EXPECT_EQ(Only<CoreDataChangedId::TongRefresh>().notice.name, "Ann");
}

TEST_F(Notices, AReceiptGoesToTheAssistantAlone) {
    struct Assistant : AssistantPort {
        Numbers receipts;
        void ZqAutoObservePickupReceipt(uint32_t id, int result) override {
            receipts.insert(receipts.end(), {static_cast<int>(id), result});
        }
    };
    const auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    EXPECT_EQ(Told(32766, "\x07\0\0\0\x01"sv), Lines{});
    EXPECT_EQ(Told(32766, "\x08\0\0\0\x01\0"sv), Lines{});
    EXPECT_EQ(assistant.receipts, (Numbers{8, 1}));
}

TEST_F(Notices, ChatReachesTheGameScene) {
    auto& scene = rig.Plug<ChatScene>(g_pGameWorld);
    const auto channel = [](size_t size, int id, uint8_t length) {
        return Chat(33, size).Put(6, 9).Text(10, "Bob").Put(42, id).Put(46, length);
    };
    const auto activation = [](size_t size) {
        return Record(Id::Extend, size).Text(3, "\x04\x22TEAM").Put(37, 6).Put<uint8_t>(41, 1);
    };
    const std::string system = strCoreInfo["G_MESSAGE_SYSTEM_ADVICE_HEAD"];
    const std::pair<Message, std::string> rows[] = {
        {Chat(32, 46).Text(10, "Bob").Text(42, "\x02hi!"), "@Ann Bob 0: hi"},
        {Chat(32, 46).Text(10, "Bob").Text(42, "\x04hi!"), ""},
        {Chat(32, 302).Text(10, "Bob").Put<uint8_t>(42, 200).Text(299, "cut"), "@Ann Bob 0: cut"},
        {Chat(32, 42), ""},
        {channel(49, 1, 2).Text(47, "hi"), "~1 Bob 9: hi"},
        {channel(49, 1, 3), ""},
        {channel(49, -1, 2).Text(47, "hi"), "main 430 " + system + " 9: hi"},
        {channel(53, -1, 6).Text(47, kRed), "main 430 " + system + " 9: " + std::string(kRed)},
        {channel(306, 1, 2).Text(304, "hi"), "#1 Bob 9: hi"},
        {Chat(34, 273).Put<uint8_t>(8, 1).Put(266, 5).Text(270, "\x09hi"), "#5 Ann -1: hi (off)"},
        {Chat(34, 337).Put(266, -1).Text(270, "Bob").Text(334, "\x02hi"), ""},
        {Chat(35, 400), ""},
        {activation(43).Put<uint8_t>(42, 2), "open TEAM 6 1 2"},
        {activation(42), "open TEAM 6 1 0"},
    };
    for (const auto& row : rows) {
        scene.heard.clear();
        rig.Receive(row.first);
        EXPECT_EQ(scene.heard, row.second.empty() ? Lines{} : Lines{row.second}) << &row - rows;
    }
    scene.width = 300;
    Hear(channel(49, -1, 2).Text(47, "hi"));
    EXPECT_EQ(scene.heard.back(), "main 300 " + system + " 9: hi");
}

TEST_F(Notices, ABubbleEndsWithItsMessage) {
    Hear(Chat(47, 13).Put(4, kBob).Put<uint16_t>(8, 500).Text(10, "hey"));
    EXPECT_EQ(bob.m_szChatText.bytes(), "hey");
    Hear(Chat(47, 16).Put(4, kBob).Put<uint16_t>(8, 6).Text(10, kRed));
    EXPECT_EQ(bob.m_szChatText.bytes(), kRed);
    Hear(Chat(47, 310).Put(4, kBob).Put<uint16_t>(8, 300).Text(10, std::string(300, 'x')));
    EXPECT_EQ(bob.m_szChatText.bytes(), std::string(255, 'x'));
}

TEST_F(Notices, FriendshipsAreAskedForAndAnswered) {
    const auto& friends = rig.Plug<Friends>(g_pFriendList);
    Hear(Friend(0, 38).Text(6, "Bob"));
    const auto question = Only<CoreDataChangedId::Question>();
    EXPECT_EQ(std::tuple(question.kind, question.text.bytes(), question.asker),
              std::tuple(QuestionKind::Friendship, Said("MSG_CHAT_GET_FRIEND_APPLY", "Bob"), "Bob"));

    const Lines answers[] = {{Said("MSG_CHAT_ADD_FRIEND_SUCCESS", "Bob")}, {Said("MSG_CHAT_REFUSE_FRIEND", "Bob")}, {}};
    for (uint8_t result = 0; result < 3; result++) {
        Hear(Friend(1, 39).Text(6, "Bob").Put(38, result));
        EXPECT_EQ(rig.SystemMessages(), answers[result]);
    }
    Hear(Friend(1, 38).Text(6, "Cy"));
    Hear(Friend(3, 38).Text(6, "Cy").Put<uint8_t>(3, 8));  // another family
    Hear(Friend(3, 38).Text(6, "Bob"));
    EXPECT_EQ(friends.heard, (Lines{"add Bob", "erase Bob"}));
}

TEST_F(Notices, ListsOfFriendsEndWithTheirLastWholeEntry) {
    auto& friends = rig.Plug<Friends>(g_pFriendList);
    const struct {
        uint8_t kind;
        std::string words;  // from offset 5 on
        Lines heard;
    } rows[] = {
        {5,
         "00 01 'x' 0A 'Friend' 00 02 01 'Bob' 00 02 00 'Cy' 00 01 'Enemy' 00 02 01 'Di' 00 00 02 01 'Ed' 00",
         {"Friend: Bob 1", "Friend: Cy 0", "Enemy: Di 1"}},
        {5, "00 01 'Friend' 00 01 'Enemy' 00 02 01 'Bob' 00 02 01 'Cy'", {"Enemy: Bob 1"}},
        {5, "00 02 'Friend' 00 02 01 'Bob' 00", {}},
        {6, "01 'Bob' 00 'Cy' 00 00 'Di' 00", {"Bob 1", "Cy 1"}},
        {6, "00 'Bob' 00 'Cy'", {"Bob 0"}},
    };
    for (const auto& row : rows) {
        const auto bytes = MessageBytes(row.words);
        friends.heard.clear();
        rig.Receive(Friend(row.kind, 5 + bytes.size()).Text(5, std::string(bytes.begin(), bytes.end())));
        EXPECT_EQ(friends.heard, row.heard) << row.words;
    }
}
