#include "startup/login/RegistrationForm.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"

#include <algorithm>
#include <rapidjson/document.h>
#include <rapidjson/writer.h>

// --- What is sent ---------------------------------------------------------------------------------------------------------

static bool IsPlain(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return c >= 0x21 && c <= 0x7E; });
}

static bool HasLength(std::string_view text, size_t shortest, size_t longest) {
    return text.size() >= shortest && text.size() <= longest;
}

std::string RegistrationForm::validateFields() const {
    if (!HasLength(account, 3, 50)) return "Tài khoản phải có từ 3 đến 50 ký tự.";
    if (!IsPlain(account)) return "Tài khoản không được có khoảng trắng hoặc ký tự tiếng Việt.";
    if (!HasLength(password, 6, 36)) return "Mật khẩu phải có từ 6 đến 36 ký tự.";
    if (!IsPlain(password)) return "Mật khẩu không được có khoảng trắng hoặc ký tự tiếng Việt.";
    if (!isValidEmail(email)) return "Email không hợp lệ.";
    return "";
}

bool isValidEmail(std::string_view text) {
    const size_t at = text.find('@');
    if (at == 0 || at == text.npos || text.find('@', at + 1) != text.npos) return false;
    const auto host = text.substr(at + 1);
    const size_t dot = host.find('.');
    return dot != 0 && dot != host.npos && dot + 1 < host.size();
}

namespace {
/// Writes straight into the text that is sent, whose memory never moves: no copy of the password stays behind.
struct JsonText {
    using Ch = char;
    std::string text;

    void Put(char c) { text += c; }
    void Flush() {}
};
}  // namespace

std::string RegistrationForm::ToJson() const {
    constexpr size_t kLongestEscape = 6, kNames = 64;  // "\u001F"; the keys with their signs
    JsonText out;
    out.text.reserve((account.size() + password.size() + email.size() + phone.size()) * kLongestEscape + kNames);
    rapidjson::Writer json(out);
    json.StartObject();
    for (const auto& [key, value] :
         {std::pair{"account", &account}, {"password", &password}, {"email", &email}, {"phone", &phone}}) {
        json.Key(key);
        json.String(value->data(), value->size());
    }
    json.EndObject();
    return std::move(out.text);
}

// --- What comes back ------------------------------------------------------------------------------------------------------

RegistrationAnswer::RegistrationAnswer(std::string_view body) {
    constexpr size_t kLongestMessage = 512;
    body = WithoutBom(body);
    rapidjson::Document json;
    json.Parse<rapidjson::kParseIterativeFlag>(body.data(), body.size());  // however deep it is nested
    if (json.HasParseError() || !json.IsObject()) return;
    if (const auto found = json.FindMember("success"); found != json.MemberEnd()) success = found->value.IsTrue();
    if (const auto found = json.FindMember("message"); found != json.MemberEnd() && found->value.IsString())
        message = CutUtf8({found->value.GetString(), found->value.GetStringLength()}, kLongestMessage);
}

// --- The way there --------------------------------------------------------------------------------------------------------

bool MayCarryPassword(std::string_view address) {
    return address.starts_with("https://") || address.starts_with("http://");
}
