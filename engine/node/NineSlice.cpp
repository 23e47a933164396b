#include "engine/node/NineSlice.h"

namespace engine {

namespace {

/// The four cuts along one side of `length`, with these corners at its ends.
std::array<float, 4> cuts(float start, float length, float first, float last) {
    const float corners = first + last, shrink = corners > length ? length / corners : 1;
    return {start, start + first * shrink, start + length - last * shrink, start + length};
}

}  // namespace

std::array<Quad, 9> nineSliceQuads(const Texture& texture, const std::optional<Rect>& middle, const Rect& place,
                                   Color color) {
    const Size size = texture.size();
    const Rect inner = middle.value_or(Rect{{size.width / 3, size.height / 3}, size * (1.f / 3)});
    // Texture rows count from the top, places from the bottom.
    const float left = inner.left(), right = size.width - inner.right();
    const float upper = inner.origin.y, lower = size.height - inner.origin.y - inner.size.height;
    const auto x = cuts(place.left(), place.size.width, left, right);
    const auto y = cuts(place.bottom(), place.size.height, lower, upper);
    const float u[] = {0, left, size.width - right, size.width};
    const float v[] = {size.height, size.height - lower, upper, 0};

    std::array<Quad, 9> quads;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            quads[row * 3 + column] = {{{x[column], y[row]}, {x[column + 1] - x[column], y[row + 1] - y[row]}},
                                       {{u[column], v[row + 1]}, {u[column + 1] - u[column], v[row] - v[row + 1]}},
                                       color};
    return quads;
}

NineSlice* NineSlice::create(Texture* texture, std::optional<Rect> middle) { return make<NineSlice>(texture, middle); }
NineSlice* NineSlice::create(std::string_view file, std::optional<Rect> middle) {
    return create(textures().load(file), middle);
}

bool NineSlice::init(Texture* texture, std::optional<Rect> middle) {
    setAnchor({0.5f, 0.5f});
    setTexture(texture, middle);
    return texture;
}

void NineSlice::setTexture(Texture* texture, std::optional<Rect> middle) {
    if (!texture) return;
    if (!m_texture || contentSize() == m_texture->size()) setContentSize(texture->size());
    m_texture = texture;
    m_middle = middle;
}

void NineSlice::draw(Renderer& renderer) {
    renderer.quads(m_texture, nineSliceQuads(*m_texture, m_middle, {{}, contentSize()}));
}

}  // namespace engine
