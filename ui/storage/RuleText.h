#pragma once

#include "engine/widget/ScrollView.h"

#include <string>
#include <string_view>

/// The rule of a foundry page in the game's own glyphs. It scrolls only while its text is too long.
class RuleText : public engine::ScrollView {
public:
    static RuleText* create(engine::Size size) { return engine::make<RuleText>(size, Direction::Vertical); }

    void setFoundryDescription(std::string_view tcvn3);

    /// Lines of at most so many bytes, broken at blanks where they have any.
    static std::string Wrapped(std::string_view text, size_t columns);
};
