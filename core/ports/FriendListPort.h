#pragma once

#include <string_view>

/// The lists of friends, enemies and the ignored. The server fills them at login, before there is a game scene.
struct FriendListPort {
    virtual ~FriendListPort() = default;

    virtual void AddFriend(std::string_view /*name*/) {}
    virtual void EraseFriend(std::string_view /*name*/) {}  ///< from all three
    /// `list` is "Friend", "BlackList" or "Enemy". A name that is there takes the state.
    virtual void AddList(std::string_view /*list*/, std::string_view /*name*/, int /*state*/) {}
    virtual void SyncState(std::string_view /*name*/, int /*state*/) {}
    /// The player has left the game, or logs in again after a cut: the server tells all names anew.
    virtual void Clear() {}
};
extern FriendListPort* g_pFriendList;  ///< never null
