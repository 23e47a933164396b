// Nothing calls these yet.

#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/ServerPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SystemMessage.h"
#include "core/shell/TeamOperationKind.h"
#include "core/world/KNpcSet.h"
#include "net/MessageSizes.h"

// The leading :: is needed: without it the name would mean this method, which would call itself
// without end.
int KCoreShell::GetProtocolSize(uint8_t id) const { return ::GetProtocolSize(id); }

void KCoreShell::NetMsgCallbackFunc(std::span<const uint8_t> message) { KProtocolProcess::ProcessNetMsg(message); }

bool KCoreShell::SendNewDataToServer(std::span<const uint8_t> message) { return g_pServer->SendPackToServer(message); }

bool KCoreShell::clientPickItem() { return ZqBeginManualPickup(); }

void KCoreShell::ClearClientRoom(ItemRoom room) { ClientPlayer().m_ItemList.ClearRoom(room); }

void KCoreShell::Guaji(int radius, int timeLimit) {
    // Following does not start while automatic play is on its return trip, nor without an own
    // character.
    if (OwnNpc() && !ClientPlayer().m_AutoPlay.returnTrip) NpcAI.FollowCharacter(OwnNpcIndex(), radius, timeLimit);
}

void KCoreShell::YaBiao() {
    // The index of the own character is only passed on once there is one; Setpos keeps to the same
    // rule.
    if (OwnNpc()) NpcAI.MoveYaBiao(OwnNpcIndex());
}

void KCoreShell::Setpos() {
    if (OwnNpc()) NpcAI.Setscpos(OwnNpcIndex());
}

void KCoreShell::Activate_Ai(int npcIndex) {
    // A character that is missing or not ready is passed over.
    if (const KNpc* npc = FindNpc(npcIndex); npc && npc->m_bReady) NpcAI.Activate_New(npcIndex);
}

void KCoreShell::setNpcDir(int mapX, int mapY) {
    if (KNpc* own = OwnNpc()) own->setNpcDir(mapX, mapY);
}

void KCoreShell::setSand() {
    if (KNpc* own = OwnNpc()) own->SendSerCommand(NPCCMD::Stand);
}

void KCoreShell::setPadCanMove(int move, bool flag) { g_pGameWorld->setPadCanMove(move, flag); }

void KCoreShell::__ApplyAddTeam(int npcIndex) {
    // An application needs an existing character and is not made during a trade.
    if (IsNpcIndex(npcIndex) && !getTradeState()) ClientPlayer().ApplyAddTeam(npcIndex);
}

void KCoreShell::ViewPlayerShopApplyStart(int npcIndex) {
    // The wish to view goes out as an operation rather than straight to the walk, so that the
    // check for an own open stall in Perform(OpenPlayerStall) applies here too.
    if (NpcSet.GetNPCBaiTan(npcIndex))
        OperationRequest(OperationKind::OpenPlayerStall{npcIndex});
    else
        KItemList::ClientShowMsg("Loi nhan vat khong ban vat pham nua!");
}

namespace GameDataKind {

int Answer(SameItemCount query) { return OwnItems().GetSameEquipmentItemNum(query.item); }

bool Answer(ItemCannotEquipAt query) {
    const int part = static_cast<int>(query.part);
    // False also covers questions that make no sense: no such item, one that is not equipment, or
    // a part out of range. So false does not prove that the item can be worn.
    if (!IsItemIndex(query.item) || !Item[query.item].IsEquipment() || part < 0 || part >= kEquipParts) return false;
    // Parts that come after Shipin are not tested as themselves but as Head.
    return !OwnItems().CanEquip(query.item, query.part <= EquipPart::Shipin ? query.part : EquipPart::Head);
}

}  // namespace GameDataKind

namespace OperationKind {

// Without an own character the count is 0, the same as for one without extra boxes.
int Perform(OpenExpansionCount) { return OwnNpc() ? OwnNpc()->m_nStoreBoxCount : 0; }

bool Perform(ClearGauge) {
    // Clearing sets the maximum to 0 and leaves the other gauge fields alone. It is reported as
    // done even without an own character.
    if (KNpc* const own = OwnNpc()) own->m_nCurGaugeMax = 0;
    return true;
}

bool Perform(OpenPlayerStall request) {
    // Whoever keeps a stall gets a message box instead of walking off to another one. An invalid
    // index starts nothing, yet every path returns true.
    if (OwnNpc() && OwnNpc()->m_cStallOpen)
        ccMessageBox_new("Loi xem vat pham", "Thong bao");
    else if (IsNpcIndex(request.npcIndex))
        ZqBeginPersonInteraction(request.npcIndex, ZqPersonAction::ViewStall);
    return true;
}

}  // namespace OperationKind

namespace TeamOperationKind {

bool Perform(OpenClose kind) { return ClientPlayer().ApplyTeamOpenClose(kind.open); }

}  // namespace TeamOperationKind
