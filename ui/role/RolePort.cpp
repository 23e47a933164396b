#include "game/ports/RolePort.h"

#include "ui/WindowPorts.h"
#include "ui/role/KuiOptionsVN.h"

void FillRolePort() { g_RoleWindows.settings = KuiOptionsVN::create; }
