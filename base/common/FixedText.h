#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <string_view>

/// A text field of fixed width in a record, padded with zeros. A text that fills the field has no zero behind it; what does not
/// fit is cut off.
template <size_t kWidth>
class FixedText {
public:
    FixedText() = default;
    FixedText(const std::convertible_to<std::string_view> auto& source) {
        const std::string_view text = source;
        std::copy_n(text.data(), std::min(text.size(), kWidth), m_bytes);
    }

    operator std::string_view() const { return view(); }
    std::string_view view() const {
        return {m_bytes, static_cast<size_t>(std::find(m_bytes, m_bytes + kWidth, '\0') - m_bytes)};
    }
    bool operator==(std::string_view text) const { return view() == text; }

private:
    char m_bytes[kWidth]{};
};
