// What lies under a touch.

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"

void KPlayer::FindSelectNpc(int x, int y, int relations) {
    // Those to whom one talks need not be hit as well as those whom one attacks.
    constexpr int kRadius = 32, kTalkRadius = 96;
    const int talkers = relations & (NpcRelation::None | NpcRelation::Dialog);
    int found = NpcSet.SearchNpcAt(x, y, relations, kRadius);
    if (!found && talkers) found = NpcSet.SearchNpcAt(x, y, talkers, kTalkRadius);

    const bool lurks = found && Npc[found].IsHidden() && NpcSet.GetRelation(m_nNpcIndex, found) == NpcRelation::Enemy;
    m_nSelectedNpc = lurks ? 0 : found;
    if (m_nSelectedNpc) m_nLastSelectedNpc = m_nSelectedNpc;
}

void KPlayer::FindSelectObject(int x, int y) {
    constexpr int kRadius = 40;
    m_nSelectedObject = ObjSet.SearchObjAt(x, y, kRadius);
}
