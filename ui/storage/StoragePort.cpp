#include "game/ports/StoragePort.h"

#include "ui/WindowPorts.h"
#include "ui/storage/KuiCompoundItem.h"
#include "ui/storage/KuistoreBoxVN.h"

void FillStoragePort() {
    g_StorageWindows.storeBox = KuistoreBoxVN::create;
    g_StorageWindows.foundry = KuiCompoundItem::create;
}
