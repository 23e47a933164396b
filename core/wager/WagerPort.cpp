/*
 * Forwards the port's wager calls to the functions of ZqOtt and keeps no state of its own.
 */
#include "core/wager/WagerPort.h"

#include "core/wager/ZqOtt.h"

void WagerPort::TickWager(bool inWorld) { ZqOtt::Tick(inWorld); }
bool WagerPort::IsWagerVisible() const { return ZqOtt::Visible(); }

WagerInvitation WagerPort::CurrentInvitation() const {
    using Phase = WagerInvitation::Phase;
    const ZqOtt::Model& model = ZqOtt::Current();
    // Phases other than the two of an invitation, a running game included, are reported as None.
    const Phase phase = model.state.phase == ZqOtt::OttPhase::Inviting  ? Phase::Inviting
                        : model.state.phase == ZqOtt::OttPhase::Invited ? Phase::Invited
                                                                        : Phase::None;
    return {model.epoch, model.state.session, phase, model.pending, model.state.partnerName};
}

// The answer's number is used directly as the action, so the values of WagerInvitation::Answer
// must equal those of the matching request actions.
bool WagerPort::AnswerInvitation(WagerInvitation::Answer answer) { return ZqOtt::Send(uint32_t(answer)); }

bool WagerPort::OwnsNativeTrade(uint32_t partnerId) { return ZqOtt::OwnsNativeTrade(partnerId); }
bool WagerPort::HasNativeOwnership() const { return ZqOtt::HasNativeOwnership(); }
void WagerPort::NativeTradeEnded() { ZqOtt::NativeTradeEnded(); }

void WagerPort::ReceiveWager(std::span<const uint8_t> frame) { ZqOtt::Receive(frame); }
void WagerPort::Reset() { ZqOtt::Reset(); }
