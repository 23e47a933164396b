#pragma once

#include "base/data/KITabFile.h"
#include "base/file/KPakList.h"

#include <string>
#include <string_view>
#include <vector>

/// A table that can be changed and saved, such as a recorded route or a list of names. Rows may differ in their number of
/// cells, and an empty cell is there.
class KTabFileCtrl : public KITabFile {
public:
    void Clear() { m_rows.clear(); }

    int GetWidth() const override;
    int GetHeight() const override { return static_cast<int>(m_rows.size()); }
    int FindRow(std::string_view name) const override;  ///< the whole cell counts; ends at a row without cells
    int FindColumn(std::string_view title) const override;

    /// These make the rows and cells that are missing on the way. False: no such place, or the text holds a tab or a line
    /// break and would not read back the same.
    bool WriteString(int row, int column, std::string_view text);
    bool WriteInteger(int row, int column, int value);

protected:
    std::optional<std::string_view> Cell(int row, int column) const override;

private:
    using Row = std::vector<std::string>;
    std::vector<Row> m_rows;

    // Nothing calls these yet.
public:
    /// Adds the rows of a file to those already here. A missing file is created, empty.
    bool Load(std::string_view name, PackName form = PackName::Any);
    bool openfile(std::string_view name);  ///< the same for a loose file only
    void LoadText(std::string_view text);
    bool Save(std::string_view name) const;  ///< at once or not at all

    bool WriteFloat(int row, int column, float value);

    // Row numbers below 1 stand for the first row. A new row is empty. False: the table is empty or has no such row.
    bool InsertBefore(int row);
    bool InsertAfter(int row);
    bool Remove(int row);

    int InsertNewCol(std::string_view title);  ///< the column of that title, added when it is new; -1 without a title

private:
    std::vector<Row>::iterator RowAt(int row);  // the end when there is no such row
};
