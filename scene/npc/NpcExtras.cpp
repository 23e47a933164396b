// Nothing calls these yet.

#include "core/npc/Directions.h"
#include "scene/npc/KNpcRes.h"

void KNpcRes::SetLook(PartGroup group, int style) {
    if (style < 0 || !m_kind) return;
    if (group == PartGroup::Weapon) SetPartInfo(0, group, style);
    for (int layer = 0; layer < kPartLayers; layer++) LoadGroup(layer, group, style);
}

void KNpcRes::DrawBorder() const {
    if (m_order) getIniDataForGame(PartImages());
}

int KNpcRes::GetNormalNpcStandDir(int frame) const {
    constexpr int kUsualFrames = 16;
    if (!m_kind) return 0;
    const SpriteEntry& standing = m_kind->GetSprite(kOrdinaryPart, static_cast<int>(NpcAction::Stand), 0, 0);
    // An empty name in the kind's standing sprite means there is none, so 16 frames are assumed.
    const int frames = standing.name.empty() ? kUsualFrames : standing.frames;
    // Of 16 frames, frame 20 wraps to 4 and gives a quarter of kDirections. The product is 64 bits
    // wide so that it cannot overflow.
    return frames < 1 ? 0 : static_cast<int>(int64_t{frame % frames} * kDirections / frames);
}
