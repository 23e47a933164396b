#pragma once

#include "base/file/KPakList.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct tagRECT {
    int64_t left = 0, top = 0, right = 0, bottom = 0;
};

/// A settings file: sections of "key=value" lines, bytes as they stand, nothing trimmed. Names are told apart by letter case.
/// A section may be named with or without its brackets; lines before the first section belong to "MAIN". Getters answer the
/// fallback when the key is missing.
class KIniFile {
public:
    /// Reads a file in text or packed form through KPakFile. With `create` a missing file is made, empty. False: missing or
    /// damaged, and the object is empty.
    bool Load(std::string_view name, bool create = false, PackName form = PackName::Any);
    bool LoadText(std::string_view bytes);   ///< the same from memory
    bool Save(std::string_view name) const;  ///< always as text, at once or not at all
    std::string Text() const;                ///< what Save writes
    void Clear();

    const std::string* GetValue(std::string_view section, std::string_view key) const;  ///< null: no such key
    std::string GetString(std::string_view section, std::string_view key, std::string_view fallback = {}) const;
    int GetInteger(std::string_view section, std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view section, std::string_view key, float fallback = 0) const;
    double GetDouble(std::string_view section, std::string_view key, double fallback = 0) const;

    // Several numbers in one value, "3,4". False or 0 when the key is missing; the outputs then stay as they were.
    bool GetInteger2(std::string_view section, std::string_view key, int& first, int& second) const;
    bool GetRect(std::string_view section, std::string_view key, tagRECT& rect) const;
    int GetInts(std::string_view section, std::string_view key, std::span<int> out) const;  ///< how many were read

    /// Bytes as upper-case hexadecimal digits; false and `out` as it was unless the value holds so many whole bytes.
    bool GetStruct(std::string_view section, std::string_view key, std::span<uint8_t> out) const;

    bool IsSectionExist(std::string_view section) const;
    int GetSectionCount() const { return static_cast<int>(m_sections.size()); }

    // Writing changes the object only; Save stores it. False when the text would not read back the same: a line break, a "="
    // in the key, a key that begins with neither letter nor digit.
    bool WriteString(std::string_view section, std::string_view key, std::string_view value);
    bool WriteInteger(std::string_view section, std::string_view key, int value);
    bool WriteInteger2(std::string_view section, std::string_view key, int first, int second);
    bool WriteFloat(std::string_view section, std::string_view key, float value);
    bool WriteStruct(std::string_view section, std::string_view key, std::span<const uint8_t> data);  // up to 255 bytes

private:
    struct Key {
        std::string name, value;
    };
    struct Section {
        std::string name;  ///< with its brackets
        std::vector<Key> keys;
        std::unordered_map<uint32_t, size_t> places;  ///< id of the key's name -> place in `keys`
    };
    const Section* FindSection(std::string_view name) const;
    void SetKeyValue(std::string_view section, std::string_view key, std::string_view value);
    void Parse(std::string_view text);

    std::vector<Section> m_sections;
    std::unordered_map<uint32_t, size_t> m_places;  ///< id of the bracketed name -> place in m_sections

    // Nothing calls these yet.
public:
    /// True begins with "T".
    bool GetBool(std::string_view section, std::string_view key, bool fallback = false) const;

    bool GetFloat2(std::string_view section, std::string_view key, float& first, float& second) const;
    int GetFloats(std::string_view section, std::string_view key, std::span<float> out) const;
    bool WriteFloat2(std::string_view section, std::string_view key, float first, float second);

    // Walks in the order of the file: for (std::string key; ini.GetNextKey("Main", key);) ...
    bool GetNextSection(std::string& section) const;  ///< names with their brackets
    bool GetNextKey(std::string_view section, std::string& key) const;

    void EraseKey(std::string_view section, std::string_view key);
    void EraseSection(std::string_view section);  ///< its keys; the name stays
};
