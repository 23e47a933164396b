#include "base/data/KResourceIniFile.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "engine/io/Files.h"

static std::string MapKey(std::string_view section, std::string_view key) {
    return std::string(section) + "." + std::string(key);
}

bool KResourceIniFile::Load(std::string_view path) {
    m_values.clear();
    auto text = KPakFile::ReadText(path).value_or("");
    if (text.empty()) text = engine::asText(engine::readAsset(path));
    Parse(text);
    return !text.empty();
}

void KResourceIniFile::Parse(std::string_view text) {
    text = WithoutBom(text);
    std::string_view section;
    while (!text.empty()) {
        const auto end = std::min(text.find('\n'), text.size() - 1);
        const auto line = TrimCopy(text.substr(0, end + 1));
        text.remove_prefix(end + 1);
        if (line.empty() || line.front() == '#' || line.front() == ';') continue;
        if (line.front() == '[') {
            if (const auto close = line.find(']'); close != line.npos) section = TrimCopy(line.substr(1, close - 1));
            continue;
        }
        const auto equals = line.find('=');
        if (equals == line.npos || section.empty()) continue;
        if (const auto key = TrimCopy(line.substr(0, equals)); !key.empty())
            m_values[MapKey(section, key)] = TrimCopy(line.substr(equals + 1));
    }
}

const std::string* KResourceIniFile::GetValue(std::string_view section, std::string_view key) const {
    const auto found = m_values.find(MapKey(section, key));
    return found == m_values.end() ? nullptr : &found->second;
}

std::string KResourceIniFile::GetString(std::string_view section, std::string_view key,
                                        std::string_view fallback) const {
    const auto* value = GetValue(section, key);
    return value ? *value : std::string(fallback);
}
