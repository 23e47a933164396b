#pragma once

#include <concepts>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// Names a row or a column of a table: by its number, counted from 1, or by the text of its first cell.
class TabPlace {
public:
    TabPlace(std::integral auto number) : m_number(static_cast<int>(number)) {}
    TabPlace(const std::convertible_to<std::string_view> auto& name) : m_byName(true), m_name(name) {}

    bool ByName() const { return m_byName; }
    int Number() const { return m_number; }
    std::string_view Name() const { return m_name; }

private:
    bool m_byName = false;
    int m_number = 0;
    std::string_view m_name;
};

/// What table readers ask of a tab-separated table, be it KTabFile or KTabFileCtrl. Row 1 holds the column titles and is
/// an ordinary row for every query; data begins in row 2. A cell that is not there gives the caller's default.
///
/// In a loop over many rows look the columns up once:
///     const int level = table.FindColumn("Level");
///     for (int row = 2; row <= table.GetHeight(); row++) Add(table.GetInteger(row, level));
class KITabFile {
public:
    virtual ~KITabFile() = default;

    virtual int GetWidth() const = 0;                          ///< columns
    virtual int GetHeight() const = 0;                         ///< rows, the titles included
    virtual int FindRow(std::string_view name) const = 0;      ///< -1: no row begins with such a cell
    virtual int FindColumn(std::string_view title) const = 0;  ///< -1: no such title

    std::string GetString(TabPlace row, TabPlace column, std::string_view fallback = {}) const;
    int GetInteger(TabPlace row, TabPlace column, int fallback = 0) const;  ///< as atoi reads it: 0 for a word
    float GetFloat(TabPlace row, TabPlace column, float fallback = 0) const;
    double GetDouble(TabPlace row, TabPlace column, double fallback = 0) const;

    /// Numbers of one cell that are separated by "|". Those that the cell does not hold keep their value.
    void GetInt2(TabPlace row, TabPlace column, std::span<int, 2> out) const { ReadNumbers(row, column, out); }
    void GetInt3(TabPlace row, TabPlace column, std::span<int, 3> out) const { ReadNumbers(row, column, out); }

    /// The cell as it stands, or nothing when the getters above would give their default. Valid while the table is unchanged.
    std::optional<std::string_view> GetValue(TabPlace row, TabPlace column) const;

    static bool CreatFile(std::string_view name);  ///< makes an empty file on the disk

protected:
    virtual std::optional<std::string_view> Cell(int row, int column) const = 0;

private:
    void ReadNumbers(TabPlace row, TabPlace column, std::span<int> out) const;

    // Nothing calls these yet.
public:
    unsigned long GetDword(TabPlace row, TabPlace column, unsigned long fallback = 0) const;
    void GetInt15(TabPlace row, TabPlace column, std::span<int, 15> out) const { ReadNumbers(row, column, out); }

    // Columns by letter, in either case: "A" is 1, "ZZ" is 702, anything else 0.
    static int Str2Col(std::string_view letters);
    static std::string Col2Str(int index);  ///< counts from 0, unlike the above: 0 is "A"
};
