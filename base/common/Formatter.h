#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Formats like printf. Only for formats that stand in the code: texts from tables go through FormatText.
std::string t_sprintf(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// A number or a text that is put into a conversion. Texts must live until the formatting is done.
class FormatArg {
public:
    FormatArg(std::integral auto number) : m_number(static_cast<int64_t>(number)) {}
    FormatArg(const std::convertible_to<std::string_view> auto& text) : m_isText(true), m_text(text) {}
    FormatArg(const char* text) : m_isText(true), m_text(text ? text : "(null)") {}

    bool IsText() const { return m_isText; }
    int64_t Number() const { return m_number; }
    std::string_view Text() const { return m_text; }

private:
    bool m_isText = false;
    int64_t m_number = 0;
    std::string_view m_text;
};

std::string FormatText(std::string_view format, std::span<const FormatArg> arguments);

/// Puts the arguments into the conversions of a text that comes from a table, in their order: %d, %i, %u, %x, %X, %c and %s,
/// with flags, width, precision and the length of an integer. "%%" becomes "%"; a conversion without an argument stays as it
/// stands. Whatever the text holds is safe.
template <class... Arguments>
std::string FormatText(std::string_view format, const Arguments&... arguments) {
    const FormatArg list[] = {FormatArg(arguments)..., FormatArg(0)};
    return FormatText(format, std::span(list, sizeof...(arguments)));
}

// Nothing calls these yet.
std::string t_vformat(std::string_view format, std::span<const FormatArg> arguments);

/// A formatter with fewer rules than printf: %d, %u, %x, %X, %c and %s with "-", "0" and a width. It drops every other
/// conversion and takes no argument for it. The result is cut to size - 1 bytes.
template <class... Arguments>
std::string t_snprintf(size_t size, std::string_view format, const Arguments&... arguments) {
    const FormatArg list[] = {FormatArg(arguments)..., FormatArg(0)};
    return t_vformat(format, std::span(list, sizeof...(arguments))).substr(0, size ? size - 1 : 0);
}
