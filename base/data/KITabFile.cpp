/*
 * Turns table cells into strings and numbers on top of the three lookups that a concrete table
 * supplies. Each getter goes through GetValue, which resolves names to numbers and asks Cell; the
 * text is converted anew on every call. A missing cell leads to the fallback, whereas a cell
 * without a number gives 0.
 */
#include "base/data/KITabFile.h"

#include "base/common/KStrBase.h"
#include "base/file/KFile.h"

#include <algorithm>
#include <charconv>

std::optional<std::string_view> KITabFile::GetValue(TabPlace row, TabPlace column) const {
    // An unknown name reaches Cell as the number -1, so Cell has to cope with numbers outside the
    // table.
    return Cell(row.ByName() ? FindRow(row.Name()) : row.Number(),
                column.ByName() ? FindColumn(column.Name()) : column.Number());
}

std::string KITabFile::GetString(TabPlace row, TabPlace column, std::string_view fallback) const {
    return std::string(GetValue(row, column).value_or(fallback));
}

int KITabFile::GetInteger(TabPlace row, TabPlace column, int fallback) const {
    const auto cell = GetValue(row, column);
    return cell ? g_Atoi(*cell) : fallback;
}

float KITabFile::GetFloat(TabPlace row, TabPlace column, float fallback) const {
    return static_cast<float>(GetDouble(row, column, fallback));
}

double KITabFile::GetDouble(TabPlace row, TabPlace column, double fallback) const {
    const auto cell = GetValue(row, column);
    return cell ? g_Atof(*cell) : fallback;
}

void KITabFile::ReadNumbers(TabPlace row, TabPlace column, std::span<int> out) const {
    std::string_view cell = GetValue(row, column).value_or("");
    for (int& number : out) {
        // from_chars takes neither blanks nor a plus in front of a number, so both are passed
        // here.
        QVT_StringSkipSymbol(cell, '+');  // and the blanks before it
        const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
        // A failed conversion leaves its slot untouched and ends the reading: "5||7" sets the
        // first number and keeps the other two, although a 7 follows.
        if (error != std::errc()) return;
        cell.remove_prefix(end - cell.data());
        if (!cell.starts_with('|')) return;
        cell.remove_prefix(1);
    }
}

bool KITabFile::CreatFile(std::string_view name) { return !name.empty() && KFile().Create(name); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

unsigned long KITabFile::GetDword(TabPlace row, TabPlace column, unsigned long fallback) const {
    const auto cell = GetValue(row, column);
    if (!cell) return fallback;
    const double value = std::clamp(g_Atof(*cell), -9e18, 1.8e19);
    // A negative double has no defined conversion to an unsigned type, so it goes through long: -1
    // becomes the largest unsigned long.
    return value < 0 ? static_cast<long>(value) : static_cast<unsigned long>(value);
}

int KITabFile::Str2Col(std::string_view letters) {
    int column = 0;
    for (const char letter : g_StrUpper(std::string(letters))) {
        if (letter < 'A' || letter > 'Z' || letters.size() > 2) return 0;
        // Letters are digits from 1 to 26, so "AB" is 1 * 26 + 2 = 28.
        column = column * 26 + (letter - 'A' + 1);
    }
    return column;
}

std::string KITabFile::Col2Str(int index) {
    std::string letters;
    // The letters come out last one first. The - 1 is there because no letter stands for zero: 27
    // gives "B", then 27 / 26 - 1 = 0 gives "A", together "AB". A negative index gives an empty
    // text.
    for (; index >= 0; index = index / 26 - 1) letters.insert(letters.begin(), 'A' + index % 26);
    return letters;
}
