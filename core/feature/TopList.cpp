/*
 * Turns the text of a ranking list into two maps, rank by name and level by name, or into nothing
 * when the text breaks a rule of the format. The header line settles which column holds the level;
 * after it, each line that is not blank takes the next rank. Names pass through NameKey on the way
 * in, so a lookup has to use it too.
 */
#include "core/feature/TopList.h"

#include "base/common/KStrBase.h"
#include "base/text/Translate.h"

#include <charconv>
#include <vector>

namespace ZqExtensionFeatureData {

std::string NameKey(std::string_view name) { return g_StrLower(std::string(name)); }

static std::vector<std::string_view> Words(std::string_view line) {
    // The carriage return counts as a blank, so a line ending in CR LF leaves no stray byte on its
    // last word.
    constexpr std::string_view kBlanks = " \t\r";
    std::vector<std::string_view> words;
    for (size_t at = line.find_first_not_of(kBlanks); at != line.npos; at = line.find_first_not_of(kBlanks, at)) {
        words.push_back(line.substr(at, line.find_first_of(kBlanks, at) - at));
        at += words.back().size();
    }
    return words;
}

// 0, the column of the names, when there is none.
static size_t LevelColumn(std::string_view header) {
    const auto titles = Words(header);
    // Goes from the right, so the last fitting title wins: "Name Level Cap" gives 2.
    for (size_t column = titles.size(); column-- > 0;)
        if (const auto key = NameKey(titles[column]); key == "cap" || key == "level") return column;
    return 0;
}

static int WholeNumber(std::string_view word) {
    int number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The number must fill the word: "12a" and a value too large for int both give 0, which the
    // caller takes as no level.
    return error == std::errc() && end == word.data() + word.size() ? number : 0;
}

std::optional<TopList> ParseTopList(std::string_view text) {
    constexpr size_t kLongestName = 32;
    constexpr int kMostEntries = 10000;
    const size_t headerEnd = text.find('\n');
    if (text.size() > TopList::kLongest || headerEnd == text.npos) return {};
    if (text.find('\0') != text.npos || text.find('<') != text.npos) return {};

    const size_t levelColumn = LevelColumn(text.substr(0, headerEnd));
    TopList list;
    int rank = 0;
    for (const std::string& line : split_str(text.substr(headerEnd + 1), "\n")) {
        const auto words = Words(line);
        if (words.empty()) continue;
        if (++rank > kMostEntries || words[0].size() > kLongestName) return {};
        const std::string key = NameKey(words[0]);
        // The first line of a name counts: Ann, Bob, ANN gives ann 1 and bob 2, and the third line
        // still uses up rank 3.
        list.ranks.emplace(key, rank);
        const int level = levelColumn > 0 && levelColumn < words.size() ? WholeNumber(words[levelColumn]) : 0;
        if (level > 0) list.levels.emplace(key, level);
    }
    return list;
}

}  // namespace ZqExtensionFeatureData
