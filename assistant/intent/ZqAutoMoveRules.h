#pragma once

#include "assistant/intent/KAutoIntent.h"

/// What the reason code of a movement means.
namespace ZqAutoMoveRules {

bool IsRouteStep(uint32_t reason);
bool IsStop(uint32_t reason);
bool IsToLoot(uint32_t reason);
bool IsStraight(uint32_t reason);  ///< no way is searched for it
int Reach(uint32_t reason);        ///< so near to its point it has arrived

enum class Order {
    Unrelated,
    Release,  ///< the movement ends when the new action is carried out
    Wait,     ///< the new action is refused
};
/// How a new intent stands to the movement that is under way.
Order BeforeAction(uint32_t pendingReason, AutoIntentType, uint32_t reason, bool destinationChanged);

}  // namespace ZqAutoMoveRules
