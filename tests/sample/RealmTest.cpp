// The practice server's game side, in its own messages.

#include "engine/app/Clock.h"
#include "sample/server/game/Crowd.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Guilds.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Trade.h"
#include "sample/server/game/Wager.h"
#include "sample/world/World.h"
#include "tests/Folders.h"
#include "tests/net/Attempts.h"
#include "tests/sample/Guest.h"

#include <gtest/gtest.h>
#include <random>

using namespace practice;
using namespace std::chrono_literals;
using Bytes = std::vector<uint8_t>;

static std::string MadeWorld() {
    const std::string world = SourceFolder() + "/build/world";
    MakeWorld(world);
    return world;
}

namespace {

/// A realm with one client, and neither sockets nor a core.
struct Bare {
    static constexpr uint32_t kWord = 6;

    explicit Bare(int map = sample::MapId::Field) {
        PlayerOf(realm, character).map = &realm.MapOf(map);
        player().at = player().map->Arrival();
        LogIn(realm, character, link);
    }
    void Arrive() {
        Ask(Message(GameRequest::SyncEndReply).Put(1, 5).Put(5, 3));
        Ask(Message(GameRequest::PingReply).Put(1, link.pings));
        realm.Step();
        payloads.clear();
    }
    void Ask(Request request) { Serve(realm, link, request); }
    practice::Player& player() { return *character.player; }

    Realm realm{MadeWorld()};
    Character character{.name = "Traveller"};
    std::vector<Bytes> payloads;
    Link link{[this](Link::Bytes payload) { payloads.emplace_back(payload.begin(), payload.end()); }, [] {}};
};

Message Run(Point to, uint32_t word = Bare::kWord) {
    return Message(GameRequest::Run).Put(1, to.x).Put(5, to.y).Put(9, word);
}

}  // namespace

TEST(Realm, WhatFailsACheckIsNotedAndNotAnswered) {
    Bare bare;
    bare.realm.isCalm = true;
    const Point near = bare.player().at + Point{50, 0};
    bare.Ask(::Run(near, g_ClientSettings.check.run));
    EXPECT_FALSE(bare.player().IsMoving()) << "before the client has answered the entering";
    bare.Arrive();

    const auto skill = [](int id, int x, int y) {
        return Message(GameRequest::Skill).Put(1, y).Put(5, id).Put(9, x).Put(13, Bare::kWord);
    };
    const struct {
        Message request;
        std::string note;
    } rows[] = {
        {Message(GameRequest::Run, 12), "76: length"},
        {::Run(near, g_ClientSettings.check.run), "76: check word"},
        {::Run({-5, INT32_MAX}), "76: content"},
        {skill(sample::SkillId::Smash, near.x, near.y), "77: content"},
        {skill(sample::SkillId::Fireball, -1, 999'999), "77: content"},
        {Message(GameRequest::SetAuraSkill).Put(1, sample::SkillId::Fireball), "111: content"},
        {Message(GameRequest::DialogNpc).Put(1, bare.player().id).Put(5, Bare::kWord), "110: content"},
        {Message(GameRequest::PickUp).Put(4, 7), "90: content"},
        {Message(GameRequest::SyncEndReply), "67: content"},
        {Message(GameRequest::Extension, 4).Put<uint8_t>(3, 19), "124: content"},
    };
    for (const auto& row : rows) {
        bare.Ask(row.request);
        EXPECT_EQ(std::exchange(bare.realm.notes.failedChecks, {}), (std::map<std::string, int>{{row.note, 1}}));
    }
    bare.Ask(Bytes{222, 1, 2});
    EXPECT_EQ(bare.realm.notes.unknownRequests, (std::map<int, int>{{222, 1}}));
    bare.link.Flush();
    EXPECT_EQ(bare.payloads.size(), 0u);
    EXPECT_FALSE(bare.player().IsMoving());
}

TEST(Realm, ARunThatComesNoNearerEnds) {
    Bare bare;
    bare.realm.isCalm = true;
    bare.Arrive();
    bare.Ask(::Run({0, bare.player().at.y}));  // beyond the map's border
    for (int step = 0; step < 120 * kSecond; step++) bare.realm.Step();
    EXPECT_EQ(bare.player().doing, Doing::Stand);
}

TEST(Realm, AStepIsOnePayload) {
    Bare bare;
    bare.Arrive();
    SetCrowd(bare.realm, kLargestCrowd);
    for (int step = 0; step < 3 * kSecond; step++) {
        bare.payloads.clear();
        bare.realm.Step();
        ASSERT_LE(bare.payloads.size(), 1u);
    }

    const Goods potion = bare.realm.items.Plain(sample::ItemId::LifePotion).goods;
    constexpr int kPotions = 2;
    const uint32_t thing = DropItem(bare.realm, *bare.player().map, bare.player().at, potion, kPotions);
    const auto pickUpInto = [&](uint8_t x) {
        bare.link.Flush();
        bare.payloads.clear();
        bare.Ask(Message(GameRequest::PickUp).Put(2, x).Put(3, ItemPlace::Bag).Put(4, thing));
        bare.link.Flush();
    };
    pickUpInto(0);  // where the first potions lie
    EXPECT_EQ(bare.payloads, (std::vector<Bytes>{{134, 4, 0, 8, 0}}));
    pickUpInto(5);
    ASSERT_EQ(bare.payloads.size(), 1u);
    const Bytes& told = bare.payloads[0];
    EXPECT_EQ(told[0], GameAnswer::SyncItem.id);
    EXPECT_EQ(told[GameAnswer::SyncItem.size], GameAnswer::Notice.id);
    EXPECT_EQ(told[GameAnswer::SyncItem.size + 9], kPotions) << "the pieces";
}

TEST(Realm, AnAcceptedTradeEndsAnInvitationAndTheSitting) {
    Bare bare(sample::MapId::Village);
    bare.realm.isCalm = true;
    bare.Arrive();
    practice::Player& own = bare.player();
    const auto isTrader = [](const Being* being) { return being->AsPlayer() && IsTrader(*being->AsPlayer()); };
    practice::Player& trader = *(*std::ranges::find_if(own.map->beings, isTrader))->AsPlayer();
    Travel(bare.realm, own, *own.map, trader.at);
    bare.Arrive();
    bare.Ask(Message(GameRequest::Sit).Put<uint8_t>(1, 1));
    ASSERT_EQ(own.doing, Doing::Sit);
    ASSERT_TRUE(Wager(bare.realm, own, WagerAction::Invite, trader.id));

    AskToTrade(bare.realm, trader, own);
    const Point beside = std::exchange(own.at, {});
    bare.Ask(Message(GameRequest::TradeInviteReply).Put(1, true).Put(2, trader.id).Put(6, Bare::kWord));
    EXPECT_FALSE(own.bag.isTrading) << "too far to see him";
    own.at = beside;

    AskToTrade(bare.realm, own, trader);
    EXPECT_TRUE(own.bag.isTrading);
    EXPECT_EQ(own.doing, Doing::Stand);
    EXPECT_FALSE(Wager(bare.realm, own, WagerAction::Leave)) << "nothing is left to leave";

    CallOffTrade(bare.realm, own);
    bare.Ask(Message(GameRequest::Sit).Put<uint8_t>(1, 1));
    Wager(bare.realm, trader, WagerAction::Invite, own.id);
    ASSERT_EQ(own.doing, Doing::Sit);
    ASSERT_TRUE(Wager(bare.realm, own, WagerAction::Accept));
    EXPECT_EQ(own.doing, Doing::Stand) << "in a wager too";
}

TEST(Realm, TheElderEndsNoPlayersLeadership) {
    Bare bare(sample::MapId::Village);
    bare.Arrive();
    Character character{.name = "Other"};
    practice::Player &own = bare.player(), &other = PlayerOf(bare.realm, character);
    const auto guildOf = [&](practice::Player& player, const char* asksForRank) {
        bare.realm.rules.acts.at("guild")(bare.realm, player, asksForRank);
        const auto member = player.membership.lock();
        return member ? member->guild->name : "";
    };

    bare.Ask(Message(GameRequest::Tong, 14).Put<uint8_t>(3, 1).Put<uint8_t>(4, 1).Text(5, "Own"));
    EXPECT_EQ(guildOf(own, "3"), "Own");
    Expel(bare.realm, *own.membership.lock());

    const std::string eldersGuild = guildOf(own, "0");
    EXPECT_EQ(guildOf(other, "0"), "");
    EXPECT_EQ(own.membership.lock()->rank, Rank::Master);
    EXPECT_EQ(guildOf(other, "1"), eldersGuild);

    const auto& members = own.membership.lock()->guild->members;
    while (members.size() > 1) Expel(bare.realm, *members[members[0] == own.membership.lock()]);
    EXPECT_EQ(guildOf(own, "2"), eldersGuild);
    EXPECT_EQ(own.membership.lock()->rank, Rank::Master);
}

TEST(Realm, RunsTheSameEachTime) {
    const auto play = [] {
        Bare bare;
        bare.Arrive();
        SetCrowd(bare.realm, 50);
        for (int step = 0; step < 60 * kSecond; step++) bare.realm.Step();
        return bare.payloads;
    };
    const auto first = play();
    EXPECT_GT(first.size(), 500u);
    EXPECT_TRUE(first == play());
}

TEST(Realm, NoIdEndsInAByteThatGuildMessagesMisread) {
    Realm realm(MadeWorld());
    for (int i = 0; i < 600; i++) {
        const uint32_t id = realm.NewId();
        ASSERT_TRUE(id >= 10'000 && id % 256 != 0x10 && id % 256 != 0x80) << id;
    }
}

// --- Over sockets -----------------------------------------------------------------------------------------------------

namespace {

class RealmThreads : public testing::Test {
protected:
    RealmThreads() { engine::clock().hold(); }
    ~RealmThreads() override { engine::clock().run(); }

    void Play(std::chrono::milliseconds time) {
        lockstep.Exchange();
        engine::clock().advance(time);
        lockstep.Exchange();
    }

    PracticeServer server{MadeWorld()};
    Lockstep lockstep{server};
};

}  // namespace

TEST_F(RealmThreads, ASecondLoginEndsTheFirst) {
    Guest first(server, lockstep, "Traveller"), second(server, lockstep, "Traveller");
    Play(100ms);
    EXPECT_FALSE(first.IsConnected());
    EXPECT_FALSE(second.TakePayloads().empty());

    second.Send(Message(GameRequest::Logout));
    Play(100ms);
    EXPECT_TRUE(Eventually([&] { return !second.IsConnected(); }));
    server.Do([](Realm& realm) { EXPECT_TRUE(realm.clients.empty()); });
}

TEST_F(RealmThreads, StepsByItselfOnARunningClock) {
    engine::clock().run();
    const auto ticket = server.Admit("Traveller");
    CIOBuffer::Allocator buffers(256 * 1024, 1);
    MobileRainbowSession session(buffers, {});
    ASSERT_TRUE(Reaches(session, ticket.port));
    const auto start = std::chrono::steady_clock::now();
    session.SendPacket(Message(GameRequest::Login).Put(1, ticket.pass));

    Steps now = 0;
    while (now < kSecond && std::chrono::steady_clock::now() < start + 20s) {
        std::this_thread::sleep_for(10ms);
        server.Do([&](Realm& realm) { now = realm.Now(); });
    }
    EXPECT_GE(now, kSecond);
    EXPECT_GE(std::chrono::steady_clock::now() - start, 940ms);
}

TEST_F(RealmThreads, DamagedRequestsLeaveItServing) {
    using namespace GameRequest;
    constexpr uint32_t kWord = Guest::kCheckWord;
    Guest vandal(server, lockstep, "Vandal");
    std::mt19937 random(13);
    for (int round = 0; round < 300; round++) {
        std::vector<Message> good;
        server.Do("Vandal", [&](Realm& realm, practice::Player& player) {
            Map& map = realm.MapOf(1 + round / 10 % 3);
            if (round % 10 == 0) Travel(realm, player, map, map.Places()[random() % map.Places().size()].at);
            const Being& other = *player.map->beings[random() % player.map->beings.size()];
            const int skill = sample::SkillId::Learned[random() % sample::SkillId::Learned.size()];
            const uint32_t item = GiveItem(realm, player, realm.items.Plain(sample::ItemId::ManaPotion).goods, 9);
            const uint32_t thing = DropItem(realm, *player.map, player.at, realm.items.Gold(round % 5).goods, 1);
            const uint8_t x = random() % 6, y = random() % 10, bag = 3, worn = 2;
            good = {
                ::Run(other.at),
                Message(Walk).Put(1, other.at.x).Put(5, other.at.y).Put(9, kWord),
                Message(GameRequest::Skill).Put(1, other.id).Put(5, skill).Put(9, -1).Put(13, kWord),
                Message(GameRequest::Skill).Put(1, other.at.y).Put(5, skill).Put(9, other.at.x).Put(13, kWord),
                Message(SetAuraSkill).Put(1, sample::SkillId::Aura),
                Message(Sit).Put<uint8_t>(1, 1),
                Message(Ride),
                Message(Revive),
                Message(RequestNpc).Put(1, other.id),
                Message(RequestObject).Put(1, thing),
                Message(DialogNpc).Put(1, other.id).Put(5, kWord),
                Message(SelectAnswer).Put(1, round % 3),
                Message(PickUp).Put(1, y).Put(2, x).Put(3, bag).Put(4, thing),
                Message(MoveItem).Put(3, bag).Put(4, x).Put(1, y).Put(6, worn).Put<uint8_t>(2, round % 11),
                Message(MoveItem).Put(3, bag).Put(4, x).Put(1, y).Put(6, bag).Put(2, x).Put(5, y),
                Message(BreakItem).Put(1, item).Put(5, 2),
                Message(ThrowAwayItem),
                Message(UseItem).Put(1, x).Put(6, y).Put(7, bag),
                Message(PingReply),
            };
        });
        vandal.Arrive();
        for (const std::span<const uint8_t> request : good) {
            for (int copy = 0; copy < 4; copy++) {
                Bytes bytes(request.begin(), request.end());
                const size_t at = random() % bytes.size();
                if (copy == 0) bytes.resize(1 + random() % (2 * bytes.size()));
                if (copy == 1) bytes[at] = random();
                if (copy == 2 && at)
                    std::fill_n(&bytes[at], std::min<size_t>(4, bytes.size() - at), round % 2 ? 0x7F : 0xFF);
                if (bytes[0] != Logout.id) vandal.Send(bytes);
            }
        }
        Play(300ms);
        vandal.TakePayloads();
    }
    const Notes notes = server.TakeNotes();
    EXPECT_GT(notes.failedChecks.size(), 20u);
    EXPECT_GT(notes.unknownRequests.size(), 20u);
    EXPECT_TRUE(vandal.IsConnected());

    Guest next(server, lockstep, "Traveller");
    const Point start = server.PositionOf("Traveller");
    next.Run(start + Point{40, 0});
    Play(1s);
    EXPECT_NE(server.PositionOf("Traveller"), start);
    EXPECT_FALSE(next.TakePayloads().empty());
}
