/*
 * Reads which service windows are open, fills the snapshot's window state and dialog options, and
 * pushes events for what differs from the last call. The options are read before the dialog is
 * compared, because their count is part of its state. The epochs are copied last, so that the
 * snapshot carries the one that a change has just begun.
 */
#include "assistant/snapshot/WindowWatch.h"

#include "assistant/ScreenPort.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/snapshot/EventQueue.h"
#include "assistant/snapshot/ServerReports.h"
#include "core/player/KPlayer.h"

using Ui = AutoSnapshotUi;

static bool IsOpen(ServiceWindow window) { return g_pScreen->CheckOpenUI(window); }

static Ui ReadWindows() {
    Ui ui{.shop_id = OpenShopId(),
          .storage_open = IsOpen(ServiceWindow::StoreBox),
          .trade_open = IsOpen(ServiceWindow::PlayerTrade)};
    // The later test wins: with both shops open the kind is kNpcShop, and likewise kNpcDialog
    // below.
    if (IsOpen(ServiceWindow::DynamicShop)) ui.shop_kind = Ui::kDynamicShop;
    if (IsOpen(ServiceWindow::NpcShop)) ui.shop_kind = Ui::kNpcShop;
    if (IsOpen(ServiceWindow::MessageDialog)) ui.dialog_kind = Ui::kMessageDialog;
    if (IsOpen(ServiceWindow::NpcDialog)) ui.dialog_kind = Ui::kNpcDialog;
    ui.shop_open = ui.shop_kind != Ui::kNoShop;
    ui.dialog_open = ui.dialog_kind != Ui::kNoDialog;
    // The NPC selected last is taken for the one that serves the window.
    if (ui.shop_open || ui.dialog_open) ui.service_npc_id = StableIdOf(ClientPlayer().m_nLastSelectedNpc);
    return ui;
}

static void ReadOptions(KAutoSnapshot& snapshot) {
    constexpr int kMostOptions = 64;
    Ui& ui = snapshot.ui;
    if (!ui.dialog_open) return snapshot.dialog_options.clear();

    if (ui.dialog_kind == Ui::kNpcDialog && g_bUISelLastSelCount > 0) {
        ui.dialog_option_count = std::min(g_bUISelLastSelCount, kMostOptions);
        ui.dialog_selection_known = g_bUISelIntelActiveWithServer;
    }
    snapshot.dialog_options = ZqAutoDialogCopy.options;
    // The larger count wins: a counter of 5 with 3 copied answers gives 5, so the count can exceed
    // the options listed.
    ui.dialog_option_count = std::max<int>(ui.dialog_option_count, snapshot.dialog_options.size());
}

void WindowWatch::Update(KAutoSnapshot& snapshot, EventQueue& events) {
    using enum AutoEventType;
    Ui& ui = snapshot.ui = ReadWindows();
    ReadOptions(snapshot);
    const auto tell = [&](AutoEventType type, int value1 = 0, int value2 = 0, int value3 = 0) {
        events.Push(
            {.timestamp_ms = snapshot.now_ms, .type = type, .value1 = value1, .value2 = value2, .value3 = value3});
    };

    // Going straight from one shop to another pushes ShopOpened again, with no ShopClosed between.
    if (m_shop.Observe({ui.shop_kind, ui.shop_id}))
        tell(ui.shop_open ? ShopOpened : ShopClosed, ui.shop_id, ui.shop_kind);
    if (m_storage.Observe(ui.storage_open)) tell(ui.storage_open ? StorageOpened : StorageClosed);
    // The revision makes a new question count as a change even when it has as many answers as the
    // one before.
    if (const auto before = m_dialog.Observe({ui.dialog_kind, ZqAutoDialogCopy.revision, ui.dialog_option_count})) {
        const AutoEventType whenOpen = before->kind == Ui::kNoDialog ? DialogOpened : DialogUpdated;
        tell(ui.dialog_open ? whenOpen : DialogClosed, ui.dialog_kind, ui.dialog_option_count,
             ui.dialog_selection_known);
    }
    ui.shop_epoch = m_shop.Epoch();
    ui.storage_epoch = m_storage.Epoch();
    ui.dialog_epoch = m_dialog.Epoch();
}
