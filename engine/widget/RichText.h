#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

#include <span>
#include <string_view>
#include <vector>

namespace engine {

/// Elements in rows, left-aligned, standing on the row's lower edge. With a wrap width an element that does not fit the rest
/// of the row begins the next one.
class RichText : public Widget {
public:
    static RichText* create(float wrapWidth = 0);  ///< 0 never wraps
    bool init(float wrapWidth);

    void addText(std::string_view text, std::string_view font, float size, Color color);  ///< breaks at blanks
    void addPicture(Texture* texture, Size size = {});
    void addPicture(std::span<const Frame> frames, Seconds timeOfAFrame, Size size = {});  ///< runs for ever
    void addNode(Node* node);
    void newLine();
    void removeElement(int index);
    void clear();

    void setRowGap(float gap);
    void setIndent(float indent);  ///< of every row but the first
    void layoutNow();
    int rowCount() const;

    /// One element and the nodes that show it: a wrapped text has one a piece.
    struct Element {
        enum class Kind : uint8_t { Text, Picture, Node, NewLine } kind;
        std::vector<Ref<engine::Node>> nodes;
        std::string text, font;
        float fontSize = 0;
        Color color;
    };
    const std::vector<Element>& elements() const;

    Size contentSize() const override;  ///< what was laid out, the last row at y 0
    void draw(Renderer&) override;
    std::string shownText() const override;

private:
    struct Rows;
    Element& append(Element::Kind kind);
    void needLayout();
    void layoutIfNeeded() const;
    void placeChildren() override { layoutIfNeeded(); }
    void flowText(Element& element, Rows& rows);

    std::vector<Element> m_elements;
    float m_wrapWidth = 0, m_rowGap = 0, m_indent = 0;
    int m_rows = 0;
    Size m_laidOut;
    bool m_layoutNeeded = false;

    // Nothing calls these yet.
public:
    void setWrapWidth(float width);
};

}  // namespace engine
