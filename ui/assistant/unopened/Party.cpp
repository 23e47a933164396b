// Nothing calls these yet.

#include "ui/assistant/unopened/Party.h"

#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TeamOperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"
#include "game/ports/ChatPort.h"
#include "game/windows/WindowRegistry.h"

#include <algorithm>

namespace earlier {

/// The oldest of that kind, which waits no longer.
static std::optional<uint32_t> TakeRequest(NotifyMessageKind kind) {
    // The request is copied before DropIf, which changes the list that `found` points into.
    // Requests equal to the copy are dropped along with it.
    const auto& waiting = g_GameWorld->requests().waiting();
    const auto found = std::ranges::find(waiting, kind, &NotifyMessage::kind);
    if (found == waiting.end()) return {};
    const NotifyMessage taken = *found;
    g_GameWorld->requests().DropIf([&](const NotifyMessage& request) { return request == taken; });
    return taken.value;
}

// What is done depends on the role: a member watches the party's size, someone without a party may
// found one and answers an invitation, and a captain removes the absent, then admits one applicant
// or else invites. An applicant ends the call, so he comes before new invitations.
void Party::VLParty() {
    constexpr int kRoomUpTo = 6;  // members
    if (InTown() || !g_GameWorld) return;
    const KPlayerTeam& team = ClientPlayer().m_Team;
    if (team.IsMember()) return LeaveSmallParty();
    if (!team.IsCaptain()) {
        if (m_state.Chose("AutoInvite", "AutoInvite2")) g_pCoreShell->TeamOperation(TeamOperationKind::Create{});
        return ReplyInvite();
    }
    KickAbsentMembers();
    if (g_Team.MemberCount() > kRoomUpTo) return;
    if (const auto applicant = TakeRequest(NotifyMessageKind::TeamApply))
        return ClientPlayer().AcceptTeamMember(*applicant);
    if (m_state.Chose("AutoInvite", "AutoInvite2") ||
        (m_state.m_bDoingQuest && m_state.Chose("AutoInvite", "AutoInvite3")))
        InviteAll();
}

void Party::ReplyInvite() const {
    const auto chose = [this](std::string_view option) { return m_state.Chose("AutoAccept", option); };
    // Without one of these options the request is left waiting for the player. AutoAccept1 answers
    // no, AutoAccept2 yes, and AutoAccept3 yes during a quest and no otherwise.
    if (!chose("AutoAccept1") && !chose("AutoAccept2") && !chose("AutoAccept3")) return;
    if (const auto inviter = TakeRequest(NotifyMessageKind::TeamInvite))
        ClientPlayer().m_Team.ReplyInvite(*inviter,
                                          chose("AutoAccept2") || (chose("AutoAccept3") && m_state.m_bDoingQuest));
}

void Party::KickAbsentMembers() {
    constexpr int64_t kTicksOfAMinute = 40;
    const int minutes = m_state.Number("KickTeam");
    if (minutes <= 0) return;
    const auto nearby = g_pCoreShell->GetGameData(GameDataKind::AroundPlayers{});
    // Forgets those who have left the party, so that someone who comes back starts again from 0.
    std::erase_if(m_absence, [](const auto& entry) { return !g_Team.Find(entry.first); });
    for (const KTeam::Member& member : g_Team.m_Members) {
        if (!member.IsTaken()) continue;
        int& ticks = m_absence[member.id];
        // One sighting sets the count back, so just an unbroken absence adds up. With KickTeam at
        // 2 the bound is 80, and the member is removed at the 81st call in a row without him.
        ticks = std::ranges::count(nearby, uint32_t(member.id), &KUiPlayerItem::id) ? 0 : ticks + 1;
        if (ticks > minutes * kTicksOfAMinute) ClientPlayer().TeamKickMember(member.id);
    }
}

/// One player in a call, and a pause after the last.
void Party::InviteAll() {
    const auto players = g_pCoreShell->GetGameData(GameDataKind::AroundPlayersForTeamInvite{});
    // With three players, cursors 0 to 2 invite, 3 does nothing, and 4 is past the size and starts
    // again at 0. The list is fetched anew in each call, so this also catches a cursor left behind
    // by a shrunken list.
    if (m_inviteCursor > players.size()) m_inviteCursor = 0;
    if (m_inviteCursor < players.size())
        g_pCoreShell->TeamOperation(TeamOperationKind::Invite{players[m_inviteCursor]});
    m_inviteCursor++;
}

void Party::LeaveSmallParty() {
    constexpr int kUsualTicks = 200;
    const int least = m_state.Number("LeaveTeam"), wait = m_state.Number("LeaveTeamSecond");
    if (least <= 0) return;
    if (g_Team.MemberCount() < least) {
        // Counts down while the party is too small. A party that is big enough again skips this
        // branch, and the countdown below starts afresh.
        if (--m_leaveCountdown > 0) return;
        ClientPlayer().LeaveTeam();
    }
    // A wait of 2 gives 118.5, cut to 118 calls. The sum is done in doubles and capped so that a
    // huge setting cannot overflow the int.
    m_leaveCountdown = wait < 1 ? kUsualTicks : std::min(wait * 60.0 - 1.5, double(INT32_MAX));
}

void Party::CheckPMControl() {
    constexpr size_t kLongest = 255;
    const std::string_view message = m_state.Text("SellMessage");
    // The order of the tests sets the pace: m_advertises is asked just when m_looksAtMessage has
    // let the call through and there is a message.
    if (!m_looksAtMessage() || message.empty() || !m_advertises() || !m_state.IsOn("WorldChat") || !g_GameWorld) return;
    const ChatPadWindow& channels = g_GameWorld->windows().Get<ChatPadWindow>();
    // The world channel is recognised by its resource index, since its place among the channels is
    // not assumed.
    for (int index = 0; index < channels.GetChannelCount(); index++)
        if (channels.GetChannelResourceIndex(index) == ChannelResource::World)
            g_pChat->OnSendChannelMessage(channels.GetChannelID(index), g_pChat->EncodeUtf8(message, kLongest));
}

}  // namespace earlier
