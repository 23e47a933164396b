#include "base/data/KTabFileCtrl.h"

#include "base/common/Formatter.h"
#include "base/file/KFile.h"
#include "base/file/KPakFile.h"

#include <algorithm>

int KTabFileCtrl::GetWidth() const { return m_rows.empty() ? 0 : static_cast<int>(m_rows[0].size()); }

std::optional<std::string_view> KTabFileCtrl::Cell(int row, int column) const {
    if (row < 1 || row > GetHeight() || column < 1 || column > static_cast<int>(m_rows[row - 1].size()))
        return std::nullopt;
    return m_rows[row - 1][column - 1];
}

int KTabFileCtrl::FindRow(std::string_view name) const {
    for (int row = 1; Cell(row, 1); row++)
        if (Cell(row, 1) == name) return row;
    return -1;
}

int KTabFileCtrl::FindColumn(std::string_view title) const {
    for (int column = 1; Cell(1, column); column++)
        if (Cell(1, column) == title) return column;
    return -1;
}

bool KTabFileCtrl::WriteString(int row, int column, std::string_view text) {
    if (row < 1 || column < 1 || text.find_first_of("\t\r\n") != std::string_view::npos) return false;
    if (row > GetHeight()) m_rows.resize(row);
    Row& cells = m_rows[row - 1];
    if (column > static_cast<int>(cells.size())) cells.resize(column);
    cells[column - 1] = text;
    return true;
}

bool KTabFileCtrl::WriteInteger(int row, int column, int value) {
    return WriteString(row, column, std::to_string(value));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KTabFileCtrl::Load(std::string_view name, PackName form) {
    if (name.empty()) return false;
    const auto text = KPakFile::ReadText(name, form);
    if (!text) return !KPakFile().Open(name, form) && CreatFile(name);  // a damaged file is no missing one
    LoadText(*text);
    return true;
}

bool KTabFileCtrl::openfile(std::string_view name) {
    KFile file;
    if (name.empty()) return false;
    if (!file.Open(name)) return CreatFile(name);
    std::string text(file.Size(), '\0');
    if (file.Read(text.data(), text.size()) != text.size()) return false;
    LoadText(text);
    return true;
}

// Only a carriage return ends a line; a line feed elsewhere belongs to its cell.
void KTabFileCtrl::LoadText(std::string_view text) {
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\r'));
        Row& row = m_rows.emplace_back();
        for (size_t start = 0; start <= line.size();) {
            const size_t end = std::min(line.find('\t', start), line.size());
            row.emplace_back(line.substr(start, end - start));
            start = end + 1;
        }
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        if (text.starts_with('\n')) text.remove_prefix(1);
    }
}

bool KTabFileCtrl::Save(std::string_view name) const {
    std::string text;
    for (const Row& row : m_rows) {
        for (size_t i = 0; i < row.size(); i++) text.append(i ? "\t" : "").append(row[i]);
        text += "\r\n";
    }
    return !name.empty() && KFile::Save(name, text);
}

bool KTabFileCtrl::WriteFloat(int row, int column, float value) {
    return WriteString(row, column, t_sprintf("%f", value));
}

std::vector<KTabFileCtrl::Row>::iterator KTabFileCtrl::RowAt(int row) {
    return m_rows.begin() + (std::clamp(row, 1, GetHeight() + 1) - 1);
}

bool KTabFileCtrl::InsertBefore(int row) {
    const auto at = RowAt(row);
    if (at == m_rows.end()) return false;
    m_rows.emplace(at);
    return true;
}

bool KTabFileCtrl::InsertAfter(int row) {
    const auto at = RowAt(row);
    if (at == m_rows.end()) return false;
    m_rows.emplace(at + 1);
    return true;
}

bool KTabFileCtrl::Remove(int row) {
    const auto at = RowAt(row);
    if (at == m_rows.end()) return false;
    m_rows.erase(at);
    return true;
}

int KTabFileCtrl::InsertNewCol(std::string_view title) {
    if (title.empty()) return -1;
    if (const int column = FindColumn(title); column > 0) return column;
    return WriteString(1, GetWidth() + 1, title) ? GetWidth() : -1;
}
