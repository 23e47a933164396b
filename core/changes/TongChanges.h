#pragma once

#include "core/records/TongRecords.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace CoreDataChangedId {

/// The head of a guild has come.
struct TongInfo {
    /// The character through whom the guild was asked for.
    struct Asked {
        std::string name;
        uint32_t id = 0;
        int index = 0;
        TongFigure figure = TongFigure::None;  ///< known of the own character only
    };

    static constexpr int kNumber = 54;
    KClientTongInfo info;
    std::optional<Asked> player;
};

/// A page of members.
struct TongMemberList {
    static constexpr int kNumber = 55;
    KTongMemberListHead head;
    std::vector<KTongMemberItem> rows;
};

/// Something has happened in the own guild.
struct TongRefresh {
    static constexpr int kNumber = 56;
    KTongNotice notice;
    bool refresh = true;  ///< the guild window is to ask for everything again
};

/// The player is asked to found a guild.
struct TongCreateSheet {
    static constexpr int kNumber = 57;
};

/// The list of guilds, one name a row.
struct TongListMembers {
    static constexpr int kNumber = 76;
    std::vector<KTongMemberItem> rows;
};

struct TongAnnounce {
    static constexpr int kNumber = 82;
    std::string text;
};

/// The rights of some member.
struct TongMemberPower {
    static constexpr int kNumber = 83;
    uint32_t memberId = 0;
    TongRightFlags rights;
};

/// The player's own rights.
struct TongPlayerPower {
    static constexpr int kNumber = 84;
    TongRightFlags rights;
};

// Nothing calls these yet.

/// A page of members in a sort order.
struct TongMemberListPaged {
    static constexpr int kNumber = 81;
    int start = 0;
    int sortType = 0;
    std::vector<KTongMemberItem> rows;
};

}  // namespace CoreDataChangedId
