#include "net/bridge/ServerTranslate.h"

#include "net/BridgePort.h"
#include "net/PacketReader.h"
#include "net/bridge/CharacterRecords.h"
#include "net/bridge/ItemPlace.h"
#include "net/bridge/ItemRecords.h"
#include "net/bridge/RecordLayout.h"
#include "net/bridge/ScriptRecords.h"
#include "net/bridge/ShopRecords.h"
#include "net/bridge/TeamRecords.h"

#include <algorithm>
#include <array>

using Id = ServerMessageId;
using Message = std::span<const uint8_t>;
using Records = std::vector<uint8_t>;

namespace {

/// Known from the id, or told by the message: it counts at offset 1 the bytes that follow its id.
struct Length {
    uint16_t count;
    bool told;
};
constexpr Length Bytes(uint16_t count) { return {count, false}; }
constexpr Length Told(uint16_t least) { return {least, true}; }

}  // namespace

// 0: the payload ends before the message does, or the message is too short.
static size_t LengthOf(Message rest, Length length) {
    if (!length.told) return rest.size() >= length.count ? length.count : 0;
    if (rest.size() < 3) return 0;
    const size_t count = rest[1] | rest[2] << 8;
    return count >= length.count && count < rest.size() ? count + 1 : 0;
}

// --- Messages that are not translated here, or hard to measure ---------------------------------------------------------------

static void HandOn(Message message, Records& out) { g_pBridge->TakeMessage(message, out); }
static void Drop(Message, Records&) {}

static void HandOnAttributes(Message message, Records& out) {
    if (message.size() == 40 && message[3] == 1) HandOn(message, out);
}

static Translated ReadAllSkill(Message rest, Records& out) {
    if (rest.size() < 3) return {};
    const size_t told = LengthOf(rest, Told(3));
    const auto message = rest.first(told ? told : rest.size());
    AppendAllSkill(message, out);
    return {message.size()};
}

static Translated ReadStateEffect(Message rest, Records& out) {
    if (rest.size() < 3) return {};
    const size_t length = LengthOf(rest, Told(19));
    if (!length) return {rest.size()};
    AppendStateEffect(rest.first(length), out);
    return {length};
}

static Translated ReadChat(Message rest, Records& out) {
    constexpr size_t kHead = 6, kEnd = 1;
    if (rest.size() < kHead + kEnd) return {};
    const size_t length = kHead + rest[5] + kEnd;
    if (length > rest.size()) return {};
    AppendChat(rest.first(length), out);
    return {length};
}

static Translated ReadTong(Message rest, Records& out) {
    const size_t length = LengthOf(rest, Told(3));
    if (!length) return {};
    return {length, !AppendTong(rest.first(length), out)};
}

// Stalls, the marketplace and the wager game.
static Translated ReadExtension(Message rest, Records& out) {
    const size_t length = LengthOf(rest, Told(3));
    if (!length) return {};
    const auto message = rest.first(length);
    const uint8_t kind = message[3];
    const auto magic = PacketReader(message).skip(4).text(4);
    if ((kind == 'f' || kind == 'g') && magic == "OTT1") return {length, true};  // the scene handles it

    const bool hasMagic = magic == "STP1" || magic == "MKP1";
    const bool isStall = kind == 1 || kind == 2 || kind == 12;
    if (isStall && !hasMagic && length < 12) return {};
    HandOn(message, out);
    return {length};
}

// The same id stands for an extension of the guild and for a character's rank, which does not tell its length.
static Translated ReadTongOrRank(Message rest, Records& out) {
    constexpr size_t kRank = 6;
    const size_t length = LengthOf(rest, Told(4));
    if (length && g_pBridge->TakeMessage(rest.first(length), out)) return {length};
    if (rest.size() < kRank) return {};
    HandOn(rest.first(kRank), out);
    return {kRank};
}

// Settings files, whole: the only message that tells its length in 32 bits, and includes the id.
static Translated ReadFileBundle(Message rest, Records& out) {
    const size_t length = PacketReader(rest).skip(1).u32();
    if (length < 9 || length > rest.size()) return {};
    HandOn(rest.first(length), out);
    return {length};
}

static Translated ReadScriptCommand(Message rest, Records& out) {
    constexpr size_t kHead = 7;
    const size_t length = LengthOf(rest, Told(kHead - 1));
    if (!length || length > 0xFFFF) return {};
    if (PacketReader(rest).at(5).u16() != length - kHead) return {};
    HandOn(rest.first(length), out);
    return {length};
}

// --- What becomes of each message ----------------------------------------------------------------------------------------

namespace {

struct Passed {
    uint8_t id;
    Length length;
    uint8_t clientId;
};
struct Unread {
    uint8_t id;
    Length length;
};
struct Built {
    uint8_t id;
    Length length;
    void (*append)(Message, Records&);
};
struct Read {
    uint8_t id;
    Translated (*read)(Message rest, Records&);
};

}  // namespace

// clang-format off

// Only the id changes, if anything does.
static constexpr Passed kPassed[] = {
    {65, Told(2), 65}, {67, Bytes(1), 67}, {92, Bytes(5), 92},
    {118, Told(7), 119}, {121, Told(3), 189}, {126, Told(2), 188}, {151, Told(6), 151},
    {143, Bytes(2), 143}, {144, Bytes(2), 144}, {147, Bytes(5), 147}, {148, Bytes(6), 148}, {153, Bytes(5), 153},
    {202, Bytes(9), 202},
    {250, Told(2), 250}, {251, Told(2), 251}, {252, Told(2), 252},
};

// The client has no use for these.
static constexpr Unread kDropped[] = {
    {104, Bytes(13)}, {106, Bytes(293)}, {107, Bytes(41)}, {109, Bytes(5)}, {110, Bytes(9)}, {112, Bytes(5)}, {113, Bytes(9)},
    {114, Bytes(5)}, {115, Bytes(5)}, {116, Bytes(106)}, {125, Bytes(3)}, {140, Bytes(42)}, {156, Bytes(16)}, {158, Bytes(30)},
    {159, Bytes(9)}, {164, Bytes(5)}, {169, Bytes(965)}, {171, Bytes(26)}, {175, Bytes(13)}, {177, Bytes(71)}, {178, Bytes(41)},
    {179, Bytes(25)}, {189, Bytes(13)}, {193, Bytes(9)}, {203, Bytes(2)}, {211, Bytes(9)}, {254, Bytes(261)},
    {66, Told(2)}, {71, Told(2)}, {72, Told(2)}, {82, Told(2)}, {83, Told(2)}, {85, Told(2)}, {108, Told(2)}, {111, Told(2)},
    {161, Told(2)}, {162, Told(2)}, {170, Told(2)}, {172, Told(2)}, {174, Told(2)}, {180, Told(14)}, {186, Told(2)},
    {188, Told(2)}, {196, Told(2)}, {199, Told(2)}, {205, Told(2)}, {213, Told(2)}, {214, Told(2)}, {215, Told(2)},
};

// Server id and length, client id and size, fields.
static constexpr auto Place = ServerPlaceToItemPosition;
static constexpr RecordLayout kRebuilt[] = {
    {53, 25, Id::SwitchServer, 23, {{1, 3, 16}, {17, 19, 4}, {21, 23, 2}}},
    {73, 34, Id::SyncWorld, 14, {{1, 1, 4}, {5, 9, 4}, {9, 13, 1}, {10, 14, 4}}},
    {78, 13, Id::SyncNpcMinPlayer, 21, {{5, 9, 4}, {9, 5, 4}, {13, 3, 2}, {17, 1, 2}}},
    {79, 5, Id::NetCommandRemoveNpc, 9, {{1, 1, 4}}},
    {80, 13, Id::NetCommandWalk, 13, {{1, 1, 4}, {5, 9, 4}, {9, 5, 4}}},
    {81, 13, Id::NetCommandRun, 13, {{1, 5, 8}, {9, 1, 4}}},
    {84, 13, Id::NetCommandJump, 13, {{1, 9, 4}, {5, 5, 4}, {9, 1, 4}}},
    {87, 5, Id::NetCommandDeath, 5, {{1, 1, 4}}},
    {88, 6, Id::NetCommandChgCurCamp, 6, {{1, 1, 4}, {5, 5, 1}}},
    {89, 6, Id::NetCommandChgCamp, 6, {{1, 1, 4}, {5, 5, 1}}},
    {90, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {93, 14, Id::GetCurAttribute, 14, {{1, 1, 1}, {2, 2, 8}, {10, 10, 4}}},
    {94, 15, Id::GetSkillLevel, 25, {{1, 1, 4}, {5, 5, 4}, {13, 13, 2}, {21, 9, 4}}},
    {96, 5, Id::RemoveItem, 5, {{1, 1, 4}}},
    {97, 13, Id::SyncMoney, 13, {{1, 1, 8}, {9, 9, 4}}},
    {98, 7, Id::MoveItem, 7, {{1, 2, 1, Place}, {2, 3, 1}, {3, 1, 1}, {4, 6, 1, Place}, {5, 5, 1}, {6, 4, 1}}},
    {101, 6, Id::SyncObjectState, 6, {{1, 1, 1}, {2, 2, 4}}},
    {102, 6, Id::SyncObjectDir, 6, {{1, 1, 1}, {2, 2, 4}}},
    {103, 6, Id::SyncObjectRemove, 6, {{1, 1, 4}, {5, 5, 1}}},
    {117, 6, Id::TradeChangeState, 10, {{1, 1, 1}, {2, 2, 4}}},
    {119, 5, Id::TradeMoneySync, 5, {{1, 1, 4}}},
    {120, 2, Id::TradeDecision, 2, {{1, 1, 1}}},
    {122, 11, Id::UpdateNpcState, 149, {{1, 1, 1}, {5, 2, 1}, {9, 3, 1}, {13, 4, 1}, {17, 5, 1}, {21, 6, 1}, {145, 7, 4}}},
    {123, 8, Id::SetFactionData, 8, {{1, 1, 1}, {2, 2, 2}, {4, 4, 4}}},
    {124, 1, Id::LeaveFaction, 1, {}},
    {127, 5, Id::GetLeadExp, 9, {{5, 1, 4}}},
    {129, 5, Id::TradePressOkSync, 13, {{9, 1, 4}}},
    {130, 5, Id::Ping, 5, {{1, 1, 4}}},
    {131, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {133, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {136, 3, Id::OpenStoreBox, 9, {{5, 1, 2}}},
    {137, 6, Id::PlayerRevive, 6, {{1, 1, 4}, {5, 5, 1}}},
    {138, 5, Id::RequestNpcFail, 5, {{1, 1, 4}}},
    {139, 9, Id::TradeApplyStart, 13, {{1, 1, 4}, {5, 5, 4}}},
    {141, 7, Id::ItemAutoMove, 7, {{1, 1, 1, Place}, {2, 2, 2}, {4, 4, 1, Place}, {5, 5, 2}}},
    {152, 51, Id::TongCreate, 35, {{1, 1, 1}, {2, 10, 32}}},
    {154, 7, Id::NpcGoldChange, 7, {{1, 1, 4}, {5, 5, 2}}},
    {160, 7, Id::LinuxFoundryResult, 7, {{1, 1, 6}}},
    {197, 17, Id::Npcsetpos, 21, {{1, 1, 4}, {5, 9, 4}, {9, 5, 4}}},
};
static_assert(std::ranges::all_of(kRebuilt, &RecordLayout::IsSound));

static constexpr Built kBuilt[] = {
    {68, Bytes(68), AppendCurPlayer},
    {70, Bytes(14), AppendCurNormalData},
    {74, Told(23), AppendPlayer},
    {75, Bytes(24), AppendPlayerMin},
    {76, Told(33), AppendNpc},
    {77, Bytes(18), AppendNpcMin},
    {86, Bytes(22), TranslateNpcActionPacket},
    {95, Bytes(80), AppendItem},
    {99, Told(15), AppendScriptAction},
    {100, Told(34), AppendObject},
    {105, Told(3), AppendTeam},
    {128, Bytes(130), AppendLevelUp},
    {132, Bytes(13), AppendSaleBox},
    {145, Told(7), AppendPkState},
    {146, Told(7), AppendPkState},
    {149, Bytes(1146), AppendViewedEquipment},
    {150, Bytes(466), AppendLadder},
    {155, Bytes(13), AppendDurability},
    {166, Bytes(5), AppendStoreBoxState},
    {187, Told(3), HandOnAttributes},
    {198, Bytes(9), AppendPlayerExp},
    {208, Bytes(577), AppendSaleTabs},
};

// Features handle these through the port.
static constexpr Unread kHandedOn[] = {
    {134, Told(4)},     // a notice
    {142, Bytes(1)},    // an item was moved
    {163, Told(2)},     // a script's dialog
    {167, Bytes(9)},    // a task value
    {168, Bytes(9)},    // how many items lie on a stack
    {173, Bytes(22)},   // a character's looks
    {176, Told(2)},     // the battle ranking
    {181, Bytes(641)},  // task values
    {182, Bytes(65)},   // the combo counter and its like
    {194, Told(2)},     // guild extensions
    {195, Told(2)},
    {200, Told(12)},    // a piece of the server's settings files
    {204, Bytes(102)},  // the own resistances
    {206, Bytes(6)},    // the purse of the treasure shop
    {209, Bytes(9)},    // a character's camp
};

static constexpr Read kRead[] = {
    {69, ReadAllSkill},
    {91, ReadChat},
    {135, ReadStateEffect},
    {157, ReadExtension},
    {165, ReadTongOrRank},
    {201, ReadFileBundle},
    {207, ReadScriptCommand},
    {253, ReadTong},
};

// clang-format on

namespace {

/// One of the rows above. Without any the translation stops.
struct Rule {
    Length length{};
    uint8_t clientId = 0;
    const RecordLayout* layout = nullptr;
    void (*append)(Message, Records&) = nullptr;
    Translated (*read)(Message, Records&) = nullptr;
};

}  // namespace

// By the server's id.
static constexpr std::array<Rule, 256> kRules = [] {
    std::array<Rule, 256> rules{};
    std::array<bool, 256> taken{};
    const auto add = [&](uint8_t id, const Rule& rule) {
        if (taken[id]) throw "two rows for one message";  // which stops the compiler
        taken[id] = true;
        rules[id] = rule;
    };
    for (const auto& row : kPassed) add(row.id, {.length = row.length, .clientId = row.clientId});
    for (const auto& row : kDropped) add(row.id, {.length = row.length, .append = Drop});
    for (const auto& row : kRebuilt) add(row.key, {.length = Bytes(row.needs), .layout = &row});
    for (const auto& row : kBuilt) add(row.id, {.length = row.length, .append = row.append});
    for (const auto& row : kHandedOn) add(row.id, {.length = row.length, .append = HandOn});
    for (const auto& row : kRead) add(row.id, {.read = row.read});
    return rules;
}();

Translated TranslateServerPacket(std::span<const uint8_t> rest, std::vector<uint8_t>& out) {
    if (rest.empty()) return {};
    const Rule& rule = kRules[rest[0]];
    if (rule.read) return rule.read(rest, out);
    const size_t length = LengthOf(rest, rule.length);
    if (!length) return {};
    const auto message = rest.first(length);
    if (rule.layout)
        rule.layout->Append(message, out);
    else if (rule.append)
        rule.append(message, out);
    else if (rule.clientId == message[0])
        return {length, true};
    else
        RecordWriter(out, rule.clientId, length).copy(1, message.subspan(1));
    return {length};
}

bool TranslateServerPayload(std::vector<uint8_t>& payload, std::vector<uint8_t>& spare) {
    const std::span<const uint8_t> all = payload;
    auto& out = spare;
    out.clear();
    bool changed = false;
    size_t at = 0;
    while (at < all.size()) {
        const auto rest = all.subspan(at);
        const auto [consumed, same] = TranslateServerPacket(rest, out);
        if (!consumed) break;
        // Nothing is copied before the first change; then all that went before it is.
        if (!changed && !same) out.insert(out.begin(), all.begin(), all.begin() + at);
        if (changed && same) out.insert(out.end(), rest.begin(), rest.begin() + consumed);
        changed = changed || !same;
        at += consumed;
    }
    if (changed) {
        out.insert(out.end(), all.begin() + at, all.end());
        payload.swap(out);
    }
    return !payload.empty();
}
