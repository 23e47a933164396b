#pragma once

#include "core/item/ItemRows.h"

#include <initializer_list>
#include <span>
#include <string>
#include <vector>

class KTabFile;

/// Says where one column of an item table goes, or a run of columns.
struct tagPROPINFO {
    tagPROPINFO(int& field, int emptyCell = 0) : numbers(&field, 1), fallback(emptyCell) {}
    template <size_t N>
    tagPROPINFO(std::array<int, N>& fields, int emptyCell = 0) : numbers(fields), fallback(emptyCell) {}
    tagPROPINFO(std::string& field, size_t mostBytes) : text(&field), longest(mostBytes) {}

    std::span<int> numbers;
    int fallback = 0;
    std::string* text = nullptr;
    size_t longest = 0;
};

/// Reads a data row from left to right. Every text cell must hold something; a number may be missing.
class TableRow {
public:
    TableRow(const KTabFile& table, int index) : m_table(table), m_index(index) {}

    int Index() const { return m_index; }  ///< among the data rows, from 0
    int Columns() const;
    int Peek(int column) const;

    TableRow& At(int column);  ///< from 1
    TableRow& Skip() { return At(m_column + 1); }
    TableRow& Read(std::initializer_list<tagPROPINFO> columns);
    TableRow& Read(KMACP&);
    TableRow& Read(KEQCP_BASIC&);
    TableRow& Read(KEQCP_REQ&);
    TableRow& ReadHead(ItemRow&);  ///< the nine columns with which most tables begin

    bool ok() const { return m_ok; }

private:
    const KTabFile& m_table;
    int m_index;
    int m_column = 1;
    bool m_ok = true;
};

// Texts are cut to these lengths.
inline tagPROPINFO ShortText(std::string& field) { return {field, 127}; }
inline tagPROPINFO PathText(std::string& field) { return {field, 299}; }
inline tagPROPINFO LongText(std::string& field) { return {field, 515}; }

int CountDataRows(const KTabFile&);

/// Appends the data rows as the layout reads them; false at the first that fails.
template <class Row>
bool ReadEachRow(const KTabFile& table, std::vector<Row>& rows, void (*layout)(TableRow&, Row&)) {
    const int count = CountDataRows(table);
    rows.reserve(count);
    for (int index = 0; index < count; index++) {
        TableRow in(table, index);
        layout(in, rows.emplace_back());
        if (in.ok()) continue;
        rows.pop_back();
        return false;
    }
    return true;
}
