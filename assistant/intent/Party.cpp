// Founding a party, inviting to it, and answering an invitation.

#include "assistant/intent/IntentRules.h"
#include "assistant/snapshot/CharacterScan.h"
#include "assistant/snapshot/TeamWatch.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"

namespace IntentRules {

using enum KAutoActionResult;

// The first number is the deadline, the second the time until the channel takes another action. An
// invitation may wait 15 seconds for its answer, but one that ends after 1 second still keeps the
// channel closed for another 2.
constexpr ActionTiming kFounding{6000, 5000}, kInviting{15000, 3000}, kAnswering{8000, 3000};

/// The party has changed in another way than was asked for.
static Ending WhileTeamIsSame(const Watch& watch, bool hasSucceeded) {
    // Success is looked at first, so a new epoch that comes with the wished change is not taken
    // for Stale. With the epoch unchanged and no success, the action goes on waiting.
    return hasSucceeded || watch.snapshot.team.epoch == watch.action.intent.context_epoch ? EndsIf(hasSucceeded)
                                                                                          : Stale;
}

Verdict CreateTeam(const Dispatch& job) {
    // The snapshot may lag behind the game, so being in a party by either account is enough to
    // send nothing.
    if (job.snapshot.team.in_team || ClientPlayer().m_Team.m_bInTeam) return Done(AlreadySatisfied);
    return ClientPlayer().ApplyCreateTeam() ? Started(job.BeginOnSelf(kFounding)) : Refuse(CommandRefused);
}

Ending WatchCreateTeam(const Watch& watch) { return WhileTeamIsSame(watch, watch.snapshot.team.in_team); }

Verdict InviteToTeam(const Dispatch& job) {
    const AutoSnapshotTeam& team = job.snapshot.team;
    const bool mayInvite = team.in_team && team.captain && ClientPlayer().m_Team.IsCaptain() && g_Team.m_bOpen &&
                           g_Team.MemberCount() < KTeam::kSlots;
    // The target is resolved before mayInvite is used, so that the later refusals can carry its
    // id.
    const auto target = job.builder.ResolvePlayerToken(job.intent.target_token, job.intent.snapshot_seq);
    if (!target) return Refuse(TargetNotFound);
    const uint32_t id = target->stableId;
    if (!mayInvite || !IsFriendlyPlayer(Npc[target->index]) || g_Team.Find(id)) return Refuse(TargetNotFound, id);

    // Whether the name is allowed stands only in the snapshot's list of players. A player who is
    // missing there is refused like one who is not allowed.
    const auto entry = std::ranges::find(job.snapshot.players, job.intent.target_token, &AutoSnapshotPlayer::token);
    if (entry == job.snapshot.players.end() || !entry->party_name_allowed) return Refuse(TargetNotAllowed);
    if (DistanceSquare(job.own.GetMpsPos(), Npc[target->index].GetMpsPos()) > kNearbySq) return Refuse(OutOfRange);

    ClientPlayer().m_Team.InviteAdd(id);
    return Started(job.Begin(kInviting, id, target->index));
}

Ending WatchInvite(const Watch& watch) {
    const AutoSnapshotTeam& team = watch.snapshot.team;
    // Both the player and a larger count are needed. From 2 members to 3 with this player among
    // them is success; if someone else joined, the player is not found, and a changed epoch then
    // ends the invitation as Stale.
    return WhileTeamIsSame(watch, team.in_team && team.captain && g_Team.Find(watch.action.stableId) &&
                                      team.member_count > watch.action.start.team.member_count);
}

Verdict ReplyTeamInvite(const Dispatch& job) {
    const KAutoIntent& intent = job.intent;
    // 1 accepts and 0 declines; WatchReply tells the two apart by the same field.
    if (intent.desired_state != 0 && intent.desired_state != 1) return Refuse(InvalidRequest);
    const auto invitation = job.builder.ResolveTeamInvite(intent.target_token, intent.snapshot_seq,
                                                          intent.context_epoch, job.snapshot.now_ms);
    if (!invitation) return Refuse(TargetNotFound);

    ClientPlayer().m_Team.ReplyInvite(invitation->inviteId, intent.desired_state);
    // The action is bound to the inviter, because WatchReply looks for that id in the party or in
    // the pending invitation.
    return Started(job.Begin(kAnswering, invitation->inviter.stableId, invitation->inviter.index));
}

Ending WatchReply(const Watch& watch) {
    const AutoSnapshotTeam& team = watch.snapshot.team;
    const uint32_t inviter = watch.action.stableId;
    if (watch.action.intent.desired_state) return WhileTeamIsSame(watch, team.in_team && g_Team.Find(inviter));
    // A refusal has worked when the invitation epoch has moved on and the pending invitation is
    // not from this inviter. An invitation from another player that arrives meanwhile does not
    // stand in the way.
    return WhileTeamIsSame(
        watch, team.invite_epoch != watch.action.start.team.invite_epoch && team.pending_invite_stable_id != inviter);
}

// The core answers invitations by the settings itself, so there is nothing to switch.
Verdict TeamFlag(const Dispatch& job) {
    // No action is begun, so there is nothing to watch: -1, 0 and 1 are answered at once, and 2 is
    // refused.
    return job.intent.desired_state >= -1 && job.intent.desired_state <= 1 ? Done(AlreadySatisfied)
                                                                           : Refuse(InvalidRequest);
}

}  // namespace IntentRules
