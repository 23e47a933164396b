// Nothing calls these yet.

// Characters that the client makes without the server.

#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

// Index 0 stands for no character, so a failed creation is passed on as 0. The client id joins the
// region with the number, and the client-only mark keeps the character out of SearchNpcAt.
int KNpcSet::AddClientNpc(int templateWord, int regionX, int regionY, MapPoint point, int number) {
    const int index = AddServerNpcA(templateWord, point);
    if (!index) return 0;
    Npc[index].m_ClientId = {static_cast<uint32_t>(RegionId(regionX, regionY)), number};
    Npc[index].m_bClientOnly = true;
    return index;
}

static void GiveScript(KNpc& npc, std::string_view path) {
    // A path that is a lone dot becomes empty here and gives no script.
    if (path.starts_with('.')) path.remove_prefix(1);
    if (path.empty() || KNpcSet::CheckThisNpc(SubWorld.m_nMapId, "NoScript")) return;
    // The id is made from the lower-case path that is stored, so spellings that differ in case
    // share one id.
    const std::string& script = npc.m_InfoStrings[NpcInfo::ActionScript] = g_StrLower(std::string(path));
    npc.m_dwScriptId = g_FileName2Id(script);
}

int KNpcSet::AddMapNpc(const MapNpc& record) {
    const int index = AddServerNpcA(TemplateWord(record.templateId, record.level), record.point, record.goldType);
    if (!index) return 0;
    KNpc& npc = Npc[index];
    npc.m_szName = record.name.substr(0, 63);
    // A kind or camp beyond the last known one is ignored, and the character keeps what its
    // creation gave it.
    if (record.kind <= NPCKIND::Last) npc.m_cKind = record.kind;
    if (record.camp <= NpcCamp::Last) npc.m_cCamp = npc.m_cCurrentCamp = record.camp;
    GiveScript(npc, record.script);
    return index;
}

int KNpcSet::Addyabiao(int templateWord, MapPoint point, int owner) {
    // The owner is checked first, so that no companion is created for an unused slot.
    const int index = InUse(owner) ? AddServerNpcA(templateWord, point) : 0;
    if (!index) return 0;
    KNpc& npc = Npc[index];
    npc.m_cKind = NPCKIND::Companion;
    npc.m_cCamp = npc.m_cCurrentCamp = Npc[owner].m_cCamp;
    npc.m_InfoStrings[NpcInfo::OwnerName] = Npc[owner].m_szName;
    SetServerId(index, Npc[owner].m_dwServerId);
    return index;
}

int KNpcSet::DelNpcInNpcSet(int templateRow) {
    int count = 0;
    // Each round searches anew, so the loop never steps on from a slot that it has just removed.
    for (; const int index = Search([&](int i) { return Npc[i].m_nTemplateRow == templateRow; }); count++)
        Remove(index);
    return count;
}
