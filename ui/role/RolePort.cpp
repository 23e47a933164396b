#include "game/ports/RolePort.h"

#include "ui/WindowPorts.h"
#include "ui/role/KuiOptionsVN.h"
#include "ui/role/KuiRoleStateVN.h"
#include "ui/role/KuiskillVN.h"

void FillRolePort() {
    g_RoleWindows.sheet = KuiRoleStateVN::create;
    g_RoleWindows.skills = KuiskillVN::create;
    g_RoleWindows.settings = KuiOptionsVN::create;
}
