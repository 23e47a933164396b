// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "ui/assistant/LegacyLists.h"

#include <map>
#include <span>
#include <string>
#include <string_view>

class KNpc;

/// A second set of pages for the assistant's window, and an automation of their own that acts on their values. Nothing opens or
/// drives them. Each routine does one step; "ticks" are calls of it.
namespace earlier {

enum class Control { Switch, Box, DropDown };

struct Setting {
    std::string_view section, key;
    Control control;
    int page = 0;  ///< on which its switch is shown; 0: it is not hidden with a page
};
std::span<const Setting> Settings();  ///< in the order of the file

/// Of `g_WalkState.m_nStatus`.
enum Status { kIdle = 0, kJoining = 1, kToNextNode = 2, kArrived = 3, kFighting = 5, kPickedUp = 6, kToObject = 7 };

/// What pages and routines share.
struct State {
    LegacyLists lists;
    std::map<std::string, std::string, std::less<>> values;  ///< what the controls show, by key; a switch "0" or "1"
    int portalCooldown = 0;                                  ///< ticks
    NpcRef followed;
    bool m_bDoingQuest = false;

    std::string_view Text(std::string_view key) const;
    int Number(std::string_view key) const;
    bool IsOn(std::string_view key) const { return Number(key) != 0; }
    bool Chose(std::string_view key, std::string_view optionKey) const;  ///< the drop-down shows that text of the table
    bool FollowsSomebody() const;

    void SaveConfig();  ///< all values and the route, into the character's file, whose other keys stay
};

/// Lets a routine act on every so many calls.
class EveryNth {
public:
    explicit EveryNth(int period, int done = 0) : m_period(period), m_calls(done) {}
    bool operator()() { return (m_calls = (m_calls + 1) % m_period) == 0; }

private:
    int m_period, m_calls;
};

/// Counts a cool-down down; true when it is over.
inline bool Elapses(int& ticks) { return ticks == 0 || --ticks == 0; }

bool InTown();                              ///< also without a character
std::span<const MapPoint> RecordedRoute();  ///< it ends before a point with a coordinate of 0

}  // namespace earlier
