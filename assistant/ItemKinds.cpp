/*
 * Sorts items into the kinds the assistant uses up, buys or handles, and finds and uses such items
 * for the own player. The tests read genre, detail and particular numbers, and for portals also
 * the name. FindAutoItem applies them to the player's item list, and its slot can be handed to
 * UseAutoItem.
 */
#include "assistant/ItemKinds.h"

#include "assistant/MatchName.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"

namespace {

constexpr int kAntidoteDetail = 4, kLastSpecialMedicine = 7;  // details above that restore life and mana
constexpr int kQuestPortalDetail = 35;
constexpr int kUsableScriptDetail = 1;
constexpr int kExperienceScript = 71, kPortalScript = 438, kTalismanScript = 1266;

// A detail above 7 serves either kind: a medicine of detail 8 answers true for Life and for Mana.
// Details up to 7 must be the kind itself or Both.
bool Restores(const KItem& item, MedicineKind kind) {
    const auto its = static_cast<MedicineKind>(item.m_DetailType);
    return item.m_Genre == ItemGenre::Medicine &&
           (its == kind || its == MedicineKind::Both || item.m_DetailType > kLastSpecialMedicine);
}

bool IsUsableScript(const KItem& item) {
    return item.m_Genre == ItemGenre::Script && item.m_DetailType == kUsableScriptDetail;
}

// Both sides are compared in folded form, so accents, case and colour tags in the item's name make
// no difference.
bool HasPortalName(const KItem& item) {
    const std::string name = NormalizeMatchName(item.m_Name);
    return ContainsFolded(name, "tho dia phu") || ContainsFolded(name, "hoi thanh phu");
}

// The genre decides how a portal is told. A quest item needs detail 35, whatever its name. A town
// portal item passes with detail 0, with no name, or with one of the two names. A usable script
// needs particular 438 or one of the names.
bool IsTownPortalItem(const KItem& item) {
    if (item.m_Genre == ItemGenre::Quest) return item.m_DetailType == kQuestPortalDetail;
    if (item.m_Genre == ItemGenre::TownPortal)
        return item.m_DetailType == 0 || item.m_Name.empty() || HasPortalName(item);
    return IsUsableScript(item) && (item.m_ParticularType == kPortalScript || HasPortalName(item));
}

}  // namespace

bool IsAutoItemOfKind(const KItem& item, AutoItemKind kind) {
    switch (kind) {
        case AutoItemKind::Life: return Restores(item, MedicineKind::Life);
        case AutoItemKind::Mana: return Restores(item, MedicineKind::Mana);
        case AutoItemKind::Antidote: return item.m_Genre == ItemGenre::Medicine && item.m_DetailType == kAntidoteDetail;
        case AutoItemKind::TownPortal: return IsTownPortalItem(item);
        case AutoItemKind::TravelTalisman: return IsUsableScript(item) && item.m_ParticularType == kTalismanScript;
        default: return false;
    }
}

// The index is checked first, because the pool may only be read at a valid one.
bool IsAutoItemOfKind(int item, AutoItemKind kind) { return IsItemIndex(item) && IsAutoItemOfKind(Item[item], kind); }

bool IsExperienceItem(ItemGenre genre, int detail, int particular) {
    return genre == ItemGenre::Script && detail == kUsableScriptDetail && particular == kExperienceScript;
}

bool IsExperienceItem(const KItem& item) {
    return IsExperienceItem(item.m_Genre, item.m_DetailType, item.m_ParticularType);
}

bool IsJewelry(ItemGenre genre, int detail) {
    using enum EquipmentKind;
    const auto kind = static_cast<EquipmentKind>(detail);
    return genre == ItemGenre::Equipment &&
           (kind == Ring || kind == Amulet || kind == Pendant || kind == Yinjian || kind == Shipin);
}

bool IsItemAttribute(MagicAttribId id) { return id > MagicAttribId::item_begin; }

bool HasRestriction(const KItem& item) {
    return item.m_Bound != 0 || item.m_WireWord1 != 0 || item.m_WireWord2 != 0 || item.m_SoulLockId > 0 ||
           item.m_ExpireYear > 0;
}

bool IsOrdinaryEquipment(const KItem& item) {
    return item.IsEquipment() && !item.IsGold() && !item.IsPlatina() && !item.IsPurple() && !HasRestriction(item);
}

std::optional<ItemListSlot> FindAutoItem(AutoItemKind kind) {
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items())
        if (IsAtHand(slot.pos.place) && IsAutoItemOfKind(slot.item, kind)) return slot;
    return {};
}

bool UseAutoItem(const ItemListSlot& slot) {
    // The kind is read before the use, so it does not depend on what the use does to the item.
    const bool isPortal = IsAutoItemOfKind(slot.item, AutoItemKind::TownPortal);
    const bool used = ClientPlayer().ApplyUseItem(slot.item, slot.pos);
    // A refused portal also clears a trip noted earlier; other kinds leave the flag as it was.
    if (isPortal) ClientPlayer().m_AutoPlay.returnTrip = used;
    return used;
}
