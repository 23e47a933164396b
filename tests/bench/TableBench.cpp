#include "base/common/Formatter.h"
#include "base/data/KTabFile.h"
#include "tests/bench/Bench.h"

#include <algorithm>
#include <memory>
#include <string_view>
#include <vector>

// As large as the table of skills: 5,000 rows of 60 cells, every third of them empty.
static std::string LargeTable() {
    std::string text;
    for (int row = 0; row < 5000; row++) {
        for (int column = 1; column < 60; column++) text += column % 3 ? t_sprintf("%d\t", row * column % 10000) : "\t";
        text += "end\n";
    }
    return text;
}

// The least that any reader must do: copy the bytes, look at each, and note where the cells begin.
static size_t CopyAndSplit(const std::string& text) {
    const std::string copy = text;
    std::vector<std::string_view> cells;
    cells.reserve(std::ranges::count_if(copy, [](char c) { return c == '\t' || c == '\n'; }));
    size_t start = 0;
    for (size_t at = 0; at < copy.size(); at++) {
        if (copy[at] != '\t' && copy[at] != '\n') continue;
        cells.emplace_back(copy.data() + start, at - start);
        start = at + 1;
    }
    return cells.size();
}

static const Bench tableParsing("tables: parse 5,000 rows / copy and split the text", 1.5, [] {
    const auto text = std::make_shared<std::string>(LargeTable());
    return BenchPair{[=] { KTabFile().LoadText(*text); }, [=] { CopyAndSplit(*text); }};
});
