// The game server's payloads, through the translation into a core that has entered a world.
//
// A piece is one payload behind a byte that says what else happens: see `Turn`.

#include "base/ClientState.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreInit.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "net/BridgePort.h"
#include "net/MessageSizes.h"
#include "net/ServerMessageId.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/core/Consistency.h"
#include "tests/core/FileBundle.h"
#include "tests/core/MarketSays.h"
#include "tests/core/ScriptSays.h"
#include "tests/core/SkillTables.h"
#include "tests/core/WagerSays.h"
#include "tests/core/road/RoadMessages.h"
#include "tests/core/world/WorldFiles.h"
#include "tests/fuzz/FuzzTarget.h"

#include <climits>

namespace {

namespace Says = ServerSays;
using Bytes = CoreRig::Bytes;

// Plays server payloads to a client core that has entered a world, and has the player act in
// between. `Enter` builds the same small world before each run, with the ids below in it, so that
// messages about them find something. `Take` then delivers one piece: payload, logic frames, a
// tick of the wager, and last the player's act, whose answer may come with the next piece. At the
// end all that windows show is asked for and the world is checked for consistency. The seeds are
// sessions in a sensible order, and blank messages for each id that is known.
constexpr int kOwn = 10001, kOther = 10002, kMonster = 20001, kPotion = 500, kLoot = 3000, kGuild = 7;
// `Skills` gives each of these 27 ids a skill and a missile of its own.
constexpr int kFirstShot = 14, kLastShot = 40;  // skills

// Sixteen values, just what the four bits in `Turn` can hold, so any byte names a valid act. One
// more would need a wider field.
enum Act : uint8_t {
    Nothing,
    LooksAtAll,
    Answers,
    TalksOn,
    Buys,
    Splits,
    OpensStall,
    ViewsEquipment,
    LocksTrade,
    Rides,
    OpensMarket,
    QueriesMarket,
    BuysInMarket,
    AsksStall,
    StartsStall,
    PicksUp
};

/// The bits of a piece's first byte.
struct Turn {
    // The four fields add up to eight bits. The casts between a `Turn` and one character depend on
    // that.
    uint8_t frames : 2;     ///< logic frames after the payload: an index of `kFrames`
    Act act : 4;            ///< what the player does then
    uint8_t isRecords : 1;  ///< the payload is in the client's numbering, as is all that the translation does not know
    uint8_t isTold : 1;     ///< its length is put at offset 1, so that it may grow and still be taken
};
// Four entries for two bits, so an index from a random byte cannot run past the end.
constexpr int kFrames[] = {0, 1, 3, 20};

std::string Piece(std::span<const uint8_t> payload, Turn turn = {.frames = 1}) {
    return std::bit_cast<char>(turn) + std::string(engine::asText(payload));
}

// --- The world -------------------------------------------------------------------------------------------------------

/// Skills of every style and form, with missiles of every way to move.
SkillTables Skills() {
    SkillTables tables = SkillTables::Usual().Thief();
    for (int id = kFirstShot; id <= kLastShot; id++) {
        // The multiples of four, 16 to 40, are melee skills, seven in all.
        const bool isMelee = id % 4 == 0;
        // With 27 ids in a row, each remainder of nine comes up three times, so no way to move is
        // left out.
        tables.Missle(id, {{"MoveKind", id % 9}, {"Speed", 16}, {"LifeTime", 12}, {"CollidRange", 1}, {"DmgRange", 1}});
        tables.Missle(id, {{"ColVanish", id % 2}, {"FollowKind", id % 3}, {"AnimFile2", "ball.spr"}});
        // For melee, `id / 4` runs from 4 to 10, and its remainder by 7 takes each value from 0 to
        // 6 once. The forms are thus 8 to 14: id 16 gets 12, id 28 gets 8. The others share forms
        // 0 to 7.
        tables.Skill(id, {{"SkillStyle", isMelee}, {"MisslesForm", isMelee ? 8 + id / 4 % 7 : id % 8}});
        // A skill's child is the missile with its own id, defined above, and it throws one to
        // three of them.
        tables.Skill(id, {{"TargetEnemy", 1}, {"BaseSkill", 1}, {"ChildSkillId", id}, {"ChildSkillNum", 1 + id % 3}});
        tables.Skill(id, {{"CharAnimId", 11}, {"AttackRadius", 400}, {"MslsGenerate", id % 6}, {"Attrib", 2}});
    }
    return tables;
}

void AddFiles(GameFolder& folder) {
    Skills()(folder);
    AddObjectTable(folder);
}

/// Asks for all that windows show of the model.
void Look() {
    using namespace GameDataKind;
    // Makes one call for each query, from left to right, and drops the answers. What counts is
    // that the core can give them.
    const auto ask = [](auto... queries) { (g_pCoreShell->GetGameData(queries), ...); };
    ask(NpcBaseInfo{}, NpcBaseInfo{kOther}, AroundPlayers{}, AroundPlayersForTeamInvite{}, PlayerStatus{},
        GameDataKind::PlayerAttributes{}, OwnTeamInfo{}, SkillList{}, LeftSkillList{}, RightSkillList{},
        QuickSlotItems{}, InventoryItems{}, StorageBoxItems{}, ExtraBagItems{}, EquippedItems{},
        ViewedPlayerEquipment{}, ViewedStallItems{}, MeridianInfo{1}, ActivityTimeText{}, GameDataKind::BattleLadder{});
    // Descriptions are built from the item's fields, so values that a message has damaged show
    // themselves here.
    for (int item = 1; item <= ItemSet.GetCount(); item++) Item[item].GetDesc({});
}

/// Many answers are taken only while their request is out.
void Do(Act act) {
    using namespace OperationKind;
    // Each operation has a type of its own, hence the generic parameter.
    const auto request = [](auto operation) { g_pCoreShell->OperationRequest(operation); };
    switch (act) {
        case Nothing: return;
        case LooksAtAll: return Look();
        case Answers: return request(SelectMenuOption{1});
        case TalksOn: return request(TalkDialogAdvance{});
        case Buys: return request(ShopBuy{0});
        // The server's id is turned into an index at the moment of the act, since an earlier
        // payload may have moved or removed the item.
        case Splits: return request(SplitItemStack{ItemSet.SearchID(kPotion), 2});
        case OpensStall: return request(OpenPlayerStall{NpcSet.SearchID(kOther)});
        case ViewsEquipment: return request(ViewEquipment{NpcSet.SearchID(kOther)});
        case LocksTrade: return request(TradeLock{true});
        case Rides: return request(MotionState{Motion::ToggleRide});
        // The market's functions return a value that nobody needs here; the cast lets the call
        // stand in a return.
        case OpensMarket: return void(ZqStallMarketplace::OpenMarket());
        case QueriesMarket: return void(ZqStallMarketplace::QueryMarket({}, 0, true));
        case BuysInMarket: return void(ZqStallMarketplace::BuyMarket(5, 100));
        case AsksStall: return void(ZqStallMarketplace::RequestNearby(kOther));
        // The stall is started only if the price was taken.
        case StartsStall: return void(ZqStallMarketplace::SetPrice(kPotion, 9, {}) && ZqStallMarketplace::StartStall());
        case PicksUp: return void(g_pCoreShell->clientPickItem());
    }
}

// --- Seeds -----------------------------------------------------------------------------------------------------------

using Pieces = FuzzTarget::Pieces;

template <class... Message>
Pieces Session(const Message&... messages) {
    return {Piece(messages)...};
}

/// The kinds that their length, or a second byte, keeps from being met by chance.
Pieces GuildRecords() {
    static constexpr struct {
        // `kind` goes to offset 3 and `family` to offset 4. Both must fit the size beside them for
        // the record to be recognised.
        uint8_t kind, family;
        size_t size;
    } kKinds[] = {{4, 1, 390},  {16, 0, 429}, {1, 0x80, 238}, {3, 0x80, 40}, {12, 0x80, 40}, {15, 0x80, 26},
                  {3, 0, 54},   {7, 0, 57},   {1, 0x10, 57},  {9, 0x10, 21}, {23, 0x45, 13}, {6, 1, 465},
                  {5, 1, 4128}, {3, 1, 4988}, {100, 0, 72},   {101, 0, 45},  {102, 0, 54}};
    Pieces pieces;
    for (const auto& [kind, family, size] : kKinds) {
        const auto record = Says::Message({uint8_t(ServerMessageId::ExtendTong)}, size).Put(3, kind).Put(4, family);
        // These are in the client's numbering already, so they go past the translation. No logic
        // frame follows.
        pieces.push_back(Piece(record, {.isRecords = 1}));
    }
    return pieces;
}

std::vector<Pieces> GoodSessions() {
    using namespace Says;
    using enum ZqOtt::OttPhase;
    // `kLong` lets 20 logic frames pass, `kLook` asks for all that windows show, and `kTold`
    // answers a menu and has its length written afresh.
    constexpr Turn kLong{.frames = 3}, kLook{.act = LooksAtAll}, kTold{.frames = 1, .act = Answers, .isTold = 1};
    const std::string bundle = Bundle({{"settings/goods.txt", "Name\n"}}, true);
    // Within a session the order matters: an invitation comes before the party, and a monster
    // moves before it dies and goes.
    std::vector<Pieces> sessions = {
        Session(World(2, 5376, 10752, 1000), Sight(OtherPlayer(kOwn, "Ann")), OwnFigures({}),
                Says::Skills({{53}, {11}}), Looks(kOwn, true), OwnPools(1, 2, 3), Message(Answer::SyncEnd)),
        Session(Sight({.id = 20002}), StillThere(kMonster, 5500, 10700, 5), Death(kMonster), Gone(kMonster)),
        Session(Death(kOwn), Revival(kOwn), Says::Loot(3001, 5300, 10700)),
        Session(Invitation(kOther, "Bo"), Party(kOther, "Bo", kOwn, "Ann"), ChatOn(1, kOther, "Bo", "hello")),
        Session(MemberStatus(kGuild, 0, 9, 0x12), MemberName(kGuild, 9, "Cy")),
        Session(WagerSays::State({.phase = Invited, .revision = 0}), WagerSays::State({.partnersItems = 1}),
                WagerSays::Item({}), WagerSays::State({.phase = Cancelled, .revision = 2})),
        Session(Message({201, 1}, 9 + bundle.size()).Put<uint32_t>(1, 9 + bundle.size()).Text(9, bundle)),
        {Piece({}, {.act = AsksStall}), Piece(MarketSays::ChannelOpen(), kLong),
         Piece(MarketSays::Goods(kOther, {MarketSays::Potions(600, 5)}), kLook)},
        {Piece({}, {.act = StartsStall}), Piece(MarketSays::ChannelOpen(), kLong),
         Piece(MarketSays::Prices({{kPotion, 9}}))},
    };
    // One entry of a shop, sent twice below so that the list has more than one row.
    const std::string goods = "\x03" + Count(3) + Key("tbProp") + Array({Number(0), Number(1)}) + Key("nQuality") +
                              Number(1) + Key("nPrice") + Number(10);
    sessions.push_back(Session(Goods(ValuesOf({goods, goods}))));
    sessions.push_back(Session(Message({182, 65}).Text(1, "[LT]3"), Message(Answer::CurrentAttributes, 40).Put(3, '\1'),
                               Message(Answer::Looks).Put(1, kOther)));
    // One record to a seed, so that the fuzzer can tell which of them reaches new code.
    for (const std::string& record : GuildRecords()) sessions.push_back({record});
    for (uint8_t form = 0; form <= 20; form++)
        sessions.push_back({Piece(Question("Where?|Here|There", 2).Put(4, form), kTold)});
    for (int command = 1; command <= 12; command++)
        sessions.push_back({Piece(Action(kOther, command, 5600, 10700, 5), kLong)});
    // The 20 frames give the missiles time to move after the cast, which is where their different
    // ways to move matter.
    for (int skill = kFirstShot; skill <= kLastShot; skill++)
        sessions.push_back({Piece(Action(kOther, 5, -1, kMonster, skill, 1), kLong)});
    // Both values share one byte, the generation in the upper half: generation 2 with genre 5
    // gives 0x25. Nine genres by four generations make 36 seeds.
    for (uint8_t genre = 0; genre <= 8; genre++)
        for (const uint8_t generation : {0, 1, 2, 4})
            sessions.push_back({Piece(PotionInBag(501, 1, 0, 0).Put<uint8_t>(5, generation << 4 | genre), kLook)});
    return sessions;
}

/// Of each id a message of zeros; and where it tells its length, one for each of the first kinds that its next byte may name.
std::vector<Pieces> BlankSessions() {
    constexpr size_t kLongest = 1200, kToldSize = 330;
    constexpr uint8_t kKinds = 40;
    std::vector<Pieces> sessions;
    // The loop ends when the byte overflows: after 255 comes 0. It visits the 203 ids from 53 on.
    for (uint8_t id = 53; id != 0; id++) {
        Bytes records;
        // The result is taken as the number of bytes that the message uses. Zero means that no
        // message of that size can be made for this id.
        const size_t size = TranslateServerPacket(Says::Message({id, kLongest}), records);
        // An id that takes up all 330 bytes here is held to be one whose message tells its own
        // length.
        const bool isTold = TranslateServerPacket(Says::Message({id}, kToldSize), records) == kToldSize;
        if (size > 0 && !isTold) sessions.push_back(Session(Says::Message({id, uint16_t(size)})));
        // A positive size is fixed in the client's numbering. These go past the translation, which
        // may not know the id.
        if (const int own = GetProtocolSize(id); own > 0)
            sessions.push_back({Piece(Says::Message({id, uint16_t(own)}), {.frames = 1, .isRecords = 1})});

        // Runs for the ids whose length is told, in each of the two numberings; in the client's, a
        // negative size marks them. Such an id gets 40 seeds, with the kind at offset 3, right
        // behind the two bytes of the length.
        for (const bool isRecords : {false, true})
            for (uint8_t kind = 0; kind < kKinds && (isRecords ? GetProtocolSize(id) < 0 : isTold); kind++)
                sessions.push_back({Piece(Says::Message({id}, kToldSize).Put(3, kind),
                                          {.frames = 1, .isRecords = isRecords, .isTold = 1})});
    }
    return sessions;
}

// --- The target ------------------------------------------------------------------------------------------------------

class Messages : public FuzzTarget {
public:
    Messages() {
        m_rig.recording = false;
        // Puts a world port in place that says it exists, for code that asks for the scene first.
        m_rig.Plug<GameScene>(g_pGameWorld);
    }

    std::vector<Pieces> Seeds() override {
        std::vector<Pieces> seeds = GoodSessions();
        // This one is really played on the rig. It leaves no trace for later runs, as each begins
        // with `Enter`.
        seeds.push_back(VisitOfTheMarket());
        std::ranges::copy(BlankSessions(), std::back_inserter(seeds));
        return seeds;
    }
    std::vector<std::string> Words() override {
        // The own and the other player's ids stand twice, since words are drawn by index: each has
        // 2 chances in 15, the others 1.
        return WordsOf({kOwn, kOwn, kOther, kOther, kMonster, kPotion, kLoot, kGuild, 5400, 10800, 1,
                        SkillTables::kFireball, -1, INT_MAX, INT_MIN});
    }
    size_t MostPieces() const override { return 40; }

    void Run(const Pieces& pieces) override {
        // An input must not depend on the runs before it, or a failure could not be repeated from
        // its file.
        Enter();
        // Each payload is copied into a buffer of its own, so a read past its end leaves the
        // buffer instead of meeting the next piece. An empty piece has no `Turn` and is passed
        // over.
        for (const std::string& piece : pieces)
            if (!piece.empty()) Take(std::bit_cast<Turn>(piece[0]), Bytes(piece.begin() + 1, piece.end()));
        Look();
        // Catches damage that has not crashed anything yet, such as parts of the model that
        // contradict each other.
        if (const auto consistent = WorldIsConsistent(); !consistent) Fail(consistent.message());
    }

private:
    struct GameScene : GameWorldPort {
        bool Exists() const override { return true; }
    };

    /// A start of the core takes as long as fifty runs, so mostly the player only leaves and enters again.
    void Enter() {
        constexpr int kRunsOfAStart = 500;
        // Counts from 1, so the first run takes the cheaper way and run 500 the full start.
        ++m_runs % kRunsOfAStart == 0 ? g_InitCore() : g_ReleaseCore();
        // Items and the bridge's session would otherwise outlive the departure and be found by the
        // next run.
        ClientPlayer().m_ItemList.RemoveAll();
        g_pBridge->SessionReset();
        _mapRefModel = 0;  // cells count who holds them, which shows more
        m_rig.EnterWorld({.money = 1000}, {{53}, {SkillTables::kFireball}});
        m_rig.Meet(Says::OtherPlayer(kOther, "Bo"));
        m_rig.Meet();
        // `Splits` looks for this potion and `StartsStall` sets a price for it; the loot below is
        // there for messages about objects on the ground.
        m_rig.Receive(Says::PotionInBag(kPotion, 7, 2, 1));
        m_rig.Receive(Says::Loot(kLoot, 5400, 10800));
    }

    /// Its answers repeat what was asked, so it is played to be written.
    Pieces VisitOfTheMarket() {
        Enter();
        Pieces pieces;
        // Each piece is both written down and carried out, because the next answer counts only
        // once its request is out.
        const auto play = [&](const Bytes& payload, Turn turn) {
            pieces.push_back(Piece(payload, turn));
            Take(turn, payload);
        };
        // An empty payload: here the act alone matters, since it sends the request that the next
        // piece answers.
        play({}, {.act = OpensMarket});
        play(MarketSays::MarketOpen(), {.frames = 3, .act = QueriesMarket});
        play(MarketSays::Page(2), {.frames = 3, .act = BuysInMarket});
        play(MarketSays::Bought(0), {.frames = 1});
        return pieces;
    }

    void Take(Turn turn, Bytes payload) {
        // The length without the leading id byte: a payload of 330 bytes tells 329. For an empty
        // one the subtraction wraps, but the size check below keeps that number from being
        // written.
        const auto told = static_cast<uint16_t>(payload.size() - 1);
        if (turn.isTold && payload.size() > sizeof told) std::memcpy(&payload[1], &told, sizeof told);
        // Records in the client's numbering skip the translation; everything else goes through it.
        turn.isRecords ? m_rig.ReceiveRecords(payload) : m_rig.Receive(payload);
        m_rig.Step(kFrames[turn.frames]);
        g_pMarket->TickWager(true);
        // Comes last, so that the request is out when the next piece brings its payload.
        Do(turn.act);
    }

    // Must stand before `m_market`, which is built on it. Members are made in this order and
    // destroyed in reverse.
    CoreRig m_rig{AddFiles};
    RealMarket m_market{m_rig, true};
    int m_runs = 0;
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Messages>(); }
