/*
 * Turns the game's bytes into UTF-8 for display, and typed text back into the game's bytes. The
 * display functions meet in translateWithEncoding, which returns plain ASCII untouched and lets
 * recognised UTF-8 override the encoding it was given. ClientEncoding reads _clientlanguage on
 * each call, so a change of language holds from the next text on.
 */
#include "base/text/Translate.h"

#include "base/common/KStrBase.h"
#include "base/text/ZqTextEncoding.h"

using namespace ServerTextNormalize;

int _clientlanguage = 1;

static ZqSourceEncoding ClientEncoding() {
    return _clientlanguage == 1 ? ZqSourceEncoding::Gbk : ZqSourceEncoding::Tcvn3;
}

std::string translate(std::string_view text) {
    std::string shown = translate2(text);
    // A zeroed record field passed whole has a size but no text, so its first byte is tested too;
    // otherwise it would come out as a lone blank.
    if (_clientlanguage != 1 && !text.empty() && text[0] != '\0') shown += ' ';
    return shown;
}

std::string translate2(std::string_view text) { return translateWithEncoding(text, ClientEncoding()); }

std::string translate3(std::string_view text) { return translate2(text); }

std::string translateWithEncoding(std::string_view text, ZqSourceEncoding encoding) {
    text = UpToZero(text);
    if (ZqTextEncoding::IsPlainAscii(text)) return std::string(text);
    if (IsUtf8Text(text)) encoding = ZqSourceEncoding::Utf8;
    return DecodeDisplayText(text, {encoding, ZqDecodeMode::Display, /*stripBom=*/true}).text;
}

std::string translateUTF8ToTCVN3(std::string_view utf8) {
    if (_clientlanguage == 1) return translateWithEncoding(utf8, ZqSourceEncoding::Gbk);
    return ZqTextEncoding::Utf8ToTcvn3(UpToZero(utf8)) + ' ';
}

bool SameName(std::string_view a, std::string_view b) {
    // For a name of blanks alone find_last_not_of gives npos, and npos + 1 wraps to 0: such a name
    // equals the empty one.
    return a.substr(0, a.find_last_not_of(' ') + 1) == b.substr(0, b.find_last_not_of(' ') + 1);
}

std::vector<std::string> split_str(std::string_view text, std::string_view delimiter) {
    std::vector<std::string> parts;
    size_t end;
    // An empty delimiter would be found at 0 for ever, so it yields the whole text as one part.
    while (!delimiter.empty() && (end = text.find(delimiter)) != text.npos) {
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(end + delimiter.size());
    }
    parts.emplace_back(text);
    return parts;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string translateChinaToUTF8(std::string_view gbk) { return translateWithEncoding(gbk, ZqSourceEncoding::Gbk); }
