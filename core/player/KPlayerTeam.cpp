/*
 * Handles the player's side of a party: leaving, invitations, applications and what the windows
 * show. The party itself is in the shared g_Team, while KPlayerTeam holds the player's own part in
 * it. An invitation is offered to the assistant's queue, then to the standing orders, then to the
 * refusal switch, and reaches the player as a question only if none of them settles it. Active
 * must be called regularly, as each call counts the open applications down by one.
 */
#include "core/player/KPlayerTeam.h"

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

#include <algorithm>
#include <utility>

void KPlayerTeam::Leave() {
    m_bInTeam = false;
    m_Figure = TeamFigure::Captain;
    m_dwAppliedCaptain = 0;
    g_Team.Release();
    // Only the sign of an open party is taken down; another menu state stays.
    if (KNpc* const own = OwnNpc(); own && own->GetMenuState() == MenuState::TeamOpen)
        own->SetMenuState(MenuState::Normal);
}

// --- Invitations -----------------------------------------------------------------------------------------------------------

bool KPlayerTeam::ApplyCreate() const {
    if (m_bInTeam) return false;
    ClientMessage(ClientMessageId::TeamCreate).Send();
    return true;
}

void KPlayerTeam::InviteAdd(uint32_t id) const {
    if (IsCaptain() && g_Team.m_bOpen) ClientMessage(ClientMessageId::TeamInvite).u32(id).Send();
}

// Nothing: no order covers this invitation.
static std::optional<bool> StandingAnswer(std::string_view name) {
    // Without a running assistant the auto-play settings decide, and they can only accept, never
    // refuse.
    if (!g_pAssistant->IsRunning()) {
        const AutoPlayState& play = ClientPlayer().m_AutoPlay;
        return play.autoParty && play.acceptInvitations ? std::optional(true) : std::nullopt;
    }
    const AssistantPartyOrders orders = g_pAssistant->GetPartyOrders(name);
    if (!orders.autoParty) return {};
    // Refusal is checked first, so it wins when both orders are set. If only named players are
    // welcome, another name gets no answer here and the invitation goes on to the next check.
    if (orders.rejectInvites) return false;
    if (orders.acceptInvites && (!orders.onlyNamed || orders.isNamed)) return true;
    return {};
}

void KPlayerTeam::ReceiveInvite(int inviterId, std::string_view name) const {
    if (g_pAssistant->QueueLuaTeamInvite(inviterId, name)) return;
    if (const auto accept = StandingAnswer(name)) return ReplyInvite(inviterId, *accept);
    if (m_bRefuseInvites) return ReplyInvite(inviterId, false);

    AskPlayer(QuestionKind::TeamInvitation, FormatText(strCoreInfo["MSG_TEAM_GET_INVITE"], PlayerNameInText(name)),
              name, uint32_t(inviterId));
}

void KPlayerTeam::ReplyInvite(int inviterId, bool accept) const {
    if (inviterId >= 0) ClientMessage(ClientMessageId::TeamInviteReply).u8(accept).i32(inviterId).Send();
}

// Room for one invitation: a newer id replaces the older, and 0 means none.
static uint32_t l_pendingInvite = 0;
static const FreshAtStart l_fresh(EndOf::Server, l_pendingInvite);

void QueueClientTeamInvite(uint32_t id) { l_pendingInvite = id; }
void ClearClientTeamInvite() { l_pendingInvite = 0; }

void FlushClientTeamInvite() {
    // The slot is emptied as it is read, so a second flush does not send the same invitation
    // again.
    if (const uint32_t id = std::exchange(l_pendingInvite, 0)) ClientPlayer().m_Team.InviteAdd(id);
}

// --- Applications ----------------------------------------------------------------------------------------------------------

KPlayerTeam::Applicant* KPlayerTeam::FindApplicant(uint32_t id) {
    const auto found = std::ranges::find(m_Applicants, id, &Applicant::id);
    return found == m_Applicants.end() ? nullptr : &*found;
}

void KPlayerTeam::DeleteOneFromApplyList(uint32_t id) {
    // The entry is blanked where it stands, and the windows are not told.
    if (Applicant* const applicant = FindApplicant(id)) *applicant = {};
}

void KPlayerTeam::Active() {
    if (!m_bInTeam) AgeOwnApplication();
    if (IsCaptain()) AgeApplicants();
}

void KPlayerTeam::AgeOwnApplication() {
    if (!m_dwAppliedCaptain) return;
    // Lapses when the frames run out or the captain can no longer be found. With 3 frames left,
    // three calls count down and the fourth clears it.
    if (m_nApplyFrames > 0 && NpcSet.SearchID(m_dwAppliedCaptain)) {
        m_nApplyFrames--;
        return;
    }
    m_dwAppliedCaptain = 0;
    m_nApplyFrames = 0;
}

void KPlayerTeam::AgeApplicants() {
    const KNpc* const own = OwnNpc();
    for (Applicant& applicant : m_Applicants) {
        if (!applicant.id) continue;
        // An applicant stays only while he has frames left and is found around the player's
        // character; without that character all of them are dropped.
        if (applicant.framesLeft > 0 && own && own->SearchAroundID(applicant.id)) {
            applicant.framesLeft--;
            continue;
        }
        applicant = {};
        UpdateWindows();
    }
}

// --- Windows ---------------------------------------------------------------------------------------------------------------

std::optional<KUiPlayerTeam> KPlayerTeam::GetInfo() const {
    if (!m_bInTeam) return {};
    const auto waiting = std::ranges::count_if(m_Applicants, [](const Applicant& each) { return each.id != 0; });
    // MemberCount leaves out the captain, hence the 1: two members make a party of 3. Only a
    // captain sees the number of applicants; others get 0.
    return KUiPlayerTeam{
        .captain = IsCaptain(),
        .size = g_Team.MemberCount() + 1,
        .applicants = IsCaptain() ? static_cast<int>(waiting) : 0,
        .open = g_Team.m_bOpen,
        .teamNumber = g_Team.m_nTeamNumber,
        .maxSize = g_Team.CalcCaptainPower(),
    };
}

void KPlayerTeam::UpdateInterface() const { CoreDataChanged(CoreDataChangedId::TeamChanged{GetInfo()}); }
void KPlayerTeam::UpdateamUI() const { CoreDataChanged(CoreDataChangedId::TeamInfo{GetInfo()}); }

void KPlayerTeam::UpdateWindows() const {
    UpdateInterface();
    UpdateamUI();
}
