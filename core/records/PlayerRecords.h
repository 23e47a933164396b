#pragma once

#include "core/player/MenuState.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// A player as lists, menus and invitations name it.
struct KUiPlayerItem {
    static constexpr size_t kLongestName = 31;

    std::string name;
    uint32_t id = 0;   ///< the server's id of the character
    int npcIndex = 0;  ///< in the character pool; 0: not in view, and in lists of the party
    MenuState menuState = MenuState::Normal;

    static KUiPlayerItem Named(std::string_view name, uint32_t id, int npcIndex = 0) {
        return {std::string(name.substr(0, kLongestName)), id, npcIndex};
    }
    bool operator==(const KUiPlayerItem&) const = default;
};

/// The own party at a glance.
struct KUiPlayerTeam {
    bool captain = false;  ///< the player leads it
    int size = 0;          ///< the captain included
    int applicants = 0;    ///< only the captain sees any
    bool open = false;     ///< takes applications
    int teamNumber = -1;   ///< the server's
    int maxSize = 0;       ///< what the player's leadership level allows

    bool operator==(const KUiPlayerTeam&) const = default;
};
