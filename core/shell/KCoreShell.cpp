// The door's small operations. The larger ones are in the files of their subjects.

#include "core/shell/KCoreShell.h"

#include "core/changes/CoreDataChanged.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/PlacePort.h"
#include "core/ports/ServerPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/CoreInit.h"
#include "core/world/KSubWorldSet.h"
#include "net/MessageSizes.h"

iCoreShell* g_pCoreShell = nullptr;

iCoreShell* CoreGetShell() {
    static KCoreShell shell;
    g_InitCore();
    return &shell;
}

// --- Running it ------------------------------------------------------------------------------------------------------

void KCoreShell::SetCallDataChangedNofify(IClientCallback* listener) { l_pDataChangedNotifyFunc = listener; }

void KCoreShell::SetRepresentAreaSize(int width, int height) {
    g_pPlace->RepresentShellReset();
    g_pPlace->SetRepresentAreaSize(width, height);
}

void KCoreShell::Breathe() {
    g_SubWorldSet.MainLoop();
    g_pPlace->Breathe();
}

uint32_t KCoreShell::GetSubGameTime() const { return g_SubWorldSet.GetGameTime(); }

int KCoreShell::GetProtocolSize(uint8_t id) const { return ::GetProtocolSize(id); }

void KCoreShell::NetMsgCallbackFunc(std::span<const uint8_t> message) { KProtocolProcess::ProcessNetMsg(message); }

bool KCoreShell::SendNewDataToServer(std::span<const uint8_t> message) { return g_pServer->SendPackToServer(message); }

// --- Items -----------------------------------------------------------------------------------------------------------

bool KCoreShell::clientPickItem() { return ZqBeginManualPickup(); }

bool KCoreShell::AutoChangeItem(int item) { return ClientPlayer().m_ItemList.AutoChangeItem(item); }

void KCoreShell::ClearClientRoom(ItemRoom room) { ClientPlayer().m_ItemList.ClearRoom(room); }

// --- Automatic play --------------------------------------------------------------------------------------------------

bool KCoreShell::GetAutoplayid(bool withSwitch) const {
    return OwnNpc() && OwnNpc()->m_bAutoPlay && (!withSwitch || g_pAssistant->IsSwitchedOn());
}

void KCoreShell::Guaji(int radius, int timeLimit) {
    if (OwnNpc() && !ClientPlayer().m_AutoPlay.returnTrip) NpcAI.FollowCharacter(OwnNpcIndex(), radius, timeLimit);
}

void KCoreShell::YaBiao() {
    if (OwnNpc()) NpcAI.MoveYaBiao(OwnNpcIndex());
}

void KCoreShell::Setpos() {
    if (OwnNpc()) NpcAI.Setscpos(OwnNpcIndex());
}

void KCoreShell::Activate_Ai(int npcIndex) {
    if (const KNpc* npc = FindNpc(npcIndex); npc && npc->m_bReady) NpcAI.Activate_New(npcIndex);
}
