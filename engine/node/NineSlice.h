#pragma once

#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <array>
#include <optional>
#include <string_view>

namespace engine {

/// The nine pieces of a picture that fill `place` and keep the corners: what every stretching background draws.
/// `middle` is the part that stretches, from the upper left corner; the middle third unless given.
std::array<Quad, 9> nineSliceQuads(const Texture& texture, const std::optional<Rect>& middle, const Rect& place,
                                   Color color = {});

/// A picture that keeps its corners at any size; below the size of its corners these shrink.
class NineSlice : public Node {
public:
    static NineSlice* create(Texture* texture, std::optional<Rect> middle = {});
    static NineSlice* create(std::string_view file, std::optional<Rect> middle = {});
    bool init(Texture* texture, std::optional<Rect> middle);

    void setTexture(Texture* texture, std::optional<Rect> middle = {});  ///< keeps a size that is not the old picture's
    Texture* texture() const { return m_texture; }
    void draw(Renderer&) override;

private:
    Ref<Texture> m_texture;
    std::optional<Rect> m_middle;
};

}  // namespace engine
