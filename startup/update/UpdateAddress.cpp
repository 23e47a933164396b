#include "startup/update/UpdateAddress.h"

std::string NormalizeUpdateBase(std::string_view text, std::string_view fallback) {
    const auto first = text.find_first_not_of(" \t"), last = text.find_last_not_of(" \t\r\n/");
    if (last == text.npos || first > last) return fallback.empty() ? std::string() : NormalizeUpdateBase(fallback, {});
    const std::string address(text.substr(first, last + 1 - first));
    const bool hasScheme = address.starts_with("http://") || address.starts_with("https://");
    return (hasScheme ? "" : "http://") + address + "/";
}
