/*
 * Collects quads and hands them to the renderer in runs of neighbours with the same texture. The
 * counts of the runs add up to the number of quads, and draw relies on that when it cuts the list
 * into one call for each run.
 */
#include "engine/draw/Quads.h"

namespace engine {

void Quads::addQuad(Texture* texture, const Rect& part, const Rect& place, Color color, int group) {
    if (!texture) return;
    m_quads.push_back({place, part, color});
    m_groups.push_back(group);
    // Textures A, B, A make three runs, as only the last run can grow.
    if (m_runs.empty() || m_runs.back().texture != texture) m_runs.push_back({texture, 0});
    ++m_runs.back().count;
}

void Quads::setTexture(Texture* texture) {
    if (!texture || m_runs.empty() || m_runs.front().texture == texture) return;
    const Size from = m_runs.front().texture->size(), to = texture->size();
    // Parts are measured in pixels of the texture: going from 100 to 200 wide gives x = 2, and a
    // part at 10 moves to 20.
    const float x = to.width / from.width, y = to.height / from.height;
    for (auto& [place, part, color] : m_quads)
        part = {{part.origin.x * x, part.origin.y * y}, {part.size.width * x, part.size.height * y}};
    m_runs = {{texture, count()}};
}

void Quads::clear() {
    m_quads.clear();
    m_groups.clear();
    m_runs.clear();
}

void Quads::draw(Renderer& renderer) {
    std::span<const Quad> rest = m_quads;
    for (const Run& run : m_runs) {
        renderer.quads(run.texture, rest.first(run.count));
        rest = rest.subspan(run.count);
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Quads* Quads::create() { return make<Quads>(); }

void Quads::setGroupColor(int group, Color color) {
    for (size_t i = 0; i < m_quads.size(); ++i)
        if (m_groups[i] == group) m_quads[i].color = {color.r, color.g, color.b, m_quads[i].color.a};
}

}  // namespace engine
