#include "sample/server/Accounts.h"

#include "base/common/KStrBase.h"
#include "sample/server/game/Being.h"

#include <algorithm>

namespace practice {

uint8_t Character::Level() const { return player ? player->level : 1; }
bool Character::HasClient() const { return player && player->link; }

/// The client's login takes no longer names and passwords, and no other signs in names.
constexpr size_t kLongestLogin = 32;

static bool IsLetterOrDigit(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
}

bool Accounts::IsName(std::string_view account) {
    return !account.empty() && account.size() <= kLongestLogin && std::ranges::all_of(account, IsLetterOrDigit);
}

std::string Accounts::Register(const std::string& name, const std::string& password) {
    if (!IsName(name)) return "Tên tài khoản chỉ gồm chữ cái không dấu và chữ số, nhiều nhất 32 ký tự.";
    if (password.empty() || password.size() > kLongestLogin) return "Mật khẩu dài nhiều nhất 32 ký tự.";
    if (!m_accounts.try_emplace(name, Account{QVT_StringToMD5String(password), {}}).second)
        return "Tài khoản này đã có người dùng.";
    return "";
}

Accounts::Account* Accounts::LogIn(const std::string& name, const std::string& passwordDigits) {
    Account& account = m_accounts.try_emplace(name, Account{passwordDigits, {}}).first->second;
    return account.passwordDigits == passwordDigits ? &account : nullptr;
}

Character* Accounts::Find(std::string_view character) {
    for (auto& [name, account] : m_accounts)
        for (Character& own : account.characters)
            if (own.name == character) return &own;
    return nullptr;
}

static bool IsOfCharacterName(char c) {
    const auto byte = static_cast<uint8_t>(c);
    return byte > 0x80 || (byte > ' ' && byte < 0x7F && c != '/' && c != '<' && c != '>');
}

bool Accounts::Create(Account& account, const Character& character) {
    constexpr int kSeries = 5;
    const size_t length = character.name.size();
    if (account.characters.size() >= kMostCharacters || length < 6 || length > 16) return false;
    if (!std::ranges::all_of(character.name, IsOfCharacterName)) return false;
    if (character.sex > 1 || character.series >= kSeries || Find(character.name)) return false;
    account.characters.push_back(character);
    return true;
}

bool Accounts::Delete(Account& account, std::string_view character) {
    return std::erase_if(account.characters, [&](const Character& own) { return own.name == character; }) > 0;
}

}  // namespace practice
