// How the place and its small map move each other.

#include "core/Wrapping.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/KScenePlaceMapC.h"
#include "scene/tree/Geometry.h"

#include <algorithm>
#include <utility>

void KScenePlaceC::MoveMinimapToFocus(bool reposition) {
    m_minimap->SetFocusPosition(Plus(m_focus, m_minimapOffset), reposition);
}

void KScenePlaceC::SetMapParam(unsigned shownElements, int width, int height) {
    m_minimap->SetShowElemsFlag(shownElements);
    if (shownElements) m_minimap->SetSize(width, height);
}

void KScenePlaceC::PaintMap(int x, int y) { m_minimap->PaintMap(x, y); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::optional<KSceneMapInfo> KScenePlaceC::GetMapInfo() const {
    if (!m_minimap->IsValid()) return {};
    const tagRECT map = m_minimap->WorldRect();
    const MapPoint focus = m_playerFocus.value_or(m_focus);
    const MapPoint offset = m_playerFocus ? Minus(m_focus, focus) : m_minimapOffset;

    KSceneMapInfo info{.focusX = focus.x, .focusY = focus.y, .offsetX = offset.x, .offsetY = offset.y};
    info.focusMinX = Wrap(map.left + 2 * m_view.toLeft);
    info.focusMinY = Wrap(map.top + 2 * m_view.toTop);
    info.focusMaxX = std::max(Wrap(map.right - 2 * m_view.toLeft), info.focusMinX);
    info.focusMaxY = std::max(Wrap(map.bottom - 2 * m_view.toTop), info.focusMinY);
    return info;
}

void KScenePlaceC::SetMapFocusPositionOffset(int x, int y) {
    if (m_playerFocus) return MoveFocus(Plus(*m_playerFocus, {x, y}), false);
    m_minimapOffset = {x, y};
    MoveMinimapToFocus(true);
}

void KScenePlaceC::FollowMapMove(bool follows) {
    if (follows == m_playerFocus.has_value()) return;
    if (follows) {
        m_playerFocus = m_focus;
        MoveFocus(Plus(m_focus, std::exchange(m_minimapOffset, {})), false);
    } else {
        m_minimapOffset = Minus(m_focus, *m_playerFocus);
        MoveFocus(*std::exchange(m_playerFocus, {}), false);
    }
}

void KScenePlaceC::DrawGreenLine(int x, int y) { m_minimap->DrawGreenLine(x, y); }
void KScenePlaceC::FindPos(int x, int y) { m_minimap->FindPos(x, y); }
void KScenePlaceC::DelGreenLine() { m_minimap->DelGreenLine(); }
