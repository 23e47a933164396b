#include "ui/WindowPorts.h"

void FillWindowPorts() {
    FillDialogPort();
    FillRolePort();
    FillSocialPort();
}
