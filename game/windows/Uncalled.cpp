// Nothing calls these yet.

#include "base/ClientState.h"
#include "core/ports/MarketPort.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/ports/ItemPort.h"
#include "game/ports/StoragePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;
using engine::Node;

// Offers further ways into the bag, crafting, forging, the marketplace and the chat window. The
// bag is opened here in its older form, as a list when `_ui_store_model` is 1 and as a grid
// otherwise, and both `open2CloseItemPad` and the crafting window rely on that.
void Openers::OpenOlderBag() {
    const auto& make = _ui_store_model == 1 ? g_ItemWindows.listBag : g_ItemWindows.gridBag;
    if (Node* const bag = windows().Open(Inventory, make, BagKind::Plain)) bag->setZ(kLowWindowZ);
}

void Openers::open2CloseItemPad(bool reopen) {
    windows().Remove(Inventory);
    if (reopen) OpenOlderBag();
}

void Openers::OpenItenLinkDialog(int item) { windows().Open(ItemLink, g_ItemWindows.linkTooltip, item); }

void Openers::OpenWenItemDialog() {
    windows().closeDialog(false);
    // The bag comes only with a crafting window that could be made.
    if (windows().Open(WenGamgItem, g_StorageWindows.crafting)) OpenOlderBag();
}

void Openers::OpenWindow_DuanZhao(int kind) {
    windows().closeDialog(false);
    // A negative kind just closes the dialogs, which has happened by now.
    if (kind >= 0) windows().Open(Forging, g_StorageWindows.forging, kind);
}

bool Openers::isItemsLayerOpen() const { return IsShopping() && windows().Find(Inventory); }

void Openers::RefreshMarketplace() {
    if (windows().IsOpen(Marketplace))
        g_pMarket->RefreshMarket();
    else
        showMarketplace();
}

void Openers::playerfunCallback() {
    PlayClick();
    // This has to be read before the toggle, which may change the answer. The channels are asked
    // for only if the pad was there already and has none.
    const bool existed = windows().Find(PlayerFunctions);
    playerfunCallbackMain();
    if (ChatPadWindow& pad = m_scene.chat().pad(); existed && pad.GetChannelCount() == 0) pad.QueryAllChannel();
}

void Openers::playerfunCallbackMain() { m_scene.chat().ShowPad(!windows().IsOpen(PlayerFunctions)); }
