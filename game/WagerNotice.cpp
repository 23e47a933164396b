#include "game/WagerNotice.h"

#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/ports/MarketPort.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"

using Phase = WagerInvitation::Phase;

static bool IsAboutWager(const NotifyMessage& message) { return message.kind == NotifyMessageKind::Ott; }

void WagerNotice::syncOttInvitationNotify() {
    const WagerInvitation invitation = g_pMarket->CurrentInvitation();
    const bool stands = invitation.id != 0 && invitation.phase != Phase::None;
    const bool isNewSession = std::exchange(m_session, invitation.session) != invitation.session;
    if (isNewSession) m_announced = 0;

    const bool keepsOne = stands && !isNewSession;
    const auto isOutdated = [keepsOne, id = invitation.id](const NotifyMessage& message) {
        return IsAboutWager(message) && !(keepsOne && message.value == id);
    };
    PendingRequests& requests = m_scene.requests();
    requests.DropIf(isOutdated);
    if (!stands) return;

    // Who waits for an answer must be able to take the invitation back, so that notice returns when it was put away.
    const bool returns = invitation.phase == Phase::Inviting && !invitation.answered && !requests.Holds(IsAboutWager);
    if (std::exchange(m_announced, invitation.id) == invitation.id && !returns) return;
    const std::string deed = Tcvn3(invitation.phase == Phase::Invited ? " mời bạn chơi OTT." : " - đang chờ trả lời.");
    requests.saveMessage(PlayerNameInText(invitation.name) + deed, NotifyMessageKind::Ott, invitation.id);
}
