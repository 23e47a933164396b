#include "base/common/Formatter.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"

#include <algorithm>
#include <charconv>
#include <cstdarg>
#include <cstdio>
#include <optional>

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

namespace {

enum class Rules {
    Table,    // printf's flags, precision and length letters; what cannot be converted stays as it stands
    Compact,  // "-" before "0" before the width, nothing else; what cannot be converted is dropped
};

// What stands between "%" and the end of a conversion.
struct Conversion {
    bool left = false;  // the padding goes behind
    char fill = ' ';
    char plus = 0;  // "+" or " ": stands where a negative number has its sign
    size_t width = 0;
    std::optional<size_t> precision;
    char letter = 0;  // 0: the text ended before it
    size_t end = 0;   // place after the letter
};

}  // namespace

static constexpr size_t kMaxWidth = 1000;  // a damaged text must not ask for gigabytes of blanks

static Conversion ReadConversion(std::string_view format, size_t at, Rules rules) {
    const auto next = [&] { return at < format.size() ? format[at] : '\0'; };
    const auto readNumber = [&] {
        size_t number = 0;
        for (; next() >= '0' && next() <= '9'; at++) number = std::min(number * 10 + (next() - '0'), kMaxWidth);
        return number;
    };
    Conversion conversion;
    if (rules == Rules::Compact) {
        if (next() == '-') conversion.left = true, at++;
        for (; next() == '0'; at++) conversion.fill = '0';
    } else {
        for (; next() && std::string_view("-0+ #").find(next()) != std::string_view::npos; at++) {
            if (next() == '-') conversion.left = true;
            if (next() == '0') conversion.fill = '0';
            if (next() == '+' || next() == ' ') conversion.plus = std::max(conversion.plus, next());
        }
        if (conversion.left) conversion.fill = ' ';
    }
    conversion.width = readNumber();
    if (rules == Rules::Table) {
        if (next() == '.') at++, conversion.precision = readNumber(), conversion.fill = ' ';
        while (next() == 'l' || next() == 'h') at++;
        if (format.substr(at).starts_with("I64")) at += 3;
    }
    conversion.letter = rules == Rules::Table && next() == 'i' ? 'd' : next();
    conversion.end = at + 1;
    return conversion;
}

static std::string Plain(const FormatArg& argument, char letter) {
    if (argument.IsText()) return std::string(argument.Text());
    const int64_t number = argument.Number();
    if (letter == 'c') return (number & 0xFF) ? std::string(1, static_cast<char>(number)) : "";
    if (letter == 'd' || letter == 's') return std::to_string(number);

    // A negative number of 32 bits has 32 bits without its sign too.
    const bool isInt = number == static_cast<int32_t>(number);
    const uint64_t bits = isInt ? static_cast<uint32_t>(number) : static_cast<uint64_t>(number);
    char digits[24];
    const auto end = std::to_chars(digits, std::end(digits), bits, letter == 'u' ? 10 : 16).ptr;
    return letter == 'X' ? g_StrUpper({digits, end}) : std::string(digits, end);
}

/// One half letter at its end would garble the whole text.
static std::string Cut(const std::string& text, size_t longest) {
    return ServerTextNormalize::IsValidUtf8(text) ? std::string(CutUtf8(text, longest)) : text.substr(0, longest);
}

static std::string WithDigits(std::string number, size_t fewest) {
    const size_t sign = number[0] == '-', digits = number.size() - sign;
    return number.insert(sign, fewest - std::min(digits, fewest), '0');
}

static std::string Convert(const FormatArg& argument, const Conversion& conversion) {
    std::string text = Plain(argument, conversion.letter);
    if (conversion.precision && argument.IsText())
        text = Cut(text, *conversion.precision);
    else if (conversion.precision && conversion.letter != 'c' && conversion.letter != 's')
        text = WithDigits(std::move(text), *conversion.precision);
    const bool isSigned = !argument.IsText() && conversion.letter == 'd';
    if (isSigned && conversion.plus && text[0] != '-') text.insert(0, 1, conversion.plus);
    if (text.size() >= conversion.width) return text;

    const bool zerosAfterSign = isSigned && conversion.fill == '0' && text[0] < '0';
    const size_t place = conversion.left ? text.size() : zerosAfterSign;
    return text.insert(place, conversion.width - text.size(), conversion.fill);
}

static std::string Format(std::string_view format, std::span<const FormatArg> arguments, Rules rules) {
    std::string out;
    for (size_t at = 0; at < format.size();) {
        if (format[at] != '%' || format.substr(at, 2) == "%%") {
            out += format[at];
            at += format[at] == '%' ? 2 : 1;
            continue;
        }
        const Conversion conversion = ReadConversion(format, at + 1, rules);
        const bool known =
            conversion.letter && std::string_view("duxXcs").find(conversion.letter) != std::string_view::npos;
        if (known && !arguments.empty()) {
            out += Convert(arguments.front(), conversion);
            arguments = arguments.subspan(1);
        } else if (rules == Rules::Table) {
            out += '%';
            at++;
            continue;
        }
        at = conversion.end;
    }
    return out;
}

std::string FormatText(std::string_view format, std::span<const FormatArg> arguments) {
    return Format(format, arguments, Rules::Table);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string t_vformat(std::string_view format, std::span<const FormatArg> arguments) {
    return Format(format, arguments, Rules::Compact);
}
