// The bag, and the windows that take items from it.

#include "core/item/ClientItemMove.h"
#include "core/ports/AssistantPort.h"
#include "core/send/Foundry.h"
#include "game/ports/DialogPort.h"
#include "game/ports/StoragePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;
using engine::Node;

// --- Bags ------------------------------------------------------------------------------------------------------------

bool Openers::openItemsPadForKind(BagKind kind) {
    // The foundry is set to the normal window z before its bag is made. Without a foundry the step
    // is skipped and the bag still opens.
    if (Node* const foundry = windows().Find(Compound); foundry && kind == BagKind::BesideFoundry)
        foundry->setZ(kWindowZ);
    return windows().Open(Inventory, g_ItemWindows.bag, kind) != nullptr;
}

void Openers::OpenPartnerBag() {
    // The comparison relies on the order of the enumerators: every state up to `PartnerBag`
    // passes, while `StoreBox` is let through by name, because that window is closed below to make
    // room.
    const bool allowed = nOpenUiState() <= OpenUiState::PartnerBag || nOpenUiState() == OpenUiState::StoreBox;
    if (!allowed || windows().Find(PartnerBag)) return;
    windows().Close({StoreBox});
    if (windows().Open(PartnerBag, g_ItemWindows.partnerBag))
        windows().Get<PartnerBagWindow>().PlaceBesideInventory(windows().Find(Inventory));
}

// --- With the bag beside them ----------------------------------------------------------------------------------------

void Openers::OpenBagBeside(Node& window) {
    openItemsPadForKind(BagKind::Plain);
    if (!g_pAssistant->IsRunning() || !windows().IsOpen(AutoPlay)) return;
    // The bag can be missing, since the result of opening it is not looked at above; hence the
    // null check. Both windows get the same z, one below the normal one.
    for (Node* const each : {&window, windows().Find(Inventory)})
        if (each) each->setZ(kWindowZ - 1);
}

void Openers::openStorebox() {
    windows().Close({PartnerBag, NpcDialog, TalkDialog, Inventory});
    if (Node* const box = windows().Open(StoreBox, g_StorageWindows.storeBox)) OpenBagBeside(*box);
}

void Openers::openGive(const PLAYER_GIVEUI& give, int mode) {
    windows().Close({NpcDialog, TalkDialog, MessageDialog});
    // Items lying in an earlier give window return to the inventory before that window is replaced
    // by the new one.
    windows().Get<GiveWindow>().recoverGiveItemsToInventory();
    windows().Close({Inventory});
    if (windows().Open(Give, g_DialogWindows.give, give, mode))
        openItemsPadForKind(BagKind::BesideGive);
    else
        NotifyClientHandItemDiscardDialogOpenFailed();
}

void Openers::OpenComItemDialog(int scheme) {
    // While a foundry request is pending nothing is touched, not even the other dialogs.
    if (GetClientFoundryPendingType()) return;
    windows().closeDialog(false);
    if (!SetClientFoundryResourceScheme(uint32_t(scheme))) return;
    // The bag is tried only once the foundry stands. If either fails, the lines below undo the
    // attempt in order: the items, the window, then the session.
    if (windows().Open(Compound, g_StorageWindows.foundry) && openItemsPadForKind(BagKind::BesideFoundry)) return;

    // A foundry without its bag is of no use.
    windows().Get<FoundryWindow>().ForceClearFoundryItems();
    windows().PressClose(Compound);
    ClearClientFoundrySession();
}
