#include "ui/social/KuiSelPKStateVN.h"

#include "base/common/Formatter.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

using namespace engine;

KuiSelPKStateVN* KuiSelPKStateVN::create(Vec2 corner) { return make<KuiSelPKStateVN>(corner); }

bool KuiSelPKStateVN::init(Vec2 corner) {
    constexpr float kGap = 5;
    if (!ButtonPopup::init(corner)) return false;
    for (const PKState mode : {PKState::Practice, PKState::Fight, PKState::Murder})
        AddChoice(FormatText("\\ui\\btn\\btn_pk_%d.spr", int(mode)), [mode] { mainPkSwitchCallback(mode); });
    ArrangeChoices(kGap);
    return true;
}

void KuiSelPKStateVN::mainPkSwitchCallback(PKState mode) {
    if (g_pCoreShell && mode != g_pCoreShell->GetGameData(GameDataKind::NormalPkState{}))
        g_pCoreShell->OperationRequest(OperationKind::SetPkMode{mode});
}
