#include "base/ClientState.h"
#include "base/text/CoreStrings.h"
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/shell/SystemMessage.h"
#include "engine/widget/EditBox.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatCosts.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/chat/PendingRequests.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "net/BridgePort.h"
#include "tests/game/StandIns.h"

#include <climits>
#include <gtest/gtest.h>
#include <random>

namespace Id = CoreDataChangedId;
using Kind = NotifyMessageKind;
using namespace std::chrono_literals;

static const std::vector<StandInRig::Channel> kChannels = {{"CH_WORLD", 100}, {"CH_NEARBY", 101}, {"CH_GM", 102}};

// --- Sending ---

TEST(ChatSending, WhereATypedLineGoes) {
    StandInRig rig;
    ChatPanel& chat = rig.world().chat();
    const std::string nearby = "pad.CheckChannel(1,1) send(101,", world = "pad.CheckChannel(0,1) send(100,";
    const struct {
        std::string line, told;
        std::string left = "";  // in the input box
        bool keepsLink = false;
        std::vector<StandInRig::Channel> channels = kChannels;
        int current = -1;
    } rows[] = {
        {"", ""},
        {"hi", nearby + "hi)"},
        {.line = "hi", .told = world + "hi)", .current = 0},
        {.line = "hi", .told = world + "hi)", .channels = {kChannels[0]}, .current = 5},
        {"hi", "pad.QueryAllChannel()", "hi", true, {}},
        {.line = "hi", .left = "hi", .channels = {{"CH_NEARBY", kNoChannelId}}},
        {std::string(200, 'a'), nearby + std::string(149, 'a') + ")"},

        {"&CH_WORLD: hi: you", world + "hi: you)"},
        {"&w: hi", world + "hi)"},
        {"&: hi", nearby + "hi)"},
        {"&w: ", "pad.CheckChannel(0,1)"},
        {"&w:hi", "", "&w:hi"},
        {"&nowhere: hi", "pad.QueryAllChannel()", "&nowhere: hi", true},
        {"&CH_GM: help", "", "&CH_GM: help", true},

        {"see <Ring> and <Cap>", nearby + "see <item=1,2> and <Cap>)"},
        {"a <b", nearby + "a <item=1,2>b)"},
        {"<item=9> <Ring>", nearby + "<item=9> <Ring>)"},

        {"/Lan Anh : a <Ring>", "whisper(Lan Anh,a <item=1,2>)", "/Lan Anh : "},
        {"/Ann : hi", "", "/Ann : hi"},
        {"/Bob", "", "/Bob"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.line);
        rig.channels = row.channels;
        chat.setCurrentChannel(row.current);
        chat.bar().input().setText(row.line);
        nlinkItemData = {7, "Ring", "<item=1,2>"};
        rig.stage.tap("chat send");
        rig.Frames();
        EXPECT_EQ(rig.Told(), row.told);
        EXPECT_EQ(chat.bar().input().text(), row.left);
        EXPECT_EQ(nlinkItemData.itemId != 0, row.keepsLink);
    }

    rig.accepts = false;  // nothing is left of it on the wire
    chat.bar().input().setText("hi");
    chat.onsendCallback();
    EXPECT_EQ(chat.bar().input().text(), "hi");
}

TEST(ChatSending, WithoutChatALineStaysInItsBox) {
    GameRig rig;
    ChatPanel& chat = rig.Play().chat();
    for (const char* line : {"hi", "/Bob : hi", "&CH_WORLD: hi"}) {
        chat.bar().input().setText(line);
        chat.onsendCallback();
        EXPECT_EQ(chat.bar().input().text(), line);
    }
    g_pGameWorld->ChannelMessageArrival(2, {"Bob", EncodedText("hi")});
    g_pGameWorld->PrivateMessageArrival("Ann", {"Bob", EncodedText("hi")});
    EXPECT_TRUE(rig.sent.empty());
}

TEST(ChatCosts, ByKind) {
    using enum ChatCost::Lack;
    const struct {
        int kind;
        ChatMeans means;
        ChatCost cost;
    } rows[] = {
        {0, {0, 1, 0, 100}, {}},
        {5, {0, 1, 0, 100}, {}},
        {1, {.money = 9}, {Money, 10}},
        {1, {.money = 10}, {Nothing, 10}},
        {2, {.level = 9}, {.lack = Level, .level = 10}},
        {2, {0, 10, 150, 301}, {.mana = 150}},
        {2, {0, 10, 149, 301}, {.lack = Mana, .mana = 150}},
        {3, {0, 1, 10, 109}, {.mana = 10}},
        {4, {.level = 19}, {.lack = Level, .level = 20}},
        {4, {0, 20, 0, 0}, {}},
        {4, {0, 20, 5, INT_MAX}, {.lack = Mana, .mana = 1717986917}},
    };
    for (const auto& row : rows) EXPECT_EQ(IsHasCost(row.kind, row.means), row.cost) << &row - rows;
}

TEST(ChatSending, TheQueueTellsWhatALineCostsAndDropsWhatCannotBePaid) {
    StandInRig rig;  // level 10, no money, 300 mana
    ChatPanel& chat = rig.world().chat();
    rig.channels = {{"CH_NEARBY", 1, 0}, {"CH_WORLD", 2, 1}, {"CH_CITY", 3, 3}, {"CH_FACTION", 4, 4}};
    for (const uint32_t id : {1, 2, 3, 4}) chat.PostGameMessage(id, 0, "hi");
    rig.Frames(2);
    EXPECT_EQ(rig.Told(),
              "send(1,hi) list.addmsg(Thông báo|Cần 10 lượng để nói trên tần số này.) "
              "send(3,hi) list.addmsg(Thông báo|Lời này tốn 30 điểm nội lực.) "
              "list.addmsg(Thông báo|Cần đạt cấp 20 mới được nói trên tần số này.)");

    chat.PostGameMessage(1, 1, "hi");
    rig.Frames();
    EXPECT_EQ(rig.Told(), "list.addmsg(Thông báo|Ngân lượng không đủ để nói trên tần số này.)");
}

// --- Arriving ---

TEST(ChatArrival, ALineFindsItsChannel) {
    StandInRig rig;
    rig.channels = kChannels;
    const auto filed = [](const std::string& line) {
        return "list.NewChannelMessageArrival(" + line + ") pad.NewChannelMessageArrival(" + line + ")";
    };
    const EncodedText coloured = TEncodeText("<c=red>a<c><pic=4>"), hi("hi");
    const std::string endless(600, 'a');
    const struct {
        uint32_t id;
        ChatLine line;
        std::string told;
    } rows[] = {
        {100, {"Bob", EncodedText("hi[U] you[U]")}, filed("100,Bob,hi you[U]")},
        {100, {"Bob", coloured}, filed("100,Bob,<c=red>a<c>(:5)")},
        {100, {endless, EncodedText(endless)}, filed("100," + endless.substr(0, 63) + "," + endless.substr(0, 511))},
        {100, {"Ann", hi, ChatLine::kOwn, false}, ""},
        {1, {"Bob", hi}, filed("100,Bob,hi")},
        {2, {"Bob", hi}, filed("101,Bob,hi")},
        {kNoChannelId, {"Bob", hi}, filed("102,Bob,hi")},
        {8, {"Bob", hi}, "pad.EnsureActivateChannel(CH_SYSTEM)"},
        {4, {"Bob", hi}, ""},
        {9, {"Bob", hi}, ""},
    };
    for (const auto& row : rows) {
        g_pGameWorld->ChannelMessageArrival(row.id, row.line);
        EXPECT_EQ(rig.Told(), row.told) << row.id;
    }
}

TEST(ChatArrival, OnlyANearbyLineShowsOverItsSpeaker) {
    StandInRig rig;
    rig.channels = kChannels;
    const KNpc& bob = Npc[rig.Meet(ServerSays::OtherPlayer(77, "Bob"))];
    g_pGameWorld->ChannelMessageArrival(100, {"Bob", EncodedText("far")});
    EXPECT_EQ(bob.m_szChatText.bytes(), "");
    g_pGameWorld->ChannelMessageArrival(101, {"Bob", EncodedText("near")});
    EXPECT_EQ(bob.m_szChatText.bytes(), "near");
}

TEST(ChatArrival, AWhisperGoesToThreeLists) {
    StandInRig rig;
    g_pGameWorld->PrivateMessageArrival("Ann", {"Lan\xD9"
                                                "Anh",
                                                EncodedText(Tcvn3("chào"))});
    EXPECT_EQ(rig.Told(),
              "pad.ShowPrivateMessage(Lan Anh: |chào|12|0|Lan Anh) "
              "list.addmsg(Tin riêng Lan Anh nhắn |chào|12|0|Lan Anh) "
              "addchatmsgmain(Lan Anh: |chào|12|0|Lan Anh,6)");

    rig.world().chat().PrivateMessageArrival("Hà My", EncodedText(Tcvn3("chào")), true);
    EXPECT_EQ(rig.Told(),
              "pad.ShowPrivateMessage(gửi Hà My: |chào|12|1|Hà My) list.addmsg(Tin riêng gửi Hà My |chào|12|1|Hà My) "
              "addchatmsgmain(gửi Hà My: |chào|12|1|Hà My,6)");
}

TEST(ChatArrival, AnyBytesAreBorne) {
    StandInRig rig;
    rig.channels = kChannels;
    std::mt19937 chance(5);
    for (int line = 0; line < 500; line++) {
        std::string bytes(chance() % 40, '\0');
        for (char& byte : bytes) byte = char(chance() % 3 ? chance() % 8 : chance());
        g_pGameWorld->ChannelMessageArrival(101, {bytes, EncodedText(bytes)});
        rig.world().chat().PrivateMessageArrival("%s%n" + bytes, EncodedText(bytes), line % 2);
        rig.Raise(Id::SystemMessage{{EncodedText(bytes)}});
        EXPECT_NE(rig.Told(), "");
    }
}

// --- Messages of the core ---

TEST(SystemMessages, AreLinesUnderTheirHeads) {
    StandInRig rig;
    const std::pair<MessageHead, const char*> heads[] = {
        {MessageHead::System, "Hệ thống"}, {MessageHead::Team, "Tổ đội"}, {MessageHead::Friend, "Tin riêng"}};
    for (const auto& [head, shown] : heads) {
        ShowSystemMessage("<c=red>a<c><pic=4>", head);
        EXPECT_EQ(rig.Told(), std::string("list.addmsg(") + shown + "|<c=red>a<c>(:5))");
    }
    rig.Raise(Id::GainMessage{EncodedText("+12")});
    EXPECT_EQ(rig.Told(), "");
    EXPECT_TRUE(rig.stage.shows("+12"));
}

TEST(PendingRequests, OnlySomeQuestionsWaitWhileAnotherIsAsked) {
    StandInRig rig;
    const struct {
        QuestionKind asked;
        Kind kind;
        bool waits;
    } rows[] = {
        {QuestionKind::Trade, Kind::TradeInvite, false},
        {QuestionKind::TeamInvitation, Kind::TeamInvite, false},
        {QuestionKind::TeamApplication, Kind::TeamApply, false},
        {QuestionKind::Friendship, Kind::FriendApply, true},
        {QuestionKind::TongApplication, Kind::TongApply, true},
    };
    PendingRequests& requests = rig.world().requests();
    for (const auto& row : rows) {
        AskPlayer(row.asked, "te<c=red>xt<c>", "Bob", 77);
        const std::deque<NotifyMessage> one{{"text", row.kind, 77, "Bob"}};
        EXPECT_EQ(requests.waiting(), one) << &row - rows;
        requests.ShowNext();
        AskPlayer(row.asked, "te<c=red>xt<c>", "Bob", 77);
        EXPECT_EQ(requests.waiting(), row.waits ? one : std::deque<NotifyMessage>{}) << &row - rows;
        requests.Clear();
        rig.PressClose("request");
    }
}

TEST(PendingRequests, WhatNamesSomebodyByTheServersNumberEndsWithTheServer) {
    StandInRig rig;
    PendingRequests& requests = rig.world().requests();
    requests.saveMessage("Join?", Kind::TeamInvite, 5);
    requests.ShowNext();
    for (const Kind kind : {Kind::TeamApply, Kind::FriendApply, Kind::TradeInvite, Kind::TongApply})
        requests.saveMessage("Well?", kind, 6, "Bob");
    g_pBridge->SessionReset();
    EXPECT_EQ(requests.asked(), nullptr);
    EXPECT_EQ(requests.waiting(), (std::deque<NotifyMessage>{{"Well?", Kind::FriendApply, 6, "Bob"}}));
}

TEST(PendingRequests, WhoTradesHasAnsweredHisPartnersWishToTrade) {
    StandInRig rig;
    for (const char* const name : {"Bob", "Eve"}) AskPlayer(QuestionKind::Trade, "Trade?", name, 7);
    rig.Raise(Id::TradeOpen{{"Bob", 77}});
    EXPECT_EQ(rig.world().requests().waiting(), (std::deque<NotifyMessage>{{"Trade?", Kind::TradeInvite, 7, "Eve"}}));
}

TEST(PendingRequests, AnApplicantToTheGuildCanBeTakenInUnasked) {
    StandInRig rig;
    __isAutoAddTong = true;
    AskPlayer(QuestionKind::TongApplication, "text", "Bob", 77);
    __isAutoAddTong = false;
    EXPECT_TRUE(rig.world().requests().waiting().empty());
    EXPECT_EQ(rig.sent.size(), 1u);
}

TEST(PendingRequests, TheMessageButtonAsksThemOneByOne) {
    StandInRig rig([](GameFolder& folder) { folder.AddLoose("ui/btn/mess.spr", TestSprite{}.Bytes()); });
    PendingRequests& requests = rig.world().requests();
    const auto invite = [](int from) { AskPlayer(QuestionKind::TeamInvitation, "Join?", "Bob", from); };
    const auto press = [&] {
        rig.stage.tap("message");
        rig.Frames();
        return rig.Told();
    };
    const engine::Node& button = *rig.stage.find("message");
    EXPECT_FALSE(button.isVisible());
    for (int from = 1; from <= 6; from++) invite(from);

    rig.failing = "request";
    EXPECT_EQ(press(), "");
    rig.failing = "";
    EXPECT_EQ(press(), "request(Join?|7|2|Bob,Đồng ý,Từ chối)");
    EXPECT_EQ(requests.GetKind_TalkDialog1(), Kind::TeamInvite);
    EXPECT_EQ(requests.GetParam_TalkDialog1(), 2);
    EXPECT_EQ(press(), "");
    invite(7);
    EXPECT_EQ(requests.waiting().size(), 4u) << "it came while the dialog was open";

    for (int left = 4; left > 0; left--) {
        rig.PressClose("request");
        EXPECT_EQ(requests.GetParam_TalkDialog1(), -1);
        press();
    }
    EXPECT_EQ(requests.GetParam_TalkDialog1(), 6);
    EXPECT_FALSE(button.isVisible());
}

TEST(PendingRequests, TheOwnInvitationToAWagerCanOnlyBeTakenBack) {
    StandInRig rig;
    struct Wager : MarketPort {
        WagerInvitation CurrentInvitation() const override { return {1, 9, WagerInvitation::Phase::Inviting}; }
    };
    rig.Plug<Wager>(g_pMarket);
    rig.world().requests().saveMessage("Wait", Kind::Ott, 9);
    rig.world().openers().mMessageCallback();
    EXPECT_EQ(rig.Told(), "request(Wait|5198932|9|,Hủy,Đóng)");
}

TEST(PendingRequests, AQuestionIsHeldUntilItIsAnsweredOrVoid) {
    StandInRig rig;
    PendingRequests& requests = rig.world().requests();
    const auto asked = [&] {
        rig.Frames(3);
        return rig.stage.find("request") ? requests.GetKind_TalkDialog1() : Kind::None;
    };
    const auto outlastsOtherDialogs = [&](Kind kind) {
        const std::pair<CoreChange, const char*> dialogs[] = {{Id::NpcDialog{{EncodedText("Well?")}}, "question"},
                                                              {Id::NumberInput{"Count", 1, 2, 9}, "input"},
                                                              {Id::GiveOpen{}, "give"}};
        EXPECT_EQ(asked(), kind);
        for (const auto& [opening, window] : dialogs) {
            rig.Raise(opening);
            EXPECT_EQ(asked(), Kind::None) << window;
            EXPECT_EQ(requests.GetKind_TalkDialog1(), kind) << window;
            rig.PressClose(window);
            EXPECT_EQ(asked(), Kind::None) << window << ": another page may follow";
            rig.stage.step(500ms);
            EXPECT_EQ(asked(), kind) << window;
        }
    };
    requests.saveMessage("Join?", Kind::TeamInvite, 5);
    requests.ShowNext();
    outlastsOtherDialogs(Kind::TeamInvite);

    rig.Raise(Id::NpcDialog{});
    rig.world().openers().showMarketplace();
    rig.world().openers().OpenPartnerBag();
    OwnNpc()->SetFightMode(true);
    rig.Receive(ServerSays::Death(10001));
    rig.Step(40);
    for (const char* above : {"question", "marketplace"}) EXPECT_FALSE(rig.stage.find(above));
    rig.Frames();
    EXPECT_GT(rig.stage.find("request")->z(), rig.stage.find("partnerBag")->z());
    outlastsOtherDialogs(Kind::DeathReturn);

    rig.Receive(ServerSays::Message(ServerSays::Answer::PlayerRevive).Put(1, 10001));
    rig.Frames(5);
    rig.stage.step(500ms);
    EXPECT_EQ(asked(), Kind::TeamInvite);
    rig.PressClose("request");
    EXPECT_EQ(asked(), Kind::None);
    EXPECT_EQ(requests.asked(), nullptr);

    requests.saveMessage("Join?", Kind::TeamInvite, 5);
    requests.ShowNext();
    rig.world().windows().CloseShopUI();
    EXPECT_EQ(asked(), Kind::None);
    EXPECT_EQ(requests.waiting().size(), 1u) << "put off";

    requests.ShowNext();
    m_bIsPlayerInGame = false;
    EXPECT_EQ(asked(), Kind::None);
}

TEST(PendingRequests, WhoeverLiesDeadIsAskedToReturnUntilTheServerRevivesThem) {
    StandInRig rig;
    const auto isAskedAfter = [&](engine::Seconds time) {
        rig.stage.step(time);
        rig.Frames();
        return rig.stage.find("request") != nullptr;
    };
    const auto die = [&] {
        OwnNpc()->SetFightMode(true);
        rig.Receive(ServerSays::Death(10001));
        rig.Step(40);
    };
    const auto revive = [&] { rig.Receive(ServerSays::Message(ServerSays::Answer::PlayerRevive).Put(1, 10001)); };

    rig.world().requests().saveMessage("Join?", Kind::TeamInvite, 5);
    rig.world().requests().ShowNext();
    die();
    for (int refusals = 0; refusals < 3; refusals++) {
        EXPECT_TRUE(isAskedAfter(0s)) << refusals;
        rig.PressClose("request");
        EXPECT_FALSE(isAskedAfter(4s)) << "the server may be on it";
        EXPECT_TRUE(isAskedAfter(2s)) << refusals;
    }

    rig.PressClose("request");
    rig.Raise(Id::NpcDialog{{EncodedText("Not yet.")}});
    EXPECT_FALSE(isAskedAfter(6s)) << "the server's own words come first";
    rig.PressClose("question");
    EXPECT_TRUE(isAskedAfter(6s));

    revive();
    EXPECT_FALSE(isAskedAfter(0s));
    EXPECT_TRUE(isAskedAfter(1s)) << "what was asked before";
    rig.PressClose("request");
    die();
    EXPECT_TRUE(isAskedAfter(0s)) << "dead anew";
    rig.PressClose("request");
    revive();
    EXPECT_FALSE(isAskedAfter(6s));

    OwnNpc()->m_nActionState = NpcActionState::Revive;  // it came dead into the world
    EXPECT_TRUE(isAskedAfter(6s));
}
