#include "base/text/Iconv.h"

#include <iconv.h>
#include <map>
#include <mutex>

std::optional<std::string> ConvertEncoding(std::string_view text, const char* from, const char* to) {
    // They stay open to the very end: the C library unloads the tables of an encoding that nobody has open, and loading them
    // takes far longer than converting a name.
    static auto& s_converters = *new std::map<std::pair<std::string, std::string>, iconv_t>;
    static std::mutex s_mutex;
    const std::lock_guard lock(s_mutex);
    const auto [known, isNew] = s_converters.try_emplace({from, to});
    if (isNew) known->second = iconv_open(to, from);
    const iconv_t converter = known->second;
    if (converter == reinterpret_cast<iconv_t>(-1)) return std::nullopt;
    iconv(converter, nullptr, nullptr, nullptr, nullptr);  // a refused text may have left half a letter in it

    std::string result(text.size() * 4, '\0');  // no character grows more
    char* in = const_cast<char*>(text.data());
    char* out = result.data();
    size_t inLeft = text.size(), outLeft = result.size();
    constexpr size_t kFailed = -1;
    const bool converted =
        iconv(converter, &in, &inLeft, &out, &outLeft) != kFailed &&
        iconv(converter, nullptr, nullptr, &out, &outLeft) != kFailed;  // a letter kept back for its accent
    if (!converted) return std::nullopt;
    result.resize(result.size() - outLeft);
    return result;
}
