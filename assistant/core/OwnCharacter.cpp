// What both backends ask of the own character through the controller.

#include "assistant/core/KAutoPlayCore.h"
#include "core/npc/KNpc.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"

int KAutoPlayCore::GetExperienceBoostTimeSeconds() {
    constexpr int kBoostState = 440, kForEver = -1, kFramesPerSecond = 18;
    const KNpc* const own = OwnNpc();
    if (!own) return -1;
    const auto boost = std::ranges::find(own->m_StateSkills, kBoostState, &KStateNode::skillId);
    if (boost == own->m_StateSkills.end()) return 0;
    if (boost->time < 0) return boost->time == kForEver ? INT32_MAX : -1;
    return static_cast<int>((int64_t{boost->time} + kFramesPerSecond - 1) / kFramesPerSecond);
}

bool KAutoPlayCore::DispatchMoveToMps(int x, int y, GotoMode mode, bool checkCell) {
    if (x < 1 || y < 1 || !g_pCoreShell) return false;
    const bool searches = checkCell && g_pAssistant->HasPathGrid();
    if (searches && !g_pPlace->checkPos(x, y)) return false;

    const ViewPoint local = SubWorld.GetLocalPositionByMps({x, y});
    const engine::Vec2 origin = engine::screen().visible.origin;
    g_pCoreShell->GotoWhere(static_cast<int>(local.x + double{origin.x}), static_cast<int>(local.y + double{origin.y}),
                            mode, searches);
    return true;
}
