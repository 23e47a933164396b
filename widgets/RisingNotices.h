#pragma once

#include "engine/node/Node.h"

#include <string_view>
#include <vector>

/// Up to five short texts that rise from the upper middle of an area of the screen and fade, the newest lowest.
class RisingNotices {
public:
    static constexpr std::string_view kName = "notice";  ///< of each one's node

    void Add(engine::Node& parent, std::string_view text, const engine::Rect& area);  ///< TCVN3 with colour tags
    void Move(engine::Seconds dt, const engine::Rect& area);

private:
    struct Notice {
        engine::Ref<engine::Node> node;
        engine::Seconds age{};
    };
    void RemoveOldest();

    std::vector<Notice> m_shown;  // oldest first
};
