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
