#include "sample/world/Texts.h"

#include "base/text/Literals.h"
#include "sample/Ids.h"
#include "sample/world/Contents.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <optional>
#include <stdexcept>

// "texts/packaged/..." goes beside the client as it is. In the game's encodings, "texts/game/..." goes into the packs and
// "texts/server/..." to "server/", where also the game's "settings/" have a plain copy.

/// Takes from the text all up to the first of the `ends`, with that.
static std::string_view Take(std::string_view& text, std::string_view ends) {
    const auto piece = text.substr(0, std::min(text.find_first_of(ends), text.size()) + 1);
    text.remove_prefix(piece.size());
    return piece;
}

/// A cell "a..b" at a share of the way, with its tab or line end. Nothing for any other cell.
static std::optional<std::string> Between(std::string_view cell, double share) {
    const char* const end = cell.data() + cell.size();
    int from = 0, to = 0;
    const auto first = std::from_chars(cell.data(), end, from);
    if (first.ec != std::errc() || !std::string_view(first.ptr, end).starts_with("..")) return {};
    const auto second = std::from_chars(first.ptr + 2, end, to);
    const std::string rest(second.ptr, end);
    if (second.ec != std::errc() || rest.find_first_not_of("\t\r\n") != rest.npos) return {};
    return std::to_string(std::lround(std::lerp(from, to, share))) + rest;
}

static std::string RowAt(std::string_view row, double share) {
    std::string cells;
    while (!row.empty()) {
        const auto cell = Take(row, "\t");
        cells += Between(cell, share).value_or(std::string(cell));
    }
    return cells;
}

static std::string WithLevels(std::string_view table, int levels) {
    std::string rows;
    while (!table.empty()) {
        const auto row = Take(table, "\n");
        rows += RowAt(row, 0);
        if (RowAt(row, 0) == row) continue;
        for (int level = 1; level < levels; level++)
            rows += (row.ends_with('\n') ? "" : "\n") + RowAt(row, level / (levels - 1.));
    }
    return rows;
}

static bool HasChineseSigns(std::string_view utf8) {
    return std::ranges::any_of(utf8, [](unsigned char byte) { return byte >= 0xE4 && byte <= 0xE9; });  // U+4000..9FFF
}

static std::string Encoded(std::string_view text) {
    std::string encoded;
    while (!text.empty()) {
        const auto cell = Take(text, "\t\n=");
        const std::string bytes = HasChineseSigns(cell) ? Gbk(cell) : Tcvn3(cell);
        if (bytes.empty()) throw std::runtime_error("not in the game's encodings: " + std::string(cell));
        encoded += bytes;
    }
    return encoded;
}

/// The list of servers holds two encodings: titles of regions are TCVN3, those of servers UTF-8.
static std::string EncodedServerList(std::string_view text) {
    std::string mixed;
    while (!text.empty()) {
        const auto line = Take(text, "\n");
        mixed += line.starts_with("Region_") ? Tcvn3(line) : std::string(line);
    }
    return mixed;
}

/// The client serves no skill whose id is above the number of rows, be they empty.
static std::string WithRowForEachSkill(std::string table) {
    const auto rows = std::ranges::count(table, '\n');
    return table.append(std::max<ptrdiff_t>(std::ranges::max(sample::SkillId::Learned) - rows, 0), '\n');
}

/// What the assistant shows goes to its labels as it is.
static bool IsReadAsUtf8(std::string_view path) {
    return path.starts_with("game/script/auto/") || path.ends_with("/autobluelootattributes.txt");
}

engine::Bytes GameText(std::string_view path, std::string_view utf8) {
    std::string text(utf8);
    if (IsReadAsUtf8(path)) return {text.begin(), text.end()};
    if (path.ends_with(".txt")) text = WithLevels(text, path.ends_with("potion.txt") ? 5 : 10);
    if (path.ends_with("/skills.txt")) text = WithRowForEachSkill(text);
    text = path.ends_with("qombclient.ini") ? EncodedServerList(text) : Encoded(text);
    return {text.begin(), text.end()};
}

static void AddGameText(WorldFiles& files, std::string path, const engine::Bytes& text) {
    if (path.starts_with("/settings/")) files.Write("server" + path, text);
    std::ranges::replace(path, '/', '\\');
    files.Pack(path.starts_with("\\ui\\") ? "uisetting.pak" : "script.pak", Gbk(path), text);
}

void MakeTexts(WorldFiles& files) {
    const std::string folder = SOURCE_FOLDER "/sample/world/texts/";
    constexpr std::string_view kPackaged = "packaged/", kGame = "game";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string path = entry.path().string().substr(folder.size());
        const engine::Bytes bytes = engine::readFile(entry.path().string());
        if (path.starts_with(kPackaged)) files.Package(path.substr(kPackaged.size()), bytes);
        if (path.starts_with(kGame))
            AddGameText(files, path.substr(kGame.size()), GameText(path, engine::asText(bytes)));
        if (path.starts_with("server/")) files.Write(path, GameText(path, engine::asText(bytes)));
    }
}
