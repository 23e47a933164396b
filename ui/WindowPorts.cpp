#include "ui/WindowPorts.h"

void FillWindowPorts() {
    FillDialogPort();
    FillItemPort();
    FillRolePort();
    FillSocialPort();
    FillTradePort();
}
