// What the player's touches select, and what is done to another character.

#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"

// --- Finding ---------------------------------------------------------------------------------------------------------

static std::optional<SelectedNpc> Selected(int index) {
    // Both ways of finding a character end here, so an index that is out of range becomes an empty
    // answer rather than a read of the pool.
    if (!IsNpcIndex(index)) return {};
    return SelectedNpc{KNpcSet::PlayerItemOf(index), Npc[index].m_cKind};
}

std::optional<SelectedNpc> KCoreShell::FindSelectNPC(int x, int y, int relationMask, bool keep) {
    KPlayer& player = ClientPlayer();
    // The search leaves its result in m_nSelectedNpc. It is copied before the selection is
    // dropped, so the caller gets the character even when `keep` is false.
    player.FindSelectNpc(x, y, relationMask);
    const int index = player.m_nSelectedNpc;
    if (!keep) player.m_nSelectedNpc = 0;
    return Selected(index);
}

std::optional<SelectedObject> KCoreShell::FindSelectObject(int x, int y, bool keep) {
    KPlayer& player = ClientPlayer();
    player.FindSelectObject(x, y);
    // Read before the reset below, as with characters; otherwise the answer would be lost whenever
    // `keep` is false.
    const int index = player.m_nSelectedObject;
    if (!keep) player.m_nSelectedObject = 0;
    if (!IsObjectIndex(index)) return {};
    return SelectedObject{index, Object_[index].m_Kind};
}

std::optional<SelectedNpc> KCoreShell::FindSpecialNPC(std::string_view playerName) {
    // Needs an own character that is placed in the world. The search covers players only, so
    // another kind of character with the same name is not returned.
    if (playerName.empty() || !OwnNpc() || !OwnNpc()->IsPlaced()) return {};
    return Selected(NpcSet.SearchName(playerName, NPCKIND::Player));
}

// --- Locking ---------------------------------------------------------------------------------------------------------

static bool KeepsStall(const KNpc& npc) { return npc.IsPlayerKind() && npc.m_cStallOpen; }

/// What the own character walks up to a tapped one for; nothing when it may be a matter of fighting.
static std::optional<ZqPersonAction> ReasonToApproach(const KNpc& npc, NpcRelation::Bits relation) {
    // The open stall is asked about first, so even an enemy who keeps one is walked up to as a
    // customer. Later cases rely on this order.
    if (KeepsStall(npc)) return ZqPersonAction::ViewStall;
    if (npc.IsPlayerKind())
        return relation == NpcRelation::Enemy ? std::nullopt : std::optional(ZqPersonAction::Approach);
    if (npc.m_cKind == NPCKIND::Dialog || relation & (NpcRelation::None | NpcRelation::Dialog))
        return ZqPersonAction::TalkToNpc;
    return {};
}

bool KCoreShell::LockSomeoneAction(int npcIndex) {
    KNpc* const own = OwnNpc();
    // Stands before the refusals below, so tapping the ground or oneself calls off a pending
    // interaction even while dead or trading.
    if (!IsNpcIndex(npcIndex) || npcIndex == OwnNpcIndex()) ZqCancelPersonInteraction();
    if (!own || own->IsDead() || getTradeState() || npcIndex == OwnNpcIndex()) return false;
    // No character was tapped: the old target is dropped, and that counts as done.
    if (!IsNpcIndex(npcIndex)) {
        own->m_nAttackTarget = 0;
        return true;
    }

    const NpcRelation::Bits relation = NpcSet.GetRelation(OwnNpcIndex(), npcIndex);
    if (const auto reason = ReasonToApproach(Npc[npcIndex], relation))
        return ZqBeginPersonInteraction(npcIndex, *reason);

    // From here on the tap is not an approach, so earlier walks and orders end before a new target
    // is set. They would otherwise go on beside it.
    EndWalks();
    CallOffOrder();
    // In the middle of a blow no skill can be chosen.
    if (relation != NpcRelation::Enemy || Npc[npcIndex].m_cStallOpen || !own->m_bReady) {
        // The character is only marked, without a skill. It is noted in m_TappedInBlow as well as
        // in the attack target, whichever of the three conditions led here.
        own->m_nAttackTarget = ClientPlayer().m_TappedInBlow = npcIndex;
        return true;
    }
    // An enemy is attacked with the skill in the left quick slot. If that cannot be started, the
    // target is cleared so that none is left behind.
    if (LockSomeoneUseSkill(npcIndex, GetGameData(GameDataKind::QuickSlotItems{}).leftSkill.id)) return true;
    own->m_nAttackTarget = 0;
    return false;
}

bool KCoreShell::LockObjectAction(int objectIndex) {
    // Walks end for a positive index even if the lock is then refused; 0 leaves them running.
    if (objectIndex > 0) EndWalks();
    if (!OwnNpc() || getTradeState()) return false;
    // An index without an object clears the target, and this still returns true.
    OwnNpc()->m_nObjectTarget = IsObjectIndex(objectIndex) ? objectIndex : 0;
    return true;
}

void KCoreShell::resetPeopledx() {
    KNpc* const own = OwnNpc();
    if (!own || own->m_nAttackTarget <= 0) return;
    const KNpc* const target = FindNpc(own->m_nAttackTarget);
    // The attack target also serves for characters one only talks to or buys from. Those stay;
    // fighting targets, and any that can no longer be found, are cleared.
    if (!target || !(target->m_cKind == NPCKIND::Dialog || KeepsStall(*target))) own->m_nAttackTarget = 0;
}

// --- Other players ---------------------------------------------------------------------------------------------------

bool KCoreShell::getTradeState() const { return ClientPlayer().CheckTrading(); }

bool KCoreShell::ChatSpecialPlayer(const KUiPlayerItem& player, const EncodedText& text) {
    KNpc* const npc = FindNpc(player.npcIndex);
    // The index alone does not prove who stands there. The character must be a player and carry
    // the server id of the record, or the text would appear over somebody else.
    if (!npc || !npc->IsPlayerKind() || npc->m_dwServerId != player.id) return false;
    npc->SetChatInfo(text);
    return true;
}

void KCoreShell::TradeApplyStart(int npcIndex) {
    if (!IsNpcIndex(npcIndex) || getTradeState()) return;
    // The other side must have trading switched on in its menu state; otherwise a message is shown
    // and no walk begins.
    if (Npc[npcIndex].GetMenuState() == MenuState::TradeOpen)
        ZqBeginPersonInteraction(npcIndex, ZqPersonAction::Trade);
    else
        KItemList::ClientShowMsg("Loi chua bat giao dich!");
}
