/*
 * Drives one model from two sides: Receive feeds it server messages, and Tick watches the time and
 * asks again when the model is out of step. Requests go out through Send, which checks skins,
 * owner and window before the model numbers them. Model and markers are shared by the whole file
 * and are reset together when the own character changes, which Receive and Tick check before
 * anything else. An ordinary trade with the wager's partner is marked as the wager's until it
 * ends.
 */
#include "core/wager/ZqOtt.h"

#include "base/text/Literals.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/ServerPort.h"
#include "core/shell/SystemMessage.h"
#include "core/wager/OttBag.h"
#include "core/wager/OttTexts.h"
#include "engine/app/Clock.h"
#include "net/PayloadReader.h"

#include <utility>

using namespace std::chrono_literals;

namespace ZqOtt {

namespace {

/// One stretch of time in which the model is out of step.
struct Episode {
    // Empty while the model is in step.
    std::optional<Time> since;
    int resyncs = 0;
};

/// What is kept beside the model, and forgotten with it.
struct Markers {
    std::optional<Time> start;
    Time nextPoll, nextResync;
    Episode episode;
    // The sessions whose invitation was already announced and whose result was already dismissed.
    uint32_t noticedSession = 0, dismissedSession = 0;
    uint32_t tradePartner = 0;
    bool tradeAwaitsPlay = false;  ///< it began during an invitation
    bool isPresented = false;
};

Model l_model;
Markers l_markers;
const FreshAtStart l_fresh(l_model, l_markers);
SkinPort l_noSkins;

}  // namespace

// The stand-by port is never ready, so inviting, accepting and playing stay blocked until another
// one is set.
SkinPort* g_pSkins = &l_noSkins;

const Model& Current() { return l_model; }
Time Now() { return engine::clock().steady(); }

void Reset() {
    // Owner 0 makes the model refuse states until BelongTo names a character.
    l_model.Reset(0);
    l_markers = {};
}

static uint32_t OwnId() { return g_pServer->IsUsingGameSession() && OwnNpc() ? OwnNpc()->m_dwServerId : 0; }

// Cheap when nothing changed, so it can run in each frame. On a change the markers go too, or the
// old character's dismissed session and poll times would apply to the new one.
static void BelongTo(uint32_t ownId) {
    if (ownId == l_model.ownId) return;
    Reset();
    l_model.Reset(ownId);
}

static void Tell(std::string_view text) {
    if (l_model.ownId != 0) ShowSystemMessage(text);
}

// --- Sending ---------------------------------------------------------------------------------------------------------

static bool HasSkinsFor(uint32_t action) {
    // These actions need no window, so a player without skins can still get out of a wager.
    if (action == Poll || action == Decline || action == Leave || action == Resync || g_pSkins->Ready()) return true;
    Tell(Tcvn3("Thiếu dữ liệu OTT: ") + g_pSkins->Error());
    Trace("send blocked action=%u skin_error=%s", action, g_pSkins->Error());
    return false;
}

bool Send(uint32_t action, uint32_t arg) {
    Trace("send begin action=%u phase=%u session=%u pending=%d", action, uint32_t(l_model.state.phase),
          l_model.state.session, int(l_model.pending));
    // The character may have changed since the last tick; a request must not go out under the
    // former one's id.
    if (!HasSkinsFor(action) || l_model.ownId == 0 || l_model.ownId != OwnId()) return false;
    if ((action == Lock && !l_markers.isPresented) || (action == AddItem && !InventoryItemById(arg))) return false;
    const auto message = l_model.Build(action, arg, Now());
    if (!message) return false;

    const Request request = l_model.lastRequest;
    if (!g_pServer->SendPackToServer(*message)) {
        Trace("send failed action=%u session=%u seq=%u", action, request.session, request.seq);
        // The number is used up although sending failed. The outcome is treated as unknown, and a
        // poll or resync has to clear it up.
        l_model.AwaitConfirmation();
        return false;
    }
    Trace("send epoch=%llu action=%u session=%u seq=%u rev=%u", l_model.epoch, action, request.session, request.seq,
          request.revision);
    return true;
}

// --- Receiving -------------------------------------------------------------------------------------------------------

static void Announce(const State& state, uint32_t sessionBefore) {
    const bool isInvitation = state.phase == OttPhase::Inviting || state.phase == OttPhase::Invited;
    // The exchange runs for invitations alone and remembers the session, so repeated states of one
    // invitation are announced once.
    if (isInvitation && std::exchange(l_markers.noticedSession, state.session) != state.session)
        Tell(Tcvn3(state.phase == OttPhase::Inviting ? "Đã gửi lời mời OTT."
                                                     : "Bạn nhận được lời mời OTT. Nhấn ! để xem."));
    // With an error status ReceiveState has already told the reason, and the end of an unknown
    // session is no news to the player.
    if (state.phase == OttPhase::Cancelled && state.session == sessionBefore && state.status == OttStatus::Ok)
        Tell(CancelledText());
}

static bool ReceiveState(const State& state) {
    // This and the next line must come before Receive, which overwrites the state they compare
    // with.
    const bool isLateEnd = l_model.IsLateEnd(state);
    const uint32_t session = l_model.state.session, revision = l_model.state.revision;
    const bool isTaken = l_model.Receive(state);
    // A refusal is shown even when the model did not take the state, provided it names the last
    // request.
    const bool namesLastRequest = state.ack != 0 && state.ack == uint32_t(l_model.lastRequest.seq);
    if (state.status != OttStatus::Ok && !isLateEnd && (isTaken || namesLastRequest)) Tell(ErrorText(state.status));
    if (!isTaken) return false;

    if (state.phase == OttPhase::Playing) l_markers.tradeAwaitsPlay = false;
    // A changed table must be shown whole again before it can be locked, and it gets its own grace
    // time and resyncs.
    if (state.session != session || state.revision != revision) {
        l_markers.isPresented = false;
        l_markers.episode = {};
    }
    Announce(state, session);
    Trace("state epoch=%llu session=%u rev=%u phase=%u ack=%u err=%u items=%u/%u", l_model.epoch, state.session,
          state.revision, uint32_t(state.phase), state.ack, uint32_t(state.status), state.own.itemCount,
          state.partner.itemCount);
    return true;
}

bool Receive(std::span<const uint8_t> message) {
    if (!IsWager(message) || OwnId() == 0) return false;
    BelongTo(OwnId());
    // A message that is no item is tried as a state; one that is neither changes nothing beyond
    // the owner.
    if (const auto item = DecodeItem(message)) return l_model.Receive(*item);
    const auto state = DecodeState(message);
    return state && ReceiveState(*state);
}

// --- Time ------------------------------------------------------------------------------------------------------------

static void PollIfDue(Time now) {
    constexpr auto kFirstPoll = 2s, kPause = 5s;
    // During a running game ResyncIfDue clears up doubts instead.
    const bool isWanted = !l_model.synced || (l_model.awaiting && !l_model.state.IsRunning());
    // Needs `start`, which Tick sets first. With a start at 10 s the first poll goes out at 12 s
    // and the next at 17 s at the earliest.
    if (!isWanted || l_model.pending || now < *l_markers.start + kFirstPoll || now < l_markers.nextPoll) return;
    Send(Poll);
    // Set whether or not the poll was sent, so a failure is not repeated in each frame.
    l_markers.nextPoll = now + kPause;
}

static void ResyncIfDue(Time now) {
    constexpr auto kGrace = 250ms;  // the items of a state may still be on their way
    constexpr auto kPause = 1s;
    constexpr int kMostResyncs = 3;
    Episode& episode = l_markers.episode;
    const bool lacksStakes = l_model.state.phase == OttPhase::Playing && !l_model.HasAllStakes();
    if (!l_model.state.IsRunning() || !(l_model.awaiting || lacksStakes)) {
        episode = {};  // also while the answer to a resync is awaited: a silent server is asked until it speaks
        return;
    }
    if (!episode.since) episode.since = now;
    // If stakes stay incomplete from 0 ms on and each resync is answered at once, they go out at
    // about 250, 1250 and 2250 ms. Then the limit of three holds until the revision changes or the
    // model is in step.
    const bool isDue = now >= *episode.since + kGrace && now >= l_markers.nextResync;
    if (!isDue || l_model.pending || episode.resyncs >= kMostResyncs || !Send(Resync)) return;
    l_markers.nextResync = now + kPause;
    episode.resyncs++;
}

/// An ordinary trade with the invited player passes for the wager's. When no game follows, no window would ever end it.
static void CallOffStrayTrade() {
    // The exchange stands last so that the mark survives while a request or game is still open,
    // and the cancel is sent once.
    if (l_model.IsBusy() || l_model.state.IsRunning() || !std::exchange(l_markers.tradeAwaitsPlay, false)) return;
    ClientPlayer().TradeDecision(TradeAnswer::Cancel);
}

void Tick(bool inGame) {
    // Outside the game the owner becomes 0, which forgets the wager.
    BelongTo(inGame ? OwnId() : 0);
    if (l_model.ownId == 0) return;
    const Time now = Now();
    if (!l_markers.start) l_markers.start = now;
    // Comes before the polls, because a pending request would hold them back.
    if (l_model.pending && now >= l_model.pendingDeadline) l_model.AwaitConfirmation();
    PollIfDue(now);
    ResyncIfDue(now);
    CallOffStrayTrade();
}

// --- Inviting --------------------------------------------------------------------------------------------------------

bool CanInvite(int npcIndex) {
    // The index test must precede the access to Npc below.
    if (!l_model.synced || l_model.IsBusy() || l_model.state.IsRunning() || !IsNpcIndex(npcIndex)) return false;
    const KNpc& other = Npc[npcIndex];
    return other.IsPlayerKind() && other.IsPlaced() && !other.m_bClientOnly && !other.m_cStallOpen &&
           other.m_dwServerId != 0 && other.m_dwServerId != l_model.ownId && !ClientPlayer().CheckTrading() &&
           g_pSkins->Ready();
}

bool InviteNpc(int npcIndex) { return CanInvite(npcIndex) && Send(Invite, Npc[npcIndex].m_dwServerId); }

// --- The trade -------------------------------------------------------------------------------------------------------

bool OwnsNativeTrade(uint32_t partnerId) {
    // Build gives a target to Invite alone, so a match means an open invitation: the trade may
    // begin before the server's state arrives. Other requests have target 0, which is why partner
    // 0 is ruled out below.
    const bool isInvited = l_model.pending && l_model.lastRequest.target == partnerId;
    const bool isPartner = l_model.state.IsRunning() && l_model.state.partner.id == partnerId;
    if (partnerId == 0 || !(isInvited || isPartner)) return false;
    // More than a question: a yes claims the trade until NativeTradeEnded or a reset.
    l_markers.tradePartner = partnerId;
    l_markers.tradeAwaitsPlay = l_model.state.phase != OttPhase::Playing;
    return true;
}

bool HasNativeOwnership() { return l_markers.tradePartner != 0; }

void NativeTradeEnded() {
    l_markers.tradePartner = 0;
    l_markers.tradeAwaitsPlay = false;
    if (l_model.state.phase != OttPhase::Playing) return;
    // The trade is over but its outcome is not known yet, so editing stops and a resync follows.
    // Setting the flag alone leaves a request under way pending, unlike AwaitConfirmation.
    l_model.awaiting = true;
    l_model.changes++;
}

// --- The window ------------------------------------------------------------------------------------------------------

bool Visible() {
    const State& state = l_model.state;
    // Compares sessions, so dismissing one result does not hide the next.
    return state.phase == OttPhase::Playing ||
           (state.phase == OttPhase::Finished && state.session != l_markers.dismissedSession);
}

void DismissResult() {
    if (l_model.state.phase == OttPhase::Finished) l_markers.dismissedSession = l_model.state.session;
}

// Holds until a state with another session or revision clears it.
void SetPresentationValid(bool showsAllStakes) { l_markers.isPresented = showsAllStakes; }

std::string StatusText() { return StatusText(l_model, l_markers.isPresented); }

}  // namespace ZqOtt
