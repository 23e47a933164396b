// The server's messages about the own party. Where one does not fit what the client knows, it asks for the whole picture.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"
#include "net/PLAYER_SEND_SELF_TEAM_INFO_DATA.h"

#include <utility>

namespace KProtocolProcess {

// Size of a name in the messages. SentMember takes an array of exactly this size, so a record with
// another size would not compile.
static constexpr size_t kNameField = 32;

// Party data lie in two places: this one holds the own role and lists, g_Team the captain and
// members. Handlers have to keep both in step.
static KPlayerTeam& OwnPart() { return ClientPlayer().m_Team; }

// Returns true so that a handler can end with it: a message that does not fit the client's picture
// still counts as handled.
static bool AskForWholeParty() {
    ClientPlayer().ApplySelfTeamInfo();
    return true;
}

// An id of 0 is an empty slot and gives an empty member. The name ends at its first zero byte, or
// fills all 32 bytes when there is none.
static KTeam::Member SentMember(uint32_t id, int level, const char (&name)[kNameField]) {
    if (!id) return {};
    const std::string_view field(name, kNameField);
    return {static_cast<int>(id), level, std::string(field.substr(0, field.find('\0')))};
}

static bool s2cUpdataSelfTeamInfo(PacketReader in) {
    const auto sent = in.at(0).record<PLAYER_SEND_SELF_TEAM_INFO_DATA>();
    // Without a captain there is no party in the message, and what the client knows is left as it
    // is.
    if (!sent.captainId) return true;

    KPlayer& player = ClientPlayer();
    player.SetLeadExp(sent.leadExperience);
    if (!player.m_nNextLeadExp) player.m_nNextLeadExp = player.m_nLeadLevel;  // the table has none: never 0

    OwnPart().m_bInTeam = true;
    OwnPart().m_Figure = IsOwnId(sent.captainId) ? TeamFigure::Captain : TeamFigure::Member;
    // The list belongs to a captain's role, so a plain member drops it.
    if (OwnPart().IsMember()) OwnPart().ReleaseList();

    g_Team.m_nTeamNumber = sent.value;
    g_Team.m_Captain = SentMember(sent.captainId, sent.captainLevel, sent.captainName);
    // Every slot is written, the empty ones too, so members who are no longer in the message
    // disappear.
    for (int slot = 0; slot < KTeam::kSlots; slot++)
        g_Team.m_Members[slot] = SentMember(sent.memberIds[slot], sent.memberLevels[slot], sent.memberNames[slot]);
    g_Team.m_bOpen = sent.open;
    OwnPart().UpdateWindows();
    return true;
}

static bool s2cCreateTeam(PacketReader in) {
    constexpr int kFoundingEffect = 2;
    const int teamNumber = in.i32();
    KNpc* const own = OwnNpc();
    if (!own) return true;

    g_Team.CreateTeam(own->m_dwServerId, own->m_szName, own->m_nLevel, teamNumber);
    // Runs before the membership and role are set, so that whatever it resets cannot undo them.
    OwnPart().Release();
    OwnPart().m_bInTeam = true;
    OwnPart().m_Figure = TeamFigure::Captain;
    own->RestoreCurrentCamp();
    g_Team.SetTeamOpen();
    FlushClientTeamInvite();

    ShowSystemMessage(strCoreInfo["MSG_TEAM_CREATE"]);
    own->SetInstantSpr(kFoundingEffect);
    return true;
}

// Any refusal clears the pending invitation. Code 0 means that the server already has the player
// in a party, so the client's picture is out of date and is asked for again.
static bool s2cApplyCreateTeamFalse(PacketReader in) {
    constexpr uint8_t kAlreadyInParty = 0;
    ClearClientTeamInvite();
    if (in.u8() == kAlreadyInParty) AskForWholeParty();
    return true;
}

static bool s2cSetTeamState(PacketReader in) {
    const uint8_t form = in.u8(), open = in.u8();
    // Only a captain should get this, with form 0 and an open value of 0 or 1; anything else means
    // that the client's picture is wrong.
    if (form != 0 || open > 1 || !OwnPart().IsCaptain()) return AskForWholeParty();

    OwnPart().ReleaseList();
    open ? g_Team.SetTeamOpen() : g_Team.SetTeamClose();
    ShowSystemMessage(strCoreInfo[open ? "MSG_TEAM_OPEN" : "MSG_TEAM_CLOSE"]);
    return true;
}

static bool s2cApplyAddTeam(PacketReader in) { return ClientPlayer().s2cApplyAddTeam(in); }

static bool s2cTeamAddMember(PacketReader in) {
    const int level = in.u8();
    const uint32_t id = in.u32();
    const std::string_view name = in.text(kNameField);
    if (!OwnPart().m_bInTeam) return AskForWholeParty();
    // If the member is not added, the message ends here without a notice or a change to the
    // windows.
    if (!g_Team.AddMember(id, level, name)) return true;

    // Whoever has joined no longer waits as an applicant.
    OwnPart().DeleteOneFromApplyList(id);
    OwnPart().UpdateWindows();
    ShowSystemMessage(FormatText(strCoreInfo["MSG_TEAM_ADD_MEMBER"], PlayerNameInText(name)));
    return true;
}

static bool s2cLeaveTeam(PacketReader in) {
    const uint32_t id = in.u32();
    // When the own character leaves, the whole membership ends; otherwise one member is removed.
    // Outside a party neither happens, but the windows are still updated.
    if (OwnPart().m_bInTeam) IsOwnId(id) ? OwnPart().Leave() : g_Team.DeleteMember(id);
    OwnPart().UpdateWindows();
    return true;
}

static bool s2cTeamChangeCaptain(PacketReader in) {
    const uint32_t newId = in.u32(), oldId = in.u32();
    const int slot = g_Team.FindMemberID(newId);
    // The swap needs the new captain in a member slot and the old one as captain. If either fails,
    // the whole party is asked for instead of guessing.
    if (!OwnPart().m_bInTeam || slot < 0 || !g_Team.m_Captain.Is(oldId)) return AskForWholeParty();

    const bool isOwn = IsOwnId(newId);
    // When the own character takes over, the text names the captain who hands over; otherwise it
    // names the new one. This is a reference into g_Team, so the text must be finished before the
    // swap below puts another name there.
    const std::string& name = isOwn ? g_Team.m_Captain.name : g_Team.m_Members[slot].name;
    const std::string text = FormatText(strCoreInfo[isOwn ? "MSG_TEAM_CHANGE_CAPTAIN_SELF" : "MSG_TEAM_CHANGE_CAPTAIN"],
                                        PlayerNameInText(name));
    ShowSystemMessage(text, MessageHead::Team);

    // The old captain takes the slot that the new one leaves, so the party keeps its size.
    std::swap(g_Team.m_Captain, g_Team.m_Members[slot]);
    // A change between two others leaves the own role and list untouched.
    if (IsOwnId(newId) || IsOwnId(oldId)) {
        OwnPart().m_Figure = IsOwnId(newId) ? TeamFigure::Captain : TeamFigure::Member;
        OwnPart().ReleaseList();
    }
    OwnPart().UpdateWindows();
    return true;
}

static bool s2cGetTeammateLevel(PacketReader in) {
    const int level = in.u8();
    const uint32_t id = in.u32();
    if (!OwnPart().m_bInTeam) return AskForWholeParty();
    // A level for someone who is not in the list is dropped without asking for the party.
    if (KTeam::Member* const member = g_Team.Find(id)) member->level = level;
    return true;
}

static bool s2cTeamInviteAdd(PacketReader in) {
    const int inviterId = in.at(3).i32();
    // The name takes the rest of the message and is then cut to what the player's record can hold.
    const std::string_view name = in.text(in.left()).substr(0, KUiPlayerItem::kLongestName);
    if (!in.ok()) return false;
    OwnPart().ReceiveInvite(inviterId, name);
    return true;
}

Rows TeamRows() {
    using Id = ServerMessageId;
    static constexpr Row kRows[] = {
        {Id::ShowTeamInfo, Ignore},
        {Id::UpdataSelfTeamInfo, s2cUpdataSelfTeamInfo},
        {Id::ApplyTeamInfoFalse, Ignore},
        {Id::CreateTeam, s2cCreateTeam},
        {Id::ApplyCreateTeamFalse, s2cApplyCreateTeamFalse},
        {Id::SetTeamState, s2cSetTeamState},
        {Id::ApplyAddTeam, s2cApplyAddTeam},
        {Id::TeamAddMember, s2cTeamAddMember},
        {Id::LeaveTeam, s2cLeaveTeam},
        {Id::TeamChangeCaptain, s2cTeamChangeCaptain},
        {Id::GetTeammateLevel, s2cGetTeammateLevel},
        {Id::TeamInviteAdd, s2cTeamInviteAdd},
    };
    return kRows;
}

}  // namespace KProtocolProcess
