// Nothing calls these yet.

#include "base/script/ScriptValueSet.h"

#include "base/data/KIniFile.h"

#include <algorithm>

KScriptValueSet g_ScriptValueSet;

// Sections of the settings file. Load and Save share them, so a saved set can be read back.
static constexpr std::string_view kTexts = "StringValue", kNumbers = "IntegerValue";

// Searches from the front, so of several entries with one name the first counts. Set and Get both
// rely on this.
template <class Entries>
static auto Find(Entries& entries, std::string_view name) {
    return std::ranges::find(entries, name, &std::remove_cvref_t<Entries>::value_type::first);
}

template <class Entries, class Value>
static bool Set(Entries& entries, std::string_view name, Value value) {
    const auto found = Find(entries, name);
    if (found == entries.end()) {
        entries.emplace_back(name, value);
        return false;
    }
    found->second = value;
    return true;
}

// The output is written in either case, so a caller may pass a variable that was never set.
template <class Entries, class Value>
static bool Get(const Entries& entries, std::string_view name, Value* value) {
    const auto found = Find(entries, name);
    *value = found == entries.end() ? Value() : found->second;
    return found != entries.end();
}

bool KScriptValueSet::SetValue(std::string_view name, std::string_view text) { return Set(m_texts, name, text); }
bool KScriptValueSet::SetValue(std::string_view name, int value) { return Set(m_numbers, name, value); }
// Adds without a search: after adding "a" as 1 and then as 2, GetValue gives 1, and SetValue
// changes that first entry.
void KScriptValueSet::AddValue(std::string_view name, std::string_view text) { m_texts.emplace_back(name, text); }
void KScriptValueSet::AddValue(std::string_view name, int value) { m_numbers.emplace_back(name, value); }
bool KScriptValueSet::GetValue(std::string_view name, std::string* text) const { return Get(m_texts, name, text); }
bool KScriptValueSet::GetValue(std::string_view name, int* value) const { return Get(m_numbers, name, value); }

bool KScriptValueSet::Load(const std::string& path) {
    KIniFile ini;
    if (!ini.Load(path)) return false;
    // Goes through AddValue, so a name that already has a value keeps showing the old one after
    // the load.
    for (std::string key; ini.GetNextKey(kTexts, key);) AddValue(key, ini.GetString(kTexts, key));
    for (std::string key; ini.GetNextKey(kNumbers, key);) AddValue(key, ini.GetInteger(kNumbers, key));
    return true;
}

bool KScriptValueSet::Save(const std::string& path) const {
    KIniFile ini;
    ini.Load(path);  // what else it holds stays
    bool fine = true;
    // The write stands before "&& fine", so the remaining values are still written after one has
    // failed, and the result tells of the failure.
    for (const auto& [name, text] : m_texts) fine = ini.WriteString(kTexts, name, text) && fine;
    for (const auto& [name, value] : m_numbers) fine = ini.WriteInteger(kNumbers, name, value) && fine;
    return ini.Save(path) && fine;
}
