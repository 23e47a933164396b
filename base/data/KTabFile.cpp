#include "base/data/KTabFile.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"

#include <algorithm>

bool KTabFile::Load(std::string_view name, PackName form) {
    constexpr int64_t kLongestLoose = 32 << 20;
    Clear();
    const auto take = [this](std::string text) { return LoadText(std::move(text)); };
    return KPakFile::TakeText(name, form, take, kLongestLoose);
}

static constexpr auto IsSeparator = [](char c) { return c == '\t' || c == '\n' || c == '\r'; };

// The first line gives the width. A line with more cells goes on in the next row, and the rows beyond the number of lines
// fall away.
bool KTabFile::LoadText(std::string text) {
    Clear();
    if (text.empty() || text.size() > UINT32_MAX) return false;
    m_text = std::move(text);

    const char* const begin = m_text.data();
    const char* const end = begin + m_text.size();
    const char* at = WithoutBom(m_text).data();
    m_cells.reserve(std::count_if(at, end, IsSeparator) + 1);
    size_t lines = 0, rowStart = 0;
    for (bool more = at < end; more;) {
        const char* const cellEnd = std::ranges::find_if(at, end, IsSeparator);
        m_cells.push_back({static_cast<uint32_t>(at - begin), static_cast<uint32_t>(cellEnd - at)});
        const bool lineGoesOn = cellEnd < end && *cellEnd == '\t';
        if (!lineGoesOn && ++lines == 1) m_width = m_cells.size();
        if (!lineGoesOn || m_cells.size() - rowStart == m_width) {
            while (m_cells.size() > rowStart && m_cells.back().length == 0) m_cells.pop_back();
            rowStart = m_cells.size();
            m_rows.push_back(rowStart);
        }
        const bool pair = end - cellEnd >= 2 && cellEnd[0] == '\r' && cellEnd[1] == '\n';
        at = std::min(cellEnd + (pair ? 2 : 1), end);
        more = at < end || lineGoesOn;
    }
    m_rows.resize(lines);
    return true;
}

void KTabFile::Clear() { *this = KTabFile(); }

std::optional<std::string_view> KTabFile::Cell(int row, int column) const {
    if (row < 1 || row > GetHeight() || column < 1 || column > GetWidth()) return std::nullopt;
    const size_t index = (row == 1 ? 0 : m_rows[row - 2]) + column - 1;
    if (index >= m_rows[row - 1] || m_cells[index].length == 0) return std::nullopt;
    return std::string_view(m_text).substr(m_cells[index].offset, m_cells[index].length);
}

// An empty cell begins with the empty name only.
int KTabFile::FindRow(std::string_view name) const {
    for (int row = 1; row <= GetHeight(); row++)
        if (Cell(row, 1).value_or("").starts_with(name)) return row;
    return -1;
}

int KTabFile::FindColumn(std::string_view title) const {
    for (int column = 1; column <= GetWidth(); column++)
        if (Cell(1, column).value_or("").starts_with(title)) return column;
    return -1;
}
