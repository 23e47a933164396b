/*
 * Rebuilds an offered item for display. The record is unpacked into a recipe, the client's
 * generator makes the item from it, and then the server's name, attributes and durability are laid
 * over the result. BuildItem leads through these steps; where one fails it returns a view without
 * an item, which still has a name to show.
 */
#include "ui/trade/OttItems.h"

#include "base/text/Literals.h"
#include "core/item/KItemGenerator.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemLook.h"

namespace ZqOtt {

using Encoding = ServerTextNormalize::ZqSourceEncoding;

// One byte value carries two things: the kind above the lowest four bits, the genre in them. So
// 0x21 is kind 2 and genre 1.
static GenerationKind KindOf(const OfferItem::Record& record) { return GenerationKind(record.itemClass >> 4); }

static ItemRecipe RecipeOf(const OfferItem::Record& record) {
    constexpr int kFusion = 2;  // the client's own number for it does not fit three bits
    const int genre = record.itemClass & 15;
    MagicLevels levels;
    for (int slot = 0; slot < kMagicSlots; slot++) levels[slot] = record.magicLevels[slot];
    // Genre 2 is turned into Fusion, the others below 8 are taken as they are, and 8 to 15 become
    // -1.
    return {.genre = genre == kFusion ? ItemGenre::Fusion : ItemGenre{genre < 8 ? genre : -1},
            .detail = record.detail,
            .particular = record.particular,
            .series = record.series,
            .level = record.level,
            .luck = record.luck,
            .magicLevels = levels,
            .version = record.version,
            .seed = record.seed,
            .enhanceLevel = record.enhanceLevel};
}

/// An index may be one too low; the particular type tells.
static bool GenerateGold(ItemRecipe recipe, KItem& item) {
    if (!ItemGen.GetGoldItemByIndex(recipe, item)) return false;
    if (item.m_ParticularType == recipe.particular) return true;
    // The recipe is a copy, so the caller's keeps its index. If row 41 has the wrong particular
    // type, row 42 is tried, and a second mismatch fails.
    recipe.detail++;
    return ItemGen.GetGoldItemByIndex(recipe, item) && item.m_ParticularType == recipe.particular;
}

static bool GenerateEquipment(GenerationKind kind, const ItemRecipe& recipe, KItem& item) {
    if (kind == GenerationKind::Gold) return GenerateGold(recipe, item);
    if (kind == GenerationKind::Platinum) return ItemGen.GetPlatinaByIndex(recipe, item);
    if (!ItemGen.GetEquipmentCommonAttrib(recipe, item)) return false;
    // The grade of a purple piece is worked out of its magic levels; the other kinds that get this
    // far have 0.
    item.m_Point = kind == GenerationKind::Purple ? PurpleGrade(*recipe.magicLevels) : 0;
    return true;
}

static bool Generate(GenerationKind kind, const ItemRecipe& recipe, KItem& item) {
    // Which fields pick the item depends on the genre: the detail for medicine and quest items,
    // the particular type for fusion, both for scripts.
    switch (recipe.genre) {
        case ItemGenre::Equipment: return GenerateEquipment(kind, recipe, item);
        case ItemGenre::Medicine: return ItemGen.Gen_Medicine(recipe.detail, recipe.level, item, 1);
        case ItemGenre::Fusion: return ItemGen.Gen_Fusion(recipe.particular, item, 1, recipe.level, recipe.series);
        case ItemGenre::Quest: return ItemGen.Gen_Quest(recipe.detail, item, 1, recipe.level);
        case ItemGenre::TownPortal: return ItemGen.Gen_TownPortal(item);
        case ItemGenre::Script: return ItemGen.Gen_MagicScript(recipe.detail, recipe.particular, item, 1, recipe.level);
        case ItemGenre::Ore: return ItemGen.Gen_Mine(recipe, item);
    }
    // A genre without a case ends here and counts as an item that could not be built.
    return false;
}

template <size_t count>
static std::array<KMagicAttrib, count> AttribsOf(const OfferItem& offer, size_t first) {
    std::array<KMagicAttrib, count> attribs;
    // The position moves on for an empty slot too, so later attributes keep their places. A type
    // below 0 leaves the attribute at its default.
    for (KMagicAttrib& attrib : attribs)
        if (const auto [type, value1, value2, value3] = offer.attributes[first++]; type >= 0)
            attrib = {MagicAttribId(type), value1, value2, value3};
    return attribs;
}

static std::optional<KItem> ItemOf(const OfferItem& offer) {
    const ItemRecipe recipe = RecipeOf(offer.record);
    KItem item;
    item.m_TableVersion = recipe.version;
    item.m_RandSeed = recipe.seed;
    item.m_Luck = recipe.luck;
    // The table's cells are laid out by the offer's size, so an item generated with another size
    // is refused. The durability looked at here is still the generator's own.
    if (!Generate(KindOf(offer.record), recipe, item) || item.m_Width != offer.width || item.m_Height != offer.height ||
        (item.m_ImagePath.empty() && item.m_Durability != 0))
        return {};

    item.m_Name = offer.name;
    item.m_Level = recipe.level;
    item.m_Series = recipe.series;
    item.m_TableVersion = recipe.version;  // again: some genres forget what they are generated from
    item.m_RandSeed = recipe.seed;
    item.m_MagicLevels = *recipe.magicLevels;
    item.m_Luck = recipe.luck;
    item.m_StackKey = int(offer.record.expiry);
    // The offer has all attributes in one row: the base slots, then the magic ones, then two for
    // SetAttrib_Yin. Each call starts where the one before ended.
    item.SetBaseAttrib(AttribsOf<kBaseSlots>(offer, 0));
    item.SetMagicAttrib(AttribsOf<kMagicSlots>(offer, kBaseSlots));
    const auto dark = AttribsOf<2>(offer, kBaseSlots + kMagicSlots);
    item.SetAttrib_Yin({dark[0], dark[1]});
    item.m_Durability = int(offer.record.durability);
    item.m_MaxDurabilityOverride = int(offer.record.maxDurability);
    return item;
}

ItemView BuildItem(const OfferItem& offer) {
    // Set before anything can fail, so each return below carries the name.
    ItemView view{.name = ZqLegacyBitmapText::TextBytesForBitmap(offer.name, Encoding::Tcvn3)};
    auto item = ItemOf(offer);
    if (!item) {
        view.description =
            view.name + Tcvn3("\n<color=Yellow>Thiếu dữ liệu vật phẩm.<color>\nID: ") + std::to_string(offer.id);
        return view;
    }
    if (item->m_Stackable) {
        // For a stack the durability field holds the count and maxDurability its limit: 20 of 50
        // is a stack of 20, while 60 of 50 gives no item. The count is noted before the check, so
        // the view has it even then.
        const uint32_t count = offer.record.durability;
        view.count = count;
        if (count < 1 || count > UINT16_MAX || count > offer.record.maxDurability) return view;
        item->m_StackCount = int(count);
    }
    // Asked again because ItemOf has since put the server's durability in place of the generated
    // one.
    if (item->m_Durability != 0 && item->m_ImagePath.empty()) return view;

    view.icon = ItemLook::PicturePath(*item);
    view.description = ItemDescription(*item);
    // Moved last, since the picture and the description are read from it first.
    view.item = std::move(item);
    return view;
}

std::string ItemDescription(const KItem& item) {
    return ZqLegacyBitmapText::TextBytesForBitmap(item.GetDesc({.activeHidden = 3}), Encoding::Auto);
}

engine::Sprite* ItemIcon(std::string_view path) { return SprPicture(path); }

}  // namespace ZqOtt
