#include "base/common/Formatter.h"

#include <algorithm>
#include <charconv>
#include <cstdarg>
#include <cstdio>

std::string t_sprintf(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    va_list again;
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);
    std::string text = length < 0 ? format : std::string(length, '\0');
    if (length > 0) std::vsnprintf(text.data(), length + 1, format, again);
    va_end(again);
    return text;
}

// What stands between "%" and the end of a conversion.
struct Conversion {
    bool left = false;  // "-": the padding goes behind
    char fill = ' ';    // "0" with the flag of that name
    char plus = 0;      // "+" or " ": the sign of what is not negative
    size_t width = 0;
    char letter = 0;  // 0: the text ended before it
    size_t end = 0;   // place after the letter
};

static constexpr size_t kMaxWidth = 1000;  // a damaged text must not ask for gigabytes of blanks

static void ReadWidthAndLetter(std::string_view format, size_t at, Conversion& conversion) {
    for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; at++)
        conversion.width = std::min(conversion.width * 10 + (format[at] - '0'), kMaxWidth);
    if (at < format.size()) conversion.letter = format[at++];
    conversion.end = at;
}

static bool IsKnown(char letter) { return letter && std::string_view("duxXcs").find(letter) != std::string_view::npos; }

static std::string Plain(const FormatArg& argument, char letter) {
    if (argument.IsText()) return std::string(argument.Text());
    const int64_t number = argument.Number();
    if (letter == 'c') return (number & 0xFF) ? std::string(1, static_cast<char>(number)) : "";
    if (letter == 'd' || letter == 's') return std::to_string(number);

    // A negative 32-bit number, taken as unsigned, has 32 bits.
    const auto bits = number == static_cast<int32_t>(number) ? static_cast<uint32_t>(number) : static_cast<uint64_t>(number);
    char digits[24];
    std::string text(digits, std::to_chars(digits, std::end(digits), bits, letter == 'u' ? 10 : 16).ptr);
    if (letter == 'X') std::ranges::transform(text, text.begin(), [](char c) { return c >= 'a' ? c - 'a' + 'A' : c; });
    return text;
}

static std::string Convert(const FormatArg& argument, const Conversion& conversion) {
    std::string text = Plain(argument, conversion.letter);
    const bool isSigned = !argument.IsText() && conversion.letter == 'd';
    if (isSigned && conversion.plus && text[0] != '-') text.insert(0, 1, conversion.plus);
    if (text.size() >= conversion.width) return text;

    const size_t missing = conversion.width - text.size();
    const bool signFirst = isSigned && conversion.fill == '0' && (text[0] < '0' || text[0] > '9');
    return text.insert(conversion.left ? text.size() : signFirst, missing, conversion.fill);
}

static Conversion ReadTableConversion(std::string_view format, size_t at) {
    Conversion conversion;
    for (; at < format.size(); at++) {
        if (format[at] == '-') conversion.left = true;
        else if (format[at] == '0') conversion.fill = '0';
        else if (format[at] == '+' || format[at] == ' ') conversion.plus = std::max(conversion.plus, format[at]);
        else break;
    }
    if (conversion.left) conversion.fill = ' ';
    ReadWidthAndLetter(format, at, conversion);
    if (conversion.letter == 'i') conversion.letter = 'd';
    return conversion;
}

std::string FormatText(std::string_view format, std::span<const FormatArg> arguments) {
    std::string out;
    for (size_t at = 0; at < format.size();) {
        if (format[at] != '%') {
            out += format[at++];
            continue;
        }
        if (format.substr(at, 2) == "%%") {
            out += '%';
            at += 2;
            continue;
        }
        const Conversion conversion = ReadTableConversion(format, at + 1);
        if (!IsKnown(conversion.letter) || arguments.empty()) {
            out += format[at++];
            continue;
        }
        out += Convert(arguments.front(), conversion);
        arguments = arguments.subspan(1);
        at = conversion.end;
    }
    return out;
}

static Conversion ReadCompactConversion(std::string_view format, size_t at) {
    Conversion conversion;
    if (at < format.size() && format[at] == '-') conversion.left = true, at++;
    for (; at < format.size() && format[at] == '0'; at++) conversion.fill = '0';
    ReadWidthAndLetter(format, at, conversion);
    return conversion;
}
