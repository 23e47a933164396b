// What the worn pieces make the character look like.

#include "core/item/KItem.h"
#include "core/item/KItemChangeRes.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"

#include <algorithm>

/// A look given to this very piece; it holds over every table.
static std::optional<int> OwnLook(const KItem& piece) {
    // A word below 1 means that the piece has no look of its own.
    const int look = piece.m_PlatinumWords[2];
    return look >= 1 ? std::optional(look) : std::nullopt;
}

// Picks in order: the piece's own look, the gold or platinum table, then the ordinary look. A
// table result of 0 counts as no entry and falls through to the ordinary look.
static int LookOf(const KItem& piece, int ordinary) {
    const int gold = !piece.m_GoldId    ? 0
                     : piece.m_Platinum ? g_ItemChangeRes.GetPlatinaRes(piece.m_GoldId)
                                        : g_ItemChangeRes.GetGoldItemRes(piece.m_GoldId);
    return OwnLook(piece).value_or(gold ? gold : ordinary);
}

// Item 0 means an empty part and gives the look for type 0, level 0. ShowOff relies on this once
// the armour is gone.
static int BodyLook(int item) {
    if (!item) return g_ItemChangeRes.GetArmorRes(0, 0);
    const KItem& armor = Item[item];
    return LookOf(armor, g_ItemChangeRes.GetArmorRes(armor.m_ParticularType, armor.m_Level));
}

static int WeaponLook(int item) {
    if (!item) return g_ItemChangeRes.GetWeaponRes(EquipmentKind::MeleeWeapon, 0, 0);
    const KItem& weapon = Item[item];
    return LookOf(weapon,
                  g_ItemChangeRes.GetWeaponRes(weapon.GetEquipmentKind(), weapon.m_ParticularType, weapon.m_Level));
}

static int CloakLook(const KItem& cloak) {
    constexpr int kLooks = 10;
    // Level 13 gives look 3 straight away, with or without a gold id. Levels 10 and 20 go on to
    // the lines below, where both count as 10.
    if (cloak.m_Level > kLooks && cloak.m_Level % kLooks != 0) return cloak.m_Level % kLooks;
    const int level = std::min(cloak.m_Level, kLooks);  // 20, 30 ... look like 10
    return cloak.m_GoldId ? level : g_ItemChangeRes.GetPifengRes(cloak.m_ParticularType, level);
}

// The part must already be filled in m_worn, since the piece is found through it.
void KItemList::ShowOn(KNpc& character, EquipPart part) const {
    const int item = GetEquipment(part);
    const KItem& piece = Item[item];
    switch (part) {
        case EquipPart::Head:
            character.m_nHelmType = LookOf(piece, g_ItemChangeRes.GetHelmRes(piece.m_ParticularType, piece.m_Level));
            break;
        case EquipPart::Body: character.m_nArmorType = BodyLook(item); break;
        case EquipPart::Weapon: character.m_nWeaponType = WeaponLook(item); break;
        case EquipPart::Horse:
            character.m_nHorseType = LookOf(piece, g_ItemChangeRes.GetHorseRes(piece.m_ParticularType, piece.m_Level));
            // A negative look means no horse to show, so the character does not ride.
            character.m_bRideHorse = character.m_nHorseType >= 0;
            break;
        case EquipPart::Mask:
            // While the mask is locked, neither putting on nor taking off changes the template.
            if (!m_worn.maskLocked) character.m_nMaskTemplate = piece.GetMaskTemplate();
            break;
        case EquipPart::Pifeng: character.m_nCloakType = OwnLook(piece).value_or(CloakLook(piece)); break;
        // Shares the armour look with Body: without a look of its own, this piece leaves the
        // current one alone. Shipin does the same with the weapon look.
        case EquipPart::Yinjian: character.m_nArmorType = OwnLook(piece).value_or(character.m_nArmorType); break;
        case EquipPart::Shipin: character.m_nWeaponType = OwnLook(piece).value_or(character.m_nWeaponType); break;
        default: break;
    }
}

// Expects the part to be emptied already. Taking off Body then gives the default armour look,
// while taking off Yinjian brings back the look of the armour still worn. Weapon and Shipin work
// the same way.
void KItemList::ShowOff(KNpc& character, EquipPart part) const {
    switch (part) {
        case EquipPart::Head: character.m_nHelmType = g_ItemChangeRes.GetHelmRes(0, 0); break;
        case EquipPart::Body: character.m_nBodyByte = 0; [[fallthrough]];
        case EquipPart::Yinjian: character.m_nArmorType = BodyLook(GetEquipment(EquipPart::Body)); break;
        case EquipPart::Weapon:
        case EquipPart::Shipin: character.m_nWeaponType = WeaponLook(GetEquipment(EquipPart::Weapon)); break;
        case EquipPart::Horse:
            // -1 rather than 0, because ShowOn treats looks from 0 up as a horse to ride.
            character.m_nHorseType = -1;
            character.m_bRideHorse = false;
            break;
        case EquipPart::Mask:
            if (!m_worn.maskLocked) character.m_nMaskTemplate = 0;
            break;
        case EquipPart::Pifeng: character.m_nCloakType = 0; break;
        default: break;
    }
}
