/*
 * Decides into which slot of the foundry an item goes by looking it up in one ordered table. The
 * request type and the item's classes select a row; the row names a range of slots, and the first
 * empty one is the answer. If there is none, the verdict carries the row's refusal key. The
 * function only reads the slots, so filling the chosen one is left to the caller.
 */
#include "ui/storage/FoundryRules.h"

#include "ui/storage/MaterialClasses.h"

#include <algorithm>

namespace {

using namespace MaterialClass;
using enum FoundryRequestType;

struct Slots {
    // With one number the range is that single slot, so {2} means slot 2 alone. In kNone the last
    // lies before the first, so the search loop does not run and the row always refuses.
    int first, last = first;
};
constexpr Slots kNone{0, -1}, kThree{0, 2}, kMaterials{3, 10}, kOrdinary{0, kOrdinaryMaterialSlots - 1};

constexpr std::string_view kSilent, kEnough = "Compount_EnoughMaterial", kNotBlue = "Compount_ItemBlueError",
                                    kOneGem = "Compount_ItemBlueGemStoneNumError",
                                    kNoLuck = "Compount_ItemMissStoneError";

/// The first row of a type whose classes the item all has decides: it takes the first free one of the row's slots.
constexpr struct Rule {
    FoundryRequestType type;
    // The item must have all of these bits and may have more. Narrow rows therefore stand above
    // wide ones: were Blue above Blue | Ring, a blue ring would be refused in Refine instead of
    // going to slot 0.
    unsigned classes;
    Slots slots;
    std::string_view whenNoneIsFree;
    // Applies only while a slot is free. A Material without Luck in Distill gets kNoLuck as long
    // as one of slots 3 to 10 is empty, and kEnough once they are full.
    std::string_view otherwise{};  ///< refuses even so
} kRules[] = {
    {Refine, Blue | Ring, {0}, "Compount_ItemRingError"},
    {Refine, Blue | Necklace, {1}, "Compount_ItemNecklaceError"},
    {Refine, Blue | Pendant, {2}, "Compount_ItemPendantError"},
    {Refine, Blue, kNone, "Compount_ItemError"},
    {Refine, Equipment, kNone, kNotBlue},
    {Refine, Anything, kNone, "Compount_ItemError"},

    {UpCryolite, BlueGemStone, kThree, kSilent},
    {UpCryolite, Equipment, kNone, kOneGem},
    {UpCryolite, Anything, kNone, "Compount_ItemSameBlueGemStoneError"},

    {UpPropMine, Ore, kThree, kSilent},
    {UpPropMine, Anything, kNone, "Compount_ItemSameOreError"},

    {Distill, Blue, {0}, kNotBlue},
    {Distill, Equipment, kNone, kNotBlue},
    {Distill, BlueGemStone, {1}, kOneGem},
    {Distill, StoneOrOre, {2}, "Compount_ItemStoneOrOreError"},
    {Distill, Luck, kMaterials, kEnough},
    {Distill, Material, kMaterials, kEnough, kNoLuck},
    {Distill, Anything, kNone, "Compount_ItemUpgradeBlueError"},

    {Forge, Blue, {0}, kNotBlue},
    {Forge, Equipment, kNone, kNotBlue},
    {Forge, BlueGemStone, {1}, kOneGem},
    {Forge, Anything, kNone, "Compount_ItemBlueOrGemStoneError"},

    {Enchase, Purple, {0}, kNotBlue},
    {Enchase, Equipment, kNone, kNotBlue},
    {Enchase, BlueGemStone, {1}, kOneGem},
    {Enchase, Ore, {2}, "Compount_ItemOreError"},
    {Enchase, Luck, kMaterials, kEnough},
    {Enchase, Material, kMaterials, kEnough, kNoLuck},
    {Enchase, Anything, kNone, "Compount_ItemUpgradePurpleError"},

    {Atlas, BlueGemStone, {7}, kOneGem},
    {Atlas, DoPho, {6}, "Compount_ItemDoPhoError"},
    {Atlas, Luck, {8, 15}, kEnough},
    {Atlas, Material, kOrdinary, kEnough},
    {Atlas, Anything, kNone, "Compount_ItemDoPhoOrGemStoneError"},
};

}  // namespace

SlotVerdict resolvePadTargetSlotByRule(FoundryRequestType type, unsigned classes, const FoundrySlots& slots,
                                       bool isRepeated) {
    // The result is dereferenced unchecked, so each type needs a row that matches whatever is
    // left; the Anything rows at the end of the groups are there for this.
    const Rule& rule = *std::ranges::find_if(
        kRules, [&](const Rule& row) { return row.type == type && (classes & row.classes) == row.classes; });
    // Looks at the deciding row, not at the item's bits: a Luck item is caught by the row above
    // and may be repeated.
    if (isRepeated && type == Atlas && rule.classes == Material) return {.refusal = "Compount_SameMaterial"};
    // A zero marks a free slot. With slots 0 and 1 filled, kThree yields slot 2.
    for (int slot = rule.slots.first; slot <= rule.slots.last; slot++)
        if (slots[slot] == 0) return {rule.otherwise.empty() ? slot : -1, rule.otherwise};
    return {.refusal = rule.whenNoneIsFree};
}
