/*
 * Sorts the server's extension frames and writes the trade records that show a stall. Frames of
 * the market go to g_pMarket, and once it accepts one, its nearby items are listed; the others are
 * handled by the kind in byte 3. A list of goods is one action that begins it, a record for each
 * valid item, and an action that ends it. Opening and closing the own stall changes the own
 * character instead.
 */
#include "core/bridge/StallFrames.h"

#include "core/ports/MarketPort.h"
#include "core/protocol/Characters.h"
#include "core/send/Senders.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "net/bridge/CharacterRecords.h"
#include "net/bridge/ItemRecords.h"
#include "net/bridge/KMarketplaceWire.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>

using Bytes = std::span<const uint8_t>;
using Records = std::vector<uint8_t>;

namespace {

/// Byte 3 of the frames that name no protocol.
enum Kind : uint8_t { kTitle = 1, kGoods = 2, kOpened = 3, kEnded = 4, kClosed = 5, kGoodsAgain = 12 };
enum Phase : uint32_t { kListBegins = 0, kListEnds = 1 };

}  // namespace

static void AppendTradeAction(Records& out, uint32_t ownerId, Phase phase) {
    RecordWriter(out, ServerMessageId::SendTradeAction, 9).put(1, ownerId).put(5, phase);
}

// `row` has at least 92 bytes.
static void StallItemToTradeItem(Records& out, Bytes row) {
    // A move is the place in the record, the place in the row and the size; the last one fills
    // bytes 122 to 125 of the 126. The item's id goes to two places, 1 and 88.
    static constexpr FieldMove kMoves[] = {
        {1, 0, 4},   {7, 5, 2},  {11, 7, 2},  {15, 9, 3},   {18, 12, 64}, {82, 36, 2},
        {84, 38, 4}, {88, 0, 4}, {92, 80, 4}, {96, 64, 16}, {118, 84, 4}, {122, 60, 4},
    };
    RecordWriter record(out, ServerMessageId::SendTradeItem, 126);
    // Byte 4 of the row packs two values: 0x23 becomes 2 and 3.
    record.move(row, kMoves).put<uint8_t>(5, row[4] >> 4).put<uint8_t>(6, row[4] & 15);
    record.put<uint16_t>(112, 1).put(114, FindItemExpiryTime(row.first(88), 44));
}

static void AppendNearbyStall(Records& out, uint32_t ownerId) {
    AppendTradeAction(out, ownerId, kListBegins);
    // The market's items are read as raw bytes, so their struct must keep the layout of a row on
    // the wire.
    for (const auto& row : g_pMarket->NearbyItems())
        if (row.itemId != 0) StallItemToTradeItem(out, {reinterpret_cast<const uint8_t*>(&row), sizeof(row)});
    AppendTradeAction(out, ownerId, kListEnds);
}

static void AppendStall(Records& out, PacketReader in) {
    constexpr size_t kRow = 92;
    const uint32_t ownerId = in.u32();
    const int32_t told = in.i32();
    size_t rows = std::min(in.left() / kRow, KStallPriceWire::kMostItems);
    // The told count can lower the number of rows but not raise it: with three whole rows in the
    // frame, 2 gives two and 5 gives three. Zero or less is ignored.
    if (told > 0) rows = std::min<size_t>(rows, told);

    AppendTradeAction(out, ownerId, kListBegins);
    while (rows--)
        if (const Bytes row = in.bytes(kRow); PacketReader(row).i32() > 0) StallItemToTradeItem(out, row);
    AppendTradeAction(out, ownerId, kListEnds);
}

static void AppendStallTitle(Records& out, PacketReader in) {
    const uint32_t npcId = in.u32();
    const size_t length = in.u32();
    AppendNpcMenuStateRecord(out, npcId, static_cast<uint8_t>(HeadCode::StallOpened),
                             in.bytes(std::min(length, in.left())));
}

static void SetOwnStallSitting(bool on) {
    KNpc* const own = OwnNpc();
    if (!own) return;
    own->SetMenuState(MenuState::Normal);
    if (!on)
        own->m_cStallOpen = false;
    else if (OpenStall(*own))
        SendClientCmdSit(true);
}

static bool BelongsToMarket(uint8_t kind, std::string_view protocol) {
    return (kind >= '@' && kind <= 'E') || (kind >= 'P' && kind <= 'U') || protocol == KStallPriceWire::kProtocol ||
           protocol == KMarketplaceWire::kProtocol;
}

void RouteFeaturePacket(Bytes frame, Records& out) {
    PacketReader in(frame);
    const uint8_t kind = in.at(3).u8();
    // Tested before the kinds below, because a frame that names a market protocol may have any
    // byte 3. The copy of the reader leaves `in` where the stall functions read on.
    if (BelongsToMarket(kind, PacketReader(in).text(4))) {
        if (g_pMarket->Receive(frame)) AppendNearbyStall(out, in.at(sizeof(ExtensionHeader)).u32());
        return;
    }
    switch (kind) {
        case kTitle: return AppendStallTitle(out, in);
        case kGoods:
        case kGoodsAgain: return AppendStall(out, in);
        case kOpened: return SetOwnStallSitting(true);
        case kClosed: return SetOwnStallSitting(false);
        case kEnded: SetOwnStallSitting(false); return AppendTradeAction(out, 0, kListBegins);
    }
}
