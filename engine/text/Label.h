#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

enum class Align : uint8_t { Left, Center, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

/// A text in UTF-8. Its content size is right immediately after a change; setting what it already has is free.
class Label : public Node {
public:
    /// `font` is a file, "" the default one, which also stands in for a missing file.
    static Label* create(std::string_view text = "", std::string_view font = "", float size = 20);
    Label();
    ~Label() override;
    bool init(std::string_view text, std::string_view font, float size);

    const std::string& text() const;
    void setText(std::string_view text);
    void setFont(std::string_view font, float size);
    /// Text wraps at the width, at blanks if it can; lines that do not fit the height are left out. 0 is free.
    void setBox(Size box);
    void setAlign(Align align, VerticalAlign vertical = VerticalAlign::Top);
    void setOutline(Color color, float width);  ///< does not count in the size
    int lineCount() const;

    /// For carets: the lower end of the gap before a character (counted in characters, not bytes), and the gap that lies
    /// nearest to a point. All in the label's space.
    Vec2 gapAt(int character) const;
    int gapNear(Vec2 point) const;
    float lineHeight() const;

    /// One function for the whole program may exchange font and text before layout; `text()` stays as it was set.
    using Filter = std::function<void(std::string& text, std::string& font)>;
    static void setFilter(Filter filter);
    static void applyFilter(std::string& text, std::string& font);
    void setFiltered();  ///< text and font have been through the filter already, as when a long text is cut in pieces

    Size contentSize() const override;
    void draw(Renderer&) override;
    std::string shownText() const override { return text(); }

private:
    struct Layout;
    template <class T, class V>
    void change(T& wish, const V& value);

    std::unique_ptr<Layout> m_layout;

    // Nothing calls these yet.
public:
    const std::string& font() const;
    float fontSize() const;
};

}  // namespace engine
