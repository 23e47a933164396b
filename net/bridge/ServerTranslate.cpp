/*
 * Cuts a game server payload into messages by a table of rules, looked up by the server's id in
 * the first byte, and turns each message into client records. A rule either names a function that
 * measures the message itself, or gives a length and what to do with that many bytes: copy them,
 * rebuild them by a layout, or call a function, which may also drop them. ServerPayloadReader
 * drives this one message at a time and reads out the records of one before it translates the
 * next. A length of 0 ends the translation for good, and what is left goes out as it came.
 */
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
    // For a told length this is the least that the message may count, so Told(2) admits messages
    // of 3 bytes and more.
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
    // The counter has its low byte first and leaves out the id: 05 00 makes a message of 6 bytes.
    // That is why it must be less than what is left, which includes the id.
    const size_t count = rest[1] | rest[2] << 8;
    return count >= length.count && count < rest.size() ? count + 1 : 0;
}

// --- Messages that are not translated here, or hard to measure ---------------------------------------------------------------

static void HandOn(Message message, Records& out) { g_pBridge->TakeMessage(message, out); }
// The row still has a length, so the translation steps over the message and goes on.
static void Drop(Message, Records&) {}
// The server's id stays in front, whereas a row of kPassed puts the client's there.
static void Pass(Message message, Records& out) { out.insert(out.end(), message.begin(), message.end()); }

static void HandOnAttributes(Message message, Records& out) {
    // A message of another size or kind is used up without a record, as the caller goes by the
    // length from the table. Told(3) in its row ensures that there is a byte at 3.
    if (message.size() == 40 && message[3] == 1) HandOn(message, out);
}

static size_t ReadAllSkill(Message rest, Records& out) {
    if (rest.size() < 3) return 0;
    const size_t told = LengthOf(rest, Told(3));
    // If the told length doesn't fit, the whole rest counts as this message, and nothing behind it
    // is translated.
    const auto message = rest.first(told ? told : rest.size());
    AppendAllSkill(message, out);
    return message.size();
}

static size_t ReadStateEffect(Message rest, Records& out) {
    if (rest.size() < 3) return 0;
    const size_t length = LengthOf(rest, Told(19));
    // Unlike a 0, this uses up the rest, so none of it is read as client messages.
    if (!length) return rest.size();
    AppendStateEffect(rest.first(length), out);
    return length;
}

static size_t ReadChat(Message rest, Records& out) {
    constexpr size_t kHead = 6, kEnd = 1;
    if (rest.size() < kHead + kEnd) return 0;
    // The byte at 5 counts only what lies between head and end: with 10 there, the message has 6 +
    // 10 + 1 = 17 bytes.
    const size_t length = kHead + rest[5] + kEnd;
    if (length > rest.size()) return 0;
    AppendChat(rest.first(length), out);
    return length;
}

static size_t ReadTong(Message rest, Records& out) {
    const size_t length = LengthOf(rest, Told(3));
    if (!length) return 0;
    const auto message = rest.first(length);
    // False means that the client takes the message as it is. One whose length doesn't suit its
    // kind answers true and ends here without a record.
    if (!AppendTong(message, out)) Pass(message, out);
    return length;
}

// Stalls, the marketplace and the wager game.
static size_t ReadExtension(Message rest, Records& out) {
    const size_t length = LengthOf(rest, Told(3));
    if (!length) return 0;
    const auto message = rest.first(length);
    const uint8_t kind = message[3];
    const auto magic = PacketReader(message).skip(4).text(4);
    // It takes both the kind and the magic to make a wager message, which goes to the client
    // unchanged; the others go to the port.
    const bool isWager = (kind == 'f' || kind == 'g') && magic == "OTT1";
    const bool hasMagic = magic == "STP1" || magic == "MKP1";
    const bool isStall = kind == 1 || kind == 2 || kind == 12;
    // A stall message without one of the two magics needs 12 bytes. A shorter one stops the
    // translation, even though its length was told.
    if (isStall && !hasMagic && length < 12) return 0;
    isWager ? Pass(message, out) : HandOn(message, out);
    return length;
}

// The same id stands for an extension of the guild and for a character's rank, which does not tell its length.
static size_t ReadTongOrRank(Message rest, Records& out) {
    constexpr size_t kRank = 6;
    const size_t length = LengthOf(rest, Told(4));
    // The guild's reading must be tried first, because the other accepts any six bytes. If the
    // port declines it, the same bytes are read as a rank, even where they seemed to tell a
    // length.
    if (length && g_pBridge->TakeMessage(rest.first(length), out)) return length;
    if (rest.size() < kRank) return 0;
    HandOn(rest.first(kRank), out);
    return kRank;
}

// Settings files, whole: the only message that tells its length in 32 bits, and includes the id.
static size_t ReadFileBundle(Message rest, Records& out) {
    const size_t length = PacketReader(rest).skip(1).u32();
    // Nothing is added for the id as in LengthOf, since this length already counts it.
    if (length < 9 || length > rest.size()) return 0;
    HandOn(rest.first(length), out);
    return length;
}

static size_t ReadScriptCommand(Message rest, Records& out) {
    constexpr size_t kHead = 7;
    const size_t length = LengthOf(rest, Told(kHead - 1));
    // The highest count, 65535, would make a message of 65536 bytes with its id; that one case is
    // refused.
    if (!length || length > 0xFFFF) return 0;
    // Two lengths must agree: with 3 bytes behind the head the counter says 9, the message has 10
    // bytes, and the field at 5 must say 3.
    if (PacketReader(rest).at(5).u16() != length - kHead) return 0;
    HandOn(rest.first(length), out);
    return length;
}

// --- What becomes of each message ----------------------------------------------------------------------------------------

namespace {

struct Passed {
    GameServerMessageId id;
    Length length;
    ServerMessageId clientId;
};
struct Dropped {
    uint8_t id;
    Length length;
};
using Rebuilt = RecordLayoutOf<GameServerMessageId>;
// The function gets exactly one message, already measured, so it may read as far as the row's
// length without a check: Told(3) lets AppendTeam look at offset 3.
struct Built {
    GameServerMessageId id;
    Length length;
    void (*append)(Message, Records&);
};
struct HandedOn {
    GameServerMessageId id;
    Length length;
};
// The function gets all that is left of the payload, not one message, and has to check the size
// before it reads.
struct Read {
    GameServerMessageId id;
    size_t (*read)(Message rest, Records&);  ///< answers as TranslateServerPacket
};

}  // namespace

// clang-format off

using enum GameServerMessageId;

// Only the id changes, if anything does.
static constexpr Passed kPassed[] = {
    {GameServerMessageId{65}, Told(2), Id{65}},
    {SyncEnd, Bytes(1), Id::SyncEnd},
    {PlayerExp, Bytes(5), Id::PlayerExp},
    {NpcSetMenuState, Told(7), Id::NpcSetMenuState},
    {ChatScreenSingleError, Told(3), Id::ChatScreenSingleError},
    {GetChat, Told(2), Id::GetChat},
    {LadderList, Told(6), Id::LadderList},
    {ChangeWeather, Bytes(2), Id::ChangeWeather},
    {PKSyncNormalFlag, Bytes(2), Id::PKSyncNormalFlag},
    {PKValueSync, Bytes(5), Id::PKValueSync},
    {NpcSleepSync, Bytes(6), Id::NpcSleepSync},
    {ServerReplyClientPing, Bytes(5), Id::ServerReplyClientPing},
    {ItemBindState, Bytes(9), Id::ItemBindState},
    {Extend, Told(2), Id::Extend},
    {ExtendChat, Told(2), Id::ExtendChat},
    {ExtendFriend, Told(2), Id::ExtendFriend},
};

// The client has no use for these.
static constexpr Dropped kDropped[] = {
    {104, Bytes(13)}, {106, Bytes(293)}, {107, Bytes(41)}, {109, Bytes(5)}, {110, Bytes(9)}, {112, Bytes(5)}, {113, Bytes(9)},
    {114, Bytes(5)}, {115, Bytes(5)}, {116, Bytes(106)}, {125, Bytes(3)}, {140, Bytes(42)}, {156, Bytes(16)}, {158, Bytes(30)},
    {159, Bytes(9)}, {164, Bytes(5)}, {169, Bytes(965)}, {171, Bytes(26)}, {175, Bytes(13)}, {177, Bytes(71)}, {178, Bytes(41)},
    {179, Bytes(25)}, {189, Bytes(13)}, {193, Bytes(9)}, {203, Bytes(2)}, {211, Bytes(9)}, {254, Bytes(261)},
    {66, Told(2)}, {71, Told(2)}, {72, Told(2)}, {82, Told(2)}, {83, Told(2)}, {85, Told(2)}, {108, Told(2)}, {111, Told(2)},
    {161, Told(2)}, {162, Told(2)}, {170, Told(2)}, {172, Told(2)}, {174, Told(2)}, {180, Told(14)}, {186, Told(2)},
    {188, Told(2)}, {196, Told(2)}, {199, Told(2)}, {205, Told(2)}, {213, Told(2)}, {214, Told(2)}, {215, Told(2)},
};

// Length of the server's message, id and size of the client's, fields.
static constexpr auto Place = ServerPlaceToItemPosition;
// A field gives the client's offset, the server's offset and the size, and where the value itself
// changes, a function for it. In SwitchServer {1, 3, 16} takes the server's bytes 3 to 18 to the
// client's 1 to 16. The first number of a row serves as the fixed length of the message, so a
// wrong one puts all that follows in the payload out of step.
static constexpr Rebuilt kRebuilt[] = {
    {SwitchServer, 25, Id::SwitchServer, 23, {{1, 3, 16}, {17, 19, 4}, {21, 23, 2}}},
    {SyncWorld, 34, Id::SyncWorld, 14, {{1, 1, 4}, {5, 9, 4}, {9, 13, 1}, {10, 14, 4}}},
    {SyncNpcMinPlayer, 13, Id::SyncNpcMinPlayer, 21, {{5, 9, 4}, {9, 5, 4}, {13, 3, 2}, {17, 1, 2}}},
    {NetCommandRemoveNpc, 5, Id::NetCommandRemoveNpc, 9, {{1, 1, 4}}},
    {NetCommandWalk, 13, Id::NetCommandWalk, 13, {{1, 1, 4}, {5, 9, 4}, {9, 5, 4}}},
    {NetCommandRun, 13, Id::NetCommandRun, 13, {{1, 5, 8}, {9, 1, 4}}},
    {NetCommandJump, 13, Id::NetCommandJump, 13, {{1, 9, 4}, {5, 5, 4}, {9, 1, 4}}},
    {NetCommandDeath, 5, Id::NetCommandDeath, 5, {{1, 1, 4}}},
    {NetCommandChgCurCamp, 6, Id::NetCommandChgCurCamp, 6, {{1, 1, 4}, {5, 5, 1}}},
    {NetCommandChgCamp, 6, Id::NetCommandChgCamp, 6, {{1, 1, 4}, {5, 5, 1}}},
    {NetCommandSkill, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {GetCurAttribute, 14, Id::GetCurAttribute, 14, {{1, 1, 1}, {2, 2, 8}, {10, 10, 4}}},
    {GetSkillLevel, 15, Id::GetSkillLevel, 25, {{1, 1, 4}, {5, 5, 4}, {13, 13, 2}, {21, 9, 4}}},
    {RemoveItem, 5, Id::RemoveItem, 5, {{1, 1, 4}}},
    {SyncMoney, 13, Id::SyncMoney, 13, {{1, 1, 8}, {9, 9, 4}}},
    {MoveItem, 7, Id::MoveItem, 7, {{1, 2, 1, Place}, {2, 3, 1}, {3, 1, 1}, {4, 6, 1, Place}, {5, 5, 1}, {6, 4, 1}}},
    {SyncObjectState, 6, Id::SyncObjectState, 6, {{1, 1, 1}, {2, 2, 4}}},
    {SyncObjectDir, 6, Id::SyncObjectDir, 6, {{1, 1, 1}, {2, 2, 4}}},
    {SyncObjectRemove, 6, Id::SyncObjectRemove, 6, {{1, 1, 4}, {5, 5, 1}}},
    {TradeChangeState, 6, Id::TradeChangeState, 10, {{1, 1, 1}, {2, 2, 4}}},
    {TradeMoneySync, 5, Id::TradeMoneySync, 5, {{1, 1, 4}}},
    {TradeDecision, 2, Id::TradeDecision, 2, {{1, 1, 1}}},
    {UpdateNpcState, 11, Id::UpdateNpcState, 149, {{1, 1, 1}, {5, 2, 1}, {9, 3, 1}, {13, 4, 1}, {17, 5, 1}, {21, 6, 1}, {145, 7, 4}}},
    {SetFactionData, 8, Id::SetFactionData, 8, {{1, 1, 1}, {2, 2, 2}, {4, 4, 4}}},
    {LeaveFaction, 1, Id::LeaveFaction, 1, {}},
    {GetLeadExp, 5, Id::GetLeadExp, 9, {{5, 1, 4}}},
    {TradePressOkSync, 5, Id::TradePressOkSync, 13, {{9, 1, 4}}},
    {Ping, 5, Id::Ping, 5, {{1, 1, 4}}},
    {NetCommandSkill2, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {NetCommandSkill3, 25, Id::NetCommandSkill, 21, {{1, 13, 4}, {5, 5, 4}, {9, 17, 4}, {13, 1, 4}, {17, 9, 4}}},
    {OpenStoreBox, 3, Id::OpenStoreBox, 9, {{5, 1, 2}}},
    {PlayerRevive, 6, Id::PlayerRevive, 6, {{1, 1, 4}, {5, 5, 1}}},
    {RequestNpcFail, 5, Id::RequestNpcFail, 5, {{1, 1, 4}}},
    {TradeApplyStart, 9, Id::TradeApplyStart, 13, {{1, 1, 4}, {5, 5, 4}}},
    {ItemAutoMove, 7, Id::ItemAutoMove, 7, {{1, 1, 1, Place}, {2, 2, 2}, {4, 4, 1, Place}, {5, 5, 2}}},
    {TongCreate, 51, Id::TongCreate, 35, {{1, 1, 1}, {2, 10, 32}}},
    {NpcGoldChange, 7, Id::NpcGoldChange, 7, {{1, 1, 4}, {5, 5, 2}}},
    {LinuxFoundryResult, 7, Id::LinuxFoundryResult, 7, {{1, 1, 6}}},
    {Npcsetpos, 17, Id::Npcsetpos, 21, {{1, 1, 4}, {5, 9, 4}, {9, 5, 4}}},
};
// A row that fails its check stops the build, before a message can meet it.
static_assert(std::ranges::all_of(kRebuilt, &Rebuilt::IsSound));

static constexpr Built kBuilt[] = {
    {SyncCurPlayer, Bytes(68), AppendCurPlayer},
    {SyncCurNormalData, Bytes(14), AppendCurNormalData},
    {SyncPlayer, Told(23), AppendPlayer},
    {SyncPlayerMin, Bytes(24), AppendPlayerMin},
    {SyncNpc, Told(33), AppendNpc},
    {SyncNpcMin, Bytes(18), AppendNpcMin},
    {NpcAction, Bytes(22), TranslateNpcActionPacket},
    {SyncItem, Bytes(80), AppendItem},
    {SyncScriptAction, Told(15), AppendScriptAction},
    {SyncObjectAdd, Told(34), AppendObject},
    {Team, Told(3), AppendTeam},
    {LevelUp, Bytes(130), AppendLevelUp},
    {OpenSaleBox, Bytes(13), AppendSaleBox},
    {PKSyncEnmityState, Told(7), AppendPkState},
    {PKSyncExerciseState, Told(7), AppendPkState},
    {ViewEquip, Bytes(1146), AppendViewedEquipment},
    {LadderResult, Bytes(466), AppendLadder},
    {ItemChangeDurability, Bytes(13), AppendDurability},
    {StoreBoxState, Bytes(5), AppendStoreBoxState},
    {CurrentAttributes, Told(3), HandOnAttributes},
    {PlayerExpLong, Bytes(9), AppendPlayerExp},
    {SaleTabs, Bytes(577), AppendSaleTabs},
};

// Features handle these through the port.
static constexpr HandedOn kHandedOn[] = {
    {ShowMsg, Told(4)},
    {ItemMoveAck, Bytes(1)},
    {ScriptDialog, Told(2)},
    {TaskValue, Bytes(9)},
    {ItemStackCount, Bytes(9)},
    {NpcFeature, Bytes(22)},
    {BattleRank, Told(2)},
    {TaskValues, Bytes(641)},
    {TaskMessage, Bytes(65)},
    {TongExtension, Told(2)},
    {TongExtension2, Told(2)},
    {FilePiece, Told(12)},
    {SyncResist, Bytes(102)},
    {Purse, Bytes(6)},
    {NpcCamp, Bytes(9)},
};

// These rows carry no length; a 0 from the function stops the translation just as an unfit length
// does in the other tables.
static constexpr Read kRead[] = {
    {SyncAllSkill, ReadAllSkill},
    {NetCommandChat, ReadChat},
    {SyncStateEffect, ReadStateEffect},
    {Extension, ReadExtension},
    {TongExtensionOrRank, ReadTongOrRank},
    {FileBundle, ReadFileBundle},
    {ScriptCommand, ReadScriptCommand},
    {ExtendTong, ReadTong},
};

// clang-format on

namespace {

/// One of the rows above. Without any the translation stops.
struct Rule {
    // Left empty it stands for 0 bytes, for which LengthOf answers 0. That is how an id without a
    // row stops the translation.
    Length length{};
    // Counts only when the three pointers below are null.
    ServerMessageId clientId{};
    // Points into kRebuilt, which lives as long as the program.
    const Rebuilt* layout = nullptr;
    void (*append)(Message, Records&) = nullptr;
    size_t (*read)(Message, Records&) = nullptr;
};

}  // namespace

// By the server's id.
static constexpr std::array<Rule, 256> kRules = [] {
    std::array<Rule, 256> rules{};
    std::array<bool, 256> taken{};
    // Takes the enumerators as well as the plain numbers of kDropped. Both become one byte, so two
    // rows collide even if they stand in different tables.
    const auto add = [&](auto id, const Rule& rule) {
        const auto place = static_cast<uint8_t>(id);
        if (taken[place]) throw "two rows for one message";  // which stops the compiler
        taken[place] = true;
        rules[place] = rule;
    };
    for (const auto& row : kPassed) add(row.id, {.length = row.length, .clientId = row.clientId});
    for (const auto& row : kDropped) add(row.id, {.length = row.length, .append = Drop});
    for (const auto& row : kRebuilt) add(row.key, {.length = Bytes(row.needs), .layout = &row});
    for (const auto& row : kBuilt) add(row.id, {.length = row.length, .append = row.append});
    // HandOn ignores the port's answer, so a message that the port declines is used up all the
    // same.
    for (const auto& row : kHandedOn) add(row.id, {.length = row.length, .append = HandOn});
    for (const auto& row : kRead) add(row.id, {.read = row.read});
    return rules;
}();

size_t TranslateServerPacket(std::span<const uint8_t> rest, std::vector<uint8_t>& out) {
    if (rest.empty()) return 0;
    const Rule& rule = kRules[rest[0]];
    // This must come before LengthOf, which would answer 0 for the empty length of such a rule.
    if (rule.read) return rule.read(rest, out);
    const size_t length = LengthOf(rest, rule.length);
    if (!length) return 0;
    const auto message = rest.first(length);
    // Passed rows have no pointer and reach the last branch, which writes the client's id and
    // copies the rest from offset 1, at the same length. Whatever the branch, the message counts
    // as used up, also when it gave no record.
    if (rule.layout)
        rule.layout->Append(message, out);
    else if (rule.append)
        rule.append(message, out);
    else
        RecordWriter(out, rule.clientId, length).copy(1, message.subspan(1));
    return length;
}

std::span<const uint8_t> ServerPayloadReader::Next() {
    for (;;) {
        const auto message = m_reader.Next();
        // An empty answer is the end only if the records were cut off or nothing of the server's
        // is left. Otherwise the records of the last message are used up, or it gave none, and the
        // next one has its turn.
        if (!message.empty() || m_reader.IsCutOff() || m_rest.empty()) return message;
        // Messages handed out earlier may lie in this buffer, which is why they are valid only
        // until the next call.
        m_records.clear();
        const size_t length = TranslateServerPacket(m_rest, m_records);
        // After a 0 the reader walks the server's own bytes, and m_rest becomes empty below, so
        // nothing more is translated.
        m_reader = PayloadReader(length ? m_records : m_rest);
        // A length is at least 1, and without one the whole rest goes, so each round shortens
        // m_rest and the loop comes to an end.
        m_rest = m_rest.subspan(length ? length : m_rest.size());
    }
}
