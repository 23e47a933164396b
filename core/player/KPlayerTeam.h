#pragma once

#include "core/records/PlayerRecords.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class TeamFigure { Captain, Member };

/// The player's own place in a party, and the applications that wait for an answer. Who else is in it says `g_Team`.
class KPlayerTeam {
public:
    static constexpr int kApplicationFrames = 500;  ///< how long an application waits, on either side

    struct Applicant {
        uint32_t id = 0;  ///< 0: a free entry
        int framesLeft = 0;
        int level = 0;
        std::string name;
    };

    bool m_bInTeam = false;
    TeamFigure m_Figure = TeamFigure::Captain;  ///< an ordinary member is the one who follows the captain
    uint32_t m_dwAppliedCaptain = 0;            ///< whom the player asked to be let in; 0: nobody
    int m_nApplyFrames = 0;                     ///< logic frames until that application lapses
    std::array<Applicant, 7> m_Applicants;

    bool IsCaptain() const { return m_bInTeam && m_Figure == TeamFigure::Captain; }
    bool IsMember() const { return m_bInTeam && m_Figure == TeamFigure::Member; }

    void Leave();                       ///< the party is no more, or goes on without the player
    bool ApplyCreate() const;           ///< false: in a party already
    void InviteAdd(uint32_t id) const;  ///< only the captain of an open party invites

    /// Answers by the assistant's or the player's standing orders, or else asks the player.
    void ReceiveInvite(int inviterId, std::string_view name) const;
    void ReplyInvite(int inviterId, bool accept) const;
    bool GetAutoRefuseState() const { return m_bRefuseInvites; }

    Applicant* FindApplicant(uint32_t id);  ///< with id 0 a free entry; null: none
    void DeleteOneFromApplyList(uint32_t id);
    void Active();  ///< one logic frame: applications lapse

    std::optional<KUiPlayerTeam> GetInfo() const;  ///< nothing outside a party
    void UpdateInterface() const;                  ///< tells the party window
    void UpdateamUI() const;                       ///< tells the list of members beside the picture
    void UpdateWindows() const;                    ///< both

    void Release() { *this = {}; }
    void ReleaseList() { m_Applicants = {}; }

private:
    void AgeOwnApplication();
    void AgeApplicants();

    bool m_bRefuseInvites = false;

    // Nothing calls these yet.
public:
    void SetAutoRefuseInvite(bool refuse) { m_bRefuseInvites = refuse; }
};

// Who invites without having a party founds one first; the invitation waits here, one at a time, for the server's yes.
void QueueClientTeamInvite(uint32_t id);
void ClearClientTeamInvite();
void FlushClientTeamInvite();
