/*
 * Tells how large the partner bag is at each level, from a settings file that is read at the first
 * question and then kept in `l_table`. `OwnLevel` takes the player's level from a task value and
 * checks it against that table.
 */
#include "core/item/ZqPartnerBag.h"

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"
#include "core/player/KPlayer.h"

#include <array>
#include <cstdlib>
#include <optional>

namespace ZqPartnerBag {

using Table = std::array<Grid, 100>;  // by level

static std::optional<Table> l_table;
static const FreshAtStart l_fresh(l_table);

/// "4,5", with blanks only before a number and at the end. Anything else is no cell at all.
static Grid ParseGrid(const std::string& text) {
    // "4,5" gives 4 by 5. "4 ,5" gives an empty grid, since the number must end right at the
    // comma, and so does "7,5", which is too wide.
    constexpr int kColumns = 6, kRows = 10;
    char* end = nullptr;
    const long width = std::strtol(text.c_str(), &end, 10);
    if (end == text.c_str() || *end != ',') return {};
    const char* const second = end + 1;
    const long height = std::strtol(second, &end, 10);
    if (end == second || std::string_view(end).find_first_not_of(" \t\r\n") != std::string_view::npos) return {};
    if (width < 0 || width > kColumns || height < 0 || height > kRows) return {};
    return {static_cast<int>(width), static_cast<int>(height)};
}

static Table LoadTable() {
    constexpr size_t kLongestValue = 63;
    Table table{};
    KIniFile file;
    if (!file.Load("\\settings\\partner\\partner_bag.ini")) return table;

    // The presence of level 0 decides which of two spellings is used for the whole file.
    const bool hasGridSection = file.GetValue("LEVEL_GRID", "Level_00");
    for (int level = 0; level < std::ssize(table); level++) {
        const std::string* value = hasGridSection ? file.GetValue("LEVEL_GRID", t_sprintf("Level_%02d", level))
                                                  : file.GetValue("Level", t_sprintf("Level%d", level));
        // The first gap ends the table: if level 7 is missing, 7 to 99 stay empty whatever
        // follows.
        if (value)
            table[level] = ParseGrid(value->substr(0, kLongestValue));
        else if (level > 0)  // level 0 is never asked for, and the second form may begin with 1
            break;
    }
    return table;
}

Grid UsableGrid(int level) {
    if (level < 1 || level >= static_cast<int>(std::tuple_size_v<Table>)) return {};
    // A file that fails to load is kept as an empty table too, so it is not tried again while
    // `l_table` is set.
    if (!l_table) l_table = LoadTable();
    return (*l_table)[level];
}

int OwnLevel() {
    const int level = ClientPlayer().m_Task.GetSaveVal(kLevelTask);
    // A level whose grid has no cells is reported as 0, like one out of range.
    const Grid grid = UsableGrid(level);
    return grid.width > 0 && grid.height > 0 ? level : 0;
}

}  // namespace ZqPartnerBag
