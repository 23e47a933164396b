/*
 * Keeps picture buttons and their values in step: `Make` adds a mark and a value at the same
 * index, and the other methods translate between the two.
 */
#include "ui/common/ChoiceRow.h"

#include "ui/common/Buttons.h"

#include <algorithm>

std::vector<engine::MenuItem*> ChoiceRow::Make(std::span<const Choice> choices) {
    std::vector<engine::MenuItem*> buttons;
    for (const auto& [spritePath, value] : choices) {
        // A missing button is added as well, or the later marks would no longer match their
        // values.
        m_marks.Add(buttons.emplace_back(WindowButton(spritePath, {})));
        m_values.push_back(value);
    }
    return buttons;
}

void ChoiceRow::OnChoose(std::function<void(int)> callback) {
    // The callback holds `this`, so the row must not move or die while its buttons can be tapped.
    m_marks.OnChoose([this, callback = std::move(callback)](int index) { callback(m_values[index]); });
}

void ChoiceRow::Choose(int value) {
    const auto found = std::ranges::find(m_values, value);
    m_marks.Choose(found == m_values.end() ? -1 : found - m_values.begin());
}

std::optional<int> ChoiceRow::Chosen() const {
    if (m_marks.Chosen() < 0) return {};
    return m_values[m_marks.Chosen()];
}
