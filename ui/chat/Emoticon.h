#pragma once

#include "engine/node/Sprite.h"

#include <string_view>
#include <vector>

/// An emoticon within a text. One that moves has no action: it takes its frame from the clock when it is drawn, so the
/// thousands that lie out of view cost nothing.
class Emoticon : public engine::Sprite {
public:
    enum class Motion { Still, Animated };  ///< a still one shows its last frame

    static Emoticon* create(std::string_view name, Motion);  ///< by what stands in "(:12)"; null when there is none
    bool init(std::string_view name, Motion);

    void draw(engine::Renderer&) override;

private:
    std::vector<engine::Ref<engine::Texture>> m_frames;
};
