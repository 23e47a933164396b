#include "core/shell/Movement.h"

#include "base/text/Literals.h"
#include "core/Texts.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KSubWorld.h"
#include "core/world/TouchProbe.h"

bool WalkToMapPoint(MapPoint target, bool byTap) {
    const auto to = g_pPlace->checkPos(target.x, target.y);
    if (!to) {
        ccMessageBox_new("not find dest pos");
        return false;
    }
    if (!byTap) EndErrand();  // a tap may have locked whom it leads to
    g_pAssistant->ResetWalk(false);
    if (byTap) g_pAssistant->MarkWalkAsTapped();
    const KNpc* own = OwnNpc();
    if (const auto from = own ? g_pPlace->checkPos(own->GetMpsPos().x, own->GetMpsPos().y) : std::nullopt)
        g_pAssistant->WalkPath(*from, *to);
    return true;
}

/// Whoever keeps a stall sits by it, whatever the player asks.
static bool SitsAtStall(KNpc& own) {
    if (!own.m_cStallOpen) return false;
    if (own.m_nActionState != NpcActionState::Sit) SitOrStand(true);
    return true;
}

static void RecordRoutePoint(MapPoint point) {
    KTabFileCtrl& route = ClientPlayer().m_RouteTable;
    const int row = route.GetHeight() + 1;
    for (int column = 1; const int value : {SubWorld.m_nMapId, point.x, point.y})
        route.WriteInteger(row, column++, value);
    ShowSystemMessage(Tcvn3(Texts::kRecordingRoute));
}

void KCoreShell::GotoWhere(int x, int y, GotoMode mode, bool findPath) {
    EndWalks();
    KNpc* const own = OwnNpc();
    if (mode < GotoMode::ByRunFlag || mode > GotoMode::Run) return;
    if (!own || own->HasState(NormalState::RandomMove) || SitsAtStall(*own)) return;

    const MapPoint target = TouchProbe::GroundPoint(x, y);
    if (!findPath)
        GoTo(target, mode == GotoMode::ByRunFlag ? ClientPlayer().m_bRun : mode == GotoMode::Run);
    else if (!WalkToMapPoint(target, true))
        return;
    if (ClientPlayer().m_AutoPlay.route.recording) RecordRoutePoint(target);
}

void KCoreShell::SetNpcCurPos() {
    KNpc* const own = OwnNpc();
    if (!own || SitsAtStall(*own) || !own->IsPlaced()) return;
    const MapPoint here = own->GetMpsPos();
    own->SendSerCommand(NPCCMD::Run, here.x, here.y);
    TellStop();
}
