/*
 * Turns the game server's messages about items into the records the client reads. An Append
 * function adds one zero-filled record of fixed size to the output and fills it from fixed
 * offsets, so bytes it doesn't name stay zero. The offsets into the message are not checked here,
 * so callers must pass messages that are long enough. Place codes, equipment parts and expiry
 * times don't carry over as they are, and helpers settle them on the way.
 */
#include "net/bridge/ItemRecords.h"

#include "net/BridgePort.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "net/bridge/ItemPlace.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>

using Id = ServerMessageId;

static uint8_t HighHalf(uint8_t byte) { return byte >> 4; }
static uint8_t LowHalf(uint8_t byte) { return byte & 15; }

// The last field read ends at byte 80, so the message needs at least that many. Bytes 72 to 79 go
// out twice, at 76 and again at 199.
void AppendItem(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {
        {17, 1, 4},
        {21, 5, 1, HighHalf},
        {22, 5, 1, LowHalf},
        {23, 6, 2},
        {27, 8, 2},
        {31, 10, 2},
        {33, 69, 1, ServerPlaceToItemPosition},
        {34, 71, 1},
        {35, 70, 1},
        {76, 72, 4},
        {80, 76, 4},
        {84, 12, 1},
        {88, 13, 8},
        {96, 21, 8},
        {104, 29, 4},
        {108, 33, 4},
        {152, 37, 2},
        {154, 67, 2},
        {158, 39, 4},
        {191, 65, 2},
        {199, 72, 4},
        {203, 76, 4},
        {207, 61, 4},
    };
    constexpr uint8_t kWorn = 2, kGold = 1, kPlatinum = 4;
    static constexpr uint8_t kField191Holds[] = {'D', 'M', 'Q', 'Z'};  // else the item handler ignores it
    RecordWriter record(out, Id::SyncItem, 215);
    record.move(message, kMoves)
        .put(1, 1u)
        .put(163, 1u)
        .put(167, FindItemExpiryTime(message, 45))
        .copy(211, kField191Holds);
    // In place of its kind such a piece names its row, from which no part follows.
    const bool namesRow = *record.at(21) == kGold || *record.at(21) == kPlatinum;
    // Fields 21, 33 and 34 come from the moves, so this has to run after them. The place is
    // compared in the client's numbering. A worn item of kind 2 gets part 1, whatever byte 71
    // said.
    if (*record.at(33) == kWorn && !namesRow)
        record.put(34, EquipPartForItemKind(message[71], PacketReader(message).at(6).u16()));
}

void AppendViewedEquipment(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    static constexpr FieldMove kMoves[] = {
        {4, 4, 1, HighHalf}, {5, 4, 1, LowHalf}, {6, 5, 2},   {10, 7, 2},  {14, 9, 1},
        {15, 10, 2},         {17, 12, 64},       {81, 36, 2}, {83, 38, 4},
    };
    constexpr size_t kItems = 15;
    // 6 bytes of head and 17 rows of 87 make 1485. Fifteen rows are filled, and the last two stay
    // zero.
    RecordWriter record(out, Id::ViewEquip, 1485);
    record.copy(1, message.subspan(1, 4)).put(5, message[6]);
    for (size_t i = 0; i < kItems; i++) {
        const auto item = message.subspan(10 + 64 * i);
        const int32_t itemId = PacketReader(item).i32();
        auto row = record.row(6 + 87 * i).put(0, itemId);
        // An id of zero or less marks an empty slot: its other fields stay zero, whatever the
        // message holds there.
        if (itemId >= 1) row.move(item, kMoves);
    }
}

void AppendDurability(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    PacketReader in(message);
    // The subtraction is unsigned, so a loss wraps: 7 left where the bridge knows 10 gives
    // 0xFFFFFFFD, which is -3 as a signed number.
    const uint32_t itemId = in.at(1).u32(), durability = in.at(9).u32();
    // The server says what is left, the client wants the change.
    RecordWriter(out, Id::ItemChangeDurability, 9)
        .put(1, itemId)
        .put(5, durability - static_cast<uint32_t>(g_pBridge->ItemDurability(itemId)));
}

void AppendObject(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr size_t kLongestName = 31;
    constexpr uint8_t kLootColour = 3, kWorthPickingUp = 0x80;
    const uint8_t flag = message[33] == kLootColour ? kWorthPickingUp : 0;
    // The message needs at least 35 bytes; with just 35 the name is empty. The name gets at most
    // 31 of the 40 bytes from 43 on, so a zero ends it.
    RecordWriter(out, Id::SyncObjectAdd, 83)
        .length()
        .copy(3, message.subspan(3, 31))
        .put(42, static_cast<uint8_t>((message[34] & 0x7F) | flag))
        .copy(43, message.subspan(35, std::min(message.size() - 35, kLongestName)));
}

void AppendStoreBoxState(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr uint32_t kKeepShut = 0x80000000;
    // The 16-bit state keeps its value below the top bit: 2 goes out as 0x80000002.
    RecordWriter(out, Id::OpenStoreBox, 9).put(5, PacketReader(message).at(1).u16() | kKeepShut);
}

uint8_t EquipPartForItemKind(uint8_t part, uint16_t kind) {
    static constexpr uint8_t kParts[] = {3, 3, 1, 7, 6, 4, 2, 0, 5};
    // Has to come before the table, which would give 7 for this kind too.
    if (kind == 3 && (part == 8 || part == 9)) return 8;  // the second of a pair
    if (kind < std::size(kParts)) return kParts[kind];
    return kind <= 16 ? static_cast<uint8_t>(kind) : part;
}

// The zeroed month is January, but a zero day would mean the last of December, so the day is set.
// mktime takes the date as local time.
static time_t StartOfYear(int year) {
    tm date{};
    date.tm_year = year - 1900;
    date.tm_mday = 1;
    date.tm_isdst = -1;
    return mktime(&date);
}

uint32_t FindItemExpiryTime(std::span<const uint8_t> record, size_t offset, time_t now) {
    constexpr time_t kEpoch = 1451581200;  // the start of 2016 where the game is played
    constexpr time_t kDay = 86400;
    static const time_t s_first = StartOfYear(2016), s_end = StartOfYear(2039);
    const auto wordAt = [&](size_t at) { return PacketReader(record).at(at).u32(); };
    const auto isExpiry = [&](uint32_t word) {
        // Words below the epoch count from it: 86400 means one day into 2016. Times up to a day
        // past still count, so an item that has just expired keeps its time.
        const time_t moment = word >= kEpoch ? time_t{word} : word + kEpoch;
        return word != 0 && moment + kDay >= now && moment >= s_first && moment < s_end;
    };

    const uint32_t stated = wordAt(offset);
    if (isExpiry(stated)) return stated;
    // For offset 45 this tries 43 to 57 byte by byte and stops where fewer than four bytes are
    // left. The offset must be at least 2.
    for (size_t at = offset - 2; at <= offset + 12 && at + 4 <= record.size(); at++)
        if (const uint32_t word = wordAt(at); isExpiry(word)) return word;
    return stated;
}
