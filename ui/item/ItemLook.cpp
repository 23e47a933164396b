/*
 * Chooses an item's border, count and picture from its data. PicturePath settles the path, and the
 * texture functions build on it.
 */
#include "ui/item/ItemLook.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "scene/draw/Kgetinidata.h"

namespace ItemLook {

static const std::string kScrap = "\\spr\\item\\cucsat.spr";

// Converted once, on first use; the reference stays valid.
static const std::string& QuestionMark() {
    static const std::string s_path = Gbk("\\spr\\others\\问号.spr");
    return s_path;
}

ItemCellQuality Quality(const KItem& item) {
    if (!item.IsEquipment()) return ItemCellQuality::None;
    // Purple wins over gold, and platinum shows only on a piece that also counts as gold.
    if (item.IsPurple()) return ItemCellQuality::Purple;
    if (item.IsGold() < 1) return ItemCellQuality::None;
    return item.IsPlatina() ? ItemCellQuality::Platinum : ItemCellQuality::Gold;
}

bool ShowsCount(const KItem& item) { return !item.IsEquipment() && item.m_Stackable; }

// Durability 0 overrides the item's own picture. The reference may point into the item, so it must
// not outlive it.
const std::string& PicturePath(const KItem& item) {
    if (item.m_Durability == 0) return kScrap;
    return item.m_ImagePath.empty() ? QuestionMark() : item.m_ImagePath;
}

engine::Texture* Picture(const KItem& item) { return _getinidata.findinidata_one(PicturePath(item), 0); }

engine::Texture* PictureOrStandIn(const KItem& item) {
    engine::Texture* const own = Picture(item);
    return own ? own : _getinidata.findinidata_one(QuestionMark(), 0);
}

bool HasPicture(const KItem& item) {
    const engine::Texture* const own = Picture(item);
    // Compares textures, not paths, so an item without a path also answers false.
    return own && own != _getinidata.findinidata_one(QuestionMark(), 0);
}

}  // namespace ItemLook
