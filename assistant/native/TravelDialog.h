#pragma once

#include "assistant/native/Question.h"

#include <optional>

// Which answer leads to a map. `step` counts the answers that have led deeper into the menus so far.
namespace native {

struct TravelAnswer {
    int index = 0;
    bool isFinal = false;  ///< the journey begins with it
    bool isStep = false;   ///< it counts as a step

    bool operator==(const TravelAnswer&) const = default;
};

std::optional<TravelAnswer> ChooseDriverAnswer(Answers, int map, int step);    ///< by what the answers say
std::optional<TravelAnswer> ChooseTalismanAnswer(Answers, int map, int step);  ///< its menus are always the same

}  // namespace native
