/*
 * Draws one character, ground object or missile of the scene, if its slot is in use and it lies in
 * the visible window. Characters of player kind may be drawn with less detail: Detail picks a
 * level by distance and importance, and the draw port may then reuse the last picture or only move
 * the overlay. Info and body are separate passes, chosen by flags. The window's bounds are shared
 * by all calls and follow zoom and screen size.
 */
#include "core/world/CoreDraw.h"

#include "core/DisplayOptions.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/player/KPlayer.h"
#include "core/ports/DrawPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"

#include <algorithm>
#include <cstdlib>

namespace {

/// The view points that can be seen. Zooming out widens them about the middle; zooming in does not narrow them.
class VisibleWindow {
public:
    // The margin widens the window on all four sides, in view units.
    bool Contains(double x, double y, int margin = 0) {
        Follow(std::min(SubWorld.GetZoom(), 1.0f), engine::screen().visible.size);
        return x >= m_left - margin && x <= m_right + margin && y >= m_top - margin && y <= m_bottom + margin;
    }

    bool Contains(MapPoint point) {
        const ViewPoint seen = SubWorld.GetLocalPositionByMps(point);
        return Contains(seen.x, seen.y);
    }

private:
    void Follow(float zoom, engine::Size view) {
        // The bounds are worked out again only when zoom or size changed, not for each thing
        // drawn.
        if (zoom == m_zoom && view == m_view) return;
        m_zoom = zoom;
        m_view = view;
        const float middleX = view.width / 2, middleY = view.height / 2;
        // For a view 800 wide at zoom 0.5 the middle is 400, so the window reaches from 400 - 800
        // = -400 to 400 + 800 = 1200.
        m_left = middleX - middleX / zoom;
        m_right = middleX + middleX / zoom;
        m_top = middleY - middleY / zoom;
        m_bottom = middleY + middleY / zoom;
    }

    float m_zoom = 0;
    engine::Size m_view;
    float m_left = 0, m_right = 0, m_top = 0, m_bottom = 0;
} l_window;

// --- Characters ------------------------------------------------------------------------------------------------------

bool IsOwnTarget(const KNpc& npc) { return OwnNpc() && OwnNpc()->m_nAttackTarget == npc.m_nPoolIndex; }

// Guards the body and the target marker; blood and overlay are painted without this test.
bool IsSeen(const KNpc& npc) { return !npc.IsHidden() || npc.IsPlayer(); }

bool IsImportant(const KNpc& npc) {
    // A range over the enum: it relies on the order of NpcAction, and whatever lies between Hurt
    // and Magic counts as combat.
    const bool inCombat =
        (npc.m_nAction >= NpcAction::Hurt && npc.m_nAction <= NpcAction::Magic) || npc.m_nAction == NpcAction::Jump;
    return npc.IsPlayer() || npc.m_nPoolIndex == ClientPlayer().m_nSelectedNpc || IsOwnTarget(npc) || inCombat ||
           g_pNpcPicture->HasActiveMobileCombatVisual(npc.m_nPoolIndex);
}

/// How carefully a character is drawn. Only players come in crowds, so all others get full detail.
struct Detail {
    bool inCrowd = false;
    bool important = false;
    int level = 0;  ///< 0: full

    explicit Detail(const KNpc& npc) : inCrowd(npc.IsPlayerKind() && g_pGameWorld->Exists()) {
        // Leaves level 0 and `important` false, which means full detail.
        if (!inCrowd) return;
        important = IsImportant(npc);
        // An important character, or any while there is no own one, is measured against itself and
        // so gets distance 0.
        const MapPoint at = npc.GetMpsPos(), own = important || !OwnNpc() ? at : OwnNpc()->GetMpsPos();
        // The larger of the two axis distances: offsets of 300 and -500 give 500.
        const int distance = std::max(std::abs(at.x - own.x), std::abs(at.y - own.y));
        level = g_pDraw->ResolveMobilePlayerRenderLod(npc.m_nPoolIndex, distance, important);
    }

    bool IsReduced() const { return level > 0 && !important; }
};

void DrawNpcInfo(KNpc& npc, const Detail& detail) {
    const int index = npc.m_nPoolIndex;
    // The order matters: the overlay is only moved when no update is due, and if that call fails
    // it is painted in full after all.
    const bool onlyMoved = detail.IsReduced() && !g_pDraw->ShouldUpdateMobilePlayerOverlay(index, detail.level) &&
                           g_pDraw->UpdateNpcOtherPositionOnly(index);
    if (!onlyMoved) {
        npc.PaintBlood();
        npc.PaintOther();
    }
    if (IsSeen(npc) && IsOwnTarget(npc)) g_pDraw->ShowAttackMarker(index);
}

void DrawNpcBody(KNpc& npc, const Detail& detail) {
    const int index = npc.m_nPoolIndex;
    // Asked before IsSeen, so it also runs for hidden characters in a crowd.
    if (detail.inCrowd && g_pDraw->ShouldSkipMobilePlayerBodyForTextureCap(index, detail.important)) return;
    if (!IsSeen(npc)) return;
    // Falls back to a full Paint when there is no cached body to submit.
    const bool asLastTime = detail.IsReduced() && !g_pDraw->ShouldUpdateMobilePlayerBody(index, detail.level) &&
                            g_pDraw->SubmitCachedMobilePlayerBody(index);
    if (!asLastTime) npc.Paint();
}

void DrawNpc(KNpc& npc, int flags) {
    if (!l_window.Contains(npc.GetMpsPos())) {
        // Nothing more is drawn for a character out of view, so its marker and overlay must be
        // taken away here or they would stay on the screen.
        if (IsOwnTarget(npc)) g_pDraw->HideAttackMarker();
        g_pDraw->ClearOtherNode(npc.m_nPoolIndex);
        return;
    }
    npc.m_bOverheadCleared = false;
    const Detail detail(npc);
    // With both flags set, the info wins; with neither, nothing is painted. DrawObject differs:
    // without the info flag it draws the object itself.
    if (flags & kDrawInfo)
        DrawNpcInfo(npc, detail);
    else if (flags & kDrawBody)
        DrawNpcBody(npc, detail);
}

// --- Ground objects and missiles -------------------------------------------------------------------------------------

void DrawObject(KObj& object, int flags) {
    if (!l_window.Contains(object.GetMpsPos())) return g_pDraw->ClearObjNode(object.m_nIndex, ObjNodeEnd::OutOfView);
    object.m_bNodeCleared = false;
    if (flags & kDrawInfo)
        object.DrawInfo();
    else
        object.Draw();
}

void DrawMissle(KMissle& missle) {
    constexpr int kMargin = 128;  // its picture may reach into the view
    const ViewPoint seen = SubWorld.GetLocalPositionByMps(missle.GetMpsPos());
    const ScreenOffset shift = g_pDraw->GetMobileMissilePresentationScreenOffset(missle.m_nMissleId);
    // View y grows downwards, so a shift up is subtracted. Seen at (-130, 50) with a shift of 10
    // right and 20 up, the missile counts as (-120, 30), which the margin of 128 still admits when
    // the left edge is 0.
    if (!l_window.Contains(double{shift.right} + seen.x, seen.y - double{shift.up}, kMargin)) return;
    // This switch spares the own character's missiles; the flag tested next hides those as well.
    if (nIsHideMis && missle.m_nLauncher != OwnNpcIndex()) return;
    if (!OwnNpc() || !OwnNpc()->m_bHideMissiles) missle.Paint();
}

}  // namespace

void CoreDrawGameObj(SceneObjectKind kind, int index, int flags) {
    switch (kind) {
        case SceneObjectKind::Object:
            // A slot whose m_nIndex is 0 is passed over.
            if (IsObjectIndex(index) && Object_[index].m_nIndex) DrawObject(Object_[index], flags);
            break;
        case SceneObjectKind::Npc:
            if (KNpc* npc = FindNpc(index)) DrawNpc(*npc, flags);
            break;
        case SceneObjectKind::Missle:
            if (IsMissleIndex(index) && Missle[index].InUse()) DrawMissle(Missle[index]);
            break;
    }
}

void CoreDrawBlurLayer(int npc, int layer) {
    constexpr int kLayers = 7;
    // Valid layers are 0 to 6; other values are ignored.
    if (IsNpcIndex(npc) && layer >= 0 && layer < kLayers) g_pNpcPicture->DrawBlur(npc, layer);
}
