/*
 * Passes guild requests to the m_Tong of the client player. Where an answer concerns another
 * player, both id and name must be given, or the request is dropped without a word.
 */
#include "base/file/Path.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TongOperationKind.h"

namespace TongOperationKind {

static const KPlayerTong& Tong() { return ClientPlayer().m_Tong; }

// An empty name returns false before anything is applied for.
bool Perform(const Create& kind) { return !kind.name.empty() && Tong().ApplyCreateTong(kind.camp, kind.name); }

void Perform(const MemberAction& kind) {
    switch (kind.action) {
        using enum TongMemberActionKind;
        case Kick: Tong().ApplyKick(kind.figure, kind.seat, kind.name); break;
        case Instate: Tong().ApplyInstate(kind.figure, kind.seat, kind.newFigure, kind.newSeat, kind.name); break;
        case ChangeMaster: Tong().ApplyChangeMaster(kind.figure, kind.seat, kind.name); break;
        // Leaving uses none of the request's other fields.
        case Leave: Tong().ApplyLeave(); break;
        case ApplyAdd:
            // Applying takes a player id, but the request has only a name, so the player is looked
            // up among those in view; if not found, nothing is sent. A temporary KCoreShell will
            // do, as the lookup works on shared state.
            if (const auto member = KCoreShell().FindSpecialNPC(kind.name)) Tong().ApplyAddTong(member->player.id);
            break;
        case Invite:
            if (const auto guest = KCoreShell().FindSpecialNPC(kind.name)) Tong().ApplyInviteTong(guest->player.id);
            break;
    }
}

void Perform(const AcceptMember& kind) {
    // The name goes on as the number g_FileName2Id makes of it, not as text.
    if (kind.applicantId && !kind.name.empty())
        Tong().AcceptMember(static_cast<int>(kind.applicantId), g_FileName2Id(kind.name), kind.accept);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string Perform(GetTongName) { return Tong().GetTongName(); }

void Perform(const AcceptInvite& kind) {
    if (kind.inviterId && !kind.name.empty())
        Tong().AcceptInvite(static_cast<int>(kind.inviterId), g_FileName2Id(kind.name), kind.accept);
}

}  // namespace TongOperationKind
