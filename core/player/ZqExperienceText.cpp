/*
 * Walks the format from the front, replacing each listed conversion by the value and copying the
 * rest one character at a time.
 */
#include "core/player/ZqExperienceText.h"

#include <algorithm>

static constexpr std::string_view kConversions[] = {"%I64d", "%I64u", "%I64i", "%lld", "%llu", "%lli",
                                                    "%ld",   "%lu",   "%li",   "%d",   "%u",   "%i"};

std::string ZqExperienceText::Format(std::string_view format, int64_t value) {
    std::string text;
    while (!format.empty()) {
        const auto conversion = std::ranges::find_if(kConversions, [&](auto each) { return format.starts_with(each); });
        if (conversion != std::end(kConversions)) {
            text += std::to_string(value);
            format.remove_prefix(conversion->size());
        } else {
            text += format.front();
            // The first percent sign is already copied, so "%%d" skips both signs and yields "%d",
            // not the value.
            format.remove_prefix(format.starts_with("%%") ? 2 : 1);
        }
    }
    return text;
}
