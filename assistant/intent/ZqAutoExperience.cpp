#include "assistant/intent/ZqAutoExperience.h"

#include "core/FreshAtStart.h"
#include "engine/app/Clock.h"

#include <optional>

static std::optional<engine::Clock::Steady> l_lastUse;
static const FreshAtStart l_fresh(l_lastUse);

bool ZqAutoExperience::ReserveUse() {
    const auto now = engine::clock().steady();
    if (l_lastUse && now - *l_lastUse < std::chrono::seconds(5)) return false;
    l_lastUse = now;
    return true;
}
