#pragma once

#include <map>
#include <string>
#include <string_view>

/// A settings file that people write, such as the layout of a window: blanks around names and values do not count, "#" and ";"
/// begin comment lines. Read only.
class KResourceIniFile {
public:
    /// A file that lies neither loose nor in a pack comes from the packaged ones. False: missing or empty, as is the object.
    bool Load(std::string_view path);
    void Parse(std::string_view text);  ///< adds to what is there

    const std::string* GetValue(std::string_view section, std::string_view key) const;  ///< null: no such key
    std::string GetString(std::string_view section, std::string_view key, std::string_view fallback = {}) const;

private:
    std::map<std::string, std::string> m_values;  ///< "section.key" -> value
};
