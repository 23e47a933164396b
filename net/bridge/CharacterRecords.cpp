/*
 * Translates server messages about the own player and other characters into the records that the
 * client reads, appended to `out`. Most functions give a RecordWriter the id and size, move fields
 * by a table of offsets and then put the values that must be computed. Some also tell the bridge
 * or the NPC registry about tongs, owners and casts, so a translation has effects beyond `out`.
 * Bytes are indexed and spans cut without a length check here, so callers must pass whole
 * messages.
 */
#include "net/bridge/CharacterRecords.h"

#include "net/BridgePort.h"
#include "net/PacketReader.h"
#include "net/bridge/NpcIdentity.h"
#include "net/bridge/RecordLayout.h"

#include <algorithm>
#include <limits>

using Id = ServerMessageId;

// --- The own player ------------------------------------------------------------------------------------------------------

void AppendCurPlayer(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    // Each triple is the offset in the record, the offset in the message and the width: {6, 10, 2}
    // brings bytes 10 and 11 to 6.
    static constexpr FieldMove kMoves[] = {
        {1, 1, 4},   {5, 5, 1},   {6, 10, 2},  {8, 12, 1},  {9, 6, 2},   {13, 8, 2},  {17, 13, 2},
        {21, 15, 4}, {25, 19, 2}, {27, 25, 8}, {35, 21, 4}, {39, 33, 4}, {44, 41, 4}, {48, 46, 1},
        {49, 51, 1}, {50, 47, 2}, {62, 54, 2}, {64, 52, 2}, {70, 60, 4}, {74, 56, 4},
    };
    const uint32_t wide = PacketReader(message).at(64).u32();
    // The record has one byte for this four-byte value, so it is capped: 300 becomes 255, where a
    // plain cast would leave 44.
    RecordWriter(out, Id::SyncCurPlayer, 88).move(message, kMoves).put(43, static_cast<uint8_t>(std::min(wide, 255u)));
}

void AppendCurNormalData(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {{1, 7, 4}, {9, 3, 4}, {13, 11, 2}, {15, 13, 1}};
    // Read as signed, so that -5 in two bytes is still -5 in the record's four.
    const int32_t widened = PacketReader(message).at(1).i16();
    RecordWriter(out, Id::SyncCurNormalData, 16).move(message, kMoves).put(5, widened);
}

void AppendPlayerExp(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    using Limits = std::numeric_limits<int32_t>;
    // The message has 64 bits and the record 32, so the value stops at the limits instead of
    // wrapping: 3,000,000,000 becomes 2,147,483,647.
    const int64_t experience = PacketReader(message).at(1).i64();
    RecordWriter(out, Id::PlayerExp, 5)
        .put(1, static_cast<int32_t>(std::clamp<int64_t>(experience, Limits::min(), Limits::max())));
}

void AppendLevelUp(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {{5, 101, 1},  {6, 102, 4},  {10, 110, 4},
                                           {14, 114, 2}, {18, 118, 8}, {26, 126, 4}};
    RecordWriter(out, Id::LevelUp, 30).put(1, 1u).move(message, kMoves);
}

void AppendAllSkill(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {{0, 0, 2}, {2, 2, 1}, {3, 4, 2}};  // skill, level, value
    constexpr size_t kHead = 3, kServerRow = 6, kClientRow = 7, kMost = 80;
    // An incomplete last row is dropped: 16 bytes hold two rows after the head, which make a
    // record of 3 + 2 * 7 = 17 bytes. The message must have its 3-byte head, because the
    // subtraction is unsigned and would wrap.
    const size_t count = std::min((message.size() - kHead) / kServerRow, kMost);
    RecordWriter record(out, Id::SyncAllSkill, kHead + kClientRow * count);
    record.length();
    for (size_t i = 0; i < count; i++)
        record.row(kHead + kClientRow * i).move(message.subspan(kHead + kServerRow * i), kMoves);
}

// --- Characters ----------------------------------------------------------------------------------------------------------

// Values of a player character that this server never sends; each says "as it was".
static void KeepUnsent(RecordWriter& record, uint8_t stateBits) {
    record
        .put(5, std::numeric_limits<int32_t>::min())  // also says that the speeds stand at 138
        .put(132, uint16_t{0xFFFF})
        .put(134, -1)
        .put(142, static_cast<uint8_t>(stateBits & 3))
        .put(143, static_cast<uint8_t>(stateBits & 1 ? 10 : 0))
        .put(145, -1);
}

void AppendPlayer(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {
        {1, 9, 4},   {9, 7, 1},    {10, 6, 1},  {11, 16, 1}, {12, 13, 1}, {13, 8, 1},
        {90, 20, 4}, {131, 14, 1}, {138, 3, 1}, {139, 5, 1}, {140, 4, 1}, {141, 15, 1},
    };
    constexpr size_t kLongestTitle = 15;
    PacketReader in(message);
    const uint32_t npcId = in.at(9).u32(), tongId = in.at(20).u32();
    // The reader gives 0 for an id past the end, so a tong id other than 0 proves that 24 bytes
    // are there and the cut is in range. Without a tong, whatever follows is ignored.
    const auto title = tongId != 0 ? message.subspan(24) : std::span<const uint8_t>();
    // The bridge gets the title up to its first zero at full length; the record below has room for
    // only 15 bytes of it.
    g_pBridge->RememberNpcTongDisplay(npcId, tongId, PacketReader(title).text(title.size()));

    RecordWriter record(out, Id::SyncPlayer, 284);
    KeepUnsent(record, message[14]);
    record.move(message, kMoves)
        .copy(94, title.first(std::min(title.size(), kLongestTitle)))
        .put(149, uint8_t{255})
        .put(210, -1)
        .put(215, -1);
}

void AppendPlayerMin(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {
        {1, 1, 4},    {9, 8, 1},   {10, 12, 2}, {12, 9, 1},   {90, 19, 4},  {131, 16, 1},
        {138, 10, 1}, {139, 6, 1}, {140, 5, 1}, {141, 11, 1}, {144, 23, 1}, {149, 14, 1},
    };
    PacketReader in(message);
    const uint32_t npcId = in.at(1).u32(), tongId = in.at(19).u32();
    // No title is read from this shorter message, so the bridge gets an empty one with the tong
    // id.
    g_pBridge->RememberNpcTongDisplay(npcId, tongId, {});

    RecordWriter record(out, Id::SyncPlayerMin, 280);
    KeepUnsent(record, message[16]);
    record.move(message, kMoves).put(13, uint8_t{255}).put(206, -1).put(212, -1);
}

void AppendNpc(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {
        {3, 11, 1},  {4, 3, 2},  {6, 5, 1},   {22, 16, 1}, {23, 10, 1},  {24, 19, 1},
        {34, 12, 4}, {38, 6, 4}, {42, 20, 4}, {46, 28, 4}, {120, 17, 2},
    };
    constexpr uint32_t kLifeIn128ths = 0x80000080;
    constexpr size_t kLongestName = 63;
    constexpr uint8_t kStallOpen = 5;
    PacketReader in(message);
    // The owner is read from offset 24, where the reader stands after the NPC's id.
    const uint32_t npcId = in.at(20).u32(), owner = in.u32();
    ZqLinuxNpcIdentity::State().setOwner(npcId, owner);

    const auto texts = message.subspan(33);  // the name, a zero, and what the sign above the head says
    // Without a zero the name takes all the rest, and the test for a sign below then fails.
    const size_t nameLength = PacketReader(texts).text(texts.size()).size();
    RecordWriter(out, Id::SyncNpc, 122)
        .length()
        .move(message, kMoves)
        .put(10, kLifeIn128ths)
        .copy(50, texts.first(std::min(nameLength, kLongestName)));

    const uint8_t menuState = message[16];
    // The sign goes out as a second record, after the NPC's own. With the texts "Lan", a zero and
    // "Ao" the name length is 3 and the size 6, so the sign starts at 4.
    if (menuState == kStallOpen && texts.size() > nameLength + 1)
        AppendNpcMenuStateRecord(out, npcId, menuState, texts.subspan(nameLength + 1));
}

void AppendNpcMin(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {{1, 1, 4}, {5, 5, 4}, {9, 11, 4}, {13, 9, 1}, {23, 10, 1}};
    constexpr int32_t kFullLife = 2048, kLifeIn2048ths = -2048;
    // Eleven bits of life and five of what the character does share two bytes.
    const int32_t life = message[16] >> 5 << 8 | message[15];
    RecordWriter(out, Id::SyncNpcMin, 48)
        .move(message, kMoves)
        .put(14, life != 0 ? life : kFullLife)
        .put(18, kLifeIn2048ths)
        .put(22, static_cast<uint8_t>(message[16] & 31));
}

// The client numbers some effects otherwise.
static uint32_t StateIdFromServer(uint32_t id) {
    if (id >= 232 && id <= 241) return id + 39;
    switch (id) {
        case 228: return 267;
        case 229: return 269;
        case 230: return 268;
        case 231: return 270;
        case 243: return 223;
        case 245: return 281;
        case 246: return 221;
        case 247: return 222;
        case 249: return 225;
        default: return id;
    }
}

void AppendStateEffect(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr size_t kServerHead = 20, kServerRow = 16, kClientHead = 23, kClientRow = 20, kMost = 18;
    constexpr int32_t kSkillWithMode = 496;
    PacketReader in(message);
    const int32_t skill = in.at(7).i32();
    // Counts whole rows only, 18 at most; the message must have its 20-byte head, or the unsigned
    // subtraction wraps. Two rows make a record of 23 + 2 * 20 = 63 bytes.
    const size_t count = std::min((message.size() - kServerHead) / kServerRow, kMost);

    RecordWriter record(out, Id::SyncStateEffect, kClientHead + kClientRow * count);
    record.length().copy(3, message.subspan(3, 16)).put(19, skill == kSkillWithMode ? -skill : 0);
    in.at(kServerHead);
    for (size_t i = 0; i < count; i++) {
        // Both reads advance the same reader, so the id must be taken before the 12 bytes that
        // follow it. Together they use up one server row of 16.
        const uint32_t state = StateIdFromServer(in.u32());
        record.row(kClientHead + kClientRow * i).put(0, state).copy(4, in.bytes(12));
    }
}

void AppendChat(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    // One byte gives at most 255, which fits the 256 bytes between offsets 5 and 261. The message
    // must really hold 6 + length bytes, for the cut does not check it.
    const uint32_t length = message[5];
    RecordWriter(out, Id::NetCommandChat, 265)
        .copy(1, message.subspan(1, 4))
        .copy(5, message.subspan(6, length))
        .put(261, length);
}

void AppendPkState(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr size_t kLongestName = 31;
    // The unsigned subtraction needs a message of at least 8 bytes; a name beyond 31 is cut.
    const auto name = message.subspan(8, std::min(message.size() - 8, kLongestName));
    const GameServerMessageId id{message[0]};
    const bool enmity = id == GameServerMessageId::PKSyncEnmityState;  // the other is exercise
    // Enmity places the name 8 bytes later, so its record has 16 + 31 + 1 = 48 bytes and the other
    // 40.
    const size_t nameAt = enmity ? 16 : 8;
    RecordWriter(out, message[0], nameAt + kLongestName + 1).length().copy(3, message.subspan(3, 5)).copy(nameAt, name);
}

void TranslateNpcActionPacket(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr uint8_t kCast = 5, kHurt = 9, kHurtBack = 24;
    static constexpr RecordLayout kActions[] = {
        {1, 22, Id::NetCommandStand, 21, {{1, 1, 4}}},
        {2, 22, Id::NetCommandWalk, 13, {{1, 1, 4}, {5, 6, 4}, {9, 10, 4}}},
        {3, 22, Id::NetCommandRun, 13, {{1, 1, 4}, {5, 6, 4}, {9, 10, 4}}},
        {4, 22, Id::NetCommandJump, 13, {{1, 1, 4}, {5, 6, 4}, {9, 10, 4}}},
        {kCast, 22, Id::NetCommandSkill, 21, {{1, 1, 4}, {5, 14, 4}, {9, 18, 4}, {13, 6, 4}, {17, 10, 4}}},
        {8, 22, Id::NetCommandSit, 5, {{1, 1, 4}}},
        {kHurt, 22, Id::NetCommandHurt, 17, {{1, 1, 4}, {5, 14, 4}, {9, 6, 4}, {13, 10, 4}}},
        {kHurtBack, 22, Id::NetCommandHurt, 17, {{1, 1, 4}, {5, 14, 4}, {9, 6, 4}, {13, 10, 4}}},
        {10, 22, Id::NetCommandDeath, 5, {{1, 1, 4}}},
    };
    // Checks the offsets table while compiling, so a row that IsSound rejects stops the build.
    static_assert(std::ranges::all_of(kActions, &RecordLayout::IsSound));
    const uint8_t action = message[5];
    PacketReader in(message);
    const uint32_t npcId = in.at(1).u32(), value = in.at(14).u32();
    const int32_t level = in.i32();

    if (action == kCast) {
        // The bridge hears of every cast, even one of level -1, which gets no record.
        g_pBridge->CastSeen(npcId, value, level == -1);
        if (level == -1) return;
    }
    const auto layout = std::ranges::find(kActions, action, &RecordLayout::key);
    // Actions without a row in the table are dropped, and `out` stays as it was.
    if (layout == std::end(kActions)) return;
    auto record = layout->Append(message, out);
    // These puts must follow Append, which has already copied the raw fields to the same offsets:
    // a level or value of 0 becomes 1.
    if (action == kCast) record.put(9, std::max(level, 1));
    if (action == kHurt || action == kHurtBack) record.put(5, std::max(value, 1u));
}

// AppendNpc uses this for stall signs. The text must not point into `out`, whose storage may move
// as the record is added.
void AppendNpcMenuStateRecord(std::vector<uint8_t>& out, uint32_t npcId, uint8_t state, std::span<const uint8_t> text) {
    constexpr size_t kLongest = 256;
    // Cut before the record is sized, since its size is 8 plus the text; an empty text leaves just
    // the 8-byte head.
    text = text.first(std::min(text.size(), kLongest));
    RecordWriter(out, Id::NpcSetMenuState, 8 + text.size()).length().put(3, npcId).put(7, state).copy(8, text);
}
