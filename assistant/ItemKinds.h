#pragma once

#include "core/item/ItemEnums.h"
#include "core/item/ItemSlots.h"

#include <cstdint>
#include <optional>

class KItem;
enum class MagicAttribId : int32_t;

/// What the assistant uses up. Scripts name the first four by these numbers. A medicine may be both `Life` and `Mana`.
enum class AutoItemKind { None = 0, Life = 1, Mana = 2, Antidote = 3, TownPortal = 4, TravelTalisman = 5 };

// Nothing is of kind `None`, nor of a number without a name.
bool IsAutoItemOfKind(const KItem&, AutoItemKind);
bool IsAutoItemOfKind(int item, AutoItemKind);  ///< any number: an index of the pool, or none

bool IsExperienceItem(ItemGenre, int detail, int particular);
bool IsExperienceItem(const KItem&);
bool IsJewelry(ItemGenre, int detail);
bool IsItemAttribute(MagicAttribId);  ///< the lower ids belong to skills, or mark an empty slot
bool HasRestriction(const KItem&);    ///< it is bound, locked, tied to a map, or will expire
/// Equipment that the assistant may handle: not gold, platinum or purple, and without a restriction.
bool IsOrdinaryEquipment(const KItem&);

// --- What the own player has at hand: in the bag or on the quick-use bar. Nothing can be used in the partner bag ---

std::optional<ItemListSlot> FindAutoItem(AutoItemKind);  ///< the first of the item list
/// Asks to use it. A town portal begins the player's trip to town, unless the use is refused.
bool UseAutoItem(const ItemListSlot&);
