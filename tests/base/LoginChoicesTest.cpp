/*
 * Stores an account with its password digits, reads both back and checks that clearing empties
 * them together.
 */
#include "base/LoginChoices.h"

#include <gtest/gtest.h>

TEST(LoginChoices, AccountAndPasswordComeBack) {
    LoginChoices choices;
    choices.SetAccountPassword("thanhphong", "5EBE");
    EXPECT_EQ(choices.Account(), "thanhphong");
    EXPECT_EQ(choices.PasswordDigits(), "5EBE");
    choices.ClearAccountPassword();
    EXPECT_EQ(choices.Account() + choices.PasswordDigits(), "");
}
