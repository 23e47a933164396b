/*
 * Carries out party requests by handing them to the client player, its m_Team or g_Team. The two
 * queries answer from what is held here, while the others return nothing, so a refused invitation
 * is made known by a system message.
 */
#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/shell/SystemMessage.h"
#include "core/shell/TeamOperationKind.h"

namespace TeamOperationKind {

std::optional<KUiPlayerTeam> Perform(GetTeamInfo) { return ClientPlayer().m_Team.GetInfo(); }
std::vector<KUiPlayerItem> Perform(GetMemberInfo) { return g_Team.GetMemberInfo(); }

void Perform(Create) { ClientPlayer().ApplyCreateTeam(); }
void Perform(ChangeCaptain kind) { ClientPlayer().ApplyTeamChangeCaptain(kind.playerId); }
void Perform(Kick kind) { ClientPlayer().TeamKickMember(kind.playerId); }
void Perform(Leave) { ClientPlayer().LeaveTeam(); }

void Perform(const Invite& kind) {
    const KPlayerTeam& team = ClientPlayer().m_Team;
    // After these two refusals only the captain of an open party and a player without one are
    // left.
    if (team.IsMember()) return ShowSystemMessage(strCoreInfo["MSG_TEAM_ERROR03"]);
    if (team.IsCaptain() && !g_Team.m_bOpen) return ShowSystemMessage(strCoreInfo["MSG_TEAM_CLOSE"]);
    if (team.IsCaptain()) {
        team.InviteAdd(kind.player.id);
    } else {  // the invitation waits for the party that it founds
        // Queued before the party is asked for, so the invitation is already waiting when it is
        // founded.
        QueueClientTeamInvite(kind.player.id);
        team.ApplyCreate();
    }
    // Shown in both cases, also when the invitation is still queued.
    ShowSystemMessage(FormatText(strCoreInfo["MSG_TEAM_SEND_INVITE"], PlayerNameInText(kind.player.name)));
}

void Perform(AnswerApplicant kind) {
    if (!kind.applicantId) return;
    // Accepting goes through the player; refusing only takes the applicant off the list.
    if (kind.accept)
        ClientPlayer().AcceptTeamMember(kind.applicantId);
    else
        ClientPlayer().m_Team.DeleteOneFromApplyList(kind.applicantId);
}

void Perform(AnswerInvite kind) {
    if (kind.inviterId) ClientPlayer().m_Team.ReplyInvite(static_cast<int>(kind.inviterId), kind.accept);
}

}  // namespace TeamOperationKind
