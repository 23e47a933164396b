#pragma once

#include "engine/io/Wipe.h"

#include <string>
#include <string_view>

/// What a player fills in to get an account. The texts have no blanks at their ends.
struct RegistrationForm {
    std::string account, password, email, phone;
    ~RegistrationForm() { engine::wipe(password); }

    std::string validateFields() const;  ///< what the player has to mend first; empty: nothing
    std::string ToJson() const;          ///< as the account service takes it; holds the password in the clear
};

bool isValidEmail(std::string_view text);

/// What the account service says. Whatever is not such an answer counts as a refusal without a message.
struct RegistrationAnswer {
    explicit RegistrationAnswer(std::string_view body);

    bool success = false;
    std::string message;  ///< UTF-8, cut to what a message box takes
};

/// The form holds a password in the clear. It goes to web addresses only, though also to a service that offers no encryption.
bool MayCarryPassword(std::string_view address);
