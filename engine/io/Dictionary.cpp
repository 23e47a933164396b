/*
 * Reads property lists into maps from key to text and keeps them. `dictionary` finds the path,
 * then under one lock takes the known entry or lets `readDictionary` parse the file. A failure is
 * kept as null, so a damaged file is parsed and logged once.
 */
#include "engine/io/Dictionary.h"

#include "engine/io/Files.h"
#include "engine/io/Log.h"

#include <memory>
#include <mutex>
#include <pugixml.hpp>

namespace engine {

static std::unique_ptr<Dictionary> readDictionary(const std::string& path) {
    const auto bytes = readFile(path);
    pugi::xml_document document;
    // A text of nothing but blanks is a text too.
    const auto result =
        document.load_buffer(bytes.data(), bytes.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    const auto top = document.child("plist").child("dict");
    if (!result || !top) {
        log(LogLevel::Warning, "files",
            path + " is no property list: " + (result ? "no dictionary" : result.description()));
        return nullptr;
    }
    auto dictionary = std::make_unique<Dictionary>();
    for (const auto key : top.children("key")) {
        // A value is the element right after its key. Nested lists, dictionaries and truth values
        // are skipped together with their keys.
        const auto value = key.next_sibling();
        const std::string_view kind = value.name();
        if (kind != "string" && kind != "integer" && kind != "real") continue;
        std::string text;
        for (const auto part : value.children()) text += part.value();  // plain text and CDATA sections
        (*dictionary)[key.child_value()] = std::move(text);
    }
    return dictionary;
}

const Dictionary* dictionary(std::string_view name) {
    static std::mutex mutex;
    static std::map<std::string, std::unique_ptr<Dictionary>> known;  // null: damaged
    const auto path = findFile(name);
    if (path.empty()) return nullptr;
    std::lock_guard lock(mutex);
    // Keyed by the path found, so different spellings of a name share one entry.
    const auto [entry, isNew] = known.try_emplace(path);
    if (isNew) entry->second = readDictionary(path);
    return entry->second.get();
}

}  // namespace engine
