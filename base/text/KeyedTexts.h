#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

/// Texts by key, as a table of the game's data lists them. A missing key gives an empty text.
class KeyedTexts {
public:
    const std::string& operator[](std::string_view key) const {
        static const std::string none;
        const auto found = m_texts.find(key);
        return found == m_texts.end() ? none : found->second;
    }

protected:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> m_texts;
};
