#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

// Guilds as the windows get them. Texts are TCVN3 unless they say otherwise.

/// A member's rank. `None` is for characters without a guild.
enum class TongFigure : int { None = -1, Member = 0, Manager = 1, Director = 2, Master = 3 };

/// What the master may allow a manager or director.
enum class TongRight { Diary, Kick, SwitchSide, MoneyCredit, ChangeName, AppointDismiss };

/// The server's code of each TongRight.
constexpr std::array<uint32_t, 6> kTongRightCodes = {1903, 1901, 1003, 3001, 1004, 1002};

struct TongRightFlags {
    std::array<bool, 10> flags{};  ///< by TongRight; the last four stand for nothing

    bool& operator[](TongRight right) { return flags[static_cast<size_t>(right)]; }
    bool operator[](TongRight right) const { return flags[static_cast<size_t>(right)]; }
    bool operator==(const TongRightFlags&) const = default;
};

/// The head of a guild, the own or another.
struct KClientTongInfo {
    std::string name;
    std::string masterName;  ///< UTF-8 from the server, but of a guild just founded the own name as in PlayerName.h
    int headWord = 0;        ///< from the server; not shown
    std::string announcement;
    int camp = 0;  ///< 1 justice, 2 evil, 3 balance
    int credit = 0;
    int levelByte = 0;                ///< shown when `level` is below 1
    std::array<int, 3> extraWords{};  ///< from the server; not shown
    bool recruiting = false;
    int memberCount = 0, managerCount = 0, directorCount = 0;  ///< the master is none of these
    int level = 0;
    bool recruitingKnown = false;
};

/// A row of a member list, or of the list of guilds, where only the name is set.
struct KTongMemberItem {
    std::string name;
    uint32_t memberId = 0;  ///< 0 in the lists by figure
    TongFigure figure = TongFigure::Member;
    int listIndex = 0;  ///< the seat: place in the whole list; 0 in the lists by figure
    std::string title;  ///< UTF-8; only in the lists by figure
    int online = 0;     ///< not 0: online
    int value = 0;      ///< shown when above 0
    int thirdWord = 0;  ///< from the server; not shown
};

/// Says which page of which list the rows beside it are.
struct KTongMemberListHead {
    std::string tongName;
    TongFigure kind = TongFigure::Member;  ///< also Member for the pages that hold all figures
    int start = 0;                         ///< place of the first row in the whole list
};
using TongMemberPageHeader = KTongMemberListHead;

/// What has happened in the own guild. The texts and values are the server's, and differ by kind.
struct KTongNotice {
    std::string name, secondName;
    int kind = 0;
    int valueA = 0, valueB = 0;
};
