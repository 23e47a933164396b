// Nothing calls these yet.

#include "scene/draw/KuiSkillSpecial.h"

#include "core/npc/KNpc.h"
#include "scene/draw/NodeDrawing.h"

KuiSkillSpecial* KuiSkillSpecial::create(std::string_view path, MapPoint point, int height, int npc) {
    return engine::make<KuiSkillSpecial>(path, point, height, npc);
}

bool KuiSkillSpecial::init(std::string_view path, MapPoint point, int height, int npc) {
    m_point = point;
    m_height = height;
    m_npc = npc;
    // No position yet: `onEnter` sets it.
    return KuiShowSprite::init(path, {}, {}, {});
}

void KuiSkillSpecial::RemoveAtEnd() {
    // Takes the place of the empty callback from `init`; the end of the animation then removes the
    // node.
    setcoloseButton([this](engine::Node*) { remove(); });
    setNotifyAtEnd(true);
}

void KuiSkillSpecial::onEnter() {
    KuiShowSprite::onEnter();
    // The place depends on the parent, so it can't be found before now. Without this call the
    // first frame would stand at the origin until the first step.
    OnStep();
}

/// A pixel before the character, so as to lie in front of it.
void KuiSkillSpecial::OnStep() {
    // Once the index is no longer valid, the effect stays where the character was last seen.
    if (IsNpcIndex(m_npc)) {
        m_point = Npc[m_npc].GetMpsPos();
        m_point.y++;
        m_height = Npc[m_npc].m_nHeight;
    }
    const auto [x, y] = NodeDrawing::PointIn(*this, m_point, m_height);
    setShowPosition(x, y);
}
