#pragma once

#include "core/records/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <vector>

/// What the party windows ask of `KCoreShell::TeamOperation`. The server's answers come later, as changes.
namespace TeamOperationKind {

struct GetTeamInfo {
    static constexpr int kNumber = 0;
};
std::optional<KUiPlayerTeam> Perform(GetTeamInfo);  ///< nothing without a party

struct GetMemberInfo {
    static constexpr int kNumber = 1;
};
std::vector<KUiPlayerItem> Perform(GetMemberInfo);  ///< the captain first

struct Create {
    static constexpr int kNumber = 5;
};
void Perform(Create);

struct ChangeCaptain {
    static constexpr int kNumber = 6;
    uint32_t playerId;
};
void Perform(ChangeCaptain);

struct Invite {
    static constexpr int kNumber = 7;
    KUiPlayerItem player;
};
void Perform(const Invite&);

struct Kick {
    static constexpr int kNumber = 8;
    uint32_t playerId;
};
void Perform(Kick);

struct Leave {
    static constexpr int kNumber = 9;
};
void Perform(Leave);

struct AnswerApplicant {
    static constexpr int kNumber = 12;
    uint32_t applicantId;
    bool accept;
};
void Perform(AnswerApplicant);

struct AnswerInvite {
    static constexpr int kNumber = 13;
    uint32_t inviterId;
    bool accept;
};
void Perform(AnswerInvite);

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

/// Whether the party takes applications.
struct OpenClose {
    static constexpr int kNumber = 10;
    bool open;
};
bool Perform(OpenClose);

}  // namespace TeamOperationKind
