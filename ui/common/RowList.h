#pragma once

#include "engine/node/Callback.h"
#include "engine/widget/ListView.h"

#include <functional>

/// A scrolling list that tells a tap from a scroll, and remembers a chosen row. A button in a row hears of its touch,
/// and so does the list.
class RowList : public engine::ListView {
public:
    /// The point is in the row's own space.
    using RowCallback = std::function<void(int row, engine::Vec2 point)>;

    static RowList* create(engine::Size size, float gap = 0);
    bool init(engine::Size size, float gap);

    /// An empty row as wide as the list, to be filled by the caller.
    engine::Node* AddRow(float height);

    void OnPress(RowCallback callback) { m_onPress = std::move(callback); }  ///< a finger goes down on a row that rests
    void OnTap(RowCallback callback) { m_onTap = std::move(callback); }  ///< and lifts there without having scrolled

    /// From now on a tap chooses its row, and the chosen row lies on this colour.
    void MarkChosen(engine::Color color);
    void Choose(int row);                             ///< -1: none
    int Chosen() const { return indexOf(m_chosen); }  ///< -1: none, or it was removed

private:
    void Touched(SelectEvent, const engine::Touch&);

    engine::Callback<void(int, engine::Vec2)> m_onPress, m_onTap;
    engine::Weak<engine::Node> m_chosen;
    engine::Ref<engine::Node> m_mark;
};

/// Shows, beside a list or any other vertical scroll view, which part of it one sees; nothing while all of it fits. It stands on
/// its lower left corner and follows the view by itself.
class ScrollIndicator : public engine::Node {
public:
    static ScrollIndicator* create(engine::ScrollView& view, engine::Size size, engine::Color track = {46, 38, 13},
                                   engine::Color thumb = {217, 173, 64});
    bool init(engine::ScrollView& view, engine::Size size, engine::Color track, engine::Color thumb);

    engine::Rect Thumb() const;  ///< in its own space; of no size while all fits
    void draw(engine::Renderer&) override;

private:
    engine::Weak<engine::ScrollView> m_view;
    engine::Color m_track, m_thumb;
};
