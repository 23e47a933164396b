// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "ui/assistant/unopened/EarlierState.h"

#include <cstdint>
#include <deque>

class KItem;
class KObj;

namespace earlier {

enum class KeepReason {
    None = 0,
    NoEquipment = 1,
    Special = 2,
    Purple = 4,
    Ring = 7,
    Jewel = 8,
    Mask = 9,
    Mount = 10,
    RedList = 11,
    Price = 12,
    Level = 13,
    AttributeRule = 14,
    RareAttribute = 15,
    SkillAttribute = 16,
};
KeepReason KeepTheItem(const State&, const KItem&, bool selling);

/// The name is compared in lower case, the entries as they stand.
bool IsInList(const LegacyLists::Names& list, std::string_view name);

/// Picks up what the settings want, and throws away again the equipment that no rule keeps.
class Loot {
public:
    explicit Loot(State& state) : m_state(state) {}

    void VLCollect();

private:
    struct Handled {
        int itemId;
        uint32_t objectId;
    };

    void SearchObj(int radius);
    bool CheckObj(const KObj&) const;
    bool IsWantedItem(const KObj&) const;
    void Remember(const KObj&);
    bool FilterItems() const;

    State& m_state;
    bool m_filters = false;
    int m_calls = 0, m_tries = 0;
    int m_sortedCount = 0;          ///< of the items, at the last tidying
    std::deque<Handled> m_handled;  ///< the oldest first: what was thrown away is not taken again
    EveryNth m_tidies{15};
};

}  // namespace earlier
