/*
 * Prepares system texts, names and chat lines as TCVN3 bytes and can wrap the first two in menu
 * items. TextBytesForBitmap converts from a given or detected encoding, while names are taken as
 * bytes that need only lose their tags and odd blanks. Both menu functions limit the length of
 * their input first, convert it and hand the bytes to CreateMenuText.
 */
#include "scene/text/ZqLegacyBitmapText.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"
#include "base/text/NameFold.h"
#include "base/text/RichTags.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/widget/Menu.h"
#include "scene/text/ZqLinuxBitmapFont.h"

using namespace ServerTextNormalize;

namespace ZqLegacyBitmapText {

std::string TextBytesForBitmap(std::string_view text, ZqSourceEncoding encoding) {
    text = WithoutBom(UpToZero(text));
    // Detection comes before the TCVN3 test, so that a text found to be TCVN3 is also returned
    // byte for byte, without a detour through UTF-8.
    if (encoding == ZqSourceEncoding::Auto) encoding = DetectAutoResourceEncoding(text);
    if (encoding == ZqSourceEncoding::Tcvn3) return std::string(text);
    const auto decoded = DecodeDisplayText(text, {encoding, ZqDecodeMode::Display});
    return decoded.validUtf8 ? ZqTextEncoding::Utf8ToTcvn3(decoded.text) : "";
}

// Four capitals share their byte with a control record. Chat lines are made canonical more than once, and the next time such a
// letter would take others along.
static std::string WithoutRecordBytes(std::string tcvn3) {
    // The two strings are matched by position, so they must list the same letters in the same
    // order, with one byte for each.
    static const std::string kCapitals = Tcvn3("ỤỪỬỮ"), kSmall = Tcvn3("ụừửữ");
    for (char& byte : tcvn3)
        if (const size_t letter = kCapitals.find(byte); letter != kCapitals.npos) byte = kSmall[letter];
    return tcvn3;
}

std::string CanonicalChatTcvn3(const EncodedText& text) {
    return WithoutRecordBytes(ToTcvn3RichText(text, ZqSourceEncoding::Tcvn3));
}

// An odd blank is only noted and written once another byte follows, so a run of them gives one
// blank and those at the ends give none. Plain blanks are copied as they come: "a\t\tb" becomes "a
// b", but "a  b" keeps both.
std::string CleanNameBytes(std::string_view tcvn3) {
    constexpr std::string_view kOddBlanks = "\t\x7F\xA0";
    std::string clean;
    bool blank = false;
    for (const char byte : UpToZero(tcvn3)) {
        if (kOddBlanks.find(byte) != kOddBlanks.npos) {
            blank = true;
            continue;
        }
        if (blank && !clean.empty()) clean += ' ';
        blank = false;
        clean += byte;
    }
    // Removes plain blanks at the end. If nothing else is left, npos + 1 is 0 and the name becomes
    // empty.
    clean.resize(clean.find_last_not_of(' ') + 1);
    return clean;
}

std::string NameBytesForBitmap(std::string_view name) { return CleanNameBytes(StripColorTags(UpToZero(name))); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static engine::MenuItem* CreateMenuText(std::string_view bytes, float size, engine::Color color, int tag,
                                        std::string_view key) {
    engine::Node* text = nullptr;
    if (!bytes.empty()) {
        text = ZqLinuxBitmapFont::CreateLegacyByteTextNode(bytes, int(size), color);
        if (!text) return nullptr;
    }
    auto* const item = engine::MenuItem::create(text, nullptr, nullptr, {});
    // An item without text still gets the line's height, so an empty text is not mistaken for the
    // null that a failed text node gives.
    if (!text) item->setContentSize({0, size});
    item->setNumber(tag);
    item->setName(key);
    return item;
}

engine::MenuItem* CreateSystemMenuText(std::string_view text, float size, engine::Color color, int tag,
                                       std::string_view key) {
    constexpr size_t kLongest = 512;  // bytes
    const std::string bytes = IsValidUtf8(text) ? TextBytesForBitmap(CutUtf8(text, kLongest), ZqSourceEncoding::Utf8)
                                                : TextBytesForBitmap(text.substr(0, kLongest), ZqSourceEncoding::Auto);
    return CreateMenuText(bytes, size, color, tag, key);
}

engine::MenuItem* CreateNameMenuText(std::string_view name, float size, engine::Color color, int tag,
                                     std::string_view key) {
    // Counted before the tags are stripped, so a tag such as "<c=Red>" uses up 7 of them.
    constexpr size_t kLongest = 64;  // bytes
    return CreateMenuText(NameBytesForBitmap(name.substr(0, kLongest)), size, color, tag, key);
}

}  // namespace ZqLegacyBitmapText
