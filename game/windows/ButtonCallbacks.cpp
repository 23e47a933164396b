// The buttons of the HUD that open windows.

#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/bridge/PushedFiles.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/shell/KCoreShell.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/ports/AssistantWindowPort.h"
#include "game/ports/DialogPort.h"
#include "game/ports/RolePort.h"
#include "game/ports/SocialPort.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;
using engine::Node;

static bool IsTrading() { return ClientPlayer().CheckTrading(); }

// --- The character and what it has -----------------------------------------------------------------------------------

void Openers::mRoleStatusCallback() {
    PlayClick();
    windows().Open(RoleState, g_RoleWindows.sheet);
}

// What the button does depends on the windows beside the bag. Next to the Compound window it can
// only open the bag, and next to Give or PlayerSell it can only close it. The click sounds only
// when none of these is open.
void Openers::mItemsCallback() {
    if (windows().IsOpen(Compound)) {
        if (!windows().IsOpen(Inventory)) openItemsPadForKind(BagKind::BesideFoundry);
    } else if (windows().IsOpen(Give) || windows().IsOpen(PlayerSell)) {
        windows().Close({Inventory});
    } else {
        PlayClick();
        openItemsPadForKind(BagKind::Plain);
    }
}

void Openers::mSkillsCallback() {
    PlayClick();
    // A second press leaves the open window as it is instead of closing it.
    if (!windows().IsOpen(Skills)) windows().Open(Skills, g_RoleWindows.skills);
}

void Openers::mTaskCallback() {
    PlayClick();
    windows().Open(TaskInfo, g_DialogWindows.taskLog);
}

void Openers::mQizCallback() {
    if (!g_pCoreShell) return;
    const KNpc* const own = ClientPlayer().Character();
    // The character may be null, and then only the autoplay id can refuse the shop. A refusal also
    // closes a shop that was already open.
    if (g_pCoreShell->GetAutoplayid(true) || (own && own->m_cFightMode)) {
        windows().Close({DynamicShop});
        return ccMessageBox_new(translate(strCoreInfo["G_DYN_SHOP_INVALID_OPEN"]));
    }
    // DynamicShop is in its own list, so a press while it is open closes it and opens it anew.
    windows().Close({NpcShop, Give, DynamicShop, Inventory});
    PlayClick();
    // The sync file is requested only if it has not arrived yet, and ahead of the command that
    // opens the shop.
    if (!ZqZarvHasItemMallSync()) SendClientApplySyncFile(1, 0);
    SendClientOpenShopTextCommand();
    // It stands empty until the server has answered.
    windows().Open(DynamicShop, g_TradeWindows.treasureShop, BuySellInfo{});
    windows().SetState(DynamicShop, OpenUiState::Shop);
}

// With a sender the settings window is opened and shown. Without one the call alternates: an
// existing window is removed, and a missing one is created but kept hidden. A hidden window still
// counts for useModelCallback, which looks for it with Find and commits its draft.
void Openers::autoCallback_(const Node* sender) {
    PlayClick();
    if (!sender && windows().Find(AutoPlay)) return windows().Remove(AutoPlay);
    Node* const window = windows().Open(AutoPlay, g_AssistantWindows.settings);
    if (!window) return;
    const bool shown = sender != nullptr;
    windows().Get<AutoPlayWindow>().syncAutoStateFromCore();
    windows().Get<AutoPlayWindow>()._removeDelegate(shown);
    window->setVisible(shown);
    // The registry's open state has to follow the visibility, or a hidden window would pass for an
    // open one.
    windows().SetOpen(AutoPlay, shown);
}

// --- Others ----------------------------------------------------------------------------------------------------------

void Openers::mTeamCallback() {
    // Pressing again while the team window is open does nothing, not even the click.
    if (windows().IsOpen(Team)) return;
    PlayClick();
    windows().Open(Team, g_SocialWindows.team);
}

void Openers::mFriendCallback() {
    // This button is a toggle: the second press removes the list.
    if (windows().IsOpen(FriendList)) return windows().Remove(FriendList);
    windows().Open(FriendList, g_SocialWindows.friends);
}

void Openers::mFactionCallback() {
    constexpr float kScale = 0.8f;
    // Give is closed on every press, even one that only removes the guild window.
    windows().Close({Give});
    if (windows().IsOpen(TongInfo)) return windows().Remove(TongInfo);
    PlayClick();
    if (Node* const window = windows().Open(TongInfo, g_SocialWindows.tong)) window->setScale(kScale);
}

// --- Guides and maps -------------------------------------------------------------------------------------------------

void Openers::huodongCallback() {
    PlayClick();
    // ActivityGuide is in the list, so the guide is rebuilt on each press. The windows are closed
    // before the trade test, so during a trade they still go although no guide opens.
    windows().Close({TongKimRank, NpcDialog, TalkDialog, StoreBox, ActivityGuide});
    if (IsTrading()) return;
    windows().Open(ActivityGuide, g_DialogWindows.activityGuide);
    windows().Get<ActivityWindow>().showRankPage();
}

void Openers::mTongKimRankCallback() {
    PlayClick();
    // Here the trade test comes first, so a refused press leaves the other windows alone.
    if (IsTrading() || windows().IsOpen(TongKimRank)) return;
    windows().Close({NpcDialog, TalkDialog, StoreBox, ActivityGuide});
    windows().Open(TongKimRank, g_DialogWindows.battleReport);
    // ActivityWindow serves both the guide and the battle report, so the tag is needed to reach
    // the report.
    windows().Get<ActivityWindow>(TongKimRank).showTongKimRankPage();
}

void Openers::caveCallback() {
    PlayClick();
    // A trade blocks closing the map guide as well as opening it, since this test comes before the
    // toggle.
    if (IsTrading()) return;
    if (windows().IsOpen(MoveToMap)) return windows().Remove(MoveToMap);
    windows().Open(MoveToMap, g_RoleWindows.huntingGuide);
}

void Openers::maxmapCallBackFunc() {
    PlayClick();
    windows().Close({NpcDialog, TalkDialog, StoreBox, ActivityGuide});
    if (IsTrading()) return;
    if (windows().IsOpen(WorldMap)) return closeMaxMap();
    // The chat is hidden only once the map has really opened. If opening fails, it stays as it
    // was.
    if (windows().Open(WorldMap, g_RoleWindows.worldMap)) m_scene.chat().hidechatCallback();
}

void Openers::closeMaxMap() { windows().PressClose(WorldMap); }
