// What the action menu offers, and what its entries do. They run only while its target is valid.

#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/TeamOperationKind.h"
#include "core/shell/TongOperationKind.h"
#include "core/wager/ZqOtt.h"
#include "ui/social/ActionList.h"
#include "ui/social/Contacts.h"
#include "ui/social/KuiPlayerSelFunVN.h"

using Self = KuiPlayerSelFunVN;
using Tone = ActionList::Tone;

// --- What is offered -------------------------------------------------------------------------------------------------

bool KuiPlayerSelFunVN::IsNear() const {
    // Compares squares, which spares the root. The sums are 64 bits wide because a difference of
    // 50,000 already squares to 2.5 billion, more than a signed 32-bit number holds. Offsets of
    // 600 and 800 give 1,000,000, below 1,048,576, so that target is near; one at exactly 1024 is
    // not.
    constexpr int64_t kReach = 1024;  // map pixels
    // Without an own character nothing is near. AddNearActions and the follow action rely on this
    // when they use OwnNpc() without a check of their own.
    if (!OwnNpc()) return false;
    const MapPoint here = OwnNpc()->GetMpsPos(), there = Target().GetMpsPos();
    const int64_t dx = here.x - there.x, dy = here.y - there.y;
    return dx * dx + dy * dy < kReach * kReach;
}

/// One of the two is in no guild, and the other an officer of one.
static bool CanJoinInGuild(const KNpc& own, const KNpc& other) {
    // The player's membership comes from his guild part, the other's from what his character
    // shows: a figure of at least Member and a guild name that isn't empty.
    const bool ownIsIn = ClientPlayer().m_Tong.m_bInTong;
    const bool otherIsIn = other.m_nTongFigure >= TongFigure::Member && !other.m_szTongDisplay.empty();
    // Picks the figure of the one who is in a guild. If both or neither are in one, the pick
    // doesn't matter, as the inequality below already fails. A manager facing a player without a
    // guild passes; a plain member doesn't.
    const TongFigure figure = (ownIsIn ? own : other).m_nTongFigure;
    return ownIsIn != otherIsIn && figure >= TongFigure::Manager && figure <= TongFigure::Master;
}

// Makes a menu entry from a method: it runs the action first and folds the menu afterwards. The
// closure keeps the bare this pointer, so it must not be called once the menu is gone.
std::function<void()> KuiPlayerSelFunVN::ThenFold(void (Self::*action)() const) {
    return [this, action] {
        (this->*action)();
        PlayerItemTurn(false);
    };
}

void KuiPlayerSelFunVN::AddActions() {
    m_list->addInteractionAction("Tán gẫu", "chat", ThenFold(&Self::playerItemChatCallback));
    // Nearness is tested as the entries are built, not again on each press. Chat and the black
    // list are offered at any distance.
    if (IsNear()) AddNearActions();
    if (ZqOtt::CanInvite(m_target)) AddWager();
    m_list->addInteractionAction("Sổ đen", "blacklist", ThenFold(&Self::playerItemBlackListCallback), Tone::Dimmed);
}

void KuiPlayerSelFunVN::AddNearActions() {
    const auto offer = [this](std::string_view caption, std::string_view icon, auto action, Tone tone = Tone::Plain) {
        m_list->addInteractionAction(caption, icon, ThenFold(action), tone);
    };
    const KPlayer& player = ClientPlayer();
    offer("Hảo hữu", "friend", &Self::playerItemFriendCallback);
    if (!player.m_Team.IsMember()) offer("Tổ đội", "team", &Self::playerItemInviteTeamCallback);
    offer("Theo sau", "follow", &Self::playerItemFollowCallback);
    offer("Tin tức", "info", &Self::playerItemInfoCallback);
    // The same test serves both directions; the caption tells whether the player would invite or
    // apply, and playerItemBangCallback makes the same choice again when pressed.
    if (CanJoinInGuild(*OwnNpc(), Target()))
        offer(player.m_Tong.m_bInTong ? "Mời vào bang" : "Xin vào bang", "team", &Self::playerItemBangCallback);
    offer("Cừu sát", "revenge", &Self::playerItemPkCallback, Tone::Danger);
    if (Target().GetMenuState() == MenuState::TradeOpen) offer("Giao dịch", "friend", &Self::playerItemTradeCallback);
}

/// An entry from before the last reset of the wager game invites nobody.
void KuiPlayerSelFunVN::AddWager() {
    m_list->addInteractionAction("OTT", "ott", [this, epoch = ZqOtt::Current().epoch] {
        // Unlike the other entries, this one folds the menu only when the invitation succeeds.
        // Built in epoch 4 and pressed in epoch 5, it does nothing and the menu stays.
        if (ZqOtt::Current().epoch == epoch && ZqOtt::InviteNpc(m_target)) PlayerItemTurn(false);
    });
}

// --- What it does ----------------------------------------------------------------------------------------------------

void KuiPlayerSelFunVN::playerItemChatCallback() const { BeginWhisper(m_player); }
void KuiPlayerSelFunVN::playerItemFriendCallback() const { AskForFriendship(Target().m_szName); }
void KuiPlayerSelFunVN::playerItemBlackListCallback() const { PutOnBlackList(Target().m_szName); }
void KuiPlayerSelFunVN::playerItemTradeCallback() const { g_pCoreShell->TradeApplyStart(m_target); }

void KuiPlayerSelFunVN::playerItemInfoCallback() const {
    g_pCoreShell->OperationRequest(OperationKind::ViewEquipment{m_target});
}

void KuiPlayerSelFunVN::playerItemPkCallback() const {
    g_pCoreShell->OperationRequest(OperationKind::DeclareEnmity{m_target});
}

void KuiPlayerSelFunVN::playerItemInviteTeamCallback() const {
    if (!Target().IsPlayer())
        g_pCoreShell->TeamOperation(TeamOperationKind::Invite{{Target().m_szName, Target().m_dwServerId}});
}

void KuiPlayerSelFunVN::playerItemFollowCallback() const {
    // The errand ends even when the target proves too far away. The distance is checked again
    // because either side may have moved since the entry was offered.
    EndErrand();
    if (IsNear()) OwnNpc()->m_nAttackTarget = m_target;
}

void KuiPlayerSelFunVN::playerItemBangCallback() const {
    using enum TongMemberActionKind;
    // The membership at the moment of the press decides between inviting and applying. The name is
    // cut to the length that a KUiPlayerItem allows.
    g_pCoreShell->TongOperation(TongOperationKind::MemberAction{
        .action = ClientPlayer().m_Tong.m_bInTong ? Invite : ApplyAdd,
        .name = Target().m_szName.substr(0, KUiPlayerItem::kLongestName),
        .figure = Target().m_nTongFigure,
    });
}
