/*
 * One call runs the eight folders' functions, one after the other.
 */
#include "ui/WindowPorts.h"

void FillWindowPorts() {
    FillAssistantWindowPort();
    FillChatPort();
    FillDialogPort();
    FillItemPort();
    FillRolePort();
    FillSocialPort();
    FillStoragePort();
    FillTradePort();
}
