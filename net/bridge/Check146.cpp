/*
 * Tells apart and checks the two forms of message 146, which byte 1 separates: 0 to 6 is the
 * foundry's, 7 the wager game's. A wager request is read through the same offsets that write one,
 * tested against the rules of its action, then built anew and compared with what came in.
 */
#include "net/bridge/Check146.h"

#include "net/ClientMessageId.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <cstring>

constexpr size_t kLength = 204;

bool IsCompoundRequest(std::span<const uint8_t> message) {
    if (message.size() != kLength) return false;
    const uint8_t type = message[1], extraItems = message[102];
    const uint32_t items = PacketReader(message).skip(2).u32();
    return type <= 6 && items <= 8 && extraItems <= 8;
}

namespace ZqOtt {

constexpr size_t kActionAt = 44;

// The other fields of a request, each a word, and their offsets.
static void ForEachWord(auto& request, auto visit) {
    // Writing passes a const request and reading a mutable one, so both directions share these
    // offsets and a word added here is handled by both.
    visit(56, request.session);
    visit(64, request.seq);
    visit(68, request.owner);
    visit(72, request.target);
    visit(76, request.item);
    visit(88, request.value);
    visit(92, request.choice);
    visit(96, request.revision);
}

bool ValidFields(const Request& request) {
    const uint32_t action = request.action;
    if (action > SetMoney || action == 6 || request.owner == 0 || request.seq < 1) return false;

    // Poll and Invite must carry neither session nor revision. From Accept on the session is
    // required, while a revision of 0 is still allowed.
    const bool inSession = action >= Accept;
    if (inSession != (request.session != 0) || (!inSession && request.revision != 0)) return false;

    const bool isTarget = request.target != 0 && request.target != request.owner;
    if (action == Invite ? !isTarget : request.target != 0) return false;

    const bool hasItem = action == AddItem || action == RemoveItem;
    if (hasItem != (request.item != 0)) return false;

    const bool isSign = request.choice >= 1 && request.choice <= 3;
    if (action == Choose ? !isSign : request.choice != 0) return false;

    return action == SetMoney ? request.value >= 0 : request.value == 0;
}

std::array<uint8_t, 204> RequestMessage(const Request& request) {
    std::array<uint8_t, kLength> message{static_cast<uint8_t>(ClientMessageId::Compound), 7, 'O', 'T', 'T', '1'};
    message[42] = 1;  // version
    message[kActionAt] = static_cast<uint8_t>(request.action);
    ForEachWord(request, [&](size_t at, const auto& word) { std::memcpy(&message[at], &word, sizeof(word)); });
    return message;
}

bool ValidRequest(std::span<const uint8_t> message) {
    if (message.size() != kLength) return false;
    Request request{.action = message[kActionAt]};
    ForEachWord(request, [&](size_t at, auto& word) { std::memcpy(&word, &message[at], sizeof(word)); });
    // The comparison catches what the fields cannot show: byte 45, say, belongs to no field, but
    // the rebuilt message has 0 there, so any other value fails.
    return ValidFields(request) && std::ranges::equal(message, RequestMessage(request));
}

}  // namespace ZqOtt
