#pragma once

#include <span>
#include <vector>

/// How the goods of a person's shop lie on its pages.
namespace ShopPages {

inline constexpr int kColumns = 6, kRows = 10;

struct Cells {
    int width = 1, height = 1;
};

struct Place {
    int page = 0, x = 0, y = 0;
    int width = 1, height = 1;  ///< at least a cell, at most a page

    bool operator==(const Place&) const = default;
};

/// A place for each, in their order: the first that is free, column by column. Who finds none begins a new page.
std::vector<Place> LayOut(std::span<const Cells> goods);

}  // namespace ShopPages
