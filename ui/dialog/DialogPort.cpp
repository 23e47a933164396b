#include "game/ports/DialogPort.h"

#include "ui/WindowPorts.h"

void FillDialogPort() {}
