#include "game/windows/WindowRegistry.h"

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/input/HRocker.h"
#include "game/input/WorldTouch.h"
#include "game/ports/DialogPort.h"
#include "game/ports/ItemPort.h"
#include "game/ports/StoragePort.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowKinds.h"

#include <algorithm>
#include <utility>

using enum WorldWindowTag;
using engine::Node;

WindowRegistry::WindowRegistry(KgameWorldVN& scene) : m_scene(scene) {
    for (const WindowKind& kind : WindowKinds()) m_entries.push_back({&kind});
}

void WindowRegistry::AddStandingWindows() {
    // A window may leave the scene without a word.
    m_scene.every("window locks", {}, [this](engine::Seconds) { ApplyLocks(); });

    const auto offset = float(BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN);
    Node* const bar = Open(QuickUseBar, g_ItemWindows.quickUseBar);
    if (bar) bar->setPosition(bar->position() + engine::Vec2{offset, 0});

    Node* const tracker = Open(TaskTrace, g_DialogWindows.taskTracker);
    if (!tracker) return;
    const engine::Rect& visible = engine::screen().visible;
    Get<TaskTrackerWindow>().setCurPosition({visible.left() + 10, visible.center().y + 30});
    Get<TaskTrackerWindow>().setCurVisible(false);
    tracker->setPosition((bar ? bar->position() : engine::Vec2{}) + engine::Vec2{0, offset});
}

const WindowRegistry::Entry* WindowRegistry::EntryOf(Tag tag) const {
    const auto found = std::ranges::find(m_entries, tag, [](const Entry& entry) { return entry.kind->tag; });
    return found == m_entries.end() ? nullptr : &*found;
}

WindowRegistry::Entry* WindowRegistry::EntryOf(Tag tag) {
    return const_cast<Entry*>(std::as_const(*this).EntryOf(tag));
}

// --- Opening ---------------------------------------------------------------------------------------------------------

Node* WindowRegistry::OpenWith(Tag tag, const std::function<Node*(OnClose)>& make) {
    Entry* const entry = EntryOf(tag);
    if (!entry) return nullptr;
    const WindowKind& kind = *entry->kind;
    const OpenUiState state = Find(tag) ? entry->state : kind.state;
    Remove(tag);

    Node* const window = make([scene = engine::Weak<KgameWorldVN>(&m_scene), tag, serial = ++entry->serial] {
        if (scene && scene->windows().EntryOf(tag)->serial == serial) scene->windows().PressClose(tag);
    });
    if (!window) return nullptr;
    entry->window = window;
    entry->open = false;
    entry->state = state;
    m_scene.add(window, kind.z, int(tag));
    SetOpen(tag, true);
    return window;
}

void WindowRegistry::SetOpen(Tag tag, bool open) {
    Entry* const entry = EntryOf(tag);
    if (!entry) return;
    if (open && !entry->open) entry->openedAs = ++m_openings;
    entry->open = open;
    ApplyLocks();
}

void WindowRegistry::SetState(Tag tag, OpenUiState state) {
    if (Entry* const entry = EntryOf(tag)) entry->state = state;
}

void WindowRegistry::AddMessageBox(Node* box) {
    m_scene.add(box, Find(Marketplace) ? kMarketplaceZ : kMessageBoxZ, int(MessageBox));
}

unsigned WindowRegistry::Locks() const {
    unsigned locks = kLocksNothing;
    for (const Entry& entry : m_entries)
        if (entry.IsOpen()) locks |= entry.kind->locks;
    return locks;
}

void WindowRegistry::ApplyLocks() {
    const unsigned locks = Locks(), changed = locks ^ std::exchange(m_locks, locks);

    if (changed & kLocksMenus) m_scene.hud().buttons().setDialogEnble(!(locks & kLocksMenus));
    if (changed & kLocksTouch) {
        m_scene.hud().buttons().SetLeftMenuTouch(!(locks & kLocksTouch));
        m_scene.skills().menu().setTouch(!(locks & kLocksTouch));
    }
    if (changed & kLocksChatList && m_scene.chat().IsListShown())
        m_scene.chat().setchatDelegate(!(locks & kLocksChatList));
}

// --- Asking ----------------------------------------------------------------------------------------------------------

bool WindowRegistry::IsOpen(Tag tag) const {
    const Entry* const entry = EntryOf(tag);
    return entry && entry->IsOpen();
}

Node* WindowRegistry::Find(Tag tag) const {
    const Entry* const entry = EntryOf(tag);
    return entry && entry->IsThere() ? entry->window.get() : nullptr;
}

bool WindowRegistry::CheckOpenUI(Tag tag) const {
    constexpr Tag kTold[] = {Inventory, RoleState,     StoreBox,   PartnerBag,  NpcDialog,   NpcShop, MessageDialog,
                             Give,      ViewRoleState, PlayerShop, PlayerTrade, DynamicShop, Compound};
    return std::ranges::count(kTold, tag) > 0 && IsOpen(tag);
}

bool WindowRegistry::CanOpenUI() const {
    constexpr int kFull = 2;
    int weight = 0;
    for (const Entry& entry : m_entries)
        if (entry.IsOpen()) weight += entry.kind->weight;
    return weight < kFull;
}

bool WindowRegistry::BlocksTaps() const { return Locks() & kLocksWorld; }

OpenUiState WindowRegistry::State() const {
    const Entry* newest = nullptr;
    for (const Entry& entry : m_entries)
        if (entry.IsOpen() && entry.state != OpenUiState::None && (!newest || entry.openedAs > newest->openedAs))
            newest = &entry;
    return newest ? newest->state : OpenUiState::None;
}

OpenUiState nOpenUiState() { return g_GameWorld ? g_GameWorld->windows().State() : OpenUiState::None; }

// --- Closing ---------------------------------------------------------------------------------------------------------

void WindowRegistry::Remove(Tag tag) {
    Entry* const entry = EntryOf(tag);
    if (!entry) return;
    // Forgotten first: a window that says farewell as it leaves is no longer open.
    if (Node* const window = std::exchange(entry->window, {})) {
        window->remove();
        if (entry->kind->ended) entry->kind->ended(m_scene);
    }
    ApplyLocks();
}

void WindowRegistry::Close(std::initializer_list<Tag> tags) {
    for (const Tag tag : tags)
        if (IsOpen(tag)) Remove(tag);
}

void WindowRegistry::PressClose(Tag tag) {
    const Entry* const entry = EntryOf(tag);
    if (!entry || !entry->window) return;
    if (!entry->kind->stays) Remove(tag);
    if (entry->kind->closed) entry->kind->closed(m_scene);
}

void WindowRegistry::CloseOpenUI(Tag tag) {
    if (CheckOpenUI(tag)) Remove(tag);
}

void WindowRegistry::closeDialog(bool all) {
    // Without its window a trade could neither be finished nor left.
    if (IsOpen(PlayerTrade) && g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::TradeCancel{});
    if (IsOpen(Compound)) {
        Get<FoundryWindow>().ForceClearFoundryItems();
        Remove(Compound);
    }
    Close({WenGamgItem, Give, Inventory, TongCreate, PlayerSelect, Forging, RoleState, Skills, PartnerBag, StoreBox,
           NpcDialog, TalkDialog, NpcShop, PlayerShop, PlayerTrade, ViewRoleState});
    if (all) Close({TopControl, AutoPlay});
}

void WindowRegistry::CloseShopUI() {
    closeDialog(false);
    for (const Tag tag : {Inventory, DynamicShop}) Remove(tag);
    m_scene.requests().PutOff();
    m_scene.chat().setchatDelegate(true);
    m_scene.touch().stick().Active();
}
