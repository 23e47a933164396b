/*
 * Holds the item pool and answers questions about a single item from its own fields, without
 * tables or a character. The quality tests build on one another: IsBlue and IsPurple feed
 * getItemKind, and GetQualityState pairs that kind with the number by which dark and fusion
 * attributes are later judged. SetTime and RaiseSize check or normalise the figures they are given
 * before storing them.
 */
#include "core/item/KItem.h"

#include "core/FreshAtStart.h"
#include "core/item/ItemRows.h"

#include <algorithm>

std::array<KItem, kMaxItem> Item;
static const FreshAtStart l_fresh(Item);

static constexpr bool IsSlot(int slot, int slots) { return slot >= 0 && slot < slots; }

// Apart from these two fields the record keeps its old contents, so index 0 alone tells that it is
// free.
void KItem::Remove() {
    m_PoolIndex = 0;
    m_MaxDurabilityOverride = -1;
}

bool KItem::IsBlue() const {
    return IsEquipment() && (m_Point == 0 || m_Point == kBluePoint) && m_GoldId <= 0 && m_MagicAttribs[0].IsSet();
}

ItemQuality KItem::getItemKind() const {
    // A platinum piece has m_GoldId above 0 as well and therefore counts as Gold.
    if (m_GoldId > 0) return ItemQuality::Gold;
    if (IsBlue()) return ItemQuality::Blue;
    return IsPurple() ? ItemQuality::Purple : ItemQuality::Normal;
}

ItemQualityState KItem::GetQualityState() const {
    switch (const ItemQuality quality = getItemKind()) {
        case ItemQuality::Gold: return {quality, m_Level};
        case ItemQuality::Blue:
        case ItemQuality::Purple: return {quality, m_RefineState};
        default: return {};
    }
}

bool KItem::IsPurpleMagicSlotUninlaid(int slot) const {
    return IsSlot(slot, kMagicSlots) && IsPurple() && !m_MagicAttribs[slot].IsSet() && m_MagicLevels[slot] == -1;
}

int KItem::GetTotalMagicLevel() const {
    // A level of -1 counts as well, since only zeros are left out: magic levels 3, 2, -1, 0, 0, 0
    // with no fusion levels give 12 - 9 = 3.
    const auto zeros = std::ranges::count(m_MagicLevels, 0) + std::ranges::count(m_FusionLevels, 0);
    return 2 * kMagicSlots - static_cast<int>(zeros);
}

bool KItem::CheckRequirement(MagicAttribId id) const {
    return std::ranges::count(m_RequireAttribs, id, &KMagicAttrib::attribId) > 0;
}

// Every February that the carry passes has the length that it has in the year given.
void KItem::SetTime(int year, int month, int day, int hour, int minute) {
    if (year < 1) {
        m_ExpireYear = m_ExpireMonth = m_ExpireDay = m_ExpireHour = m_ExpireMinute = 0;
        return;
    }
    const int leapDay = year % 4 == 0;
    const int monthLengths[] = {31, 28 + leapDay, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    const int yearLength = 365 + leapDay;

    const int64_t hours = int64_t{hour} + std::max(minute, 0) / 60;
    int64_t days = std::max<int64_t>(day + std::max<int64_t>(hours, 0) / 24, 1) - 1;  // these two count from 0
    // Whole years are taken out first, which leaves the loop below less than a year to walk
    // through.
    int64_t months = std::max(month, 1) - 1 + days / yearLength * 12;
    // For 31 January 2023, 25:70, hours is 26 and days is 31; January's 31 come off, which leaves
    // 1 February, 02:10.
    for (days %= yearLength; days >= monthLengths[months % 12]; months++) days -= monthLengths[months % 12];

    m_ExpireYear = Wrap(year + months / 12);
    m_ExpireMonth = static_cast<int>(months % 12) + 1;
    m_ExpireDay = static_cast<int>(days) + 1;
    // A negative sum of hours takes nothing from the day and is stored as hour 1.
    m_ExpireHour = hours < 0 ? 1 : static_cast<int>(hours % 24);
    m_ExpireMinute = std::max(minute, 0) % 60;
}

void KItem::RaiseSize(int width, int height) {
    if (width < 1 || height < 1) return;
    // Each side is judged by itself: 2 by 12 can still raise the width, while the height stays as
    // it was.
    if (width <= kLargestSide) m_Width = std::max(m_Width, width);
    if (height <= kLargestSide) m_Height = std::max(m_Height, height);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

const KMagicAttrib* KItem::GetRequirement(int slot) const {
    return IsSlot(slot, kRequireSlots) ? &m_RequireAttribs[slot] : nullptr;
}

int KItem::GetItemMagicLevel(int slot) const { return IsSlot(slot, kBaseSlots) ? m_BaseAttribs[slot].value1 : 0; }

void KItem::SetItemMagicLevel(int slot, int value) {
    if (IsSlot(slot, kBaseSlots)) m_BaseAttribs[slot].value1 = value;
}

bool KItem::HaveMaigc(MagicAttribId id, std::span<const ValueRange, 3> bounds) const {
    const auto within = [](int value, ValueRange range) {
        return (range.min == -1 || value >= range.min) && (range.max == -1 || value <= range.max);
    };
    for (int slot = 0; slot < kMagicSlots; slot++) {
        for (const KMagicAttrib& attrib : {m_MagicAttribs[slot], m_FusionAttribs[slot]}) {
            // Slots are searched in order, magic before fusion within each, and the first match
            // decides even if a later one would fit the bounds.
            if (attrib.attribId != id) continue;
            return within(attrib.value1, bounds[0]) && within(attrib.value2, bounds[1]) &&
                   within(attrib.value3, bounds[2]);
        }
    }
    return false;
}

void KItem::Paint(int x, int y, int mode) {
    constexpr int kCentred = 18, kHalfCell = 25;
    m_PaintX = x;
    m_PaintY = y;
    if (mode != kCentred || m_Width < 1) return;
    // Half the cells, rounded down, are taken off: a width of 3 moves the item 25 to the left, a
    // width of 1 not at all.
    m_PaintX = Wrap(x - int64_t{m_Width / 2} * kHalfCell);
    if (m_Height > 1) m_PaintY = Wrap(y - int64_t{m_Height / 2} * kHalfCell);
}

std::string KItem::ExtractChars(std::string_view text, size_t length) {
    std::string broken(text);
    if (length < broken.size()) broken.insert(length, "\n");
    return broken;
}
