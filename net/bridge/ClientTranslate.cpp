/*
 * Turns a client message into what the game server expects, driven by a table sorted by message
 * number. Chat and stall names take paths of their own; otherwise the first row of that number
 * whose condition holds decides. The message is then copied, perhaps under another number, or
 * Rebuild makes a record of fixed size from moved fields, a check word and the row's finish
 * function. Finish functions may consult the player's state through g_pBridge, and SwitchRide also
 * changes it, so each message must be translated only once.
 */
#include "net/bridge/ClientTranslate.h"

#include "base/ClientSettings.h"
#include "base/LoginChoices.h"
#include "net/BridgePort.h"
#include "net/BuySellInfo.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "net/bridge/ClientChat.h"
#include "net/bridge/ClientForms.h"
#include "net/bridge/ItemPlace.h"
#include "net/bridge/RecordWriter.h"
#include "net/bridge/TeamRecords.h"

#include <algorithm>

using Id = ClientMessageId;
using Check = ClientSettings::CheckConstants;
using Message = std::span<const uint8_t>;

// --- What moving fields cannot say -----------------------------------------------------------------------------------------

static uint8_t Place(uint8_t place) { return static_cast<uint8_t>(ItemPlaceToServer(place)); }
// Makes 1 of every value but 0, for fields where the server's layout has a plain yes or no.
static uint8_t Flag(uint8_t value) { return value != 0; }

// The offset and the word are template arguments because a row's finish is a plain function
// pointer, which cannot carry values of its own. PutWord<4, 1> writes the word 1 at offset 4.
template <size_t kAt, uint32_t kWord>
static void PutWord(Message, RecordWriter& record) {
    record.put(kAt, kWord);
}

// Goods for some currencies are known by their shop and their position in it, others by the position alone.
static bool NeedShop(const BuySellInfo& open) {
    // As an unsigned number a negative tab becomes a huge one, so the single comparison below
    // keeps both ends of the arrays.
    const auto tab = static_cast<uint32_t>(open.selectedTab);
    if (tab >= BuySellInfo::kTabs || open.flags[tab] != 0) return false;
    return open.currencySelectors[tab] == 3 || open.currencySelectors[tab] == 12;
}

// The shop goes above the lowest 20 bits and the position into them: shop 2, position 5 gives 2 *
// 1048576 + 5 = 2097157. With no shop open, or one whose currency does not ask for it, the
// position goes alone.
static void PutGoods(Message message, RecordWriter& record) {
    PacketReader in(message);
    const uint32_t shop = in.skip(1).u32(), position = in.u8();
    const BuySellInfo* const open = g_pBridge->OpenShop();
    record.put(4, open && NeedShop(*open) ? shop << 20 | position : position);
}

// The shorter purchase message names no place in the bag, so the place is set here and the two
// bytes before it stay 0. The longer one fills all three by moves.
static void PutGoodsIntoBag(Message message, RecordWriter& record) {
    constexpr uint8_t kBag = 3;
    record.put(3, kBag);
    PutGoods(message, record);
}

// Tells what the character does now; it changes to the opposite at once, without waiting for the server.
static void SwitchRide(Message, RecordWriter& record) {
    // The state is read once, before the switch, so that the record and the new state cannot
    // disagree: a rider sends 1 and is then noted as not riding.
    const bool rides = g_pBridge->Rides();
    record.put(11, static_cast<uint8_t>(rides));
    g_pBridge->RideSwitched(!rides);
}

// The digits among the characters of the code, as one number; -1 when it does not fit 32 bits.
static void PutLockNumber(Message message, RecordWriter& record) {
    // Limiting after each digit keeps the 64-bit product from overflowing, and a number that has
    // reached the limit stays there. "12a34" gives 1234, "4294967296" gives the limit, whose 32
    // bits read as -1, and a code without digits gives 0.
    uint64_t number = 0;
    for (const char each : PacketReader(message).skip(1).text(32)) {
        if (each < '0' || each > '9') continue;
        number = std::min<uint64_t>(10 * number + (each - '0'), UINT32_MAX);
    }
    record.put<uint8_t>(1, 4).put(2, static_cast<uint32_t>(number));
}

// The whole word is tested before it shrinks to a byte; 256, whose lowest byte is 0, must still
// count as yes. The row's condition of more than 12 bytes guarantees that the word at 9 to 12 is
// there.
static void PutWhetherAll(Message message, RecordWriter& record) {
    record.put(9, Flag(PacketReader(message).skip(9).u32() != 0));
}

// Who goes on playing without the client: the account's password in the form that the server expects, and the role.
static void PutAccount(Message, RecordWriter& record) {
    // Two fields of 32 bytes behind the id make up the row's 65 bytes. The role chosen at login
    // goes before the bridge's own name, and a longer name is cut to fit its field.
    constexpr size_t kField = 32;
    const std::string& chosen = m_ClientChoices.role;
    m_ClientChoices.WritePasswordDigits({record.at(1), kField});
    record.text(1 + kField, (chosen.empty() ? g_pBridge->RoleName() : chosen).substr(0, kField));
}

// Eight characters from offset 7 go to 5, and so end before the last byte of the 14-byte record.
static void PutTongName(Message message, RecordWriter& record) {
    record.text(5, PacketReader(message).skip(7).text(8));
}

// --- What becomes of each message ------------------------------------------------------------------------------------------

namespace {

/// A message of the client's, by its name or, when it has none, its number.
struct ClientId {
    // Both constructors are implicit so that a row can begin with a name or a bare number.
    constexpr ClientId(Id id) : value(static_cast<uint8_t>(id)) {}
    constexpr ClientId(int id) : value(static_cast<uint8_t>(id)) {}
    uint8_t value;
};

/// Either the least length, and shorter messages are refused; or a condition, and others are for the next row.
struct When {
    // A row with a length has no condition and so fits every message of its number; a row of the
    // same number after it would never be reached. A row with a condition keeps the least length
    // of 1, which any message meets that gets as far as the table.
    constexpr When(int length) : least(length) {}
    constexpr When(bool (*condition)(Message)) : holds(condition) {}
    uint16_t least = 1;
    bool (*holds)(Message) = nullptr;
};

/// The game server's number of a message. Those of a family share one, and have their kind behind their length.
struct GameServerWireId {
    uint8_t id;
    // -1 stands for a message outside the families, since 0 is a real kind, as in Extension(0).
    int kind = -1;
};
constexpr GameServerWireId Team(int kind) { return {83, kind}; }
constexpr GameServerWireId Tong(int kind) { return {253, kind}; }
constexpr GameServerWireId Extension(int kind) { return {124, kind}; }

/// Where the server expects the word that proves the session, and the constant that serves while the session has none.
struct CheckWord {
    uint16_t at;
    // A pointer to the member, not its value: the table is fixed at build time, while the constant
    // is read from the settings when a message is translated. Null means that the record has no
    // check word.
    uint32_t Check::*constant = nullptr;
};

// Moves, check word and finish take effect only with a size above 0; the branch that copies a
// message whole does not look at them.
struct Row {
    ClientId client;
    When when;
    GameServerWireId wire{0};                  ///< 0: the client's
    uint16_t size = 0;                         ///< 0: the message is copied whole
    std::initializer_list<FieldMove> moves{};  ///< those beyond the end of a short message leave their field 0
    CheckWord check{};
    void (*finish)(Message, RecordWriter&) = nullptr;

    // Covers the targets of the moves alone. Room for the check word and for what finish writes
    // must be counted by hand when a row's size changes.
    constexpr bool IsSound() const {
        return std::ranges::all_of(moves, [this](const FieldMove& move) { return move.to + move.count <= size; });
    }
};

}  // namespace

// Of a row that refuses whatever comes to it.
constexpr int kNoLength = 0xFFFF;

// clang-format off

// Client message, when; the server's id and size, fields {to, from, bytes}, check word. The first row that fits counts; a message
// without one is of no use to the server.
static constexpr Row kRows[] = {
    {65, 1}, {66, 1}, {67, 1}, {68, 1}, {69, 1}, {71, 1}, {72, 1}, {73, 1}, {74, 1},
    {Id::Walk, 9, {75}, 13, {{1, 1, 4}, {5, 5, 4}}, {9, &Check::walk}},
    {Id::Run, 9, {76}, 13, {{1, 1, 4}, {5, 5, 4}}, {9, &Check::run}},
    {Id::Skill, 13, {77}, 17, {{1, 9, 4}, {5, 1, 4}, {9, 5, 4}}, {13, &Check::skill}},
    {Id::Jump, Is<13>},
    {Id::Jump, 5, Team(1), 8, {{4, 1, 4}}},
    {Id::TeamCreate, 1, Team(2), 8, {{4, 1, 4}}},
    {Id::TeamOpenClose, 1, Team(3), 8, {{4, 2, 1}}},
    {Id::TeamApplyJoin, 5, Team(4), 8, {{4, 1, 4}}},
    {Id::TeamAcceptMember, 5, Team(5), 8, {{4, 1, 4}}},
    {Id::TeamLeave, 1, Team(6), 8, {{4, 1, 4}}},
    {Id::TeamKick, 5, Team(7), 8, {{4, 1, 4}}},
    {Id::TeamChangeCaptain, Is<1>},
    {Id::TeamChangeCaptain, 5, Team(8), 8, {{4, 1, 4}}},
    {Id::TeamDismiss, IsTwoTexts},
    {Id::TeamDismiss, 1, Team(9), 8},
    {Id::SetPk, 1, {84}},
    {Id::AddBaseAttribute, Is<9>, {88}, 17, {{1, 1, 8}}},
    {Id::AddBaseAttribute, Is<17>},
    {Id::AddBaseAttribute, 6, {87}, 14, {{1, 1, 1}, {2, 2, 4}}},
    {Id::UseItem, UsesItemIn<3, 7>},  // the bag, and the quick-use bar by the server's number
    {Id::UseItem, UsesItemIn<13>, {89}, 16, {{1, 1, 15}, {7, 7, 1, Place}}},  // and by the client's
    {Id::UseItem, Is<9>, {88}, 17, {{1, 1, 8}}},
    {Id::UseItem, Is<17>, {88}},
    {Id::UseItem, kNoLength},
    {90, 8, {89}, 16, {{1, 2, 1}, {6, 3, 1}, {7, 1, 1, Place}, {12, 4, 4}}},
    {Id::PickUp, 8, {90}, 12, {{1, 7, 1}, {2, 6, 1}, {3, 5, 1, Place}, {4, 1, 4}}},
    {Id::MoveItem, 7, {91}, 7, {{1, 3, 1}, {2, 5, 1}, {3, 1, 1, Place}, {4, 2, 1}, {5, 6, 1}, {6, 4, 1, Place}}},
    {Id::Sell, 5, {92}, 13, {{1, 1, 4}}},
    {Id::Buy, IsLonger<9>, {93}, 12, {{1, 9, 1}, {2, 8, 1}, {3, 7, 1, Place}}, {}, PutGoods},
    {Id::Buy, 7, {93}, 12, {}, {}, PutGoodsIntoBag},
    {Id::ThrowAwayItem, 1, {94}, 1},
    {Id::PlayerSelectUI, Is<5>},
    {Id::PlayerSelectUI, 9, {95}, 17, {{1, 1, 4}, {5, 5, 4}}},
    {97, Tells<6, 262>},
    {Id::TradeOpen, 1, {105}},
    {Id::TradeClose, Is<5>},
    {Id::TradeClose, 1, {106}},
    {Id::TradeApplyStart, 5, {107}, 9, {{1, 1, 4}}, {5, &Check::tradeRequest}},
    {Id::TradeMoveMoney, Is<1>},
    {Id::TradeMoveMoney, 5, {108}},
    {Id::TradeDecision, Is<5>},
    {Id::TradeDecision, 2, {109}, 2, {{1, 1, 1}}},
    {Id::DialogNpc, 5, {110}, 9, {{1, 1, 4}}, {5, &Check::dialogNpc}},
    {Id::TeamInvite, 5, Team(10), 8, {{4, 1, 4}}},
    {Id::SetAuraSkill, 5, {111}},
    {Id::TeamInviteReply, 6, Team(11), 9, {{4, 1, 1}, {5, 2, 4}}},
    {Id::PingReply, 9, {112}, 9, {{1, 1, 4}, {5, 5, 4}}},
    {Id::Sit, 2, {113}},
    {Id::ObjectClick, 9, {114}},
    {Id::StoreMoney, 6, {115}, 14, {{1, 1, 1}, {2, 2, 4}}, {6, &Check::moneyMove}},
    {Id::Revive, 1, {116}, 13},
    {Id::TradeInviteReply, Is<9>},
    {Id::TradeInviteReply, 6, {117}, 10, {{1, 1, 1}, {2, 2, 4}}, {6, &Check::tradeAnswer}},
    {Id::SetNormalPkState, 2, {118}},
    {Id::EnmityPk, 5, {119}, 5, {{1, 1, 4}}},
    {Id::ViewEquip, 5, {120}},
    {Id::QueryLadder, 5, {121, 1}, 8, {{4, 1, 4}}},
    {Id::Repair, 5, {122}, 9, {{1, 1, 4}}},
    {118, 9, Extension(0), 20, {{12, 1, 4}, {16, 5, 4}}, {}, PutWord<4, 1>},
    {Id::StallQuery, 5, Extension(5), 8, {{4, 1, 4}}},
    {122, 1, Extension(3), 4},
    {Id::Ride, 1, {123}, 16, {}, {}, SwitchRide},
    {Id::Extension, IsExtension},
    {125, Is<30>},
    {Id::UnlockChest, Is<9, 3, 0, 0, 0>},
    {Id::UnlockChest, 33, {132}, 14, {}, {}, PutLockNumber},
    {Id::BreakItem, Is<50>},
    {Id::BreakItem, IsLonger<12>, {133}, 10, {{1, 1, 4}, {5, 5, 4}}, {}, PutWhetherAll},
    {Id::AskReply, IsAnswer},
    {131, Is<4, 0>},
    {Id::SetPortraitImage, Is<14>},
    {Id::SetPortraitImage, IsLonger<4>, {126}, 9, {{5, 1, 4}}, {}, PutWord<1, 3>},
    {Id::DaTau, Is<10>},
    {Id::UiCmdScript, Is<17>},
    {135, Is<26, 2>},
    {135, Is<26, 3, 77>, {135}, 26, {{1, 1, 25}}, {15, &Check::skill}},
    {135, Is<26, 3, 75>, {135}, 26, {{1, 1, 25}}, {11, &Check::walk}},
    {Id::OpenProgressBar, IsGift},
    {Id::Offline, Is<9>},
    {Id::Offline, 1, {140}, 65, {}, {}, PutAccount},
    {Id::DirectSell, 5, {92}, 13, {{1, 1, 4}}},
    {Id::WithdrawMoney, 6, {115}, 14, {{1, 1, 1}, {2, 2, 4}}, {6, &Check::moneyMove}},

    {144, Is<25>}, {145, Is<5>}, {Id::Compound, IsRequest146}, {151, Is<1>}, {153, IsRequest153}, {154, IsRequest154},
    {Id::Logout, Is<1>}, {Id::OpenShopText, IsTextCommand}, {Id::TongExtension, Tells<2, 0xFFFF>}, {166, Is<5>},
    {Id::ApplySyncFile, Is<9>}, {168, Is<9>}, {170, Is<13>}, {Id::ScriptRequest, IsScriptRequest}, {Id::OpenMarket, Is<5>},
    {175, Is<33>}, {176, Is<65>}, {177, Is<5>}, {178, Is<2>}, {Id::Extend, IsChannelControl},
    {Id::ExtendFriend, Is<38, 37, 0, 7, 0>}, {Id::ExtendFriend, Is<39, 38, 0, 7, 1>}, {Id::ExtendFriend, Is<38, 37, 0, 7, 3>},

    {Id::TongCommand, IsTong<1, 14>}, {Id::TongCommand, IsTong<2, 8>}, {Id::TongCommand, IsTong<3, 13>},
    {Id::TongCommand, IsTong<5, 42>}, {Id::TongCommand, IsTong<8, 49>}, {Id::TongCommand, IsTong<9, 4>},
    {Id::TongCommand, IsTong<11, 12>}, {Id::TongCommand, IsTong<12, 40>}, {Id::TongCommand, IsTong<13, 8>},
    {Id::TongCommand, IsTong<14, 13>}, {Id::TongCommand, IsTong<15, 37>}, {Id::TongCommand, IsTong<16, 16>},
    {Id::TongCommand, IsTong<18, 4>},
    {Id::TongCommand, IsTong<1, 40>, Tong(1), 14, {{4, 4, 1}}, {}, PutTongName},
    {Id::TongCommand, IsTong<3, 8>, Tong(2), 8, {{4, 4, 4}}},
    {Id::TongCommand, IsTong<5, 13>, Tong(3), 13, {{4, 4, 4}, {8, 8, 4}, {12, 12, 1, Flag}}},
    {Id::TongCommand, IsTong<8, 44>, Tong(5), 42, {{4, 4, 4}, {8, 8, 1, GuildRank}, {9, 10, 1, GuildRank}, {10, 12, 32}}},
    {Id::TongCommand, IsTong<9, 42>, Tong(6), 42, {{4, 4, 4}, {8, 8, 1, GuildRank}, {9, 9, 1}, {10, 10, 32}}},
    {Id::TongCommand, IsTong<10, 42>, Tong(6), 42, {{4, 4, 4}, {8, 8, 1, GuildRank}, {9, 9, 1}, {10, 10, 32}}},
    {Id::TongCommand, IsTong<11, 42>, Tong(7), 42, {{4, 4, 4}, {8, 8, 1, GuildRank}, {9, 9, 1}, {10, 10, 32}}},
    {255, 1},
};

// clang-format on

static constexpr uint8_t IdOf(const Row& row) { return row.client.value; }
// The lookup is a binary search, so a row out of order has to stop the build. Rows of one number
// may stand side by side, and their order among themselves decides which is tried first.
static_assert(std::ranges::is_sorted(kRows, {}, IdOf) && std::ranges::all_of(kRows, &Row::IsSound));

// A family's record has its length at 1 and its kind at 3, which is why the moves of such rows
// write from offset 4 on.
static RecordWriter Start(GameServerWireId wire, size_t size, std::vector<uint8_t>& out) {
    RecordWriter record(out, wire.id, size);
    if (wire.kind >= 0) record.length().put(3, static_cast<uint8_t>(wire.kind));
    return record;
}

static void Rebuild(const Row& row, Message message, uint32_t sessionWord, std::vector<uint8_t>& out) {
    RecordWriter record = Start(row.wire, row.size, out);
    // A move whose source reaches past the message is left out. TeamOpenClose accepts a single
    // byte, for instance, and its field at 4 then stays 0.
    for (const FieldMove& move : row.moves)
        if (move.from + move.count <= message.size()) record.move(message, {&move, 1});
    // The session's word is 0 when the two session values are equal, as before they are known if
    // both are 0; the constant then takes its place.
    if (row.check.constant)
        record.put(row.check.at, sessionWord ? sessionWord : g_ClientSettings.check.*row.check.constant);
    // Comes last, so what it writes stands over anything that the moves or the check word put
    // there.
    if (row.finish) row.finish(message, record);
}

// Needs a path outside the table because the record's size follows the name, and rows have fixed
// sizes. A name of 5 characters gives 17 bytes: the count at 8 and the text from 12.
static void AppendStallName(Message message, std::vector<uint8_t>& out) {
    const auto name = PacketReader(message).skip(1).text(32);
    Start(Extension(1), 12 + name.size(), out).put(8, static_cast<uint32_t>(name.size())).text(12, name);
}

// The result and `dropped` must be read together: true alone means that `out` is ready to send.
bool TranslateClientPacket(std::span<const uint8_t> message, uint32_t p, uint32_t q, std::vector<uint8_t>& out,
                           bool& dropped) {
    constexpr uint8_t kStallName = 119;
    out.clear();
    dropped = false;
    // Everything below reads the first byte, and the conditions in the table count on a message
    // that is not empty.
    if (message.empty()) return false;
    if (message[0] == static_cast<uint8_t>(Id::ExtendChat)) return TranslateClientChat(message, out, dropped);
    if (message[0] == kStallName) {
        // The id and the 32 bytes of the name field.
        if (message.size() < 33) return false;
        AppendStallName(message, out);
        return true;
    }

    const auto rows = std::ranges::equal_range(kRows, message[0], {}, IdOf);
    // For Jump, 13 bytes satisfy the first row and are copied. Any other length falls to the
    // second row, which refuses fewer than 5 bytes and rebuilds the rest as kind 1 of the team
    // family.
    const auto row =
        std::ranges::find_if(rows, [&](const Row& each) { return !each.when.holds || each.when.holds(message); });
    // No fitting row means dropped, not refused. A number whose misfits are to be refused needs a
    // last row with a length, as UseItem has with kNoLength.
    dropped = row == rows.end();
    if (dropped) return true;
    if (message.size() < row->when.least) return false;
    if (row->size > 0) {
        Rebuild(*row, message, p ^ q, out);
    } else {
        out.assign(message.begin(), message.end());
        // Only the number changes here; the rest of the message has the same layout on both sides.
        if (row->wire.id) out[0] = row->wire.id;
    }
    return true;
}
