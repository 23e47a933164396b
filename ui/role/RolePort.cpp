#include "game/ports/RolePort.h"

#include "ui/WindowPorts.h"

void FillRolePort() {}
