#include "assistant/intent/ZqAutoMoveRules.h"

namespace ZqAutoMoveRules {

using namespace AutoReason;

bool IsRouteStep(uint32_t reason) { return reason >= kRouteStep && reason <= kRouteSearch; }
bool IsStop(uint32_t reason) { return reason == kStopRoute || reason == kStopRouteOrChase; }
bool IsToLoot(uint32_t reason) { return reason >= kFirstToLoot && reason <= kLastToLoot; }
static bool IsFightMove(uint32_t reason) { return reason >= kChase && reason <= kLongWalk; }

bool IsStraight(uint32_t reason) {
    return (IsRouteStep(reason) && reason != kRouteSearch) || reason == kChaseStraight || reason == kRetreat;
}

int Reach(uint32_t reason) {
    if (IsRouteStep(reason) || reason == kChaseStraight) return 8;
    if (reason == kChase) return 16;
    return reason == kRetreat || reason == kLongWalk ? 32 : 64;
}

static bool Replaces(uint32_t pending, uint32_t reason, bool destinationChanged) {
    if (reason == kStopRoute) return IsRouteStep(pending);
    if (pending == kLongWalk) return reason != kLongWalk;
    if (reason == kStopRouteOrChase || IsToLoot(reason)) return IsRouteStep(pending) || IsFightMove(pending);
    if (IsRouteStep(reason))
        return IsFightMove(pending) || (IsRouteStep(pending) && (reason != pending || destinationChanged));
    return IsRouteStep(pending) && IsFightMove(reason);
}

Order BeforeAction(uint32_t pendingReason, AutoIntentType type, uint32_t reason, bool destinationChanged) {
    const auto releaseIf = [](bool releases) { return releases ? Order::Release : Order::Unrelated; };
    switch (type) {
        case AutoIntentType::AttackTarget:
        case AutoIntentType::CastSelfSkill:
            return IsRouteStep(pendingReason) ? Order::Wait : releaseIf(IsFightMove(pendingReason));
        case AutoIntentType::PickUp:
        case AutoIntentType::TalkToNpc: return releaseIf(pendingReason == kLongWalk);
        case AutoIntentType::MoveTo: return releaseIf(Replaces(pendingReason, reason, destinationChanged));
        default: return Order::Unrelated;
    }
}

}  // namespace ZqAutoMoveRules
