#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// What the player has chosen on the way into the game. Account and password digits are kept inverted, so that they do not stand
/// readable in memory.
class LoginChoices {
public:
    std::string serverTitle;
    int region = 0;            ///< counted from 1; below 1 none is chosen
    int server = 0;            ///< counted from 0 over all servers of the region
    int map = 0;               ///< the server entry's map value
    uint16_t gatewayPort = 0;  ///< of the login gateway at g_selectedServerIp
    std::string role;          ///< TCVN3

    void SetAccountPassword(std::string_view account, std::string_view passwordDigits);
    void ClearAccountPassword() { SetAccountPassword({}, {}); }
    std::string Account() const;
    std::string PasswordDigits() const;                        ///< the QVT_StringToMD5String of the typed one
    void WritePasswordDigits(std::span<uint8_t> field) const;  ///< as many as fit, without leaving a copy behind

private:
    std::string m_account, m_password;
};
inline LoginChoices m_ClientChoices;  ///< main thread
