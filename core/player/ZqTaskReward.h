#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

/// The dialog in which the player chooses one of three rewards.
namespace ZqTaskReward {

struct Dialog {
    std::string text;
    int stringId = -1;  ///< 0 or more: the numbered text that stands in place of `text`
    std::array<std::string, 3> choices;
};

/// The message and the three choices lie between "| |" where that occurs, else between "|". With `hasStringId` the message is
/// a number, in digits or in four bytes. None: the data are not so.
std::optional<Dialog> Parse(std::string_view data, bool hasStringId);

}  // namespace ZqTaskReward
