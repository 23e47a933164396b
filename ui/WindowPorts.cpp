#include "ui/WindowPorts.h"

void FillWindowPorts() {
    FillAssistantWindowPort();
    FillDialogPort();
    FillItemPort();
    FillRolePort();
    FillSocialPort();
    FillStoragePort();
    FillTradePort();
}
