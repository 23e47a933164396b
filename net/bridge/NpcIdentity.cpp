/*
 * Keeps camp, owner and title by server id in one cache for the process, whether or not the
 * character is in view.
 */
#include "net/bridge/NpcIdentity.h"

namespace ZqLinuxNpcIdentity {

void Cache::Set(uint32_t id, uint32_t Entry::*field, uint32_t value) {
    if (id == 0) return;
    // Only a value other than zero creates an entry; zero clears the field and drops the entry
    // once nothing else is known.
    if (value != 0) {
        m_entries[id].*field = value;
        return;
    }
    const auto found = m_entries.find(id);
    if (found == m_entries.end()) return;
    Entry& entry = found->second;
    entry.*field = 0;
    if (entry.camp == 0 && entry.owner == 0 && !entry.hasTitle) m_entries.erase(found);
}

void Cache::setCamp(uint32_t id, uint32_t camp) { Set(id, &Entry::camp, camp); }
void Cache::setOwner(uint32_t id, uint32_t owner) { Set(id, &Entry::owner, owner); }

void Cache::setTitle(uint32_t id, int32_t title) {
    if (id == 0) return;
    Entry& entry = m_entries[id];
    entry.title = title;
    // Marks even title 0 as known, so it keeps the entry alive.
    entry.hasTitle = true;
}

// The pointer holds until that entry is erased, which setting a camp or owner to 0 can do.
const Entry* Cache::find(uint32_t id) const {
    const auto found = m_entries.find(id);
    return found == m_entries.end() ? nullptr : &found->second;
}

void Cache::clear() {
    m_entries.clear();
    m_generation++;
}

Cache& State() {
    static Cache cache;
    return cache;
}

}  // namespace ZqLinuxNpcIdentity
