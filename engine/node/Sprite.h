#pragma once

#include "engine/draw/Program.h"
#include "engine/draw/Texture.h"
#include "engine/node/Node.h"

#include <memory>
#include <string_view>

namespace engine {

/// Shows a texture, a part of one, a frame, or nothing: then it holds its place and its children.
class Sprite : public Node {
public:
    static Sprite* create();
    static Sprite* create(Texture* texture);  ///< null without a texture
    static Sprite* create(Texture* texture, const Rect& part);
    static Sprite* create(std::string_view file);  ///< null when the picture is missing
    bool init();
    bool init(Texture* texture);

    /// These give the sprite the size of what they show; `setContentSize` afterwards stretches the picture. A null texture
    /// changes nothing, an empty frame shows nothing.
    void setTexture(Texture* texture);
    void setTexture(Texture* texture, const Rect& part);
    void setFrame(const Frame& frame);
    void animateFrame(const Frame& frame);  ///< as `setFrame`, but a size set by hand stays
    Texture* texture() const { return m_frame.texture; }
    const Frame& frame() const { return m_frame; }

    void setProgram(Program* program);
    void setUniform(std::string_view name, const Uniform& value);

    void setContentSize(Size size) override;
    void draw(Renderer&) override;

private:
    Frame m_frame;
    Ref<Program> m_program;
    std::unique_ptr<Uniforms> m_uniforms;
    bool m_sizeByHand = false, m_flipX = false, m_flipY = false;

    // Nothing calls these yet.
public:
    void setFlipped(bool x, bool y);
};

}  // namespace engine
