#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct AutoSettings;
class AutoSection;

/// Where a field or a list of the layout takes its text from.
enum class AutoProvider {
    PickType,
    NpcName,
    FollowName,
    PickNames,
    SkipNames,
    PartyNames,
    Route,
    LifeMedicine,
    ManaMedicine
};

std::optional<AutoProvider> AutoProviderOf(std::string_view name);  ///< as the layout names it: "movement.route"

/// In the words of the field's section. Empty when there is nothing to show.
std::string AutoProviderValueText(AutoProvider, const AutoSection& field, const AutoSettings&);

std::vector<std::string> AutoListTexts(AutoProvider, const AutoSettings&);  ///< the rows of `Route` or `PartyNames`
