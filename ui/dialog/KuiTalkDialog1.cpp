#include "ui/dialog/KuiTalkDialog1.h"

#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

static constexpr size_t kLongestName = 31;  // bytes

bool KuiTalkDialog1::init(const NotifyMessage& request, OnClose onClose) {
    m_kind = request.kind;
    m_requesterId = request.value;
    m_requesterName = request.name.substr(0, kLongestName);
    return GameWindow::init(SprPicture(Gbk("\\spr\\ui3\\npc对话条\\对话条2.spr")), {.claims = Claims::Everything},
                            std::move(onClose));
}

void KuiTalkDialog1::btnMuneallback() {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::Revive{});
    buttonCallBackFunc();
}
