#pragma once

#include <string>
#include <string_view>

// Texts that must not stand readable in a settings file. They are encrypted with AES-256-GCM; the key is made at first use and
// lies in "accinfo.key" in the root folder, readable for this user alone.

std::string SealSecret(std::string_view text);  ///< one printable word; empty when there is no key and none can be made

/// A text that SealSecret has not made comes back as it is; one that cannot be opened, with another key or damaged, is empty.
std::string OpenSecret(std::string_view stored);
