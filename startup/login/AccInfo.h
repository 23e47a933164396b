#pragma once

#include <string>
#include <string_view>

/// "accinfo.ini" in the root folder: what is remembered of a player's last login, for the next start. Who is playing now stands
/// in `m_ClientChoices`. Each call reads the whole file and leaves what others keep there as it is. A file that cannot be read is
/// not written; the login goes on without remembering. Only the account and its password are read here: server, map and role are
/// written because they belong to the file's format.
namespace AccInfo {

struct Login {
    std::string account;
    std::string password;
};
Login Read();

/// The password is stored encrypted, with a key in a file of its own that only this user can read.
void RememberAccount(std::string_view account, std::string_view password, int map);
void RememberServer(int region, int server, std::string_view address);
void RememberRole(int slot, std::string_view role);

}  // namespace AccInfo
