/*
 * Keeps one shared record for each name in lower case, so that equal names get the same pointer
 * and the facts about a name are worked out once.
 */
#include "scene/draw/SpriteName.h"

#include "base/file/Path.h"

#include <algorithm>
#include <array>
#include <memory>
#include <mutex>
#include <unordered_map>

SpriteName::SpriteName(std::string_view name) {
    std::array<char, 255> letters;
    // Names that agree in their first 255 bytes share a record.
    name = name.substr(0, std::min(name.find('\0'), letters.size()));
    if (name.empty()) return;
    std::ranges::transform(name, letters.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    const std::string_view lower(letters.data(), name.size());

    static std::mutex s_mutex;
    static std::unordered_map<std::string_view, std::unique_ptr<Record>> s_records;  // each by its own text
    const std::lock_guard lock(s_mutex);
    if (const auto known = s_records.find(lower); known != s_records.end()) {
        m_record = known->second.get();
        return;
    }
    const auto has = [lower](std::string_view part) { return lower.find(part) != lower.npos; };
    auto record = std::make_unique<Record>(
        Record{std::string(lower), g_FileName2Id(lower), has(".jpg") || has(".png"), has("shengguanqindun.spr")});
    m_record = record.get();
    // The key must view the record's own text, because `letters` ends with this call.
    s_records.emplace(m_record->text, std::move(record));
}
