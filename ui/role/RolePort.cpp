/*
 * Fills the table of window factories, so that code which knows only the port can open these
 * windows without including their classes.
 */
#include "game/ports/RolePort.h"

#include "ui/WindowPorts.h"
#include "ui/role/KuiMaxMapVN.h"
#include "ui/role/KuiMoveToMap.h"
#include "ui/role/KuiOptionsVN.h"
#include "ui/role/KuiProgressbar.h"
#include "ui/role/KuiRoleStateVN.h"
#include "ui/role/KuiViewRoleStateVN.h"
#include "ui/role/KuiskillVN.h"
#include "ui/role/unopened/KuiSortSkill.h"

// Only the factories are stored and no window is made here, so this has to run before anything
// opens a window through the table.
void FillRolePort() {
    g_RoleWindows.sheet = KuiRoleStateVN::create;
    g_RoleWindows.viewedPlayer = KuiViewRoleStateVN::create;
    g_RoleWindows.skills = KuiskillVN::create;
    g_RoleWindows.worldMap = KuiMaxMapVN::create;
    g_RoleWindows.huntingGuide = KuiMoveToMap::create;
    g_RoleWindows.settings = KuiOptionsVN::create;
    g_RoleWindows.progressBar = KuiProgressbar::create;

    // Nothing calls these yet.
    g_RoleWindows.leftSkillSort = KuiSortSkill::createLeft;
    g_RoleWindows.rightSkillSort = KuiSortSkill::createRight;
}
