/*
 * Works out what raw settings mean in use, putting defaults or limits in place of values outside
 * their range. The stored fields are not changed.
 */
#include "assistant/core/AutoSettings.h"

#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"

#include <algorithm>

std::string_view CutSettingText(std::string_view text, size_t longest) {
    return ServerTextNormalize::IsValidUtf8(text) ? CutUtf8(text, longest) : text.substr(0, longest);
}

int MoneyOfTenThousands(int count) {
    // The product is made in 64 bits before it is clamped: 300,000 would give 3,000,000,000, which
    // no int holds, and yields 2,147,483,647.
    return static_cast<int>(std::clamp<int64_t>(count * int64_t{10'000}, 0, INT32_MAX));
}

int PCAutoFightSettings::EffectiveRadius() const {
    // A fresh record supplies the default, so the number stands in one place only.
    return FightRadius >= 1 ? FightRadius : PCAutoFightSettings().FightRadius;
}

int RUAutoLootSettings::EffectivePickRange() const {
    constexpr int kUnlimited = 2048;
    if (!LimitPickRange) return kUnlimited;
    return PickRange >= 1 ? PickRange : RUAutoLootSettings().PickRange;
}

bool RUAutoTrainSettings::HasValidRoute() const {
    // A point with map 0 takes the route's: with MapId 5, points of map 0 and map 5 lie together.
    const auto mapOf = [&](const RUAutoRoutePoint& point) { return point.Map ? point.Map : MapId; };
    const auto isValid = [&](const RUAutoRoutePoint& point) {
        return point.X >= 1 && point.Y >= 1 && mapOf(point) >= 1 && mapOf(point) == mapOf(Route.front());
    };
    // all_of holds for an empty list, so emptiness needs its own test.
    return !Route.empty() && Route.size() <= AutoLimits::kRoutePoints && std::ranges::all_of(Route, isValid);
}
