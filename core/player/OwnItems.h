#pragma once

#include "core/player/KPlayer.h"

/// All that the player wears, carries and has stored.
inline KItemList& OwnItems() { return ClientPlayer().m_ItemList; }

/// In the bag or on the quick-use bar. The request to use an item can name no other place, not even the partner bag.
inline bool IsAtHand(ITEM_POSITION place) { return place == pos_equiproom || place == pos_immediacy; }
