// Nothing calls these yet.

#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The lines of a step script, with those of its function "main" made so that each can run on its own: the branches of an "if"
/// that spans lines move behind the end of "main" and are reached by jumps to labels.
struct StepScriptText {
    explicit StepScriptText(std::string_view source);

    std::string Joined() const;
    size_t FindLabel(std::string_view label) const;  ///< the line behind it, or the number of lines

    std::vector<std::string> lines;
    size_t mainBegin = 0, mainEnd = 0;  ///< the lines of "main"; both 0 when its marks are missing
};
