#pragma once

#include "core/player/KPlayer.h"

/// All that the player wears, carries and has stored.
inline KItemList& OwnItems() { return ClientPlayer().m_ItemList; }
