#include "engine/node/ProgressBar.h"

#include "engine/draw/Renderer.h"

#include <algorithm>

namespace engine {

ProgressBar* ProgressBar::create(Texture* texture) { return make<ProgressBar>(texture); }
ProgressBar* ProgressBar::create(std::string_view file) { return create(textures().load(file)); }

bool ProgressBar::init(Texture* texture) {
    setAnchor({0.5f, 0.5f});
    setTexture(texture);
    return texture;
}

void ProgressBar::setPercent(float percent) { m_percent = percent > 0 ? std::min(percent, 100.f) : 0; }

void ProgressBar::setTexture(Texture* texture) {
    if (!texture) return;
    if (!m_texture || contentSize() == m_texture->size()) setContentSize(texture->size());
    m_texture = texture;
}

void ProgressBar::draw(Renderer& renderer) {
    if (m_percent == 0) return;
    const float part = m_percent / 100;
    const Size size = contentSize(), picture = m_texture->size();
    const Quad left{{{}, {size.width * part, size.height}}, {{}, {picture.width * part, picture.height}}, {}};
    const Quad lower{{{}, {size.width, size.height * part}},
                     {{0, picture.height * (1 - part)}, {picture.width, picture.height * part}},
                     {}};
    renderer.quads(m_texture, {m_upward ? &lower : &left, 1});
}

}  // namespace engine
