/*
 * Collects the textures of a named emoticon in init, which fails when none can be had, and lets
 * draw choose among them by the clock, so two with equally many frames move in step.
 */
#include "ui/chat/Emoticon.h"

#include "engine/app/Clock.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/InlinePicture.h"

using namespace engine;

Emoticon* Emoticon::create(std::string_view name, Motion motion) { return make<Emoticon>(name, motion); }

bool Emoticon::init(std::string_view name, Motion motion) {
    const std::string path = InlinePicture::EmoticonPath(name);
    SPRFRAMSINFO info;
    if (path.empty() || !_getinidata.findinidata_one(path, 0, &info)) return false;
    // A still one starts at the last index, so with 8 frames only number 7 is asked for. A frame
    // without a texture is skipped.
    for (int frame = motion == Motion::Still ? info.frame_count - 1 : 0; frame < info.frame_count; frame++)
        if (Texture* const texture = _getinidata.findinidata_one(path, frame)) m_frames.emplace_back(texture);
    if (m_frames.empty() || !Sprite::init(m_frames[0])) return false;
    setContentSize(contentSize());  // by hand, so that no frame moves the text around it
    setName("emoticon");
    return true;
}

void Emoticon::draw(Renderer& renderer) {
    constexpr std::chrono::milliseconds kTimeOfAFrame{100};
    if (m_frames.size() > 1) {
        // With 8 frames, 1250 ms gives tick 12 and so frame 4.
        const auto tick = size_t(engine::clock().frame().time_since_epoch() / kTimeOfAFrame);
        animateFrame({m_frames[tick % m_frames.size()], {}, {}, {}});
    }
    Sprite::draw(renderer);
}
