#pragma once

#include <map>
#include <string>
#include <string_view>

/// The layout of a window, read only: blanks around names and values do not count, "#" and ";" begin comments, and a file
/// that lies neither loose nor in a pack comes from the packaged files.
class KResourceIniFile {
public:
    bool Load(std::string_view path);  ///< false: missing or empty, and the object is empty
    void Parse(std::string_view text);

    const std::string* GetValue(std::string_view section, std::string_view key) const;  ///< null: no such key
    std::string GetString(std::string_view section, std::string_view key, std::string_view fallback = {}) const;

private:
    std::map<std::string, std::string> m_values;  ///< "section.key" -> value
};
