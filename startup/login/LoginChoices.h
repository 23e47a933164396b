#pragma once

#include "startup/login/LoginRecords.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What the login scenes know of the login under way. Main thread.

/// What the player has chosen so far. Account and password digits are kept inverted, so that they do not stand readable in
/// memory.
class LoginChoices {
public:
    std::string serverTitle;
    int region = 0;  ///< counted from 1; below 1 none is chosen
    int server = 0;  ///< counted from 0 over all servers of the region
    int map = 0;     ///< the server entry's map value
    std::string role;

    void SetAccountPassword(std::string_view account, std::string_view passwordDigits);
    void ClearAccountPassword() { SetAccountPassword({}, {}); }
    std::string Account() const;
    std::string PasswordDigits() const;

private:
    std::string m_account, m_password;
};
inline LoginChoices m_ClientChoices;

inline std::vector<RoleListEntry> m_RoleList;  ///< the account's characters, at most three
inline int32_t m_LeftTime = 0;                 ///< what the account has left, from the login answer

/// Closes both sessions and forgets what waits in them. Fine without a network client.
void LeaveServers();
