#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace practice {

struct Player;

struct Character {
    std::string name;  ///< TCVN3, 6 to 16 bytes; no blanks, no control bytes and none of / < >
    uint8_t sex = 0;   ///< 0 male, 1 female
    uint8_t series = 0;
    uint16_t nativePlace = 0;
    std::shared_ptr<Player> player;  ///< what it is in the world; null until it first enters

    uint8_t Level() const;
    bool HasClient() const;  ///< it is in the world, and its client's connection is open
};

/// Who plays on the practice server, for as long as it runs. Any new name may log in and has then its account, so that nobody
/// needs to register first.
class Accounts {
public:
    static constexpr size_t kMostCharacters = 3;
    struct Account {
        std::string passwordDigits;  ///< upper-case MD5 digits, as clients send them
        std::vector<Character> characters;
    };

    static bool IsName(std::string_view account);  ///< one that the client's login takes

    /// Answers what is wrong, in words for the player, or "" when the account is there.
    std::string Register(const std::string& name, const std::string& password);
    /// Null for a wrong password: an account keeps its first one. Valid as long as this object.
    Account* LogIn(const std::string& name, const std::string& passwordDigits);

    // Names of characters are unique on the server. False: refused.
    bool Create(Account& account, const Character& character);
    static bool Delete(Account& account, std::string_view character);
    Character* Find(std::string_view character);  ///< valid until its account changes; null: there is none

private:
    std::map<std::string, Account> m_accounts;
};

}  // namespace practice
