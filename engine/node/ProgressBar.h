#pragma once

#include "engine/draw/Texture.h"
#include "engine/node/Node.h"

#include <string_view>

namespace engine {

/// Shows the left part of a picture, or its lower part.
class ProgressBar : public Node {
public:
    static ProgressBar* create(Texture* texture);
    static ProgressBar* create(std::string_view file);
    bool init(Texture* texture);

    void setPercent(float percent);  ///< cut to 0..100
    float percent() const { return m_percent; }
    void setTexture(Texture* texture);  ///< keeps a size that is not the old picture's
    void draw(Renderer&) override;

private:
    Ref<Texture> m_texture;
    float m_percent = 0;
    bool m_upward = false;

    // Nothing calls these yet.
public:
    void setUpward(bool upward) { m_upward = upward; }
};

}  // namespace engine
