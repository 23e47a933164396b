// The four buttons in the middle of the screen behind the settings button of the HUD.

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Panel.h"
#include "game/ButtonClick.h"
#include "game/GameLink.h"
#include "game/KgameWorldVN.h"
#include "game/ports/RolePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/Kgetinidata.h"

#include <algorithm>

using namespace engine;
using enum Openers::SystemChoice;

namespace {

// Builds the small menu from a fixed table of choices and carries out the one that is pressed.
// `mOptionsCallback` opens a layer with a touch-catching panel under a column of buttons, and each
// button calls `optionMenuCallback` with its row's choice. That call first takes the menu away and
// then leaves the game, opens the settings or goes offline; `Back` needs nothing more.
struct Choice {
    Openers::SystemChoice choice;
    std::string_view name, picture;
};
constexpr Choice kChoices[] = {
    {Leave, "leave game", "\\spr\\ui3\\thoatgame.spr"},
    {Settings, "options", "\\spr\\ui3\\tuychon.spr"},
    {Offline, "offline", "\\spr\\ui3\\uythac.spr"},
    {Back, "back", "\\spr\\ui3\\trolai.spr"},
};
constexpr float kGap = 8;

MenuItem* MakeSystemMenuItem(const Choice& row, Openers& openers) {
    // Without frame 0 there is no item, and `MakeSystemMenu` then gives up the whole menu rather
    // than show it with a gap.
    Texture* const normal = _getinidata.findinidata_one(row.picture, 0);
    if (!normal) return nullptr;
    // The choice is copied into the callback, but `openers` is held by reference and so has to
    // outlive the button.
    auto* const item =
        MenuItem::create(Sprite::create(normal), Sprite::create(_getinidata.findinidata_one(row.picture, 1)), nullptr,
                         [&openers, choice = row.choice](MenuItem&) { openers.optionMenuCallback(choice); });
    item->setTag(int(row.choice));
    item->setName(row.name);
    return item;
}

/// Keeps the touches between the buttons from the world.
Node* MakeGround(const std::vector<MenuItem*>& items) {
    // Starting at minus one gap cancels the gap that the loop adds after the last button. Four
    // buttons of height 40 give -8 + 4 * 48 = 184, which is 160 for the buttons and 24 for three
    // gaps.
    Size size{0, -kGap};
    for (const MenuItem* const item : items) {
        const Size own = item->bounds().size;
        size = {std::max(size.width, own.width), size.height + own.height + kGap};
    }
    auto* const ground = Panel::create(size);
    ground->setAnchor({0.5f, 0.5f});
    ground->setPosition(screen().visible.center());
    ground->setTouch(true);
    return ground;
}

/// Null when a picture is missing.
Node* MakeSystemMenu(Openers& openers) {
    std::vector<MenuItem*> items;
    for (const Choice& row : kChoices) {
        items.push_back(MakeSystemMenuItem(row, openers));
        if (!items.back()) return nullptr;
    }
    auto* const menu = Menu::create(items);
    // The gap must be the one `MakeGround` reckons with, and both are centred on the same point;
    // otherwise the panel would not cover the column.
    menu->alignColumn(kGap);
    menu->setPosition(screen().visible.center());
    auto* const layer = Layer::create();
    // The ground is added before the menu so that the buttons lie above it.
    layer->add(MakeGround(items));
    layer->add(menu);
    return layer;
}

}  // namespace

void Openers::mOptionsCallback() {
    PlayClick();
    windows().Open(WorldWindowTag::Options, [this](OnClose) { return MakeSystemMenu(*this); });
}

void Openers::optionMenuCallback(SystemChoice choice) {
    PlayClick();
    // The menu has to go before the choice is acted on, because the settings open under the same
    // tag `Options` and would otherwise be removed again.
    windows().Remove(WorldWindowTag::Options);
    if (choice == Leave) m_scene.link()._quitGame(false);
    if (choice == Settings) windows().Open(WorldWindowTag::Options, g_RoleWindows.settings);
    if (choice == Offline && g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
}
