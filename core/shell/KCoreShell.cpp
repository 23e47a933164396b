// The door's small operations. The larger ones are in the files of their subjects.

#include "core/shell/KCoreShell.h"

#include "core/changes/CoreDataChanged.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/PlacePort.h"
#include "core/shell/CoreInit.h"
#include "core/world/KSubWorldSet.h"

iCoreShell* g_pCoreShell = nullptr;

iCoreShell* CoreGetShell() {
    // Built at the first call and kept until the program ends, so the pointer handed out stays
    // valid.
    static KCoreShell shell;
    g_InitCore();
    return &shell;
}

void KCoreShell::SetCallDataChangedNofify(IClientCallback* listener) { l_pDataChangedNotifyFunc = listener; }

void KCoreShell::SetRepresentAreaSize(int width, int height) {
    g_pPlace->RepresentShellReset();
    g_pPlace->SetRepresentAreaSize(width, height);
}

void KCoreShell::Breathe() {
    // The world moves first, so the place does its part with the state this frame has produced.
    g_SubWorldSet.MainLoop();
    g_pPlace->Breathe();
}

uint32_t KCoreShell::GetSubGameTime() const { return g_SubWorldSet.GetGameTime(); }

bool KCoreShell::AutoChangeItem(int item) { return ClientPlayer().m_ItemList.AutoChangeItem(item); }

// Without an own character the answer is false. With withSwitch, the assistant's switch must be on
// as well as the character's flag.
bool KCoreShell::GetAutoplayid(bool withSwitch) const {
    return OwnNpc() && OwnNpc()->m_bAutoPlay && (!withSwitch || g_pAssistant->IsSwitchedOn());
}
