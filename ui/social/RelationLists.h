#pragma once

#include "core/ports/FriendListPort.h"

#include <array>
#include <string>
#include <unordered_map>
#include <vector>

enum class FriendListPage { Friends, Enemies, BlackList };

struct RelationInfo {
    int state = 0;     ///< 0: not in the game
    std::string name;  ///< as it came

    bool operator==(const RelationInfo&) const = default;
};

/// The player's friends, enemies and black list as the server has told them, each in the order of arrival and with at most
/// 2,000 names.
class RelationLists : public FriendListPort {
public:
    struct List {
        std::vector<RelationInfo> entries;
        unsigned revision = 0;  ///< rises with every change: who shows the list looks at it once a frame
    };
    const List& operator[](FriendListPage page) const { return m_pages[size_t(page)].list; }

    void AddFriend(std::string_view name) override;
    void AddList(std::string_view list, std::string_view name, int state) override;
    void EraseFriend(std::string_view name) override;
    void SyncState(std::string_view name, int state) override;
    void Clear() override;

private:
    struct Page {
        List list;
        std::unordered_map<std::string, size_t> places;  ///< of each name among the entries
    };
    void Add(FriendListPage, std::string_view name, int state);

    std::array<Page, 3> m_pages;
};

inline RelationLists g_RelationLists;
