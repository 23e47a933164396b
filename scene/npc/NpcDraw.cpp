// One character in one display frame.

#include "base/DisplaySettings.h"
#include "core/DisplayOptions.h"
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/SoundPort.h"
#include "core/world/KSubWorld.h"
#include "scene/draw/BodyCache.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/OverheadNode.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/PlayerLod.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "scene/npc/KNpcRes.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

namespace {

// Heights in pixels.
constexpr int kSaddle = 38;
constexpr int kRiderLift = 28, kSitterDrop = 20, kBadge = 20;
constexpr int kSign = 45, kRaisedSign = 65;

/// The images of one body; its room is kept for the next.
std::vector<KRUImage> l_images;

/// A far player, or one of many: only the body is drawn.
bool IsReduced(const KNpc& npc) {
    if (!npc.IsPlayerKind()) return false;
    const KNpc* own = OwnNpc();
    const int index = npc.m_nPoolIndex;
    // The player's own character, the selected one and the one it attacks count as near and are
    // never reduced.
    const bool near = &npc == own || index == ClientPlayer().m_nSelectedNpc || (own && index == own->m_nAttackTarget);
    // For a near character, or while there is no own one, both points are the same and the
    // distance is 0.
    const MapPoint at = npc.GetMpsPos(), from = own && !near ? own->GetMpsPos() : at;
    // The larger of the two axis distances, not the straight line: 30 across and 40 down count as
    // 40.
    const int distance = std::max(std::abs(at.x - from.x), std::abs(at.y - from.y));
    return g_pWorldView->lod().ResolveMobilePlayerRenderLod(index, distance, near) > 0 && !near;
}

}  // namespace

// The frames are set first, because the order of the parts depends on the direction and frame they
// yield. Sprites, effects and sound advance even for a reduced figure or one without an order;
// only the drawing is left out.
void KNpcRes::Draw(const KNpc& npc, int dir, int frames, int frame) {
    if (dir < 0 || frames < 0 || frame < 0 || !m_kind || !g_pWorldView) return;
    const bool reduced = IsReduced(npc);
    const float shown =
        g_pWorldView->represent().GetMobileNpcPresentationFrame(npc.m_nPoolIndex, m_action, frames, frame);
    // The sprites follow the presentation frame, which may lie between two logic frames, while the
    // sound below keeps to the logic frame itself.
    const Pose pose = frames > 0 ? ShowFrame(dir, frames, shown) : StepFrames(dir);
    StepEffects();
    SoundAction(frames, frame);

    const PartOrder* order = m_kind->GetnSort(m_action, pose.direction, pose.frame);
    if (!order) return;
    // Must be set before DrawBody and PartImages, which both walk through it.
    m_order = order;
    if (!reduced) DrawEffectsBehind(npc);
    DrawBody(npc);
    if (!reduced) DrawEffectsInFront(npc);

    if (!reduced && !_hideBlur && m_blur && m_trail.NowGetBlur())
        m_trail.TakeCopy(npc.m_nPoolIndex, m_point, PartImages());
}

// --- Frames and sound ---

/// Each sprite spreads its own frames over those of the doing.
KNpcRes::Pose KNpcRes::ShowFrame(int dir, int frames, float frame) {
    const auto show = [&](NpcSprite& sprite) {
        const int directions = std::min(sprite.TotalDirs(), kDirections), each = sprite.TotalFrames() / directions;
        // Rounds to the nearest direction of the sprite. With 64 directions and a sprite of 8, dir
        // 62 gives (62 + 4) / 8 = 8, which wraps to 0.
        const int direction = (WrapDir(dir) + kDirections / 2 / directions) / (kDirections / directions) % directions;
        // With 10 frames for each direction and a doing of 20, frame 7 shows step 3. The limit
        // keeps a late frame on the last step instead of letting it run into the next direction.
        const auto step = static_cast<int>(std::min(double{frame} * each / frames, each - 1.0));
        // The frames of one direction lie together, one direction after the other.
        sprite.SetCurFrame(direction * each + step);
        return Pose{direction, sprite.CurrentFrame()};
    };
    for (auto& layer : m_parts)
        for (NpcSprite& part : layer)
            if (part.Plays()) show(part);
    // The shadow is set last and its pose orders the parts, so parts of different lengths do not
    // disturb the order.
    return show(m_shadow);
}

// Used when the doing has no length. Here the last part that steps gives the pose, not the shadow;
// if none does, it stays at direction 0 and frame 0.
KNpcRes::Pose KNpcRes::StepFrames(int dir) {
    const auto step = [dir](NpcSprite& sprite) {
        return sprite.Plays() && sprite.SetCurDir64(dir) && sprite.GetNextFrame();
    };
    step(m_shadow);
    Pose pose;
    for (auto& layer : m_parts)
        for (NpcSprite& part : layer)
            if (step(part)) pose = {part.CurrentDir(), part.CurrentFrame()};
    return pose;
}

/// Once in the first quarter of each round.
void KNpcRes::SoundAction(int frames, int frame) {
    // A new action may sound at once, even if the old one has just done so.
    if (std::exchange(m_soundAction, m_action) != m_action) m_soundPlayed = false;
    // With fewer than four frames a quarter would be 0 frames, so such an action is silent.
    if (frames < 4) return;
    const bool due = frame < frames / 4;
    // The flag takes the value of `due` in each call: it blocks repeats inside the first quarter
    // and is cleared after it. With 20 frames, the first call within 0 to 4 plays the sound, and
    // frames 5 to 19 make it ready for the next round.
    if (std::exchange(m_soundPlayed, due) || !due) return;
    m_sound = m_kind->GetActionSoundName(m_action);
    if (!m_sound.empty()) g_pSound->PlayFileSound(m_sound);
}

// --- Images ---

KRUImage KNpcRes::ImageOf(const NpcSprite& sprite, int height) const {
    return {.name = sprite.Name(), .frame = sprite.CurrentFrame(), .point = m_point, .height = height};
}

void KNpcRes::DrawEffect(const KNpc& npc, const NpcSprite& sprite, int height) const {
    if (sprite.Plays()) getIniDataForGame(ImageOf(sprite, height), {.npc = npc.m_nPoolIndex});
}

int KNpcRes::BodyEffectHeight() const { return WrapAdd(m_height, m_riding ? kSaddle : 0); }

// Posture counts only without an action icon and with nIsShowSamePlayer off. A rider with a guild
// line then gets 70 + 28 + 28 = 126 above the character's own height.
int KNpcRes::HeadEffectHeight(const KNpc& npc) const {
    constexpr int kOverHead = 70, kGuildLine = 28;
    int height = kOverHead;
    if (!npc.m_bActionIcon && !nIsShowSamePlayer) {
        if (m_doing == NpcAction::Sit) height -= kSitterDrop;
        if (m_riding) height += kRiderLift;
    }
    if (!npc.m_szTongDisplay.empty() && !npc.m_bTongLift) height += kGuildLine;
    if (npc.m_bActionIcon && nIsShowSamePlayer) height += kBadge;
    if (npc.m_bGameMaster) height += kBadge;
    return WrapAdd(m_height, height);
}

// An action icon replaces the correction for posture: a rider has 32 + 28 = 60 without it and 32 +
// 24 = 56 with it.
int KNpcRes::HeadTitleHeight(const KNpc& npc) const {
    constexpr int kOverHead = 32, kActionIcon = 24, kGuildLine = 20;
    int height = kOverHead;
    if (npc.m_bActionIcon) {
        height += kActionIcon;
    } else {
        if (m_doing == NpcAction::Sit) height -= kSitterDrop;
        if (m_riding) height += kRiderLift;
    }
    if (!npc.m_szTongDisplay.empty() && !npc.m_bTongLift) height += kGuildLine;
    if (npc.m_bGameMaster) height += kBadge;
    return WrapAdd(m_height, height);
}

void KNpcRes::DrawEffectsBehind(const KNpc& npc) {
    for (const KStateSpr& state : StatesAt(StatePlace::Head))
        if (state.id != 0) DrawEffect(npc, state.sprite, HeadEffectHeight(npc));
    // The current frame decides between this pass and the one in front, so an effect can circle
    // the body. With firstBehind 4 and endBehind 8, frames 4 to 7 are drawn here and the others
    // there; with both 0 it stays in front.
    for (const KStateSpr& state : StatesAt(StatePlace::Body))
        if (state.IsBehind()) DrawEffect(npc, state.sprite, BodyEffectHeight());
    if (const KStateSpr& title = TitleAt(StatePlace::Body); nIsShowTitle && title.IsBehind())
        DrawEffect(npc, title.sprite, BodyEffectHeight());
    // Height 0 instead of m_height keeps these on the ground when the character is raised.
    for (const KStateSpr& state : StatesAt(StatePlace::Foot)) DrawEffect(npc, state.sprite, 0);
    if (nIsShowTitle) DrawEffect(npc, TitleAt(StatePlace::Foot).sprite, 0);
    DrawEffect(npc, m_special, BodyEffectHeight());
}

// Collects the shadow first, then the parts in the order of m_order, each with its effect layer
// directly after it, and hands them over as one body.
void KNpcRes::DrawBody(const KNpc& npc) const {
    l_images.clear();
    if (nIsShowShadow) l_images.push_back(ImageOf(m_shadow, m_height));
    for (const int part : *m_order) {
        if (!IsPart(part)) continue;
        for (const auto& layer : m_parts)
            if (layer[part].Plays()) l_images.push_back(ImageOf(layer[part], m_height));
    }
    g_pWorldView->bodies().DrawCachedMobileNpcBody(npc.m_nPoolIndex, l_images, npc.m_nStateGraphic);
}

void KNpcRes::DrawEffectsInFront(const KNpc& npc) {
    for (const KStateSpr& state : StatesAt(StatePlace::Body))
        if (!state.IsBehind()) DrawEffect(npc, state.sprite, BodyEffectHeight());
    if (const KStateSpr& title = TitleAt(StatePlace::Body); nIsShowTitle && !title.IsBehind())
        DrawEffect(npc, title.sprite, BodyEffectHeight());
    if (nIsShowTitle) DrawEffect(npc, TitleAt(StatePlace::Head).sprite, HeadTitleHeight(npc));
    if (!m_framed.Plays()) return;
    // This one does not follow the character: point and height come from the sprite itself, as
    // SetFrameSpr stored them. Only the saddle is added.
    KRUImage framed = ImageOf(m_framed, WrapAdd(m_framed.CentreY(), m_riding ? kSaddle : 0));
    framed.point = {m_framed.X(), m_framed.Y()};
    getIniDataForGame(framed, {.npc = npc.m_nPoolIndex});
}

/// Without shadow and effect layer.
std::span<const KRUImage> KNpcRes::PartImages() const {
    // Reuses the list of DrawBody, which is done with it by then. The returned span is good only
    // until the list is filled again.
    l_images.clear();
    for (const int part : *m_order)
        if (IsPart(part)) l_images.push_back(ImageOf(m_parts[0][part], m_height));
    return l_images;
}

/// Above all lines over the head.
void KNpcRes::DrawMenuState(const KNpc& npc, int height) {
    constexpr int kAboveLines = 2;
    // StepEffects leaves the sign out, so it moves on only here.
    m_menuSign.GetNextFrame(true);
    if (!m_menuSign.Plays()) return;
    // A raised icon together with the lift gives 65 + 20 = 85.
    height = WrapAdd(height, (npc.m_bIconRaised ? kRaisedSign : kSign) + (npc.m_bTongLift ? kBadge : 0));
    if (const OverheadNode* const lines = g_pWorldView->overheads().Find(npc.m_nPoolIndex)) {
        // How far the image reaches below its point, so that its lower edge and not its point is
        // put above the lines.
        const float belowItsPoint = -ccgetTxtData(ImageOf(m_menuSign, height)).lowerLeft.y;
        const int rise = static_cast<int>(lines->LinesTop() + belowItsPoint) + kAboveLines;
        // The lines can only push the sign up; low ones leave it at its usual height.
        height = std::max(height, KSubWorld::HeightThatRises(rise));
    }
    DrawEffect(npc, m_menuSign, height);
}
