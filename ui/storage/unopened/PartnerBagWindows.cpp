// Nothing calls these yet.

#include "ui/storage/unopened/PartnerBagWindows.h"

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "ui/storage/unopened/ExpansionWindows.h"

using namespace engine;

KuiItemEx* KuiItemEx::create(OnClose onClose) { return make<KuiItemEx>(Form::List, std::move(onClose)); }
KuiItemEx_old* KuiItemEx_old::create(OnClose onClose) { return make<KuiItemEx_old>(Form::Grid, std::move(onClose)); }

bool KuiItemEx::init(Form form, OnClose onClose) {
    const Layout layout{.form = form, .gridTop = 72, .listBottom = 62, .listMargins = 135, .tooltipValue = 1};
    if (!OlderStore::init(KuiItemKuo::kFrame, layout, pos_partnerroom, Claims::Frame, std::move(onClose))) return false;
    PlaceFrame(screen().visible.center() + Vec2{-frameSize().width / 2, 60});
    AddButtons({{"close", MenuItem::create("close.png", "", "", [this](MenuItem&) { buttonCallBackFunc(); }), {}}});
    return true;
}

bool KuiItemEx::IsUsable() const {
    return g_pCoreShell && g_pCoreShell->OperationRequest(OperationKind::PartnerBagGrid{});
}
