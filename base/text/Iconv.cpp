#include "base/text/Iconv.h"

#include <iconv.h>

std::optional<std::string> ConvertEncoding(std::string_view text, const char* from, const char* to) {
    const iconv_t converter = iconv_open(to, from);
    if (converter == reinterpret_cast<iconv_t>(-1)) return std::nullopt;

    std::string result(text.size() * 4, '\0');  // no character grows more
    char* in = const_cast<char*>(text.data());
    char* out = result.data();
    size_t inLeft = text.size(), outLeft = result.size();
    constexpr size_t kFailed = -1;
    const bool converted =
        iconv(converter, &in, &inLeft, &out, &outLeft) != kFailed &&
        iconv(converter, nullptr, nullptr, &out, &outLeft) != kFailed;  // a letter kept back for its accent
    iconv_close(converter);
    if (!converted) return std::nullopt;
    result.resize(result.size() - outLeft);
    return result;
}
