/*
 * Tests the registration form without a dialog or network: the check of its fields, the JSON that
 * is sent, the reading of the answer and the choice of addresses that may get a password. Most
 * tests are tables, in which a row gives an input and the result that it must have.
 */
#include "startup/login/RegistrationForm.h"

#include <gtest/gtest.h>

// Only the first problem is told, account before password before email: "ab" with the password "1"
// and no email complains of the account. Accounts of 50 letters pass and 51 do not; passwords fail
// at 5 and at 37 characters.
TEST(RegistrationForm, SaysWhatIsWrongFirst) {
    const std::string longest(50, 'a');
    const struct {
        RegistrationForm form;
        const char* problem;  ///< begins with it
    } rows[] = {
        {{"abc", "123456", "a@b.c"}, ""},
        {{longest, "!~\"\\{}", "a@b.c.d"}, ""},
        {{"ab", "1", ""}, "Tài khoản phải"},
        {{longest + "a", "123456", "a@b.c"}, "Tài khoản phải"},
        {{"ab c", "1", ""}, "Tài khoản không"},
        {{"abấ", "123456", "a@b.c"}, "Tài khoản không"},
        {{"abc", "12345", ""}, "Mật khẩu phải"},
        {{"abc", std::string(37, '1'), "a@b.c"}, "Mật khẩu phải"},
        {{"abc", "12345\x7F", "a@b.c"}, "Mật khẩu không"},
        {{"abc", "123456", "a@b"}, "Email"},
    };
    for (const auto& r : rows) {
        const auto problem = r.form.validateFields();
        // An empty entry demands that there is no problem at all; a plain starts_with would accept
        // any text there.
        EXPECT_TRUE(*r.problem ? problem.starts_with(r.problem) : problem.empty()) << r.form.account << ": " << problem;
    }
    for (const char* text : {"", "@b.c", "a@", "a@.c", "a@b.", "ab.c", "a@b@c.d", "a.b@c"})
        EXPECT_FALSE(isValidEmail(text)) << text;
}

TEST(RegistrationForm, IsSentAsOneObject) {
    // Quotes and backslashes in a password have to be escaped, or they would end the JSON string
    // early.
    const RegistrationForm form{"abc", "1\"2\\3", "a@b.c", ""};
    EXPECT_EQ(form.ToJson(), R"({"account":"abc","password":"1\"2\\3","email":"a@b.c","phone":""})");
}

TEST(RegistrationForm, ReadsTheAnswer) {
    // Success has to be a real true: the text "true" does not count, nor does true inside an
    // array. A leading byte order mark is skipped. A body that is cut short gives nothing,
    // although its success came before the cut. The megabyte of brackets must not exhaust the
    // stack.
    const struct {
        std::string body;
        bool success;
        const char* message;
    } rows[] = {
        {R"({"success":true})", true, ""},
        {"\xEF\xBB\xBF"
         R"({"message":"được","success":true})",
         true, "được"},
        {R"({"success":false,"message":"no"})", false, "no"},
        {R"({"success":"true","message":5})", false, ""},
        {R"([true,"message"])", false, ""},
        {"", false, ""},
        {R"({"success":true,"message":"cut)", false, ""},
        {std::string(1 << 20, '['), false, ""},
    };
    for (const auto& r : rows) {
        const RegistrationAnswer answer(r.body);
        EXPECT_EQ(answer.success, r.success) << r.body.substr(0, 50);
        EXPECT_EQ(answer.message, r.message) << r.body.substr(0, 50);
    }
    std::string characters;  // of three bytes each
    for (int i = 0; i < 300; i++) characters += "ấ";
    // The 900 bytes are cut to 510, which is 170 whole characters of three bytes.
    EXPECT_EQ(RegistrationAnswer("{\"message\":\"" + characters + "\"}").message, characters.substr(0, 510));
}

// Plain http is allowed too; other schemes and an empty address are not.
TEST(RegistrationForm, APasswordGoesToWebAddressesOnly) {
    const struct {
        const char* address;
        bool may;
    } rows[] = {
        {"https://play.example.com/register", true},
        {"http://play.example.com/register", true},
        {"ftp://127.0.0.1/", false},
        {"", false},
    };
    for (const auto& r : rows) EXPECT_EQ(MayCarryPassword(r.address), r.may) << r.address;
}
