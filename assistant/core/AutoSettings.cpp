#include "assistant/core/AutoSettings.h"

#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"

#include <algorithm>

std::string_view CutSettingText(std::string_view text, size_t longest) {
    return ServerTextNormalize::IsValidUtf8(text) ? CutUtf8(text, longest) : text.substr(0, longest);
}

bool RUAutoTrainSettings::HasValidRoute() const {
    const auto mapOf = [&](const RUAutoRoutePoint& point) { return point.Map ? point.Map : MapId; };
    const auto isValid = [&](const RUAutoRoutePoint& point) {
        return point.X >= 1 && point.Y >= 1 && mapOf(point) >= 1 && mapOf(point) == mapOf(Route.front());
    };
    return !Route.empty() && Route.size() <= AutoLimits::kRoutePoints && std::ranges::all_of(Route, isValid);
}
