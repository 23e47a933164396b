/*
 * Plays a sprite inside a frame box that is as large as the sprite's full area. `init` loads the
 * first frame, starts the animation and builds the box; each `draw` then asks the frame clock
 * whether a step is due, and if so loads the frame, places it, and tells the subclass and perhaps
 * the owner. `m_frameBox` is null when the first load failed, so whatever needs the box checks it
 * first.
 */
#include "scene/draw/KuiShowSprite.h"

#include "base/common/KStrBase.h"
#include "base/common/KTimer.h"
#include "scene/draw/FramePlacement.h"

#include <utility>

using engine::Vec2;

KuiShowSprite* KuiShowSprite::create(std::string_view path, float x, float y, Callback callback,
                                     const ShowSpriteOptions& options) {
    return engine::make<KuiShowSprite>(path, Vec2{x, y}, std::move(callback), options);
}

bool KuiShowSprite::init(std::string_view path, Vec2 position, Callback callback, const ShowSpriteOptions& options) {
    if (!Layer::init()) return false;
    m_options = options;
    m_callback = std::move(callback);
    // In lower case, because `upSpriteData` compares paths to tell whether the sprite changes.
    m_path = g_StrLower(std::string(path));
    setUpdating(options.ownClock);
    if (options.touchTest || options.claimTouch) setTouch(engine::TouchMode::OneByOne);

    SPRFRAMSINFO info;
    auto* texture = LoadFrame(0, info);
    // Still a success: the node exists but stays empty, as the box is made nowhere else.
    if (!texture) return true;
    StartAnimation(info);
    // After `StartAnimation`, which sets the sprite's own count and would overwrite this one.
    if (options.frameCount != 0) m_frameCount = options.frameCount;
    // Needed before `ShowFirst`, since `FramePosition` measures from the top of this area.
    m_showSize = {float(info.sprite_width), float(info.sprite_height)};
    m_frameBox = engine::Node::create();
    m_frameBox->setContentSize(m_showSize);
    m_frameBox->setPosition(position);
    add(m_frameBox);
    ShowFirst(texture, info);
    return true;
}

void KuiShowSprite::StartAnimation(const SPRFRAMSINFO& info) {
    m_frameCount = info.frame_count;
    m_interval = info.interval;
    // The clock is brought up to date first, so that the first frame's time is counted from now
    // and not from an older reading.
    IR_UpdateTime();
    m_lastStep = IR_GetCurrentTime();
}

void KuiShowSprite::upSpriteData(std::string_view path) {
    // Even for the same path, which thus starts over without being loaded again.
    m_frame = 0;
    auto lower = g_StrLower(std::string(path));
    if (lower == m_path) return;
    m_path = std::move(lower);
    SPRFRAMSINFO info;
    auto* texture = LoadFrame(0, info);
    if (!texture) return;
    StartAnimation(info);
    // One that moves takes over with its first step, so that the last frame of the old one is seen.
    if (m_frameBox && (m_frameCount <= 1 || m_interval == 0)) ShowFirst(texture, info);
}

void KuiShowSprite::setShowPosition(float x, float y) {
    if (m_frameBox) m_frameBox->setPosition(x, y);
}

void KuiShowSprite::update(engine::Seconds) { IR_UpdateTime(); }

void KuiShowSprite::draw(engine::Renderer&) {
    if (!m_frameBox) return;
    const int shown = m_frame;
    IR_NextFrame(m_frame, m_frameCount, m_interval, m_lastStep);
    // Between steps the picture stays as it is, and neither hook nor owner is called.
    if (m_frame == shown) return;

    SPRFRAMSINFO info;
    // If the frame can't be loaded the previous picture stays, but the step still counts for the
    // hook and the end.
    if (auto* texture = LoadFrame(m_frame, info)) ShowPicture(texture, FramePosition(info));
    OnStep();
    // The flag is cleared before the call, so the owner hears of one end only. The call comes last
    // because the owner may remove this node in it, as `RemoveAtEnd` does. A still picture has no
    // steps and never gets here.
    if (m_frame == m_frameCount - 1 && std::exchange(m_notifyAtEnd, false)) m_callback(nullptr);
}

engine::Texture* KuiShowSprite::LoadFrame(int frame, SPRFRAMSINFO& info) const {
    // Set anew for each load, because `findinidata_one` switches `glow` off once it has a texture.
    info.glow = m_options.glow;
    info.keep_colours = m_options.keepColours;
    return _getinidata.findinidata_one(m_path, frame, &info);
}

/// A still picture stands on the corner, wherever its sprite has it.
void KuiShowSprite::ShowFirst(engine::Texture* texture, const SPRFRAMSINFO& info) {
    ShowPicture(texture, m_frameCount <= 1 ? Vec2{} : FramePosition(info));
}

void KuiShowSprite::ShowPicture(engine::Texture* texture, Vec2 position) {
    if (!m_picture) {
        m_picture = engine::Sprite::create();
        // Anchored at its lower left corner, which is the point that `FramePosition` works out.
        m_picture->setAnchor({0, 0});
        m_frameBox->add(m_picture);
    }
    m_picture->setTexture(texture);
    m_picture->setPosition(position);
}

/// In the frame box. Sprites count from their upper left corner, y down.
Vec2 KuiShowSprite::FramePosition(const SPRFRAMSINFO& info) const {
    Vec2 corner;
    if (m_options.subtractCentre) corner -= CentreOf(info);
    if (!m_options.leaveOutOffset) corner = corner + Vec2{float(info.frame_offset_x), float(info.frame_offset_y)};
    // Turns y round: in an area 100 wide and 200 high, a frame 50 high with offset (30, 20) has
    // its lower left corner at (30, 200 - 20 - 50) = (30, 130). Centred, that becomes (-20, 30).
    const Vec2 place{corner.x, m_showSize.height - corner.y - info.frame_height};
    return m_options.centred ? place - Vec2{m_showSize.width / 2, m_showSize.height / 2} : place;
}

bool KuiShowSprite::touchBegan(const engine::Touch& touch) {
    if (m_options.touchTest && m_picture) {
        // As large as the sprite's full area, not the current frame, and in the box's coordinates
        // like the touch point.
        const engine::Rect area{m_picture->position(), m_showSize};
        if (area.contains(m_frameBox->toLocal(touch.point))) m_callback(m_frameBox);
    }
    // Whether the picture was hit makes no difference: with `touchTest` alone the touch goes on to
    // others.
    return m_options.claimTouch;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KuiShowSprite::setShowTga(int tag) {
    if (m_frameBox) m_frameBox->setTag(tag);
}

int KuiShowSprite::getShowTga() const { return m_frameBox ? m_frameBox->tag() : -1; }

void KuiShowSprite::setShowVisible(bool visible) {
    if (m_picture) m_picture->setVisible(visible);
}

void KuiShowSprite::removeShowSprite() {
    // Before `remove`, after which this node may no longer exist.
    m_callback(nullptr);
    remove();
}
