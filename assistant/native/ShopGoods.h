#pragma once

#include "assistant/ItemKinds.h"

#include <optional>
#include <string_view>
#include <vector>

// The goods of the shop that the player has open, and buying them.

inline constexpr int kMostPiecesAtOnce = 150;

bool IsShopOpen();
int OpenShopId();          ///< of the selected tab, else the current shop; below 0: none
bool IsOpenShopDynamic();  ///< the server has defined the goods of the selected tab

struct OfferedGoods {
    int column = 0;               ///< what a purchase names
    int goodsNumber = 0;          ///< its row of the goods table, from 1; 0 in a dynamic shop
    const KItem* item = nullptr;  ///< never null; holds until the shop changes
};

/// In the order of their columns; with a kind only those of it.
std::vector<OfferedGoods> OpenShopGoods(AutoItemKind = AutoItemKind::None);
/// By its folded name. Nothing unless exactly one has it.
std::optional<OfferedGoods> FindGoodsByName(std::string_view name, AutoItemKind = AutoItemKind::None);

// As many as the money allows. True: the purchase was sent. It is not without the money or a place in the bag for one piece.
bool BuyNamedItemFromCurrentShop(std::string_view name, int count);
/// What is lacking to `wanted` at hand: of the first goods of that kind, or of those with the name.
bool BuyMissingAutoItemFromCurrentShop(AutoItemKind, int wanted);
bool BuyMissingNamedAutoItemFromCurrentShop(AutoItemKind, std::string_view name, int wanted);

// The pieces at hand.
int CountInventoryAutoItem(AutoItemKind);
int CountInventoryAutoItemByName(std::string_view name);
