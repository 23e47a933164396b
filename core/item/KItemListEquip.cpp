// Putting pieces on and taking them off.

#include "core/item/ItemFigures.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Clock.h"

#include <algorithm>
#include <ctime>
#include <tuple>

// --- What may be worn -----------------------------------------------------------------------------------------------

EquipPart KItemList::GetEquipPlace(int detailType) {
    using enum EquipPart;
    // The index is the item's detail type, so the order of the entries is fixed by it. Types 0 and
    // 1 both give Weapon, and a ring (3) gives Ring1. Out-of-range types give None, which Fit
    // refuses.
    static constexpr EquipPart kParts[kEquipmentKinds] = {Weapon, Weapon,  Body,  Ring1, Amulet, Foot,    Belt,  Head,
                                                          Cuff,   Pendant, Horse, Mask,  Pifeng, Yinjian, Shipin};
    return detailType >= 0 && detailType < kEquipmentKinds ? kParts[detailType] : None;
}

// Compares the wanted part with the one from the table. A ring is the single kind with a choice:
// its own part is Ring1, but Ring2 is accepted as well.
bool KItemList::Fit(const KItem& item, EquipPart part) {
    const EquipPart own = GetEquipPlace(item.m_DetailType);
    if (!item.IsEquipment() || own == EquipPart::None) return false;
    return part == own || (own == EquipPart::Ring1 && part == EquipPart::Ring2);
}

static bool IsInWorld(const KNpc* character) { return character && NpcSet.SearchID(character->m_dwServerId); }

bool KItemList::EnoughAttrib(const KMagicAttrib& requirement, int part, uint32_t itemId) const {
    constexpr int kSecondFactionTask = 130;  // its number + 1
    const KNpc* const character = Character();
    if (!character) return false;
    // An item found by its id with soul lock level 1 and a lock id above 0 passes whatever the
    // requirement asks. Id 0 skips the lookup.
    if (const int item = itemId ? SearchID(itemId) : 0)
        if (Item[item].m_SoulLockShowsLevel == 1 && Item[item].m_SoulLockId > 0) return true;

    const KPlayer& owner = Owner();
    const int value = requirement.value1;
    switch (requirement.attribId) {
        using enum MagicAttribId;
        case requirestr: return owner.m_CurAttributes.strength >= value;
        case requiredex: return owner.m_CurAttributes.dexterity >= value;
        case requirevit: return owner.m_CurAttributes.vitality >= value;
        case requireeng: return owner.m_CurAttributes.energy >= value;
        case requirelevel: return character->m_nLevel >= value;
        case requireseries: return character->m_cSeries == value;
        case requiresex: return character->m_cSex == value;
        case requiremenpai:
            // Two ways to pass: for value 4, either the current faction is 4 or the saved task
            // value is 5.
            return owner.m_Faction.m_nCurFaction == value ||
                   owner.m_Task.GetSaveVal(kSecondFactionTask) == WrapAdd(value, 1);
        case item_nouser: return owner.m_Faction.m_nFirstFaction != value;
        case item_needskill: return character->m_SkillList.FindSame(value) != 0;
        case item_needreborn: return owner.m_ReBorn.m_nValue >= value;
        // Here part is the extra slot number handed down by CanTonEquip, so a piece that asks for
        // 2 is refused in slot 3.
        case item_needtongban: return IsInWorld(character) && part == value;
        case item_needbangzhu:
        case item_needcity: return false;
        case item_noseries: return character->m_cSeries != value;
        // A requirement with no case above does not stop the piece from being worn.
        default: return true;
    }
}

static bool MeetsRequirements(const KItemList& list, const KItem& item, int part) {
    // A piece with an empty requirement list passes.
    return std::ranges::all_of(item.m_RequireAttribs, [&](const KMagicAttrib& requirement) {
        return list.EnoughAttrib(requirement, part, item.m_ID);
    });
}

bool KItemList::CanEquip(const KItem& item, EquipPart part) const {
    // None means that no part has been chosen yet, so only the requirements are tested.
    return (part == EquipPart::None || Fit(item, part)) && MeetsRequirements(*this, item, static_cast<int>(part));
}

bool KItemList::CanEquip(int item, EquipPart part) const {
    return IsItemIndex(item) && Item[item].IsEquipment() && CanEquip(Item[item], part);
}

bool KItemList::CanTonEquip(int item, int extraSlot) const {
    return IsItemIndex(item) && Item[item].IsEquipment() && IsInWorld(Character()) &&
           Item[item].CheckRequirement(MagicAttribId::item_needtongban) &&
           MeetsRequirements(*this, Item[item], extraSlot);
}

// --- On and off. Each ends with the figures worked out anew, whatever was added and taken off before -----------------

static bool GivesAttributes(const KItem& item) {
    // A mask counts even when it is not usable; other pieces give nothing once m_Usable is false.
    return item.m_Usable || item.GetEquipmentKind() == EquipmentKind::Mask;
}

// Called after m_worn has been changed, so that whatever reads the weapon part sees the new state.
static void WeaponChanged(KPlayer& owner) {
    ClientPlayer().UpdateWeaponSkill();
    owner.SetNpcDamageAttrib();
}

EquipPart KItemList::_getEquipPlaceByItemIdx(int item) const {
    if (!HasOwner()) return EquipPart::Head;
    const auto found = std::ranges::find(m_worn.parts, item);
    // Empty parts hold 0, so without the test on item a search for 0 would report the first empty
    // part as worn.
    return item < 1 || found == m_worn.parts.end() ? EquipPart::None
                                                   : EquipPart{static_cast<int>(found - m_worn.parts.begin())};
}

/// The part, or with one below 1 whichever part, if it holds the item.
EquipPart KItemList::WornPartOf(int item, EquipPart part) const {
    if (!Character() || item < 1) return EquipPart::None;
    // Head takes the search too: asking for Head with a piece worn on Body gives Body. Later parts
    // must match exactly.
    if (part <= EquipPart::Head) return _getEquipPlaceByItemIdx(item);
    return GetEquipment(part) == item ? part : EquipPart::None;
}

// Tests only that the piece is in the list and fits the part. Requirements are the caller's
// business, through CanEquip. A piece already on the part is overwritten with its attributes still
// applied, so it has to be taken off first.
bool KItemList::Equip(int item, EquipPart part) {
    KNpc* const character = Character();
    const int slot = FindSame(item);
    if (!character || !slot) return false;
    const KItem& piece = Item[item];
    if (part == EquipPart::None) part = GetEquipPlace(piece.m_DetailType);
    if (!Fit(piece, part)) return false;

    // What is worn is recorded twice, by part in m_worn and as a position in the list slot, and
    // the two must agree. Both are written before ShowOn, which looks the piece up by its part.
    m_worn.parts[static_cast<int>(part)] = item;
    m_slots[slot].pos = {pos_equip, static_cast<int>(part)};
    ShowOn(*character, part);
    if (GivesAttributes(piece)) {
        piece.ApplyMagicAttribToNPC(*character, GetEquipEnhance(part), piece.GetQualityState(), true);
        InfectionNextEquip(part, true);
    }
    if (part == EquipPart::Weapon) WeaponChanged(Owner());
    Owner().UpdataCurData();
    return true;
}

// Takes away what the piece gives but leaves it on its part, with its look. It does not work out
// the figures anew; UnEquip and CheckBianShiItemTime do that afterwards.
bool KItemList::TimeUnEquip(int item, EquipPart part) {
    part = WornPartOf(item, part);
    if (part == EquipPart::None) return false;
    const KItem& piece = Item[item];
    piece.RemoveMagicAttribFromNPC(*Character(), GetEquipEnhance(part), piece.GetQualityState());
    InfectionNextEquip(part, false);
    return true;
}

// Empties the part but leaves the list slot's position as it was, so the caller still has to give
// the item its new place.
bool KItemList::UnEquip(int item, EquipPart part) {
    part = WornPartOf(item, part);
    if (part == EquipPart::None) return false;
    // Must come before the part is emptied: TimeUnEquip looks the item up again through WornPartOf
    // and would do nothing if it were gone.
    if (GivesAttributes(Item[item])) TimeUnEquip(item, part);
    // Cleared before ShowOff, which works out the body and weapon looks from what is still worn.
    m_worn.parts[static_cast<int>(part)] = 0;
    ShowOff(*Character(), part);
    if (part == EquipPart::Weapon) WeaponChanged(Owner());
    Owner().UpdataCurData();
    return true;
}

// The counterpart of Equip for the extra slots. It applies the attributes at kFullEnhance instead
// of a part's own enhancement, and calls neither ShowOn nor InfectionNextEquip. Requirements are
// left to CanTonEquip.
bool KItemList::TonEquip(int item, int extraSlot) {
    KNpc* const character = Character();
    const int slot = FindSame(item);
    if (!IsWornExtraSlot(extraSlot) || !slot || !Item[item].IsEquipment() || !IsInWorld(character)) return false;

    m_worn.extraSlots[extraSlot] = item;
    m_slots[slot].pos = {pos_tonequip, extraSlot};
    const KItem& piece = Item[item];
    if (GivesAttributes(piece)) piece.ApplyMagicAttribToNPC(*character, kFullEnhance, piece.GetQualityState(), true);
    character->UpdataNpcCurData(m_playerIndex, extraSlot);
    Owner().UpdataCurData();
    return true;
}

bool KItemList::UnTonEquip(int item, int extraSlot) {
    KNpc* const character = Character();
    // Without a slot number, the x of the item's own position is tried. If the item lies
    // elsewhere, say in a room at x 3, the comparison with GetExtraSlot below turns it away.
    if (extraSlot < 1) extraSlot = Slot(FindSame(item)).pos.x;
    if (!character || item < 1 || !IsWornExtraSlot(extraSlot) || GetExtraSlot(extraSlot) != item) return false;

    const KItem& piece = Item[item];
    // Uses the same kFullEnhance as TonEquip, so that what is removed matches what was applied.
    if (GivesAttributes(piece)) piece.RemoveMagicAttribFromNPC(*character, kFullEnhance, piece.GetQualityState());
    m_worn.extraSlots[extraSlot] = 0;
    character->UpdataNpcCurData(m_playerIndex, extraSlot);
    Owner().UpdataCurData();
    return true;
}

// Switches only the base attributes of the worn piece and the link set by InfectionNextEquip; the
// piece stays on its part. Gives -1 for a bad index or an empty part, otherwise 1 for masked and 0
// for unmasked.
int KItemList::SetItemMask(int npcIndex, EquipPart part, bool masked) {
    const int item = GetEquipment(part);
    if (!IsNpcIndex(npcIndex) || !item) return -1;
    if (masked)
        Item[item].RemoveBaseAttribFromNPC(Npc[npcIndex]);
    else
        Item[item].ApplyBaseAttribToNPC(Npc[npcIndex]);
    InfectionNextEquip(part, !masked);
    return masked;
}

// --- Expiry and wear ------------------------------------------------------------------------------------------------

/// The minute of the limit counts as past it.
static bool HasExpired(const KItem& item) {
    // A refine state below 1 or a year of 0 means that there is no time limit.
    if (item.m_RefineState < 1 || item.m_ExpireYear == 0) return false;
    const time_t time = std::chrono::system_clock::to_time_t(engine::clock().wall());
    tm now{};
    localtime_r(&time, &now);
    // Tuples compare from the left, so month 5 day 1 is later than month 4 day 30. tm counts years
    // from 1900 and months from 0, hence the additions.
    return std::tuple(item.m_ExpireYear, item.m_ExpireMonth, item.m_ExpireDay, item.m_ExpireHour,
                      item.m_ExpireMinute) <=
           std::tuple(now.tm_year + 1900, now.tm_mon + 1, now.tm_mday, now.tm_hour, now.tm_min);
}

static bool IsUsableNow(const KItem& item) {
    if (HasExpired(item)) return false;
    // Items that are not equipment, or have durability below 1, keep the flag they have, so the
    // caller sees no change.
    if (!item.IsEquipment() || item.m_Durability < 1) return item.m_Usable;
    return !NeedsRepair(item.m_Durability);
}

void KItemList::CheckBianShiItemTime() {
    bool wornChanged = false;
    for (const ItemListSlot& slot : m_slots) {
        KItem& item = Item[slot.item];
        const bool usable = IsUsableNow(item);
        // Acting only on a change keeps a repeated check from stripping the same attributes again.
        if (usable == item.m_Usable) continue;
        item.m_Usable = usable;
        if (slot.pos.place != pos_equip) continue;
        if (!usable) TimeUnEquip(slot.item, EquipPart{slot.pos.x});
        wornChanged = true;
    }
    // One recalculation after the loop covers however many worn pieces changed.
    if (wornChanged) Owner().UpdataCurData();
}

// --- The weapon -----------------------------------------------------------------------------------------------------

int KItemList::GetWeaponType() const {
    const int weapon = GetEquipment(EquipPart::Weapon);
    // -1 stands for no weapon because 0 is a real weapon type.
    return weapon ? Item[weapon].m_DetailType : -1;
}

int KItemList::GetWeaponParticular() const {
    const int weapon = GetEquipment(EquipPart::Weapon);
    return weapon ? Item[weapon].m_ParticularType : -1;
}

// The same attribute may occur more than once on a piece, so the values are added up.
static int SumOfMagic(const KItem& item, MagicAttribId id) {
    int sum = 0;
    for (const KMagicAttrib& attrib : item.m_MagicAttribs)
        if (attrib.attribId == id) sum = WrapAdd(sum, attrib.value1);
    return sum;
}

KItemList::Damage KItemList::GetWeaponDamage() const {
    const int item = GetEquipment(EquipPart::Weapon);
    if (!item) {
        // Minimum and maximum are equal without a weapon: strength 37 gives 37 / 5 + 1 = 8 for
        // both.
        const int bareHands = Owner().m_CurAttributes.strength / 5 + 1;
        return {bareHands, bareHands};
    }
    const KItem& weapon = Item[item];
    const int percent = WrapAdd(100, SumOfMagic(weapon, MagicAttribId::weapondamageenhance_p));
    const auto damage = [&](int baseSlot, MagicAttribId bonus) {
        // Multiplies before dividing, so the fraction is lost only at the end: base 20, bonus 5
        // and 50 percent give 25 * 150 / 100 = 37. Base attribute 0 holds the minimum and 1 the
        // maximum.
        return WrapMul(WrapAdd(weapon.m_BaseAttribs[baseSlot].value1, SumOfMagic(weapon, bonus)), percent) / 100;
    };
    return {damage(0, MagicAttribId::weapondamagemin_v), damage(1, MagicAttribId::weapondamagemax_v)};
}
