/*
 * Times the loading of gold equipment rows against a plain reading of the same table. Both sides
 * parse the same generated text, so the ratio shows what filling the structures and working out
 * the sets cost on top of parsing and converting cells.
 */
#include "base/data/KTabFile.h"
#include "core/item/KBasicPropertyTable.h"
#include "tests/bench/Bench.h"
#include "tests/core/ItemTables.h"

#include <memory>

// The wide layout, whose sets have to be counted: 500 sets of ten pieces.
static std::string GoldTable() {
    constexpr int kRows = 5000, kPieces = 10;
    TabText table(59);
    for (int row = 0; row < kRows; row++) {
        const std::string name = "golden piece of row " + std::to_string(row);
        table.Row({name, 0, row % kPieces, 0, "\\spr\\item\\equip\\gold.spr", 17, 2, 3, "What is told of the " + name});
        table.At(10, {row % 5, 50'000, 10, 0, 28, 100, 150, 29, 200, 250, 31, 40, 60}).At(35, {36, 90, 39, row % 10});
        // Sets and pieces both count from 1: row 0 is piece 1 of set 1, and row 4999 is piece 10
        // of set 500.
        table.At(47, {11, 12, 13, 14, 15, 16, 1 + row / kPieces, 0, 1 + row % kPieces, 0, 21, 22, 23});
    }
    return table.Text();
}

static void LoadGoldRows(const std::string& text) {
    KTabFile table;
    table.LoadText(text);
    std::vector<KBASICPROP_EQUIPMENT_GOLD> rows;
    ReadRows(table, rows);
}

// The sum keeps the reading from being optimised away.
static void ReadEachCell(const std::string& text, size_t& sum) {
    KTabFile table;
    table.LoadText(text);
    // Rows and columns count from 1, and the first row is passed over.
    for (int row = 2; row <= table.GetHeight(); row++) {
        for (int column = 1; column <= table.GetWidth(); column++) {
            // These are the columns that GoldTable fills with text: the name, the picture's path
            // and the description.
            const bool isText = column == 1 || column == 5 || column == 9;
            sum += isText ? table.GetString(row, column).size() : table.GetInteger(row, column);
        }
    }
}

static const Bench goldRows("items: load 5,000 gold rows in sets / parse and read each cell", 2, [] {
    const auto text = std::make_shared<std::string>(GoldTable());
    const auto sum = std::make_shared<size_t>();
    return BenchPair{[=] { LoadGoldRows(*text); }, [=] { ReadEachCell(*text, *sum); }};
});
