/*
 * Builds items that are only shown, as records in the pool that real items use too. A listing is
 * first built like a stall's row, from the client's tables, and then gets its own attributes, name
 * and expiry. Id 0 marks the record as a preview, and the destructor frees it only while that mark
 * is there.
 */
#include "core/market/PreviewItem.h"

#include "core/item/KItemSet.h"
#include "core/market/StallGoods.h"

#include <algorithm>
#include <cstring>

using Listing = KMarketplaceWire::ItemData;

PreviewItem::PreviewItem(const KItem& item) : m_index(ItemSet.Add(item)) {
    // With the id of its original the copy would look like a real item, and the destructor would
    // leave it in the pool.
    if (m_index) Item[m_index].m_ID = 0;
}

static ItemRecipe RecipeOf(const KStallPriceWire::ViewRow& row) {
    MagicLevels levels;
    for (int i = 0; i < kMagicSlots; i++) levels[i] = row.magicLevels[i];
    // The low four bits of `kind` are the genre, the bits above them the generation kind: 0x21
    // gives genre 1 and generation kind 2.
    return {.genre = static_cast<ItemGenre>(row.kind & 15),
            .detail = row.detail,
            .particular = row.particular,
            .series = row.series,
            .level = row.level,
            .luck = row.luck,
            .magicLevels = levels,
            .version = row.version,
            .seed = row.seed};
}

PreviewItem::PreviewItem(const KStallPriceWire::ViewRow& row)
    : m_index(ItemSet.AddStallItem(static_cast<GenerationKind>(row.kind >> 4), RecipeOf(row))) {
    if (!m_index) return;
    Item[m_index].m_ID = 0;
    ShowQuote(Item[m_index], row);
}

static bool IsWhole(const Listing& listing) {
    constexpr uint32_t kHighestAttribute = 4095;
    // The name needs a zero within its field, because it is read as a string later.
    return KMarketplaceWire::ValidQuote(listing.item) && std::memchr(listing.itemName, 0, sizeof(listing.itemName)) &&
           std::ranges::all_of(listing.attributes, [](auto each) { return each.attributeId <= kHighestAttribute; });
}

/// The slots behind the listing's last attribute stay empty.
template <size_t kSlots>
static std::array<KMagicAttrib, kSlots> AttribsOf(const Listing& listing, size_t first) {
    std::array<KMagicAttrib, kSlots> attribs{};
    for (size_t i = 0; i < kSlots && first + i < std::size(listing.attributes); i++) {
        const KMarketplaceWire::Attribute& told = listing.attributes[first + i];
        attribs[i] = {static_cast<MagicAttribId>(told.attributeId), told.values[0], told.values[1], told.values[2]};
    }
    return attribs;
}

PreviewItem::PreviewItem(const Listing& listing) {
    // The swap leaves the temporary with index 0, so its destructor frees nothing.
    if (IsWhole(listing)) *this = PreviewItem(listing.item);
    if (!m_index) return;
    KItem& item = Item[m_index];
    // One list serves three groups in a row: base attributes first, then magic, then dark, each
    // starting where the last ended.
    item.SetBaseAttrib(AttribsOf<kBaseSlots>(listing, 0));
    item.SetMagicAttrib(AttribsOf<kMagicSlots>(listing, kBaseSlots));
    item.SetAttrib_Yin(AttribsOf<kDarkSlots>(listing, kBaseSlots + kMagicSlots));
    item.m_Name = listing.itemName;
    item.m_StackKey = static_cast<int>(listing.item.expiry);
}

// The pool may have been emptied meanwhile, and the record handed to a real item.
PreviewItem::~PreviewItem() {
    if (m_index && Item[m_index].m_ID == 0) ItemSet.Remove(m_index);
}
