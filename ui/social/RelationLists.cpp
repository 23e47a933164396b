/*
 * Keeps each list twice: a vector in the order of arrival for display, and a map from name to
 * index for quick lookup. Every method that adds or removes must change both, and raises the
 * revision so that a viewer knows to redraw.
 */
#include "ui/social/RelationLists.h"

#include <utility>

// Cuts names to 63 bytes. Both storing and lookup go through it, so a longer name finds its entry
// again, and names alike in their first 63 bytes count as one.
static std::string Kept(std::string_view name) {
    constexpr size_t kLongestName = 63;
    return std::string(name.substr(0, kLongestName));
}

void RelationLists::Add(FriendListPage page, std::string_view name, int state) {
    constexpr size_t kMostNames = 2000;
    auto& [list, places] = m_pages[size_t(page)];
    if (const auto known = places.find(Kept(name)); known != places.end()) {
        // The comparison adds 1 only if the state differs from the former one, so a repeated
        // message causes no redraw.
        list.revision += std::exchange(list.entries[known->second].state, state) != state;
        return;
    }
    // A full list drops new names, while known ones were already updated above.
    if (list.entries.size() >= kMostNames) return;
    places.emplace(Kept(name), list.entries.size());
    list.entries.push_back({state, Kept(name)});
    list.revision++;
}

void RelationLists::AddFriend(std::string_view name) {
    // A friend already listed keeps his state; calling Add for him would overwrite a 0 with 1.
    if (!m_pages[size_t(FriendListPage::Friends)].places.contains(Kept(name))) Add(FriendListPage::Friends, name, 1);
}

void RelationLists::AddList(std::string_view list, std::string_view name, int state) {
    if (list == "Friend") Add(FriendListPage::Friends, name, state);
    if (list == "Enemy") Add(FriendListPage::Enemies, name, state);
    if (list == "BlackList") Add(FriendListPage::BlackList, name, state);
}

void RelationLists::EraseFriend(std::string_view name) {
    // Removes the name from all three lists, not just from the friends.
    for (auto& [list, places] : m_pages) {
        const auto found = places.extract(Kept(name));
        if (!found) continue;
        const size_t gone = found.mapped();
        list.entries.erase(list.entries.begin() + static_cast<std::ptrdiff_t>(gone));
        // Closes the gap in the indices. With A at 0, B at 1 and C at 2, erasing B moves C to 1
        // and leaves A.
        for (auto& [other, place] : places) place -= place > gone;
        list.revision++;
    }
}

void RelationLists::SyncState(std::string_view name, int state) {
    for (auto& [list, places] : m_pages)
        if (const auto found = places.find(Kept(name));
            found != places.end() && std::exchange(list.entries[found->second].state, state) != state)
            list.revision++;
}

void RelationLists::Clear() {
    for (auto& [list, places] : m_pages) {
        list.entries.clear();
        places.clear();
        list.revision++;
    }
}
