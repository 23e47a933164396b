#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

#include <functional>
#include <optional>

namespace engine {

/// A vertical scroll view of rows, the first on top. A row is any node, placed by its rectangle whatever its anchor. Rows out
/// of view are not visited at all. Rows are laid out when somebody asks for a place, jumps or draws.
class ListView : public ScrollView {
public:
    enum class SelectEvent : uint8_t {
        Start,  ///< a finger went down on a row that takes touches, or on a widget in it
        End,    ///< that finger is gone, in any case
    };

    static ListView* create(Size size);
    ListView();
    ~ListView() override;
    bool init(Size size);

    void append(Node* row);
    void insert(int index, Node* row);
    void removeRow(int index);
    void clear();
    Node* row(int index) const;  ///< null out of range
    int indexOf(const Node* row) const;
    int count() const;

    void setGap(float gap);
    void setPadding(float padding);  ///< above the first and below the last
    void setRowAlign(Align align);
    void setBackground(Texture* texture, bool nineSlice = true);
    void setBackground(Color color);  ///< tints the picture, or fills the list without one
    void layoutNow() { layout(); }
    /// Scrolls no further than it takes to see these rows or, when they are higher than the view, the first of them.
    void show(int first, int last);

    void onSelect(std::function<void(ListView&, SelectEvent, const Touch&)> fn) { m_onSelect = std::move(fn); }
    int selected() const { return indexOf(m_selected); }  ///< from `Start` on; -1 when there is none or it was removed
    /// In `End`: the finger moved the list, or stopped it. Ask before taking the touch for a tap.
    bool dragged() const { return isDragged(); }

    void setContentSize(Size size) override;
    void onExit() override;
    void draw(Renderer&) override;
    void watchBegan(const Touch&, Node* claimer) override;
    void watchEnded(const Touch&) override;

protected:
    Node* content() override;
    void layout() override;

private:
    class Rows;
    const Ref<Rows> m_rows;
    Callback<void(ListView&, SelectEvent, const Touch&)> m_onSelect;
    Weak<Node> m_selected;
    std::optional<int> m_selecting;  // the finger between `Start` and `End`
    Ref<Texture> m_background;
    std::optional<Color> m_backgroundColor;
    bool m_nineSlice = true;
};

}  // namespace engine
