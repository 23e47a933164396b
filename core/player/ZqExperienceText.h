#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ZqExperienceText {

/// Puts the value in place of every integer conversion, of whatever width the table's author chose. "%%" becomes "%"; all
/// else stays as it stands.
std::string Format(std::string_view format, int64_t value);

}  // namespace ZqExperienceText
