// Nothing calls these yet.

#pragma once

#include <string_view>

/// The sprites of `KuiSellItem`. Their names are damaged, and stay so: the packs know a file by the bytes of its name.
namespace OwnStallPictures {

// clang-format off
inline constexpr std::string_view kFrame = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  Hanh trang  Hanh trang  \357\277?3.spr";
inline constexpr std::string_view kClose = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  \357\277\275\337\243\357\277\275\357\277\275\330\261\357\277\275.spr";
inline constexpr std::string_view kArrange = "\\spr\\Ui3\\Hanh trang  Hanh trang  Hanh trang  \\\315\274Hanh trang  \\zenglibtn.spr";
inline constexpr std::string_view kHosting = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  \314\257\\\357\277\275\320\271\357\277\275.spr";
inline constexpr std::string_view kName = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  \314\257\\Hanh trang  \357\277\275\303\271\357\277\275\357\277?.spr";
inline constexpr std::string_view kPrice = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  \314\257\\Hanh trang  \357\277?.spr";
inline constexpr std::string_view kStall = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  \314\257\\Hanh trang  \314\257.spr";
inline constexpr std::string_view kCurrency = "\\spr\\Ui3\\Hanh trang  Hanh trang  \\Hanh trang  Hanh trang  Hanh trang  Hanh trang  Hanh trang  \\\315\250\357\277\275\303\265\304\266\357\277\275\357\277\275\326\261\357\277\275\307\251.spr";
// clang-format on

}  // namespace OwnStallPictures
