#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace engine {

/// Key to text, UTF-8.
using Dictionary = std::map<std::string, std::string, std::less<>>;

/// The top level of a packaged property list; null when it is missing or damaged. Each file is read once, and its texts
/// stay where they are while the program runs.
const Dictionary* dictionary(std::string_view name);

}  // namespace engine
