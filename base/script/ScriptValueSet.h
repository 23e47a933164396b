// Nothing calls these yet.

#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Named values that step scripts share: texts and whole numbers, each kind with names of its own.
class KScriptValueSet {
public:
    bool SetValue(std::string_view name, std::string_view text);  ///< false: there was none, and one was added
    bool SetValue(std::string_view name, int value);
    void AddValue(std::string_view name, std::string_view text);  ///< an earlier value of that name hides it
    void AddValue(std::string_view name, int value);

    bool GetValue(std::string_view name, std::string* text) const;  ///< false: none, and the output is empty or 0
    bool GetValue(std::string_view name, int* value) const;

    bool Load(const std::string& path);  ///< adds the values of a settings file
    bool Save(const std::string& path) const;

private:
    std::vector<std::pair<std::string, std::string>> m_texts;
    std::vector<std::pair<std::string, int>> m_numbers;
};

extern KScriptValueSet g_ScriptValueSet;
