#pragma once

#include "core/item/KItemSet.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"

#include <ostream>
#include <utility>

inline void PrintTo(const KMagicAttrib& attrib, std::ostream* out) {
    *out << static_cast<int>(attrib.attribId) << ":" << attrib.value1 << "," << attrib.value2 << "," << attrib.value3;
}

/// A core with the usual item tables, of which these files are replaced or added. A name without a folder is a table of
/// version 4.
struct ItemRig : CoreRig {
    explicit ItemRig(std::initializer_list<std::pair<std::string, std::string>> files = {})
        : CoreRig([&](GameFolder& folder) {
              for (const auto& [name, text] : files)
                  folder.AddLoose(name.find('/') == name.npos ? "settings/item/004/" + name : name, text);
          }) {}
};

/// The recipe with some of its fields changed: `With(kSword, [](auto& r) { r.level = 3; })`.
template <class Change>
ItemRecipe With(ItemRecipe recipe, Change change) {
    change(recipe);
    return recipe;
}

inline KItem& Built(const ItemRecipe& recipe) { return Item[ItemSet.AddCilentItem(recipe)]; }
inline KItem& BuiltGold(const ItemRecipe& recipe) { return Item[ItemSet.AddGold(recipe)]; }
