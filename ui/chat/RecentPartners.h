#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

/// The last players to whom the player has whispered, as their names were typed; the oldest first.
class RecentPartners {
public:
    static constexpr size_t kMost = 10;

    /// -1: not among them.
    int SlotOf(std::string_view name) const {
        const auto found = std::ranges::find(m_names, name);
        return found == m_names.end() ? -1 : int(found - m_names.begin());
    }

    void Add(std::string_view name) {
        if (m_names.size() == kMost) m_names.erase(m_names.begin());
        m_names.emplace_back(name);
    }

private:
    std::vector<std::string> m_names;
};
