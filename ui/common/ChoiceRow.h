#pragma once

#include "ui/common/Tabs.h"

#include <optional>
#include <span>
#include <string_view>

/// Picture buttons that each stand for a value. The chosen one is marked by its second frame. A member of the dialog that
/// holds the buttons.
class ChoiceRow {
public:
    struct Choice {
        std::string_view spritePath;
        int value;
    };

    /// The buttons in the same order, for the caller to place; null where the sprite is missing.
    std::vector<engine::MenuItem*> Make(std::span<const Choice>);
    void OnChoose(std::function<void(int value)>);  ///< after each tap

    void Choose(int value);  ///< does not call back; a value that is not offered marks nothing
    std::optional<int> Chosen() const;

private:
    Tabs m_marks;
    std::vector<int> m_values;
};
