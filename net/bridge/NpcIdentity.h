#pragma once

#include <cstdint>
#include <map>

/// What the server tells of characters apart from the characters themselves, before or after they come into view.
namespace ZqLinuxNpcIdentity {

struct Entry {
    uint32_t camp = 0;   ///< battle side; 0 none
    uint32_t owner = 0;  ///< server id of the character that owns this one; 0 none
    int32_t title = 0;
    bool hasTitle = false;
};

/// By server id. A character of whom nothing is known any more has no entry; id 0 never has one.
class Cache {
public:
    void setCamp(uint32_t id, uint32_t camp);
    void setOwner(uint32_t id, uint32_t owner);
    void setTitle(uint32_t id, int32_t title);

    const Entry* find(uint32_t id) const;
    void remove(uint32_t id) { m_entries.erase(id); }
    void clear();

    uint32_t generation() const { return m_generation; }  ///< rises with each `clear`

private:
    void Set(uint32_t id, uint32_t Entry::*field, uint32_t value);

    std::map<uint32_t, Entry> m_entries;
    uint32_t m_generation = 0;
};

Cache& State();  ///< that of the process

}  // namespace ZqLinuxNpcIdentity
