// What the player asks of the server about parties, and the captain's side of an application.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

using Id = ClientMessageId;

void KPlayer::ApplySelfTeamInfo() const {
    if (const KNpc* const own = Character()) ApplyTeamInfo(own->m_dwServerId);
}

// It shares its id with the jump; the length tells them apart.
void KPlayer::ApplyTeamInfo(uint32_t id) const {
    // An id of zero stands for nobody, so no request is sent.
    if (id) ClientMessage(Id::Jump).u32(id).Send();
}

bool KPlayer::s2cApplyAddTeam(PacketReader message) {
    const uint32_t id = message.at(1).u32();
    // Tested after reading, so a message too short to hold the id is rejected before the id is
    // used.
    if (!message.ok()) return false;
    if (!m_Team.IsCaptain()) {
        ApplySelfTeamInfo();  // the server knows better
        return true;
    }

    const KNpc* const applicant = FindNpc(NpcSet.SearchID(id));
    KPlayerTeam::Applicant* const known = m_Team.FindApplicant(id);
    // A repeated application reuses its own entry. A free entry has the id 0, so searching for 0
    // finds room for a new one.
    KPlayerTeam::Applicant* const entry = known ? known : m_Team.FindApplicant(0);
    // An applicant who is not among the known characters, or who meets a full list, is passed
    // over. The message itself was sound, so the result is still true.
    if (!applicant || !entry) return true;
    *entry = {id, KPlayerTeam::kApplicationFrames, applicant->m_nLevel, applicant->m_szName};
    m_Team.UpdateWindows();
    // A repeat has renewed the time, level and name above, but the captain is not asked a second
    // time.
    if (known) return true;

    if (m_AutoPlay.autoParty && m_AutoPlay.acceptApplicants)
        AcceptTeamMember(id);
    else
        AskPlayer(QuestionKind::TeamApplication,
                  FormatText(strCoreInfo["MSG_TEAM_APPLY_ADD"], PlayerNameInText(applicant->m_szName)),
                  applicant->m_szName, id);
    return true;
}

void KPlayer::AcceptTeamMember(uint32_t id) {
    if (!m_Team.IsCaptain()) return ApplySelfTeamInfo();
    if (!id) return;
    // Clearing the entry sets its id back to 0 and frees it for the next applicant. The acceptance
    // is sent even if no entry was found.
    if (KPlayerTeam::Applicant* const applicant = m_Team.FindApplicant(id)) {
        *applicant = {};
        m_Team.UpdateInterface();
    }
    ClientMessage(Id::TeamAcceptMember).u32(id).Send();
}

void KPlayer::LeaveTeam() const { ClientMessage(Id::TeamLeave).zeros(4).Send(); }

void KPlayer::TeamKickMember(uint32_t id) const {
    // Anyone but the captain is ignored here without a message or a request.
    if (m_Team.IsCaptain()) ClientMessage(Id::TeamKick).u32(id).Send();
}

void KPlayer::ApplyTeamChangeCaptain(uint32_t id) const {
    if (m_Team.IsCaptain()) ClientMessage(Id::TeamChangeCaptain).u32(id).zeros(4).Send();
}
