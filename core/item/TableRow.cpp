/*
 * Reads cells of a table's data rows through a column cursor that every `Read` moves on, so calls
 * can be chained in the order of the columns. An empty text cell clears `m_ok`, and no later read
 * sets it again.
 */
#include "core/item/TableRow.h"

#include "base/data/KTabFile.h"

#include <algorithm>

// Table rows count from 1 and the first is the heading: a height of 5 gives data rows 0 to 3,
// which are table rows 2 to 5.
static constexpr int kFirstDataRow = 2;

int CountDataRows(const KTabFile& table) { return std::max(table.GetHeight() - 1, 0); }

int TableRow::Columns() const { return m_table.GetWidth(); }
int TableRow::Peek(int column) const { return m_table.GetInteger(m_index + kFirstDataRow, column); }

TableRow& TableRow::At(int column) {
    m_column = column;
    return *this;
}

TableRow& TableRow::Read(std::initializer_list<tagPROPINFO> columns) {
    const int row = m_index + kFirstDataRow;
    for (const tagPROPINFO& column : columns) {
        for (int& number : column.numbers) number = m_table.GetInteger(row, m_column++, column.fallback);
        if (!column.text) continue;
        *column.text = m_table.GetValue(row, m_column++).value_or("").substr(0, column.longest);
        // Reading goes on after a failure, so the cursor stays right for the remaining columns.
        if (column.text->empty()) m_ok = false;
    }
    return *this;
}

TableRow& TableRow::Read(KMACP& attrib) {
    Read({attrib.AttribId});
    for (ValueRange& range : attrib.Values) Read({range.min, range.max});
    return *this;
}

TableRow& TableRow::Read(KEQCP_BASIC& base) {
    for (auto& slot : base.slots) Read({slot.id, slot.range.min, slot.range.max});
    return *this;
}

TableRow& TableRow::Read(KEQCP_REQ& requirements) {
    for (auto& slot : requirements.slots) Read({slot.id, slot.value});
    return *this;
}

TableRow& TableRow::ReadHead(ItemRow& row) {
    return Read({ShortText(row.Name), row.Genre, row.DetailType, row.ParticularType, ShortText(row.ImageText),
                 row.Column6, row.Width, row.Height, LongText(row.Intro)});
}
