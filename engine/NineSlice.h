#pragma once

#include "engine/Node.h"
#include "engine/Texture.h"

#include <optional>
#include <string_view>

namespace engine {

/// A picture that keeps its corners at any size; below the size of its corners these shrink.
class NineSlice : public Node {
public:
    /// `middle` is the part that stretches, from the upper left corner; the middle third unless given.
    static NineSlice* create(Texture* texture, std::optional<Rect> middle = {});
    static NineSlice* create(std::string_view file, std::optional<Rect> middle = {});
    bool init(Texture* texture, std::optional<Rect> middle);

    void setTexture(Texture* texture, std::optional<Rect> middle = {});
    Texture* texture() const { return m_texture; }
    void draw(Renderer&) override;

private:
    Ref<Texture> m_texture;
    Rect m_middle;
};

}  // namespace engine
