/*
 * Turns markup into a byte string in which tags are short records, converts it back, and measures
 * and filters it. To encode, TagAt recognises a tag and RecordOf writes its bytes; on the way back
 * ControlLength tells records from text. The data of a record can hold any byte, so the filters
 * and measures advance by whole items through EncodedItemLength, which asks for a record first and
 * a character second. The filters rebuild a text from the items they keep.
 */
#include "base/text/EncodedText.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"

#include <optional>
#include <utf8proc.h>
#include <utility>

static uint16_t Word(std::string_view text, size_t at) {
    // Little-endian: the bytes 34 12 give 0x1234. Without the casts a byte of 0x80 or more could
    // be sign-extended over the other half.
    return static_cast<uint8_t>(text[at]) | static_cast<uint8_t>(text[at + 1]) << 8;
}

static std::string Record(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

EncodedText::EncodedText(std::string_view buffer) : m_bytes(buffer.substr(0, EncodedTextLength(buffer))) {}

EncodedText EncodedText::First(size_t mostBytes) const {
    size_t length = 0;
    while (length < m_bytes.size()) {
        // The next item is measured before it is accepted: with 3 bytes allowed, "ab" and a colour
        // record behind it give "ab".
        const size_t next = length + EncodedItemLength(m_bytes, length);
        if (next > mostBytes) break;
        length = next;
    }
    return EncodedText(bytes().substr(0, length));
}

// --- Writing ---

namespace {

struct Tag {
    char control;
    // Points into the markup, so a Tag must not outlive it.
    std::string_view value;
    size_t length;
};

}  // namespace

// The tag that begins with the "<" of the text. An ending tag looks like one without a value.
static std::optional<Tag> TagAt(std::string_view text) {
    static constexpr std::pair<std::string_view, char> kNames[] = {
        {"enter", EncodedTextCtrl::NewLine}, {"color", EncodedTextCtrl::Color}, {"c", EncodedTextCtrl::Color},
        {"bclr", EncodedTextCtrl::BkColor},  {"pic", EncodedTextCtrl::Picture}, {"link", EncodedTextCtrl::Link},
    };
    constexpr size_t kLongestName = 255;
    // A "<" with neither "=" nor ">" among its first 256 bytes is ordinary text.
    const size_t nameEnd = text.substr(0, 1 + kLongestName).find_first_of("=>");
    if (nameEnd == text.npos) return std::nullopt;
    auto name = text.substr(1, nameEnd - 1);
    if (name.starts_with('/')) name.remove_prefix(1);
    const auto known =
        std::ranges::find_if(kNames, [&](const auto& each) { return SameTextIgnoreCase(name, each.first); });
    const size_t end = text.find('>', nameEnd);
    if (known == std::end(kNames) || end == text.npos) return std::nullopt;
    // In "<c>" the name ends at the ">" itself, so the value is empty. "<c=>" has an empty value
    // too and also ends the colour.
    const auto value = end > nameEnd ? text.substr(nameEnd + 1, end - nameEnd - 1) : "";
    return Tag{known->second, value, end + 1};
}

// A value that cannot be used writes nothing.
static std::string RecordOf(char control, std::string_view value) {
    constexpr size_t kLongestNumber = 15, kLongestLink = 127;
    const int length = value.size();
    if (control == EncodedTextCtrl::NewLine) return "\n";
    if (control == EncodedTextCtrl::Picture) {
        if (value.empty() || value.size() > kLongestNumber) return "";
        const int picture = g_Atoi(value);
        // Record keeps the low byte of each number: picture 300 becomes 06 2C 01.
        return Record({control, picture, picture >> 8});
    }
    if (control == EncodedTextCtrl::Link) {
        if (value.empty() || value.size() > kLongestLink) return "";
        // The limit of 127 bytes keeps the high byte of the length at 0.
        return Record({control, length, 0}).append(value);
    }
    // Only the two colour controls get this far, and the end of each is its own byte plus one: 02
    // gives 03, 04 gives 05.
    if (value.empty()) return Record({control + 1});  // the end of the colour
    const int row = getColorIndex(value);
    if (row < 0) return "";
    const auto& color = LegacyColorWordTable[row];
    return Record({control, color.red, color.green, color.blue});
}

// The small letter of a TCVN3 capital on a control byte; nothing for a true control byte.
static std::string SmallLetter(unsigned char control) {
    const char32_t letter = ZqTextEncoding::Tcvn3ToUnicodeTable[control];
    return letter < 0x80 ? "" : Record({*ZqTextEncoding::Tcvn3Byte(utf8proc_tolower(letter))});
}

EncodedText TEncodeText(std::string_view markup) {
    std::string text;
    text.reserve(markup.size());
    for (size_t at = 0; at < markup.size();) {
        const auto rest = markup.substr(at);
        const unsigned char byte = rest[0];
        size_t length = 1;
        if (byte == '\r') {
            // Both bytes of a CR LF are consumed at once, or it would become two line feeds.
            length = rest.starts_with("\r\n") ? 2 : 1;
            text += '\n';
        } else if (const auto tag = byte == '<' ? TagAt(rest) : std::nullopt) {
            // The tag is consumed even when RecordOf writes nothing, so "<c=nosuch>" vanishes from
            // the text.
            length = tag->length;
            text += RecordOf(tag->control, tag->value);
        } else if (byte < 0x20 && byte != '\t' && byte != '\n') {
            // A raw control byte must not pass as it is: an 02 from the markup would later be read
            // as a colour and swallow the three bytes behind it.
            text += SmallLetter(byte);
        } else if (byte != 0x7F) {
            text += rest[0];
        }
        at += length;
    }
    return EncodedText(text);
}

// --- Back to markup ---

// Length of the line end, tab or record at the position, 0 for ordinary text.
static size_t ControlLength(std::string_view text, size_t at) {
    if (text.substr(at, 2) == "\r\n") return 2;
    if (text[at] == '\t' || text[at] == '\n' || text[at] == '\r') return 1;
    return EncodedRecordLength(text, at);
}

static std::string MarkupOfControl(std::string_view control) {
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(control[i]); };
    switch (control[0]) {
        case '\t': return "\t";
        case '\n':
        case '\r': return "\n";
        // TEncodeText knows colours by name only, so it drops this form instead of reading it
        // back.
        case EncodedTextCtrl::Color: return t_sprintf("<c=#%02X%02X%02X>", byte(1), byte(2), byte(3));
        case EncodedTextCtrl::ColorEnd: return "<c>";
        case EncodedTextCtrl::Picture:
            // Written one higher than stored, while "<pic=4>" is stored as 4. The result "(:5)" is
            // plain text to TEncodeText. For 0xFFFF the higher number would no longer fit 16 bits.
            return Word(control, 1) == 0xFFFF ? "" : t_sprintf("(:%d)", Word(control, 1) + 1);
        case EncodedTextCtrl::Link: return std::string(UpToZero(control.substr(3)));
        default: return "";
    }
}

std::string EncodedTextToMarkup(const EncodedText& encoded) {
    const std::string_view text = encoded.bytes();
    std::string markup;
    markup.reserve(text.size() + 16);
    for (size_t at = 0; at < text.size();) {
        if (const size_t length = ControlLength(text, at); length > 0) {
            markup += MarkupOfControl(text.substr(at, length));
            at += length;
        } else {
            // A character of two bytes may go over byte by byte, since its second byte is 0x40 or
            // more and so never looks like a control.
            markup += text[at++];
        }
    }
    return markup;
}

// --- Reading ---

size_t EncodedTextLength(std::string_view buffer) {
    // A zero in the data of a record is stepped over with it: 02 FF 00 00 "a" 00 has the length 5.
    size_t at = 0;
    while (at < buffer.size() && buffer[at] != '\0') at += EncodedItemLength(buffer, at);
    return at;
}

size_t EncodedRecordLength(std::string_view text, size_t at) {
    // The position must lie inside the text.
    const size_t left = text.size() - at;
    size_t length = 0;
    switch (text[at]) {
        case EncodedTextCtrl::Color:
        case EncodedTextCtrl::BkColor: length = 4; break;
        case EncodedTextCtrl::ColorEnd:
        case EncodedTextCtrl::BkColorEnd: length = 1; break;
        case EncodedTextCtrl::Picture: length = 3; break;
        // With fewer than 3 bytes left the link's length cannot be read; 3 is then more than what
        // is left, and the check below makes it 0.
        case EncodedTextCtrl::Link: length = left < 3 ? 3 : 3 + Word(text, at + 1); break;
    }
    // A record that the end cuts off counts as none. Its control byte is then walked over as a
    // single character, so no walk runs past the end.
    return length <= left ? length : 0;
}

size_t EncodedCharacterLength(std::string_view text, size_t at) {
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
    // C4 E3 is one character of two bytes; in C4 0A the C4 stands alone and the line feed becomes
    // the next item.
    return byte(at) > 0x80 && at + 1 < text.size() && byte(at + 1) >= 0x40 ? 2 : 1;
}

size_t EncodedItemLength(std::string_view text, size_t at) {
    // The result is at least 1, which is what brings the loops that advance by it to an end.
    const size_t record = EncodedRecordLength(text, at);
    return record > 0 ? record : EncodedCharacterLength(text, at);
}

// --- Taking records out ---

// Puts together what `keep` leaves of each record and character.
static std::string Filtered(std::string_view text, auto keep) {
    std::string kept;
    kept.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const auto item = text.substr(at, EncodedItemLength(text, at));
        kept += keep(item);
        at += item.size();
    }
    return kept;
}

static std::string Without(std::string_view controls, std::string_view text) {
    // The first byte decides for the whole item: a listed control takes its data with it, and data
    // bytes or second halves are never compared.
    return Filtered(text, [&](std::string_view item) { return controls.find(item[0]) == controls.npos ? item : ""; });
}

EncodedText FilterTextColor(const EncodedText& text) { return EncodedText(Without("\n\x02\x04\x06", text.bytes())); }

EncodedText TFilterEncodedText(const EncodedText& text) {
    return EncodedText(Filtered(text.bytes(), [](std::string_view item) -> std::string_view {
        const unsigned char first = item[0];
        // Skips the control byte and the length. A link cut off by the end arrives as a single
        // byte; without the min, substr would throw on it.
        if (first == EncodedTextCtrl::Link) return item.substr(std::min<size_t>(item.size(), 3));
        if (first >= 0x20) return first == 0x7F ? "" : item;
        // Colours, backgrounds and pictures are longer than one byte and stay. The single bytes
        // dropped here are the ends 03 and 05 and the controls of records that were cut off.
        return item.size() > 1 || first == '\t' || first == '\n' ? item : "";
    }));
}

std::string TRemoveCtrlInEncodedText(const EncodedText& text) {
    // The first pass has already dropped the ends and opened the links, so only the records with
    // data are listed here.
    return Without("\x02\x04\x06", TFilterEncodedText(text).bytes());
}

// --- Colours ---

int getColorIndex(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> kOtherNames[] = {
        {"gray", "dblue"},  {"grey", "dblue"}, {"magenta", "pink"},  {"aqua", "cyan"},
        {"gold", "yellow"}, {"lime", "green"}, {"violet", "purple"},
    };
    // No replacement is itself one of the other names, so the loop may run on after a match.
    for (const auto& [other, word] : kOtherNames) {
        if (SameTextIgnoreCase(name, other)) name = word;
    }
    // The search runs from the front, so a word that is in the table twice gives its first row:
    // "green" is 3, not 43.
    const auto found = std::ranges::find_if(LegacyColorWordTable,
                                            [&](const auto& word) { return SameTextIgnoreCase(name, word.name); });
    return found == LegacyColorWordTable.end() ? -1 : found - LegacyColorWordTable.begin();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

size_t TFindSpecialCtrlInEncodedText(std::string_view text, size_t start, char control) {
    while (start < text.size() && text[start] != control) start += EncodedItemLength(text, start);
    // The start must be the beginning of an item. Inside a record, a data byte could be taken for
    // the control.
    return start < text.size() ? start : text.npos;
}

// The views in the result point into the text and hold only as long as it does.
EncodedTextEffects TGetEncodedTextEffectCtrls(std::string_view text) {
    EncodedTextEffects now, before;  // an end brings back the one before, and no older one
    for (size_t at = 0; at < text.size(); at += EncodedItemLength(text, at)) {
        const auto record = text.substr(at, EncodedRecordLength(text, at));
        if (record.empty()) continue;
        switch (record[0]) {
            // After red, blue and an end, red is in force again; a second end leaves it so,
            // because `before` still holds red.
            case EncodedTextCtrl::Color: before.color = std::exchange(now.color, record); break;
            case EncodedTextCtrl::ColorEnd: now.color = before.color; break;
            case EncodedTextCtrl::BkColor: before.background = std::exchange(now.background, record); break;
            case EncodedTextCtrl::BkColorEnd: now.background = before.background; break;
        }
    }
    return now;
}

EncodedText TClearSpecialCtrlInEncodedText(const EncodedText& text, char control) {
    // An end is a kind of its own: taking out Color leaves each ColorEnd in place.
    return EncodedText(Without({&control, 1}, text.bytes()));
}

uint32_t TGetColor(std::string_view text) {
    const auto parts = split_str(text, ",");
    if (parts.size() == 1) return g_Atoi(text);
    // Each part keeps its low 8 bits: 300 becomes 44.
    const auto byte = [&](size_t i) { return g_Atoi(parts[i]) & 0xFFu; };
    const uint32_t red = 0xFF000000 | byte(0) << 16;
    // Of two parts only the first counts: "255,128" gives 0xFFFF0000.
    return parts.size() == 2 ? red : red | byte(1) << 8 | byte(2);
}

std::string TGetColorStr(uint32_t color) {
    // The top byte is not written, and TGetColor sets it to 0xFF: 0x80112233 comes back as
    // 0xFF112233.
    return t_sprintf("%u,%u,%u", color >> 16 & 0xFF, color >> 8 & 0xFF, color & 0xFF);
}
