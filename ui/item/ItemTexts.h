#pragma once

#include "engine/node/Types.h"
#include "ui/item/ItemTooltipMode.h"

#include <string>
#include <string_view>
#include <vector>

// What every form of the tooltip says of an item. All texts are UTF-8.

class KItem;
struct KUiItemdObject;

struct TooltipLine {
    std::string_view name;  ///< of its node
    std::string text;
    engine::Color color{};
    int smaller = 0;  ///< points less than the interface's font, in the forms that have several sizes
};
using TooltipLines = std::vector<TooltipLine>;  ///< from top to bottom

namespace ItemTexts {

std::string UiText(const std::string& key);  ///< from the interface's dictionary

engine::Color NameColor(const KItem&);
bool IsLevelledOre(const KItem&);
bool IsMount(const KItem&);  ///< it gives the look of a character, which the tooltip shows
bool ShowsSeries(const KItem&);
std::string SeriesText(const KItem&);  ///< of one that shows it

std::string Restriction(const KItem&);        ///< to a map or to levels; empty without one
std::string Amount(const KItem&, int price);  ///< in the item's currency

/// A line for each, empty without any. Without `saysBroken` a broken piece shows its durability like any other.
std::string BaseAttributes(const KItem&, bool saysBroken);
TooltipLines Requirements(const KItem&);  ///< red where the player falls short

int ActiveHiddenAttributes(const KUiItemdObject&, ItemTooltipMode);  ///< 0 unless it is worn
using MagicColor = engine::Color (*)(const KItem&, int slot, int activeHidden, engine::Color nameColor);
TooltipLines MagicAttributes(const KItem&, int activeHidden, MagicColor);
engine::Color NameColorIfActive(const KItem&, int slot, int activeHidden, engine::Color nameColor);

}  // namespace ItemTexts

engine::Color ZqItemMagicLineColor(const KItem&, int slot, int activeHidden, engine::Color nameColor);

/// What an ore gives and which parts take it; empty for other items.
std::string ZqBuildFoundryOreTooltip(const KItem&, bool vietnamese);

namespace ZqShopTooltipText {
/// "label 30 word 5070 unit", where the word means ten thousand. Empty for a divisor below 1.
std::string Price(int price, int divisor, std::string_view label, std::string_view unit, std::string_view word);
}  // namespace ZqShopTooltipText
