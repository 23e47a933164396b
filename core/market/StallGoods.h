#pragma once

#include "net/bridge/KStallPriceWire.h"

class KItem;

// How the words of a stall's row show on the item that is built from it.

void ShowStallPrice(KItem&, int price, uint16_t priceType);
void ShowStallWear(KItem&, int word);  ///< the count of what stacks, the durability of what wears
void ShowQuote(KItem&, const KStallPriceWire::ViewRow&);
