/*
 * Turns wager messages into records and requests into bytes. Decoding checks length and kind
 * first, then reads the fields in the order they are sent, and judges the values at the end. One
 * bad value drops the whole message, so callers get a complete record or nothing.
 */
#include "core/wager/OttMessages.h"

#include "net/PacketReader.h"
#include "net/bridge/ExtensionFrame.h"

#include <algorithm>

namespace ZqOtt {

static bool IsFrame(std::span<const uint8_t> message, char kind, size_t length) {
    // The length must match exactly; a longer message is refused like a shorter one.
    return message.size() == length && ExtensionKind(message, "OTT1", true) == kind;
}

static bool IsSound(const State::Side& side) {
    return side.stake >= 0 && side.choice <= kSigns && side.itemCount <= kColumns * kRows;
}

static bool IsSound(const State& state) {
    // The upper bounds keep out numbers that name no phase, status or result. Session and partner
    // are required only while the wager runs. A partner's choice may be shown only once it is
    // finished; if it comes earlier, the state is refused.
    return state.phase <= OttPhase::Cancelled && state.status <= OttStatus::TradeFailed &&
           state.result <= OttResult::Void && state.own.id != 0 && state.balance >= 0 && IsSound(state.own) &&
           IsSound(state.partner) && (!state.IsRunning() || (state.session != 0 && state.partner.id != 0)) &&
           (state.partner.choice == 0 || state.phase == OttPhase::Finished);
}

std::optional<State> DecodeState(std::span<const uint8_t> message) {
    constexpr size_t kLength = 120, kLongestName = 31;
    if (!IsFrame(message, 'f', kLength)) return {};

    PacketReader in(message);
    State state;
    // Reading starts behind the header, and each read moves on, so these lines must keep their
    // order. They take 17 fields of four bytes, 32 bytes of name and two more fields: 108 bytes.
    state.ack = in.at(sizeof(ExtensionHeader)).u32();
    state.session = in.u32();
    state.revision = in.u32();
    // Any number fits into the enum here; IsSound sorts out the unknown ones later.
    state.phase = OttPhase{in.u32()};
    state.status = OttStatus{in.u32()};
    state.own.id = in.u32();
    state.partner.id = in.u32();
    state.balance = in.i32();
    state.own.stake = in.i32();
    state.partner.stake = in.i32();
    state.own.choice = in.u32();
    state.partner.choice = in.u32();
    // Kept as numbers first, since a bool would turn 2 into true and hide it from the check below.
    const uint32_t ownLock = in.u32(), partnerLock = in.u32();
    state.own.locked = ownLock;
    state.partner.locked = partnerLock;
    state.result = OttResult{in.u32()};
    state.own.itemCount = in.u32();
    state.partner.itemCount = in.u32();
    state.partnerName = in.text(kLongestName);
    // The byte behind the 31 of the name has to be zero.
    const uint8_t nameEnd = in.u8();
    // Only the lowest bit counts: 3 gives true, 2 gives false.
    state.takesMoney = in.u32() & 1;
    const uint32_t reserved = in.u32();

    if (ownLock > 1 || partnerLock > 1 || nameEnd != 0 || reserved != 0 || !IsSound(state)) return {};
    return state;
}

static bool IsSound(const OfferItem::Record& record) {
    constexpr uint8_t kLastClass = 0x4F, kNoGenre = 8, kPurple = 0x20, kLastSeries = 4;
    const int highestLevel = record.itemClass == kPurple ? INT16_MAX : 10;  // a purple piece names rows of a table
    for (size_t slot = 0; slot < std::extent_v<decltype(record.magicLevels)>; slot++)
        if (record.magicLevels[slot] > highestLevel) return false;
    // The class must be in range and also lack the bit 8: 0x47 passes, while 0x4F is within the
    // limit but has the bit and is refused.
    return record.itemClass <= kLastClass && !(record.itemClass & kNoGenre) && record.series <= kLastSeries &&
           record.width >= 1 && record.width <= kColumns && record.height >= 1 && record.height <= kRows;
}

std::optional<OfferItem> DecodeItem(std::span<const uint8_t> message) {
    constexpr size_t kLength = 448, kNameField = 80;
    constexpr int kLastAttribute = 4095;
    if (!IsFrame(message, 'g', kLength)) return {};

    PacketReader in(message);
    OfferItem item;
    item.session = in.at(16).u32();
    item.revision = in.u32();
    // Held as a number until it is known to be 0 or 1, like the locks of the state.
    const uint32_t side = in.u32();
    item.isPartners = side;
    item.id = in.u32();
    item.x = in.u8();
    item.y = in.u8();
    const uint16_t reserved = in.u16();
    item.record = in.record<OfferItem::Record>();
    item.name = in.text(kNameField);
    item.attributes = in.record<decltype(item.attributes)>();
    // The record is judged before its width and height are used for the place in the grid below.
    if (side > 1 || reserved != 0 || !IsSound(item.record)) return {};

    item.width = int(item.record.width);
    item.height = int(item.record.height);
    const auto isKnown = [](const OfferItem::Attribute& one) { return one.type >= -1 && one.type <= kLastAttribute; };
    // The id is sent twice and must agree. The item has to end within the grid, and a name that
    // fills all 80 bytes is refused. An attribute type of -1 is allowed.
    const bool isSound = item.session != 0 && item.id != 0 && item.id == item.record.id &&
                         item.x + item.width <= kColumns && item.y + item.height <= kRows && !item.name.empty() &&
                         item.name.size() < kNameField && std::ranges::all_of(item.attributes, isKnown);
    return isSound ? std::optional(std::move(item)) : std::nullopt;
}

std::optional<RequestBytes> Encode(const Request& request) {
    // A request with invalid fields gives no bytes at all, so the caller must check before
    // sending.
    return ValidFields(request) ? std::optional(RequestMessage(request)) : std::nullopt;
}

}  // namespace ZqOtt
