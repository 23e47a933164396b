#include "engine/widget/ListView.h"

#include "engine/draw/Renderer.h"
#include "engine/node/NineSlice.h"

#include <algorithm>
#include <deque>
#include <vector>

namespace engine {

/// The rows, under a node of their own. Its origin lies above them and moves with the inner node's upper edge, so a row keeps
/// its place when others come behind it or the first one goes.
class ListView::Rows : public Node {
public:
    struct Row {
        Node* node;
        float top, bottom;  // points below the origin, when placed
    };
    std::deque<Row> rows;
    float gap = 0, padding = 0;
    Align align = Align::Left;

    bool init(ListView& list) {
        m_list = &list;
        return true;
    }

    void insert(int index, Node* row) {
        m_next = std::clamp(index, 0, int(rows.size()));
        add(row);
        m_next = -1;
    }

    int indexOf(const Node* node) const {
        if (!rows.empty() && rows.back().node == node)
            return int(rows.size()) - 1;  // rows are often filled when appended
        const auto at = std::ranges::find(rows, node, &Row::node);
        return at == rows.end() ? -1 : int(at - rows.begin());
    }

    /// All rows from this one on have to be placed again.
    void spoil(int index) {
        m_placed = std::min(m_placed, index);
        m_isStale = true;
        placeChanged();
    }

    void layout() {
        if (!m_isStale) return;
        m_isStale = false;
        m_isAtWork = true;
        constexpr float kFar = 100'000;  // points: beyond that, floats get coarse
        if (!rows.empty() && rows.front().top > kFar) m_placed = 0;
        for (; m_placed < int(rows.size()); ++m_placed) place(m_placed);
        const float top = rows.empty() ? 0 : rows.front().top, height = rows.empty() ? 0 : rows.back().bottom - top;
        m_list->setInnerSize({0, height + 2 * padding});
        setPosition(0, parent()->contentSize().height - padding + top);
        m_isAtWork = false;
        m_isViewStale = true;
    }

    void placeChildren() override { layout(); }

    void childCame(Node* child) override {
        const int at = m_next < 0 ? int(rows.size()) : std::min(m_next, int(rows.size()));
        rows.insert(rows.begin() + at, {child, 0, 0});
        spoil(at);
    }

    void childMoved(Node* child) override {
        if (!m_isAtWork) spoil(indexOf(child));
    }

    void childLeft(Node* child) override {
        const int index = indexOf(child);
        rows.erase(rows.begin() + index);
        const bool othersStay = index == 0 && m_placed > 0;
        if (othersStay) --m_placed;
        spoil(othersStay ? m_placed : index);
    }

    /// Those in view, in drawing order.
    std::span<Node* const> shownChildren() override {
        layout();
        const float from = position().y + parent()->position().y - m_list->contentSize().height;
        const float to = from + m_list->contentSize().height;
        if (!m_isViewStale && from == m_from && to == m_to) return m_inView;
        m_isViewStale = false;
        m_from = from;
        m_to = to;
        m_inView.clear();
        const auto first = std::ranges::partition_point(rows, [from](const Row& row) { return row.bottom <= from; });
        for (auto row = first; row != rows.end() && row->top < to; ++row) m_inView.push_back(row->node);
        std::ranges::stable_sort(m_inView, {}, &Node::z);
        return m_inView;
    }

private:
    void place(int index) {
        constexpr float kShare[] = {0, 0.5f, 1};
        Row& row = rows[size_t(index)];
        const Rect bounds = row.node->bounds();
        const float free = m_list->contentSize().width - bounds.size.width;
        row.top = index == 0 ? 0 : rows[size_t(index) - 1].bottom + gap;
        row.bottom = row.top + bounds.size.height;
        const Vec2 corner{free * kShare[int(align)], -row.bottom};
        row.node->setPosition(row.node->position() + corner - bounds.origin);
    }

    ListView* m_list = nullptr;  // around it
    int m_next = -1;             // where the next child becomes a row; -1: at the end
    int m_placed = 0;            // so many rows from the first on have their place
    bool m_isStale = false, m_isAtWork = false, m_isViewStale = true;
    std::vector<Node*> m_inView;
    float m_from = 0, m_to = 0;  // what `m_inView` was made for, in points below the origin
};

ListView* ListView::create(Size size) { return make<ListView>(size); }
ListView::ListView() : m_rows(make<Rows>(*this)) { ScrollView::content()->add(m_rows); }
ListView::~ListView() = default;

bool ListView::init(Size size) { return ScrollView::init(size, Direction::Vertical); }

Node* ListView::content() { return m_rows; }
void ListView::layout() { m_rows->layout(); }

// --- Rows -------------------------------------------------------------------------------------------------------------

void ListView::append(Node* row) { add(row); }
void ListView::insert(int index, Node* row) { m_rows->insert(index, row); }
void ListView::clear() { removeChildren(); }

void ListView::removeRow(int index) {
    if (Node* const gone = row(index)) gone->remove();
}

Node* ListView::row(int index) const {
    if (index < 0 || index >= count()) return nullptr;
    m_rows->layout();
    return m_rows->rows[size_t(index)].node;
}

int ListView::indexOf(const Node* row) const { return m_rows->indexOf(row); }
int ListView::count() const { return int(m_rows->rows.size()); }

void ListView::show(int first, int last) {
    if (!row(first) || !row(last)) return;
    const float origin = inner()->position().y + m_rows->position().y;  // above the view's lower edge
    const float top = origin - m_rows->rows[size_t(first)].top, bottom = origin - m_rows->rows[size_t(last)].bottom;
    const float way = std::min(std::max(-bottom, 0.f), contentSize().height - top);
    inner()->setPosition(inner()->position() + Vec2{0, way});
    stop();
}

void ListView::setGap(float gap) {
    m_rows->gap = gap;
    m_rows->spoil(0);
}

void ListView::setPadding(float padding) {
    m_rows->padding = padding;
    m_rows->spoil(0);
}

void ListView::setRowAlign(Align align) {
    m_rows->align = align;
    m_rows->spoil(0);
}

void ListView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    m_rows->spoil(0);
}

// --- Looks ------------------------------------------------------------------------------------------------------------

void ListView::setBackground(Texture* texture, bool nineSlice) {
    m_background = texture;
    m_nineSlice = nineSlice;
}

void ListView::setBackground(Color color) { m_backgroundColor = color; }

void ListView::draw(Renderer& renderer) {
    ScrollView::draw(renderer);
    if (!m_background && !m_backgroundColor) return;
    const Rect place{{}, contentSize()};
    const Color color = m_backgroundColor.value_or(Color{});
    if (m_background && m_nineSlice)
        return renderer.quads(m_background, nineSliceQuads(*m_background, {}, place, color));
    const Quad whole{place, {{}, m_background ? m_background->size() : Size{}}, color};
    renderer.quads(m_background, {&whole, 1});
}

// --- Choosing a row -----------------------------------------------------------------------------------------------------

void ListView::watchBegan(const Touch& touch, Node* claimer) {
    ScrollView::watchBegan(touch, claimer);
    Node* row = claimer;
    while (row && row->parent() != m_rows) row = row->parent();
    const bool isOther = m_selecting && m_selecting != touch.id;
    if (isOther || !row || !row->takesTouches()) return;
    m_selecting = touch.id;
    m_selected = row;
    m_onSelect(*this, SelectEvent::Start, touch);
}

void ListView::watchEnded(const Touch& touch) {
    ScrollView::watchEnded(touch);
    if (m_selecting != touch.id) return;
    m_selecting.reset();
    m_onSelect(*this, SelectEvent::End, touch);
}

void ListView::onExit() {
    ScrollView::onExit();
    m_selecting.reset();
}

}  // namespace engine
