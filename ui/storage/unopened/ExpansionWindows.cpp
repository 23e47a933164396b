// Nothing calls these yet.

#include "ui/storage/unopened/ExpansionWindows.h"

#include "base/text/Literals.h"
#include "core/item/KItemList.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"

using namespace engine;

// Shows one of three storage expansions at a time on top of OlderStore, as a list or, in the
// derived class, as a grid. The form is fixed at creation; the box buttons call ShowRoom, which
// rebuilds the contents for the chosen place.
KuiItemKuo* KuiItemKuo::create(OnClose onClose) { return make<KuiItemKuo>(Form::List, std::move(onClose)); }
KuiItemKuo_old* KuiItemKuo_old::create(OnClose onClose) { return make<KuiItemKuo_old>(Form::Grid, std::move(onClose)); }

static MenuItem* SpriteButton(const std::string& name, ButtonAction action) {
    return WindowButton(Gbk("\\Spr\\Ui3\\增加储物箱\\" + name + ".spr"), std::move(action));
}

bool KuiItemKuo::init(Form form, OnClose onClose) {
    const bool isList = form == Form::List;
    const Layout layout{
        .form = form, .gridTop = 60, .listBottom = 60, .listMargins = 120, .tooltipValue = isList ? 1 : 3};
    if (!OlderStore::init(kFrame, layout, pos_exbox1room, Claims::Everything, std::move(onClose))) return false;
    const auto [width, height] = frameSize();
    PlaceFrame(screen().visible.center() + Vec2{65 - width, -75});

    // OlderStore::AddButtons adds half the width and 45 to these places, so box_1 of a grid lands
    // at x = 50, y = height - 47, and that of a list at x = 45.
    const Vec2 boxes{-width / 2 - (isList ? 5 : 0), height - 92};
    AddButtons({
        {"close expansions", SpriteButton("关闭", [this] { buttonCallBackFunc(); }), {-5, -23}},
        {"box_1", SpriteButton("一", [this] { ShowRoom(pos_exbox1room); }), boxes + Vec2{50, 0}},
        {"box_2", SpriteButton("二", [this] { ShowRoom(pos_exbox2room); }), boxes + Vec2{102, 0}},
        {"box_3", SpriteButton("三", [this] { ShowRoom(pos_exbox3room); }), boxes + Vec2{155, 0}},
    });
    return true;
}

// Changes to an expansion that is not on show are dropped, as ShowRoom reads the items afresh on
// switching.
void KuiItemKuo::UpdateItem(const KUiObjAtRegion* item, bool added, ItemContainerKind expansion) {
    if (expansion == KItemList::ContainerForPlace(place())) ShowChange(item, added);
}

// Without a core, or with a count of zero, nothing can be chosen.
bool KuiItemKuo::IsUsable() const {
    return g_pCoreShell && g_pCoreShell->OperationRequest(OperationKind::OpenExpansionCount{});
}
