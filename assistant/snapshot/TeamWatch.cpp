/*
 * Follows the own party and one pending invitation to another, and reports both to the script.
 * Update compares the party with the state seen last, pushes an event on a change and fills the
 * snapshot's team part. An invitation ends by its deadline, by being consumed or by joining a
 * party, and each end bumps the invite epoch. InviteOf tests all conditions again before it gives
 * out the id.
 */
#include "assistant/snapshot/TeamWatch.h"

#include "assistant/snapshot/EventQueue.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"

bool IsFriendlyPlayer(const KNpc& npc) {
    return npc.IsPlayerKind() && IsCandidate(npc) &&
           !(NpcSet.GetRelation(OwnNpcIndex(), npc.m_nPoolIndex) & NpcRelation::Enemy);
}

void TeamWatch::Update(KAutoSnapshot& snapshot) {
    const KPlayerTeam& own = ClientPlayer().m_Team;
    const Team team{.inTeam = own.m_bInTeam,
                    .captain = own.m_Figure == TeamFigure::Captain,
                    .autoRefuse = own.GetAutoRefuseState(),
                    .members = own.m_bInTeam ? g_Team.MemberCount() : 0,
                    .number = g_Team.m_nTeamNumber};
    // The first observation begins an epoch but pushes no event. The team number is compared too,
    // so going straight from one party to another counts as a change even if the other values are
    // equal.
    if (m_team.Observe(team))
        m_events.Push({.timestamp_ms = snapshot.now_ms,
                       .type = AutoEventType::TeamChanged,
                       .value1 = team.inTeam,
                       .value2 = team.captain,
                       .value3 = team.members,
                       .value4 = team.autoRefuse});
    // This must come before the snapshot is filled, or it would still show the inviter and the old
    // invite epoch.
    if (m_invite && team.inTeam) DropInvite();

    snapshot.team = {.epoch = Epoch(),
                     .invite_epoch = m_inviteEpoch,
                     .pending_invite_stable_id = Inviter(),
                     .member_count = team.members,
                     .in_team = team.inTeam,
                     .captain = team.captain,
                     .auto_refuse_known = true,
                     .auto_refuse = team.autoRefuse,
                     .pending_invite_known = m_invite.has_value()};
}

std::optional<int> TeamWatch::InviteOf(const AutoTokenTarget& player, uint32_t teamEpoch, uint32_t now) const {
    // The deadline is tested here as well, because an expired invitation stays stored until
    // ExpireInvite runs.
    if (!m_invite || teamEpoch != Epoch() || m_invite->mapEpoch != m_epochs.map || !TimeBefore(now, m_invite->deadline))
        return {};
    if (player.index != m_invite->inviter.index || player.stableId != Inviter() || !OwnCharacter()) return {};
    // The live record is read again, since the player may have become an enemy or the index may
    // hold another name by now.
    const KNpc& inviter = Npc[player.index];
    if (!IsFriendlyPlayer(inviter) || inviter.m_szName != m_invite->name) return {};
    return m_invite->id;
}

void TeamWatch::ExpireInvite(uint32_t now) {
    if (m_invite && !TimeBefore(now, m_invite->deadline)) DropInvite();
}

void TeamWatch::DropInvite() {
    m_invite.reset();
    Bump(m_inviteEpoch);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool TeamWatch::QueueInvite(int inviteId, std::string_view name, uint32_t now) {
    constexpr uint32_t kAnswerMs = 15'000;
    if (inviteId < 0 || name.empty() || m_invite || !m_epochs.world || !Epoch() || !OwnCharacter()) return false;
    const auto isInviter = [&](const KNpc& npc) { return npc.m_szName == name && IsFriendlyPlayer(npc); };
    // The name must belong to exactly one friendly player, because the inviter is known by name
    // alone; no match or two matches refuse the invitation.
    if (std::ranges::count_if(Npc, isInviter) != 1) return false;

    const KNpc& inviter = *std::ranges::find_if(Npc, isInviter);
    m_invite = {
        inviteId, {inviter.m_nPoolIndex, inviter.m_dwServerId}, inviter.m_szName, m_epochs.map, now + kAnswerMs};
    Bump(m_inviteEpoch);
    // The invitation is stored before this, as Inviter() reads it for the event. If the queue
    // refuses the event, the script would not hear of the invitation, so it is dropped again and
    // the result is false.
    if (!m_events.Push(
            {.timestamp_ms = now, .type = AutoEventType::TeamInvite, .stable_id = Inviter(), .text = inviter.m_szName}))
        DropInvite();
    return m_invite.has_value();
}

bool TeamWatch::ConsumeInvite(int inviteId, uint32_t inviter) {
    if (!m_invite || m_invite->id != inviteId || Inviter() != inviter) return false;
    DropInvite();
    return true;
}
