#include "core/npc/skill/CastBudget.h"

#include "core/FreshAtStart.h"
#include "core/world/KSubWorldSet.h"

#include <cstdint>

namespace {

struct Spent {
    int depth = 0;
    int places = 0;
    uint32_t frame = 0;
    int64_t placesInFrame = 0;
} l_spent;
const FreshAtStart l_fresh(l_spent);

}  // namespace

CastBudget::CastBudget() {
    if (l_spent.depth++ > 0) return;
    l_spent.places = 0;
    if (l_spent.frame != g_SubWorldSet.GetGameTime()) l_spent.placesInFrame = 0;
    l_spent.frame = g_SubWorldSet.GetGameTime();
}

CastBudget::~CastBudget() { l_spent.depth--; }

bool CastBudget::TooDeep() const { return l_spent.depth > kMostDepth; }

bool CastBudget::TakePlace() {
    if (l_spent.places >= kMostPlaces) return false;
    l_spent.places++;
    l_spent.placesInFrame++;
    return true;
}

bool CastBudget::FrameIsSpent() { return l_spent.placesInFrame >= kMostPlacesInFrame; }
