#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

/// Messages to the player by key, such as "MSG_NPC_DEATH", in the client's language: `translate` makes them ready to show,
/// and FormatText fills in names and numbers.
class CoreStrings {
public:
    bool Load();  ///< the table of the client's language; texts that are there already stay. False: no such table

    const std::string& operator[](std::string_view key) const;  ///< an empty text when the key is missing

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> m_texts;
};
extern CoreStrings strCoreInfo;
