/*
 * Builds the foundry's light effect as one node that holds a sprite for each place of the page.
 * The picture is read once into a list of frames, and the sprites run the same list side by side.
 * A single timer on the parent node, not the animations, decides when the effect is over, removes
 * it and reports back.
 */
#include "ui/storage/FoundryEffect.h"

#include "engine/node/Action.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"

using namespace engine;

static constexpr Seconds kFrameTime{0.06f};

static std::vector<Vec2> PlacesOn(FoundryPage page) {
    switch (page) {
        case FoundryPage::Compound: return {{135, 210}, {72, 98}, {198, 98}};
        case FoundryPage::Distill: return {{80, 158}, {198, 158}};
        case FoundryPage::Forge: return {{130, 155}};
        case FoundryPage::Enchase: return {{78, 160}, {198, 158}};
        case FoundryPage::Atlas: break;
    }
    return {{132, 149}};
}

/// Each keeps its place in the sprite's area. Those that do not load are left out.
static std::vector<Frame> FramesOf(std::string_view path) {
    std::vector<Frame> frames;
    // The number of frames is known only after a lookup, so the loop starts with a count of one
    // and takes the real count from frame 0.
    for (int index = 0, count = 1; index < count; index++) {
        SPRFRAMSINFO info;
        Texture* const texture = _getinidata.findinidata_one(path, index, &info);
        if (index == 0) count = info.frame_count;
        if (!texture || !info.sprite_width || !info.sprite_height) continue;
        const Size area{float(info.sprite_width), float(info.sprite_height)};
        // Measures from the middle of the area to the middle of the frame, with y turned upward.
        // An area of 100 by 80 with a frame of 40 by 20 at (10, 5) gives x = 10 - 30 = -20 and y =
        // 30 - 5 = 25.
        const Vec2 offset{info.frame_offset_x + (info.frame_width - area.width) / 2,
                          (area.height - info.frame_height) / 2 - info.frame_offset_y};
        frames.push_back({texture, {}, area, offset});
    }
    return frames;
}

Node* CreateFoundryEffect(FoundryPage page, std::function<void()> onEnd) {
    const std::vector<Frame> frames =
        FramesOf(page == FoundryPage::Compound ? "\\ui\\spr\\uicomitemsheet\\effect.spr"
                                               : "\\ui\\spr\\uicomitemsheet\\effect2.spr");
    if (frames.empty()) return nullptr;
    Node* const effect = Node::create();
    for (const Vec2 place : PlacesOn(page)) {
        Sprite* const light = Sprite::create();
        light->setFrame(frames.front());
        light->setPosition(place);
        light->run(animate(frames, kFrameTime));
        effect->add(light);
    }
    // The time follows the frames that loaded: ten of them last 0.6 s. The node leaves before the
    // callback runs, because the foundry window does not finish a request while it still finds the
    // effect in its frame.
    effect->once("end", kFrameTime * frames.size(), [effect, onEnd = std::move(onEnd)] {
        effect->remove();
        onEnd();
    });
    return effect;
}
