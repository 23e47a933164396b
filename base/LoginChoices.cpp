#include "base/LoginChoices.h"

static std::string Inverted(std::string_view text) {
    std::string inverted(text);
    for (char& c : inverted) c = static_cast<char>(~c);
    return inverted;
}

void LoginChoices::SetAccountPassword(std::string_view account, std::string_view passwordDigits) {
    m_account = Inverted(account);
    m_password = Inverted(passwordDigits);
}
std::string LoginChoices::Account() const { return Inverted(m_account); }
std::string LoginChoices::PasswordDigits() const { return Inverted(m_password); }

void LoginChoices::WritePasswordDigits(std::span<uint8_t> field) const {
    for (size_t i = 0; i < field.size() && i < m_password.size(); i++) field[i] = static_cast<uint8_t>(~m_password[i]);
}
