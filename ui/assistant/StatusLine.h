#pragma once

#include "engine/node/Node.h"

#include <string>
#include <string_view>

/// Says on the panel whether the assistant runs, and what it is busy with, in the words of the layout's section "Status".
class StatusLine {
public:
    void Show(engine::Node& panel, bool running, std::string_view progress);  ///< the same again makes no new label

private:
    std::string m_strStatusText;
};
