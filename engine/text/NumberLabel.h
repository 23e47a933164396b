#pragma once

#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A text drawn from a bitmap font: a .fnt text file and the picture beside it.
class NumberLabel : public Node {
public:
    static NumberLabel* create(std::string_view text, std::string_view fontFile);  ///< null without the files
    NumberLabel();
    ~NumberLabel() override;
    bool init(std::string_view text, std::string_view fontFile);

    void setText(std::string_view text);
    const std::string& text() const { return m_text; }
    void draw(Renderer&) override;
    std::string shownText() const override { return m_text; }

private:
    struct BitmapFont;
    void layout(std::string_view text);

    std::shared_ptr<const BitmapFont> m_font;
    std::string m_text;
    std::vector<Quad> m_quads;
};

}  // namespace engine
