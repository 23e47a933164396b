#pragma once

#include <chrono>

namespace practice {

/// The points of a player's way at which the practice server can be told to do something else.
enum class Step {
    Register,    ///< the account service takes a new account
    Gateway,     ///< the login gateway takes the connection and greets
    Login,       ///< it answers account and password,
    RoleList,    ///< and tells the characters
    CreateRole,  ///< a new character is taken
    DeleteRole,
    EnterGame,   ///< the gateway names the game server
    GameServer,  ///< which takes the connection and greets
};

enum class Conduct {
    Serve,
    Refuse,  ///< says no; where no answer can say so, hangs up
    StaySilent,
    Delay,  ///< answers late
    HangUp,
};
constexpr std::chrono::milliseconds kDelay{2000};

}  // namespace practice
