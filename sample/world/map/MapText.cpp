/*
 * Parses the text of a map into lines of a word, an optional name and numbers, and hands them out
 * by word. The constructor checks the form and the word of each line but not how many numbers it
 * has; Whole throws if one is missing.
 */
#include "sample/world/map/MapText.h"

#include "engine/io/Files.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace maps {

constexpr std::string_view kWords[] = {"land",   "clear", "floor",   "put",      "path",    "bed",
                                       "crown",  "cover", "clouds",  "person",   "monster", "show",
                                       "player", "exit",  "arrival", "waypoint", "way"};

MapText::MapText(std::string_view text) {
    std::istringstream lines{std::string(text)};
    for (std::string source; std::getline(lines, source);) {
        // Everything from '#' on is a comment; without one, find gives npos and the whole line
        // stays.
        std::istringstream words(source.substr(0, source.find('#')));
        Line line;
        if (!(words >> line.word)) continue;
        if (std::isalpha((words >> std::ws).peek())) words >> line.name;
        for (double number; words >> number;) line.numbers.push_back(number);
        // Reading numbers stops at the first thing that is none. Only if that was the end of the
        // line has everything been understood.
        if (!words.eof() || std::ranges::count(kWords, line.word) == 0)
            throw std::runtime_error("not a line of a map: " + source);
        m_lines.push_back(line);
    }
}

MapText MapText::Of(const std::string& name) {
    return MapText(engine::asText(engine::readFile(SOURCE_FOLDER "/sample/world/texts/maps/" + name + ".txt")));
}

std::vector<Line> MapText::Lines(std::string_view word) const {
    std::vector<Line> lines;
    std::ranges::copy_if(m_lines, std::back_inserter(lines), [&](const Line& line) { return line.word == word; });
    return lines;
}

std::vector<TilePlace> MapText::Blocks(std::string_view word) const {
    std::vector<TilePlace> places;
    for (const Line& line : Lines(word)) {
        // The last pair of numbers is the far corner, which belongs to the block. With two numbers
        // it is the first pair itself, so one tile results; "clear 3 4 5 6" gives nine.
        const size_t last = line.numbers.size() - 2;
        for (int j = line.Whole(1); j <= line.Whole(last + 1); j++)
            for (int i = line.Whole(0); i <= line.Whole(last); i++) places.push_back({i, j});
    }
    return places;
}

}  // namespace maps
