// The whole client before a server that lies.

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/item/KBuySell.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "engine/io/Files.h"
#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "net/BridgePort.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Realm.h"
#include "tests/Folders.h"
#include "tests/core/FileBundle.h"
#include "tests/flow/strain/Fence.h"
#include "tests/flow/strain/Length.h"
#include "tests/flow/strain/Liar.h"
#include "tests/flow/strain/RoughRoad.h"

#include <filesystem>
#include <fstream>

using practice::Courier;
using practice::Realm;

namespace {

/// Stands before the core's two ears, and counts which lies get that far.
class Witness : public BridgePort {
public:
    // Gives both hooks back only while this witness is still the one installed. If the core has
    // put its own there since, the saved pointers are stale and must not overwrite them.
    ~Witness() override {
        if (g_pBridge != this) return;
        g_pBridge = m_core;
        g_TakeGameMessage = m_handlers;
    }

    /// Again after each start of the core, which takes both back.
    void StepIn() {
        // This runs before each frame, so it must do nothing once in place: a second exchange
        // would make the witness its own m_core, and forwarding would never end.
        if (g_pBridge == this) return;
        m_core = std::exchange(g_pBridge, this);
        m_handlers = std::exchange(g_TakeGameMessage, [this](std::span<const uint8_t> message) {
            Count(records, message[0]);
            m_handlers(message);
        });
    }

    std::deque<bool> coming;  ///< for each payload on its way, whether it is a lie
    int lies = 0, liesHandled = 0;
    std::map<int, int> records, features;  ///< messages in lies: by the client's ids, and by the server's

private:
    // Counts each message of a lying payload by its id, but the payload itself just once: the
    // exchange yields false only for the first message after Polled has cleared the flag. A lie
    // with three messages that get here adds three counts and one to liesHandled.
    void Count(std::map<int, int>& counts, int id) {
        if (!m_isLie) return;
        counts[id]++;
        liesHandled += !std::exchange(m_isHandled, true);
    }

    // Settles whether the messages that follow belong to a lie. A flag is taken only when a
    // payload waits, so idle polls do not shift the pairing: with a truth and then a lie waiting,
    // the first poll leaves lies alone and the second adds one.
    void Polled() override {
        m_isLie = m_isHandled = false;
        if (g_pClient->WaitingPayloads() > 0 && !coming.empty()) {
            lies += m_isLie = coming.front();
            coming.pop_front();
        }
        m_core->Polled();
    }
    bool TakeMessage(std::span<const uint8_t> message, std::vector<uint8_t>& out) override {
        Count(features, message[0]);
        return m_core->TakeMessage(message, out);
    }

    void SessionReset() override { m_core->SessionReset(); }
    void ShutDown() override { m_core->ShutDown(); }
    void PickupSent(uint32_t id, uint8_t place, uint8_t x, uint8_t y) override { m_core->PickupSent(id, place, x, y); }
    void RideSwitched(bool rides) override { m_core->RideSwitched(rides); }
    void CastSeen(uint32_t id, uint32_t skill, bool isBare) override { m_core->CastSeen(id, skill, isBare); }
    void RememberNpcTongDisplay(uint32_t id, uint32_t guild, std::string_view title) override {
        m_core->RememberNpcTongDisplay(id, guild, title);
    }
    int32_t ItemDurability(uint32_t id) const override { return m_core->ItemDurability(id); }
    bool Rides() const override { return m_core->Rides(); }
    const BuySellInfo* OpenShop() const override { return m_core->OpenShop(); }
    std::string RoleName() const override { return m_core->RoleName(); }

    BridgePort* m_core = nullptr;
    GameMessageTaker m_handlers;
    bool m_isLie = false, m_isHandled = false;
};

class LyingServer : public RoughRoad {
protected:
    // The liar takes over the carrying before the base is set up, so that what is sent during that
    // setup can enter its stock as well. It tells no lies yet, as spoilsOneIn and inventsNext are
    // still 0.
    void SetUp() override {
        server.Do([&](Realm& realm) { realm.State<Courier>().carry = std::bind_front(&Liar::Carry, &liar); });
        RoughRoad::SetUp();
        beforeFrame = [this] {
            witness.StepIn();
            // The exchange empties the liar's list, so each flag is handed over once. There is no
            // lock: this relies on the server's thread resting between frames.
            std::ranges::copy(std::exchange(liar.sent, {}), std::back_inserter(witness.coming));
            // The oldest payloads go first, so surplus flags are dropped at the front. With five
            // flags and three payloads waiting, the first two go and the rest match by position.
            while (witness.coming.size() > g_pClient->WaitingPayloads())
                witness.coming.pop_front();  // lost, or taken unseen
        };
        server.Do([&](Realm& realm) { KeepTalking(realm); });
    }
    // The courier's carry function is bound to the liar in this fixture, so it has to go before
    // the fixture does.
    void TearDown() override {
        server.Do([](Realm& realm) { realm.State<Courier>() = {}; });
    }

    /// Invented payloads follow a true one.
    void KeepTalking(Realm& realm) {
        // Spoken only if invented payloads are wanted, as those need a carried message to follow.
        // The function schedules itself again, so one call from SetUp keeps it going.
        for (const practice::Player* const client : realm.clients)
            if (liar.inventsNext) client->Send(practice::Message(practice::GameAnswer::RequestNpcFail));
        realm.After(1, [&] { KeepTalking(realm); });
    }
    void EnterAnew() {
        Have([](Realm& realm, practice::Player& own) { Enter(realm, own, *own.map, own.at); });
    }

    /// In each frame, while the monkey plays on.
    void Invent(int frames, bool upsetsAll) {
        constexpr int kInAFrame = 32;
        liar.upsetsAll = upsetsAll;
        for (; frames > 0 && g_GameWorld && g_pClient->Stage() == ConnectionStage::AtGameServer; frames--) {
            liar.inventsNext = kInAFrame;
            if (assistantPlays && !g_pAssistant->IsRunning()) RunAssistant(true);  // many a lie stops it
            const int before = witness.lies;
            // Taken before the frame, since its lies may close windows, stop the assistant or end
            // the stay in the world. If lies rises from 100 to 120 in a frame begun in the world
            // without windows, liesInWorld gains 20 and liesWithWindows nothing.
            const bool wasInWorld = IsInWorld(), hadWindows = !ShownWindows().empty(), ran = g_pAssistant->IsRunning();
            Play();
            liesInWorld += wasInWorld * (witness.lies - before);
            liesWithWindows += hadWindows * (witness.lies - before);
            liesWithAssistant += ran * (witness.lies - before);
            if (!upsetsAll && !IsInWorld()) EnterAnew();
        }
        liar.inventsNext = 0;
        liar.upsetsAll = false;
    }
    void Play() {
        for (int gesture = 0; gesture < 3; gesture++) monkey.Act();
        Frame();
    }

    /// The server tells the truth again, and all of it.
    void Recover() {
        liar.spoilsOneIn = 0;
        monkey.LetGo();
        Pass(2 * kFrame);
        // Beside a forged wager of a later number the truth looks out of date, until the connection is a new one.
        if (g_pMarket->IsWagerVisible()) Have([](Realm& realm, practice::Player& own) { HangUp(realm, *own.link); });
        // The first attempt runs even if the client seems to be in the world, so that a true entry
        // follows whatever the lies have left there. After 30 attempts without success it gives up
        // and prints the outline.
        for (int attempt = 0; attempt == 0 || !IsInWorld(); attempt++) {
            ASSERT_LT(attempt, 30) << Outline();
            ASSERT_TRUE(ReturnToWorld());
            EnterAnew();
            if (!IsInWorld()) Pass(0.5s);
        }
        CloseWindows(/*byTaps=*/false);
    }

    void Record();
    void Round(const Occasion&);
    void PrintLies() const;

    Liar liar;
    Witness witness;
    bool assistantPlays = false;
    int liesInWorld = 0, liesWithWindows = 0, liesWithAssistant = 0;
};
INSTANTIATE_TEST_SUITE_P(, LyingServer, testing::Values(0), PlayRoad::SexName);

}  // namespace

// Plays each occasion through truthfully, which fills the liar's stock with real messages to
// distort later. A switch and a cut of the connection add the messages of those cases.
void LyingServer::Record() {
    for (const Occasion& occasion : Occasions()) {
        Refit();
        occasion.begin(*this);
        occasion.finish(*this);
        Pass(2 * kFrame);
        ASSERT_NO_FATAL_FAILURE(CloseWindows(/*byTaps=*/true));
    }
    for (const bool switches : {true, false}) {
        switches ? server.Switch(character) : server.Cut(character);
        Recover();
    }
}

// A round begins with few lies or none, so that the occasion's windows have a chance to open, and
// then spoils one message in five. Half of the rounds leave the occasion unfinished, so lies also
// meet windows and requests that are still open.
void LyingServer::Round(const Occasion& occasion) {
    Refit();
    server.Calm(chance.OneIn(2));
    liar.spoilsOneIn = chance.OneIn(2) ? 0 : 12;
    occasion.begin(*this);
    if (chance.OneIn(2)) OpenAnyWindow();
    // Alternates instead of drawing, so the assistant is started in every other round, beginning
    // with the first.
    assistantPlays = !assistantPlays;
    RunAssistant(assistantPlays);
    liar.spoilsOneIn = 5;
    if (chance.OneIn(2)) occasion.finish(*this);
    Invent(BriefOrLong(10, 25), false);
    if (chance.OneIn(3)) {
        Invent(2, true);
        for (int frame = 0; frame < 6; frame++) Play();
    }
    RunAssistant(false);
    Recover();
}

void LyingServer::PrintLies() const {
    std::cout << witness.lies << " lying payloads of " << liar.Sorts() << " sorts of messages, " << witness.liesHandled
              << " of which reached the core; at least " << liesInWorld << " came while the player was in the world, "
              << liesWithWindows << " with windows open, " << liesWithAssistant << " while the assistant ran";
    for (const auto& [title, counts] : {std::pair{"its handlers, by the client's ids", witness.records},
                                        {"its features, by the server's ids", witness.features}}) {
        std::cout << "\n" << counts.size() << " kinds went to " << title << ":";
        for (const auto& [id, count] : counts) std::cout << " " << id << " (" << count << ")";
    }
    std::cout << "\n";
}

TEST_P(LyingServer, TheClientOutlivesItAndPlaysOn) {
    Fence fence(stage.storage(), WorldFolder() + "/");
    std::ifstream("../neighbour");
    // A deliberate look outside shows that the fence notices it; otherwise the empty set expected
    // at the end would prove nothing.
    ASSERT_EQ(fence.TakeLog().filesOutside, std::set<std::string>{"../neighbour"}) << "the fence is blind";

    ASSERT_NO_FATAL_FAILURE(Record());
    server.Do([&](Realm&) { EXPECT_EQ(liar.MissingKinds(), std::vector<int>()); });
    fence.CloseGate();

    while (witness.lies < BriefOrLong(1500, 100'000)) ASSERT_NO_FATAL_FAILURE(Round(chance.Of(Occasions())));
    PrintLies();
    PrintFigures();
    // Guards against a hollow pass in which lies are thrown away early or meet an empty screen. Of
    // 1500 lies, more than 1125 must reach the core, more than 750 must come in the world and as
    // many with windows open, and more than 150 with the assistant running.
    EXPECT_GT(witness.liesHandled, witness.lies * 3 / 4);
    EXPECT_GT(std::min(liesInWorld, liesWithWindows), witness.lies / 2);
    EXPECT_GT(liesWithAssistant, witness.lies / 10);

    g_GameWorld->openers().optionMenuCallback(Openers::SystemChoice::Leave);
    ASSERT_TRUE(Reaches("btn_start"));
    ASSERT_TRUE(EnterAgain());
    ASSERT_NO_FATAL_FAILURE(ExpectLivingHud());
    ExpectPlayable();

    const Fence::Log log = fence.TakeLog();
    std::cout << log.filesInside << " times a file of the storage folder was touched, " << log.refusedConnections
              << " times a forged server was called" << std::endl;
    EXPECT_EQ(log.filesOutside, std::set<std::string>());
}

// --- Tables that it pushes --------------------------------------------------------------------------------------------

using Spoiler = std::string (*)(const std::string& table);

/// Whichever the sample world has.
static std::string AllTables(Spoiler spoil) {
    namespace fs = std::filesystem;
    // Names in the bundle are relative to this folder and not to the one that is searched, so they
    // begin with "settings".
    const fs::path texts = SourceFolder() + "/sample/world/texts/game";
    std::vector<std::pair<std::string, std::string>> files;
    for (const auto& entry : fs::recursive_directory_iterator(texts / "settings"))
        if (entry.is_regular_file())
            files.emplace_back(Gbk(entry.path().lexically_relative(texts).string()),
                               spoil(std::string(engine::asText(engine::readFile(entry.path())))));
    return Bundle(files);
}

static void Push(const practice::Player& client, const std::string& bundle) {
    constexpr size_t kHead = 13, kPiece = 60'000;
    constexpr uint8_t kFirst = 0x40, kLast = 0x04;
    const std::string whole = "\xC9" + Words({9 + bundle.size(), 0}) + bundle;
    for (size_t at = 0; at < whole.size(); at += kPiece) {
        const std::string piece = whole.substr(at, kPiece);
        // A text of 150,000 bytes goes out as 60,000, 60,000 and 30,000 with the flags 0x40, 0 and
        // 0x04. One that fits into a single piece carries both flags, 0x44.
        const uint8_t flags = (at == 0 ? kFirst : 0) | (at + kPiece >= whole.size() ? kLast : 0);
        client.Send(
            practice::Message(practice::GameAnswer::FilePiece, kHead + piece.size()).Put(8, flags).Text(kHead, piece));
    }
}

/// What all shops sell, and for how much.
static std::string Offers() {
    std::string offers;
    for (int shop = 0; shop < BuySell.GetShopCount(); shop++)
        for (int column = 0; column < BuySell.GetShopColumns(); column++)
            if (const KItem* const goods = BuySell.GetItemidx(BuySell.GetItemIndex(shop, column)))
                offers += goods->m_Name + " " + std::to_string(goods->m_Price) + "\n";
    return offers;
}

TEST_P(LyingServer, TheTablesThatItPushesEndWithIt) {
    const std::string offers = Offers();
    const auto expectUsualWorld = [&] {
        EXPECT_EQ(Offers(), offers);
        PutAt(sample::MapId::Village, "arrival");
        const auto isLandSeen = [&] {
            Paint();
            return stage.pixel(OnScreen(Here() + Point{100, 0})).g > 20;
        };
        EXPECT_TRUE(stage.until(isLandSeen)) << "the world is black";
    };
    expectUsualWorld();

    // Of the word "table" these make nothing, "ta" and 150 characters: tables that are empty, cut
    // short and far too long.
    constexpr Spoiler kSpoilers[] = {
        [](const std::string&) { return std::string(); },
        [](const std::string& table) { return table.substr(0, table.size() / 2); },
        [](const std::string& table) {
            std::string huge;
            for (int times = 0; times < 30; times++) huge += table;
            return huge;
        },
    };
    for (const Spoiler spoil : kSpoilers) {
        Have([&](Realm&, practice::Player& own) { Push(own, AllTables(spoil)); });
        // Emptied tables must leave the offers as they were, while halved or repeated ones must
        // change them, which shows that the push was taken at all.
        EXPECT_EQ(Offers() == offers, spoil("table").empty());
        Press("shop");
        Pass(0.6s);
        ASSERT_NO_FATAL_FAILURE(CloseWindows(false));

        ASSERT_TRUE(LeaveWorld());
        // Checked before entering again, so it is the leaving that has to bring the usual tables
        // back.
        EXPECT_EQ(Offers(), offers);
        ASSERT_TRUE(EnterAgain());
        expectUsualWorld();
    }
    ASSERT_TRUE(Update());
    ASSERT_TRUE(EnterAgain());
    expectUsualWorld();
}
