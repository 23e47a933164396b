#pragma once

#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <vector>

namespace engine {

/// Thousands of quads in one node, such as a text of glyphs. With one texture the whole is one batch.
class Quads : public Node {
public:
    bool init() { return true; }

    void addQuad(Texture* texture, const Rect& part, const Rect& place, Color color = {}, int group = 0);
    void setTexture(Texture* texture);  ///< for all quads: the same picture in another resolution
    void clear();
    int count() const { return int(m_quads.size()); }
    void draw(Renderer&) override;

private:
    struct Run {  // neighbours with one texture
        Ref<Texture> texture;
        int count;
    };
    std::vector<Quad> m_quads;
    std::vector<int> m_groups;
    std::vector<Run> m_runs;

    // Nothing calls these yet.
public:
    static Quads* create();
    void setGroupColor(int group, Color color);  ///< without building anew; the quads' own alpha stays
};

}  // namespace engine
