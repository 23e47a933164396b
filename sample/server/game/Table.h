#pragma once

#include "base/data/KTabFile.h"

#include <string>
#include <string_view>

namespace practice {

/// A table of the world's folder, read row by row: `for (const Table::Row row : Table(world, "server/talk.txt"))`.
class Table {
public:
    Table(const std::string& world, const std::string& path);  ///< throws when it is missing

    class Row {
    public:
        int Index() const { return m_row - kFirst; }  ///< from 0
        /// A column is found by the beginning of its title: "Cost" finds "CostValue".
        int Number(std::string_view title, int fallback = 0) const {
            return m_file->GetInteger(m_row, title, fallback);
        }
        std::string Text(std::string_view title) const { return m_file->GetString(m_row, title); }

        // A row is its own iterator.
        Row operator*() const { return *this; }
        void operator++() { m_row++; }
        bool operator==(const Row&) const = default;

    private:
        friend Table;
        Row(const KTabFile& file, int row) : m_file(&file), m_row(row) {}

        const KTabFile* m_file;
        int m_row;
    };

    Row operator[](int index) const { return {m_file, kFirst + index}; }  ///< one that is not there has empty cells
    Row begin() const { return {m_file, kFirst}; }
    Row end() const { return {m_file, m_file.GetHeight() + 1}; }

private:
    static constexpr int kFirst = 2;  // below the titles

    KTabFile m_file;
};

/// The bytes of a file of the world's folder. Throws when there are none.
std::string ReadWorldFile(const std::string& world, const std::string& path);

}  // namespace practice
