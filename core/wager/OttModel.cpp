/*
 * Keeps the client's copy of a server-run game and decides which request may go out and which
 * message fits what is known. Build numbers a request and marks it pending; a state whose ack
 * names that number settles it. An accepted state replaces the old one whole, and the items that
 * follow must carry its session and revision. The stakes count as complete when both sides hold as
 * many items as the state announced and no conflict was found, and editing waits for that.
 */
#include "core/wager/OttModel.h"

#include <algorithm>

namespace ZqOtt {

static constexpr std::chrono::seconds kAnswerTime{5};

// Everything but the two counters falls back to its default, so seq starts again at 0 and a poll
// must be answered before other requests. The counters go on rising, so whoever compares them
// notices the reset.
void Model::Reset(uint32_t id) {
    *this = {.epoch = epoch + 1, .changes = changes + 1, .ownId = id};
    state.own.id = id;
}

bool Model::HasAllStakes() const {
    return !conflict && ownItems.size() == state.own.itemCount && partnerItems.size() == state.partner.itemCount;
}

bool Model::Editable() const {
    return state.phase == OttPhase::Playing && !state.own.locked && !IsBusy() && HasAllStakes();
}

// --- Requests --------------------------------------------------------------------------------------------------------

/// What a request must name is tested when it is encoded.
bool Model::Allows(uint32_t action, uint32_t arg) const {
    // Refusing at INT32_MAX keeps seq + 1 from overflowing.
    if (seq == INT32_MAX || pending || (awaiting && action != Poll && action != Resync)) return false;
    if (action != Poll && !synced) return false;
    switch (action) {
        case Invite: return !state.IsRunning();
        case Accept:
        case Decline: return state.phase == OttPhase::Invited;
        case Leave: return state.IsRunning();
        case AddItem:
        case Choose: return Editable();
        case RemoveItem: return Editable() && ownItems.contains(arg);
        case Lock: return Editable() && state.own.choice != 0;
        case SetMoney: return Editable() && state.takesMoney;
        default: return true;
    }
}

std::optional<RequestBytes> Model::Build(uint32_t action, uint32_t arg, Time now) {
    if (!Allows(action, arg)) return {};
    // Relies on the numeric order of the actions: from Accept upwards a request names the session
    // and revision it was made for.
    const bool inSession = action >= Accept;
    const Request request{.action = action,
                          .session = inSession ? state.session : 0,
                          .seq = seq + 1,
                          .owner = ownId,
                          .target = action == Invite ? arg : 0,
                          .item = action == AddItem || action == RemoveItem ? arg : 0,
                          .value = action == SetMoney ? int32_t(arg) : 0,
                          .choice = action == Choose ? arg : 0,
                          .revision = inSession ? state.revision : 0};
    const auto message = Encode(request);
    // Nothing has changed yet, so a request that cannot be encoded uses up no number.
    if (!message) return {};

    seq = request.seq;
    lastRequest = request;
    pending = true;
    // A poll or resync sent while awaiting takes the place of the request in doubt; from here the
    // ack must name the new number.
    awaiting = false;
    pendingDeadline = now + kAnswerTime;
    changes++;
    return message;
}

// lastRequest stays, so an answer that comes after the deadline can still settle it.
void Model::AwaitConfirmation() {
    pending = false;
    awaiting = true;
    changes++;
}

// --- What the server says --------------------------------------------------------------------------------------------

bool Model::IsLateEnd(const State& told) const {
    return IsBusy() && lastRequest.action == Invite && state.session != 0 && told.session == state.session &&
           told.IsOver();
}

void Model::ForgetStakes() {
    ownItems.clear();
    partnerItems.clear();
    conflict = false;
}

bool Model::Receive(const State& told) {
    if (ownId == 0 || told.own.id != ownId) return false;
    const bool isLateEnd = IsLateEnd(told);
    // An ack of 0 answers nothing, since the first request is number 1.
    const bool isAnswer = IsBusy() && !isLateEnd && told.ack != 0 && told.ack == uint32_t(lastRequest.seq);
    const auto answers = [&](OttAction action) { return isAnswer && lastRequest.action == action; };
    // Done before the tests below, so a poll counts as answered even when its state is then
    // dropped as outdated.
    if (answers(Poll) && told.status == OttStatus::Ok) synced = true;

    const bool isSameSession = told.session == state.session;
    const bool isForeign = !isSameSession && state.session != 0 && state.IsRunning();
    // Drops another session's state while a game runs, and an older revision of the same session,
    // such as 4 when 5 is known. As an answer it still settles the request.
    if (isForeign || (isSameSession && told.revision < state.revision)) {
        if (!isAnswer) return false;
        if (isForeign) status = told.status;
        Settle();
        changes++;
        return false;
    }
    // With no game running, a new session comes in as the answer to a poll or an invitation, or by
    // being invited.
    if (!isSameSession && !answers(Poll) && !answers(Invite) && told.phase != OttPhase::Invited) return false;

    if (isAnswer || (told.IsOver() && !isLateEnd)) Settle();
    // Items belong to one revision. A repeated state keeps them, but the answer to a resync clears
    // them even at the same revision, which also lifts a conflict.
    if (!isSameSession || told.revision > state.revision || answers(Resync) || told.IsOver()) ForgetStakes();
    status = told.status;
    state = told;
    changes++;
    return true;
}

// Sides that merely touch do not overlap: with x 0 and width 2 against x 2, the test 2 < 0 + 2
// fails.
static bool Overlap(const OfferItem& a, const OfferItem& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

bool Model::Receive(const OfferItem& item) {
    if (state.phase != OttPhase::Playing || item.session != state.session || item.revision != state.revision)
        return false;
    Stakes &side = item.isPartners ? partnerItems : ownItems, &otherSide = item.isPartners ? ownItems : partnerItems;
    const auto known = side.find(item.id);
    // The same item sent twice is harmless; the same id with other contents fails the next test
    // and raises the conflict.
    if (known != side.end() && known->second == item) return true;

    const bool fits = known == side.end() && !otherSide.contains(item.id) &&
                      side.size() < (item.isPartners ? state.partner : state.own).itemCount &&
                      std::ranges::none_of(side, [&](const auto& other) { return Overlap(item, other.second); });
    if (fits)
        side.emplace(item.id, item);
    else
        conflict = true;
    changes++;
    return fits;
}

}  // namespace ZqOtt
