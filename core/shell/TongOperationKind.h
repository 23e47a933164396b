#pragma once

#include "core/records/TongRecords.h"

#include <cstdint>
#include <string>

enum class TongMemberActionKind { Kick = 0, Instate = 1, ChangeMaster = 2, Leave = 3, ApplyAdd = 5, Invite = 6 };

/// What the guild windows ask of `KCoreShell::TongOperation`. Names are TCVN3.
namespace TongOperationKind {

struct Create {
    static constexpr int kNumber = 0;
    int camp;
    std::string name;
};
bool Perform(const Create&);

struct MemberAction {
    static constexpr int kNumber = 3;
    TongMemberActionKind action;
    std::string name;  ///< of the member; for ApplyAdd and Invite, of a player in view
    TongFigure figure = TongFigure::Member;
    int seat = 0;
    TongFigure newFigure = TongFigure::Member;  ///< this and the next for Instate
    int newSeat = 0;
};
void Perform(const MemberAction&);

struct AcceptMember {
    static constexpr int kNumber = 4;
    uint32_t applicantId;
    std::string name;
    bool accept;
};
void Perform(const AcceptMember&);

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

struct GetTongName {
    static constexpr int kNumber = 8;
};
std::string Perform(GetTongName);

struct AcceptInvite {
    static constexpr int kNumber = 14;
    uint32_t inviterId;
    std::string name;
    bool accept;
};
void Perform(const AcceptInvite&);

}  // namespace TongOperationKind
