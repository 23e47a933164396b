/*
 * Enters the makers of the dialog windows into the table `g_DialogWindows`, so that code which
 * knows the table need not know the window classes. `FillDialogPort` must have run before these
 * entries are used.
 */
#include "game/ports/DialogPort.h"

#include "ui/WindowPorts.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/dialog/KuiCometoMapVN.h"
#include "ui/dialog/KuiDialog.h"
#include "ui/dialog/KuiGiveVN.h"
#include "ui/dialog/KuiTalkDialog.h"
#include "ui/dialog/KuiTaskInfoVN.h"
#include "ui/dialog/KuiTaskRewardVN.h"
#include "ui/dialog/Kuitasktrace.h"

/// The server has had its answer by the time that the box closes.
template <class Box>
static engine::Node* MakeInputBox(const InputRequest& request, OnClose onClose) {
    // The generic parameter takes whatever the box reports and drops it; the caller learns only
    // that it closed. `onClose` is moved in, so the callback owns it.
    return Box::create(request, [onClose = std::move(onClose)](const auto&) { onClose(); });
}

void FillDialogPort() {
    g_DialogWindows.question = KuiDialog::create;
    g_DialogWindows.taskReward = KuiTaskRewardVN::create;
    g_DialogWindows.talk = KuiTalkDialog::create;
    g_DialogWindows.scriptInput = MakeInputBox<KuigetStringVN>;
    g_DialogWindows.input = MakeInputBox<KuigetStringInUI>;
    g_DialogWindows.give = KuiGiveVN::create;
    g_DialogWindows.taskLog = KuiTaskInfoVN::create;
    g_DialogWindows.taskTracker = Kuitasktrace::create;
    g_DialogWindows.activityGuide = KuiCometoMapVN::create;
    g_DialogWindows.battleReport = KuiCometoMapVN::createTongKim;
}
