#include "game/windows/WindowKinds.h"

#include "core/send/Foundry.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/input/HRocker.h"
#include "game/input/WorldTouch.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowRegistry.h"

namespace {

using enum WorldWindowTag;
using State = OpenUiState;

void EndFoundry(KgameWorldVN&) { ClearClientFoundrySession(); }
void ForgetRingSlot(KgameWorldVN& scene) { scene.skills().ForgetPendingSlot(); }
void ToggleChatList(KgameWorldVN& scene) { scene.chat().hidechatCallback(); }

// --- What only a close button does -----------------------------------------------------------------------------------

void LeaveStall(KgameWorldVN& scene) {
    scene.windows().Remove(Inventory);
    scene.chat().setchatDelegate(!scene.windows().IsOpen(NpcShop) && !scene.windows().IsOpen(PlayerShop));
}

void LeaveShop(KgameWorldVN& scene) {
    LeaveStall(scene);
    scene.touch().stick().Active();
}

void CloseBag(KgameWorldVN& scene) { scene.windows().Close({Inventory}); }
void CloseShops(KgameWorldVN& scene) { scene.windows().CloseShopUI(); }
void TakeAnswer(KgameWorldVN& scene) { scene.requests().Answered(); }
void HideChatWindow(KgameWorldVN& scene) { scene.chat().ShowPad(false); }

constexpr int kHigh = kWindowZ, kLow = kLowWindowZ;
constexpr unsigned kLocksSides = kLocksTouch | kLocksChatList;

constexpr WindowKind kKinds[] = {
    {.tag = Inventory, .weight = 1, .locks = kLocksWorld},
    {.tag = PartnerBag, .z = kHigh + 1, .locks = kLocksWorld, .state = State::PartnerBag},
    {.tag = QuickUseBar, .z = kLow},

    {.tag = RoleState, .weight = 1, .locks = kLocksSides | kLocksWorld, .state = State::RoleState},
    {.tag = ViewRoleState},
    {.tag = Skills, .weight = 1, .locks = kLocksWorld, .ended = ForgetRingSlot},
    {.tag = WorldMap, .weight = 1, .locks = kLocksTouch, .ended = ToggleChatList},
    {.tag = MoveToMap, .z = kLow, .weight = 1},
    {.tag = Options, .weight = 2},
    {.tag = ProgressBar, .z = kLow},

    {.tag = PlayerFunctions, .weight = 1, .state = State::PlayerFunctions, .closed = HideChatWindow, .stays = true},
    {.tag = FlyNewsA, .z = 15},
    {.tag = FlyNewsB, .z = 15},

    {.tag = NpcDialog, .z = 25, .locks = kLocksWorld},
    {.tag = TalkDialog, .z = kLow, .locks = kLocksWorld},
    {.tag = StringInput, .locks = kLocksWorld},
    {.tag = Give, .weight = 1, .locks = kLocksWorld, .state = State::Give},
    {.tag = TaskInfo, .weight = 1},
    {.tag = TaskTrace, .z = kLow},
    {.tag = ActivityGuide, .locks = kLocksSides},
    {.tag = TongKimRank, .locks = kLocksSides},

    {.tag = NpcShop, .weight = 1, .locks = kLocksChatList | kLocksWorld, .state = State::Shop, .closed = LeaveShop},
    {.tag = DynamicShop, .weight = 1},
    {.tag = PlayerShop, .locks = kLocksChatList, .closed = LeaveStall},
    {.tag = PlayerTrade, .weight = 2, .locks = kLocksMenus | kLocksWorld},
    {.tag = Marketplace, .z = kMarketplaceZ, .closed = CloseShops},

    {.tag = StoreBox, .weight = 1, .locks = kLocksWorld, .state = State::StoreBox},
    {.tag = Compound,
     .z = kLow,
     .locks = kLocksMenus,
     .state = State::Compound,
     .ended = EndFoundry,
     .closed = CloseBag},

    {.tag = MessageDialog, .z = kTooltipWindowZ, .closed = TakeAnswer},  // seen above all that was open
    {.tag = PlayerSelect, .locks = kLocksMenus},
    {.tag = FriendList},
    {.tag = Team, .weight = 1, .locks = kLocksWorld},
    {.tag = TopControl, .z = kLow},
    {.tag = TongInfo, .weight = 1},
    {.tag = TongCreate},

    {.tag = AutoPlay},

    // Nothing calls these yet.
    {.tag = ItemLink, .z = kLow},
    {.tag = SkillSort, .z = kLow},
    {.tag = SkillSortLeft, .z = kLow},
    {.tag = PlayerSell, .z = kLow, .state = State::PlayerSell},
    {.tag = WenGamgItem, .z = kLow, .locks = kLocksMenus, .state = State::WenGamgItem},
    {.tag = Forging, .z = kLow},
};

}  // namespace

std::span<const WindowKind> WindowKinds() { return kKinds; }
