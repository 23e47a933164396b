/*
 * Works out durability, the price of a repair and whether items may share a stack. One base
 * attribute, durability_v, serves two ends: it is the most wear a piece can take and also the
 * largest stack. The repair price takes its scales from ItemSet, so they must have been loaded.
 */
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

// Wear, repair and stacks.

template <class Attribs>
static auto* FindDurability(Attribs& base) {
    // A template so that const and changeable attribute arrays share it; the pointer leads into
    // the array itself, and SetChatLinkDurability writes through it.
    const auto found = std::ranges::find(base, MagicAttribId::durability_v, &KMagicAttrib::attribId);
    return found != base.end() ? &*found : nullptr;
}

int KItem::GetMaxDurability() const {
    if (m_Stackable && m_MaxDurabilityOverride > 0) return m_MaxDurabilityOverride;
    const KMagicAttrib* durability = FindDurability(m_BaseAttribs);
    return durability ? durability->value1 : kIndestructible;
}

int KItem::GetMaxStack() const {
    const int largest = GetMaxDurability();
    return largest > 0 ? largest : kDefaultStack;
}

int KItem::GetRepairPrice() const {
    const RepairScales& scales = ItemSet.GetRepairScales();
    const int full = GetMaxDurability();
    // Besides sorting out what cannot be repaired, this keeps both divisors below, full and
    // scales.magic, from being 0.
    if (scales.magic == 0 || !IsEquipment() || m_Durability == 0 || m_Durability == kIndestructible || full < 1)
        return 0;

    // With scales 100, 10 and 1000, a price of 1000, durability 30 of 100, 5 magic levels and
    // level 3: value is 1000, lost is 700, magic makes it 700 * 15 / 10 = 1050, and the level adds
    // 3000, so 4050.
    const int value = WrapMul(m_Price, scales.item) / 100;
    const int lost = WrapMul(value, WrapSub(full, m_Durability)) / full;
    const int64_t withMagic = WrapMul(lost, WrapAdd(scales.magic, GetTotalMagicLevel()));
    return Wrap(withMagic / scales.magic + WrapMul(scales.level, m_Level));
}

// A 0 leaves that figure unchanged, and indestructible pieces stay so.
void KItem::SetChatLinkDurability(int max, int current) {
    if (current != 0 && m_Durability != kIndestructible) m_Durability = std::min(current, 0xFFFF);
    KMagicAttrib* durability = FindDurability(m_BaseAttribs);
    if (max != 0 && durability && durability->value1 != kIndestructible) durability->value1 = max;
}

bool KItem::CanStack(int otherIndex) const {
    if (!m_Stackable || !IsItemIndex(otherIndex)) return false;
    const KItem& other = Item[otherIndex];
    const auto listedIn = [&](std::string_view column) {
        return CheckItemInfo(m_Genre, m_DetailType, m_ParticularType, column);
    };
    // The other stack must have room for at least one more. Level and series only keep items apart
    // when the kind is listed under NeedLevel or NeedSeries.
    return m_Genre == other.m_Genre && m_DetailType == other.m_DetailType &&
           m_ParticularType == other.m_ParticularType && m_Bound == other.m_Bound && m_StackKey == other.m_StackKey &&
           other.m_StackCount < other.GetMaxStack() && (m_Level == other.m_Level || !listedIn("NeedLevel")) &&
           (m_Series == other.m_Series || !listedIn("NeedSeries"));
}

bool KItem::Stack(int count) {
    // The count is added even when the answer is false.
    m_StackCount = WrapAdd(m_StackCount, count);
    return m_StackCount <= GetMaxStack();
}

bool KItem::CheckItemInfo(ItemGenre genre, int detail, int particular, std::string_view column) {
    return KNpcSet::CheckForBit(std::array{static_cast<int>(genre), detail, particular}, column);
}
