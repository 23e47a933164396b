/*
 * Draws a marker that steps through the frames of a sprite file. The frame count taken at creation
 * decides the rest: at 0 the marker is a still picture, and calls to change its frame do nothing.
 * Placing the marker also drives the animation, so whoever moves it need not step it separately.
 * Before creation the other methods have no effect.
 */
#include "game/skills/TargetMarker.h"

#include "core/world/KSubWorld.h"
#include "scene/draw/Kgetinidata.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kSprite = "\\spr\\ui3\\world\\targetfoot.spr";

/// Those up to the first that is missing.
static int CountFrames() {
    SPRFRAMSINFO info;
    if (!_getinidata.findinidata_one(kSprite, 0, &info)) return 0;
    // Frame 0 has just been found, so counting starts at 1. If the header promises 16 frames but
    // frame 12 is missing, the result is 12.
    int frames = 1;
    while (frames < info.frame_count && _getinidata.findinidata_one(kSprite, frames)) frames++;
    return frames;
}

static Sprite* StillMarker() {
    constexpr float kWidth = 68;
    auto* const sprite = Sprite::create("ui/target.png");
    if (!sprite) return Sprite::create();
    // Brings a picture of any width to 68: one 136 wide is scaled by 0.5.
    sprite->setScale(kWidth / sprite->contentSize().width);
    sprite->setOpacity(185);
    return sprite;
}

void TargetMarker::createAttackTargetSprite(Node& worldRoot) {
    m_frames = CountFrames();
    m_changedAt = SubWorld.m_dwFrame;
    m_sprite = m_frames ? Sprite::create() : StillMarker();
    m_sprite->setVisible(false);
    applyAttackTargetSprFrame(0);
    worldRoot.add(m_sprite, 2, kTag);
}

void TargetMarker::setAttackSprVisible(bool visible) {
    if (!m_sprite) return;
    // Only the change from hidden to shown restarts at frame 0. Repeated calls with true leave the
    // animation running.
    if (visible && !m_sprite->isVisible()) {
        m_changedAt = SubWorld.m_dwFrame;
        applyAttackTargetSprFrame(0);
    }
    m_sprite->setVisible(visible);
}

void TargetMarker::setAttackSprPosition(Vec2 position) {
    if (m_sprite) m_sprite->setPosition(position);
    updateAttackTargetSprFrame();
}

void TargetMarker::updateAttackTargetSprFrame() {
    // The frame count is tested first because it is still 0 before creation, when m_sprite is
    // null. The last test allows one step per logic frame, however often the position is set.
    if (m_frames < 2 || !m_sprite->isVisible() || m_changedAt == SubWorld.m_dwFrame) return;
    m_changedAt = SubWorld.m_dwFrame;
    applyAttackTargetSprFrame(m_frame + 1);
}

bool TargetMarker::applyAttackTargetSprFrame(int frame) {
    if (!m_frames) return false;
    // In C++ the remainder of a negative number is negative, hence the second step. With 8 frames,
    // -1 becomes 7 and 8 becomes 0.
    frame = (frame % m_frames + m_frames) % m_frames;
    SPRFRAMSINFO info;
    Texture* const texture = _getinidata.findinidata_one(kSprite, frame, &info);
    if (!texture) return false;

    // The centre of the sprite lies on the node's position, however its frame was cut.
    const Size size = texture->size();
    const float fromLeft = static_cast<float>(info.centre_x - info.frame_offset_x) / size.width;
    const float fromTop = static_cast<float>(info.centre_y - info.frame_offset_y) / size.height;
    m_sprite->setTexture(texture);
    // The anchor counts from the bottom but the frame data from the top, so the height is turned
    // over. With centre_y 70, offset 40 and height 40, fromTop is 0.75 and the anchor 0.25.
    m_sprite->setAnchor({std::clamp(fromLeft, 0.f, 1.f), std::clamp(1 - fromTop, 0.f, 1.f)});
    m_frame = frame;
    return true;
}
