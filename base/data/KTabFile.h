#pragma once

#include "base/data/KITabFile.h"
#include "base/file/KPakList.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// A table of game data, read-only: lines of cells separated by tabs, found by its game path. An empty cell counts as
/// missing. Once loaded it may be read by several threads.
class KTabFile : public KITabFile {
public:
    /// Reads a table through KPakFile. False: missing, empty or cut short, and the table is empty.
    bool Load(std::string_view name, PackName form = PackName::Any);
    bool LoadText(std::string text);  ///< the same from memory
    void Clear();

    int GetWidth() const override { return static_cast<int>(m_width); }
    int GetHeight() const override { return static_cast<int>(m_rows.size()); }
    int FindRow(std::string_view name) const override;      ///< the first row whose first cell begins with the name
    int FindColumn(std::string_view title) const override;  ///< the first column whose title begins with the name

protected:
    std::optional<std::string_view> Cell(int row, int column) const override;

private:
    struct Place {
        uint32_t offset, length;
    };

    std::string m_text;
    size_t m_width = 0;
    std::vector<Place> m_cells;    // row after row, each up to its last cell that is not empty
    std::vector<uint32_t> m_rows;  // place in m_cells where each row ends
};
