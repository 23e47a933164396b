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

// --- What a close button does beyond closing its window ---

void EndState(KgameWorldVN&) { nOpenUiState = State::None; }

void LeaveStall(KgameWorldVN& scene) {
    scene.windows().Remove(Inventory);
    scene.chat().setchatDelegate(!scene.windows().IsOpen(NpcShop) && !scene.windows().IsOpen(PlayerShop));
}

void LeaveShop(KgameWorldVN& scene) {
    LeaveStall(scene);
    EndState(scene);
    scene.touch().stick().Active();
}

void LeaveFoundry(KgameWorldVN& scene) {
    scene.windows().Close({Inventory});
    EndState(scene);
    ClearClientFoundrySession();
}

void LeaveMarketplace(KgameWorldVN& scene) { scene.windows().CloseShopUI(); }
void ForgetRingSlot(KgameWorldVN& scene) { scene.skills().ForgetPendingSlot(); }
void ToggleChatList(KgameWorldVN& scene) { scene.chat().hidechatCallback(); }
void TakeAnswer(KgameWorldVN& scene) { scene.requests().Answered(); }
void HideChatWindow(KgameWorldVN& scene) { scene.chat().ShowPad(false); }

constexpr int kHigh = kWindowZ, kLow = kLowWindowZ;
constexpr unsigned kLocksSides = kLocksTouch | kLocksChatList;

// clang-format off
constexpr WindowKind kKinds[] = {
    // tag            z          weight  state               locks          closed
    {Inventory,       kHigh,     1},
    {PartnerBag,      kHigh + 1, 0,      State::PartnerBag,  kLocksNothing, EndState},
    {QuickUseBar,     kLow},
    {ItemLink,        kLow},

    {RoleState,       kHigh,     1,      State::RoleState,   kLocksSides,   EndState},
    {ViewRoleState,   kHigh},
    {Skills,          kHigh,     1,      State::None,        kLocksNothing, ForgetRingSlot},
    {SkillSort,       kLow},
    {SkillSortLeft,   kLow},
    {WorldMap,        kHigh,     1,      State::None,        kLocksTouch,   ToggleChatList},
    {MoveToMap,       kLow,      1},
    {Options,         kHigh,     2},
    {ProgressBar,     kLow},

    {PlayerFunctions, kHigh,     1,      State::None,        kLocksNothing, HideChatWindow, /*stays=*/true},
    {FlyNewsA,        15},
    {FlyNewsB,        15},

    {NpcDialog,       25},
    {TalkDialog,      kLow},
    {StringInput,     kHigh},
    {Give,            kHigh,     1,      State::Give,        kLocksNothing, EndState},
    {TaskInfo,        kHigh,     1},
    {TaskTrace,       kLow},
    {ActivityGuide,   kHigh,     0,      State::None,        kLocksSides},
    {TongKimRank,     kHigh,     0,      State::None,        kLocksSides},

    {NpcShop,         kHigh,     1,      State::Shop,        kLocksChatList, LeaveShop},
    {DynamicShop,     kHigh,     1,      State::None,        kLocksNothing, EndState},
    {PlayerShop,      kHigh,     0,      State::None,        kLocksChatList, LeaveStall},
    {PlayerSell,      kLow,      0,      State::PlayerSell,  kLocksNothing, EndState},
    {PlayerTrade,     kHigh,     2,      State::None,        kLocksMenus},
    {Marketplace,     kMarketplaceZ, 0,  State::None,        kLocksNothing, LeaveMarketplace},

    {StoreBox,        kHigh,     1,      State::StoreBox,    kLocksNothing, EndState},
    {Compound,        kLow,      0,      State::Compound,    kLocksMenus,   LeaveFoundry},
    {WenGamgItem,     kLow,      0,      State::WenGamgItem, kLocksMenus},
    {Forging,         kLow},

    {MessageDialog,   kHigh,     0,      State::None,        kLocksNothing, TakeAnswer},
    {PlayerSelect,    kHigh,     0,      State::None,        kLocksMenus},
    {FriendList,      kHigh},
    {Team,            kHigh,     1},
    {TopControl,      kLow},
    {TongInfo,        kHigh,     1},
    {TongCreate,      kHigh},

    {AutoPlay,        kHigh},
};
// clang-format on

}  // namespace

std::span<const WindowKind> WindowKinds() { return kKinds; }
