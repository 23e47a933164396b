#pragma once

#include <cstdint>
#include <string>

/// A character's sex is 0 for a man, anything else for a woman; its series is one of the five elements, 0 to 4.
struct RoleLook {
    uint8_t sex = 0;
    uint8_t series = 0;
};

enum class RolePictureKind {
    Selected,    ///< the loop of a chosen character
    Selecting,   ///< played once when it is chosen
    Unselected,  ///< the others
};

/// File name of a character's sprite; empty for a series that does not exist.
std::string GetRoleImageName(RoleLook look, RolePictureKind kind);

// For the player, in UTF-8.
std::string RoleSexText(RoleLook look);
std::string RoleSeriesText(RoleLook look);
