#pragma once

#include "sample/server/game/Being.h"
#include "sample/server/game/ItemTables.h"

// What a player owns. The books are the `Bag`'s; here is what they mean to the world.

namespace practice {

/// Into the bag, else into the hand. `count` is for what stacks. Answers the item's id, or 0 when there is no room.
uint32_t GiveItem(Realm&, Player&, const Goods&, int count = 1);
void GiveMoney(Player&, int amount);
void GiveCoins(Player&, int amount);  ///< for tests

/// For a player whom nobody sees yet: the piece takes the place of what it wears there.
void Dress(Realm&, Player&, sample::ItemKind);
const ItemRow* WornAt(const Realm&, const Player&, BodyPart);  ///< null: nothing
void WearOut(Realm&, Player&, BodyPart);  ///< by one blow; every tenth costs a point of durability, but never the last
bool WearsVisual(const Player&);          ///< a mask or a mantle

int AmountOfNew(const Realm&, const Goods&, int count = 1);  ///< the count of a stack, else the full durability

}  // namespace practice
