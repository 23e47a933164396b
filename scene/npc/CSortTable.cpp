/*
 * Reads the drawing orders of a figure's parts from an ini file and finds the one for an action,
 * direction and frame. The default directions are read first, since they fill the gaps of each
 * action that names only some directions. An empty m_default means that there is no order at all,
 * and GetSort tests it before anything else.
 */
#include "scene/npc/CSortTable.h"

#include "base/data/KIniFile.h"

#include <algorithm>
#include <charconv>
#include <string>

static const std::string* Value(const KIniFile& ini, std::string_view section, const char* key, int number) {
    return ini.GetValue(section, key + std::to_string(number));
}

static int CountDirections(const KIniFile& ini, std::string_view section) {
    int count = 0;
    for (int d = 1; d <= CSortTable::kSortDirections; d++) count += Value(ini, section, "Dir", d) != nullptr;
    return count;
}

CSortTable::Line CSortTable::SortStrToNum(std::string_view text, int parts) {
    // Cuts the next number off the front of the text. At the end of the text, or when the digits
    // don't fit an int, from_chars leaves the -1 as it is.
    const auto next = [&text] {
        constexpr std::string_view kDigits = "-0123456789";
        text.remove_prefix(std::min(text.find_first_of(kDigits), text.size()));
        const std::string_view digits = text.substr(0, text.find_first_not_of(kDigits));
        text.remove_prefix(digits.size());
        int number = -1;
        std::from_chars(digits.data(), digits.data() + digits.size(), number);
        return number;
    };
    Line line{.key = next()};
    // A limit below 1 counts as 1, and places beyond it get -1. With a limit of 3, "-1,12,8,5,0"
    // gives the key -1 and the parts 12, 8, 5.
    for (int i = 0; i < kParts; i++) line.parts[i] = i < std::max(parts, 1) ? next() : -1;
    return line;
}

bool CSortTable::GetcTable(std::string_view file, const CActionName& actions, int parts) {
    KIniFile ini;
    ini.Load(NpcTablePath(file));
    return GetkTable(ini, actions, parts);
}

bool CSortTable::GetkTable(const KIniFile& ini, const CActionName& actions, int parts) {
    *this = {};
    // `lines` comes in with 16 fallback lines, and each direction found replaces its own.
    const auto readDirections = [&](std::string_view section, std::vector<Line> lines) {
        for (int d = 1; d <= kSortDirections; d++)
            if (const std::string* text = Value(ini, section, "Dir", d)) lines[d - 1] = SortStrToNum(*text, parts);
        return lines;
    };
    m_default = readDirections("DEFAULT", std::vector(kSortDirections, SortStrToNum("", parts)));

    size_t lines = CountDirections(ini, "DEFAULT");
    for (int action = 0; action < actions.GetActionCount(); action++) {
        const std::string& name = actions.GetActionName(action);
        Section& section = m_actions.emplace_back();
        if (CountDirections(ini, name) > 0) section.directions = readDirections(name, m_default);
        // Stops at the first missing number: with Line1, Line2 and Line4, the last is not read.
        for (int n = 1; const std::string* text = Value(ini, name, "Line", n); n++)
            section.frames.push_back(SortStrToNum(*text, parts));
        // An action with a single direction counts as 16 here, because its gaps were filled.
        lines += section.directions.size() + section.frames.size();
    }
    // Ten default directions alone are too few, but one action with a direction of its own makes
    // 10 + 16 = 26 lines.
    if (lines < kSortDirections) *this = {};
    return !m_default.empty();
}

// The result points into the table and is good only until it is read anew or destroyed.
const PartOrder* CSortTable::GetSort(int action, int direction, int frame) const {
    if (m_default.empty() || direction < 0 || direction >= kSortDirections) return nullptr;
    if (action < 0 || action >= CActionName::kMostActions) return nullptr;
    // An action past those that had a name when the table was read still gets the default order.
    if (action >= std::ssize(m_actions)) return &m_default[direction].parts;

    const Section& section = m_actions[action];
    // With two lines for the same frame the first one wins.
    const auto ofFrame = std::ranges::find(section.frames, frame, &Line::key);
    if (ofFrame != section.frames.end()) return &ofFrame->parts;
    return &(section.directions.empty() ? m_default : section.directions)[direction].parts;
}
