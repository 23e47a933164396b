#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <string>
#include <vector>

struct AutoChoices {
    std::vector<std::string> texts;
    int current = -1;
    float width = 0;
    std::string emptyText;  ///< in place of no texts
};

/// A list beside the control that asks for it, on the window's content; it closes and tells the row that is tapped. While one
/// is open the call only closes it.
void ZqRuAutoShowPicker(engine::Node& content, const engine::Node& source, const AutoChoices&,
                        const std::function<void(int)>& onChoice);
