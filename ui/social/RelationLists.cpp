#include "ui/social/RelationLists.h"

#include <algorithm>
#include <utility>

static std::string_view Kept(std::string_view name) {
    constexpr size_t kLongestName = 63;
    return name.substr(0, kLongestName);
}

static auto Find(RelationLists::List& list, std::string_view name) {
    return std::ranges::find(list.entries, Kept(name), &RelationInfo::name);
}

void RelationLists::Add(FriendListPage page, std::string_view name, int state) {
    List& list = m_lists[size_t(page)];
    if (Find(list, name) != list.entries.end()) return;
    list.entries.push_back({state, std::string(Kept(name))});
    list.revision++;
}

void RelationLists::AddFriend(std::string_view name) { Add(FriendListPage::Friends, name, 1); }

void RelationLists::AddList(std::string_view list, std::string_view name, int state) {
    if (list == "Friend") Add(FriendListPage::Friends, name, state);
    if (list == "Enemy") Add(FriendListPage::Enemies, name, state);
    if (list == "BlackList") Add(FriendListPage::BlackList, name, state);
}

void RelationLists::EraseFriend(std::string_view name) {
    for (List& list : m_lists)
        if (std::erase_if(list.entries, [name](const RelationInfo& entry) { return entry.name == Kept(name); }))
            list.revision++;
}

void RelationLists::SyncState(std::string_view name, int state) {
    for (List& list : m_lists)
        if (const auto entry = Find(list, name);
            entry != list.entries.end() && std::exchange(entry->state, state) != state)
            list.revision++;
}

void RelationLists::Clear() {
    for (List& list : m_lists) {
        list.entries.clear();
        list.revision++;
    }
}
