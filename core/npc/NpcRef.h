#pragma once

#include <cstdint>

/// A character that is kept over frames. Pool indexes go to the next one: this is nobody once the record is free or another's.
/// It is written and read as an index.
class NpcRef {
public:
    NpcRef() = default;
    NpcRef(int index);  ///< whoever is there now

    int Index() const;  ///< 0: nobody, or gone
    operator int() const { return Index(); }

private:
    int m_index = 0;
    uint32_t m_serverId = 0;
};
