// What worn pieces do for each other: series that wake hidden attributes, and suits that wake them all.

#include "base/data/KTabFile.h"
#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/shell/Series.h"

#include <algorithm>
#include <map>

// --- Series ---------------------------------------------------------------------------------------------------------

namespace {
// The two columns mirror each other: Head wakes Foot, and Foot is woken by Head. A change to one
// needs the matching change in the other, or InfectionNextEquip and GetEquipEnhance disagree.
struct SeriesLinks {
    std::array<EquipPart, 3> wokenBy, wakes;  // an entry that is left out is 0, and so counts as the head
};
}  // namespace

using enum EquipPart;
// clang-format off
static constexpr SeriesLinks kSeriesLinks[kEquipParts] = {
    /* Head    */ {{Body,    Amulet},  {Foot,    Ring1}},
    /* Body    */ {{Ring2,   Belt},    {Weapon,  Head}},
    /* Belt    */ {{Pendant, Cuff},    {Body,    Amulet}},
    /* Weapon  */ {{Amulet,  Body},    {Ring1,   Foot}},
    /* Foot    */ {{Weapon,  Head},    {Cuff,    Pendant}},
    /* Cuff    */ {{Foot,    Ring1},   {Belt,    Ring2}},
    /* Amulet  */ {{Belt,    Ring2},   {Head,    Weapon}},
    /* Ring1   */ {{Weapon,  Head},    {Pendant, Cuff}},
    /* Ring2   */ {{Cuff,    Pendant}, {Amulet,  Body}},
    /* Pendant */ {{Foot,    Ring1},   {Ring2,   Belt}},
    /* Horse   */ {{Mask,    Yinjian}, {Pifeng,  Shipin}},
    /* Mask    */ {{Yinjian, Shipin},  {Horse,   Pifeng}},
    /* Pifeng  */ {{Horse,   Mask},    {Shipin,  Yinjian}},
    /* Yinjian */ {{Pifeng,  Shipin},  {Mask,    Horse}},
    /* Shipin  */ {{Horse,   Pifeng},  {Yinjian, Mask}},
};
// clang-format on

static bool Strengthens(int series, const KItem& piece) {
    // The order of the arguments matters: the first series gives strength, the piece receives it.
    return IsSeries(series) && g_nAccrueSeries[series] == piece.m_Series;
}

// Counts the givers, which are the character's own series and the entries of wokenBy, up to
// kFullEnhance. A matching character and one matching entry make 2 before the cap.
int KItemList::GetEquipEnhance(EquipPart part) const {
    const KNpc* const character = Character();
    if (!character || !IsEquipPart(static_cast<int>(part))) return 0;
    // Decided before the slot is read, so even an empty slot gets kFullEnhance here. The range
    // needs Horse to Shipin to stay together in EquipPart.
    if ((part >= Horse && part <= Shipin) || m_worn.suitActive) return kFullEnhance;
    const int item = GetEquipment(part);
    if (!item) return 0;

    int count = Strengthens(character->m_cSeries, Item[item]);
    for (const EquipPart neighbour : kSeriesLinks[static_cast<int>(part)].wokenBy)
        if (const int other = GetEquipment(neighbour)) count += Strengthens(Item[other].m_Series, Item[item]);
    return std::min(count, kFullEnhance);
}

int KItemList::GetActiveAttribNum(int item) const { return GetEquipEnhance(_getEquipPlaceByItemIdx(item)); }

// Adds or removes the hidden attributes of the pieces that this one strengthens. The piece must be
// in its slot at the call, so removal has to come before it is taken off; with an empty slot
// nothing happens.
void KItemList::InfectionNextEquip(EquipPart part, bool apply) {
    KNpc* const character = Character();
    const int item = GetEquipment(part);
    if (!character || !item) return;
    for (const EquipPart neighbour : kSeriesLinks[static_cast<int>(part)].wakes) {
        const int other = GetEquipment(neighbour);
        if (!other || !Strengthens(Item[item].m_Series, Item[other])) continue;
        const int hidden = GetEquipEnhance(neighbour);
        // A named neighbour counts this piece, so 0 can arise only at the left-out third entry,
        // where the loop ends anyway.
        if (hidden < 1) return;
        if (apply)
            Item[other].ApplyHiddenMagicAttribToNPC(*character, hidden);
        else
            Item[other].RemoveHiddenMagicAttribFromNPC(*character, hidden);
    }
}

// --- Suits ----------------------------------------------------------------------------------------------------------

using SuitCounts = std::map<int, int>;  // suit id -> the pieces that make it active

static std::optional<SuitCounts> l_suitCounts;
static const FreshAtStart l_fresh(l_suitCounts);

static SuitCounts LoadSuitCounts() {
    constexpr int kLastSuit = 4095;
    SuitCounts counts;
    KTabFile table;
    table.Load("\\settings\\item\\004\\suite_activate_count.txt");
    for (int row = 2; row <= table.GetHeight(); row++) {
        const int suit = table.GetInteger(row, 1), pieces = table.GetInteger(row, 2);
        if (suit >= 1 && suit <= kLastSuit && pieces >= 1) counts[suit] = pieces;
    }
    return counts;
}

// The optional tells unread from empty: a table without usable rows is not read again, and the
// piece's own m_SetPieces decides.
static int PiecesNeeded(const KItem& piece) {
    if (!l_suitCounts) l_suitCounts = LoadSuitCounts();
    const auto listed = l_suitCounts->find(piece.m_SetId);
    return listed != l_suitCounts->end() ? listed->second : piece.m_SetPieces;
}

static int SuitOf(int item) { return item && Item[item].m_GoldId ? std::max(Item[item].m_SetId, 0) : 0; }

// Keeps its answer in m_worn for GetEquipEnhance, which goes by the last call, so call it again
// when the worn pieces change. If a suit needs 3, three worn pieces with its id complete it and
// two do not.
bool KItemList::GetIfActive() {
    const auto completesSuit = [&](int item) {
        // A suit of 0 is turned away first, or empty slots would count as a suit of their own.
        return SuitOf(item) && std::ranges::count(m_worn.parts, SuitOf(item), SuitOf) >= PiecesNeeded(Item[item]);
    };
    const KNpc* const character = Character();
    m_worn.suitActive =
        character && (character->m_nForcedSuit >= 1 || std::ranges::any_of(m_worn.parts, completesSuit));
    return m_worn.suitActive;
}

int KItemList::GetGoldColor(int suitId, int suitFirstRow) const {
    constexpr int kOwned = 1, kWorn = 2;
    int colour = 0;
    // The maximum lets a worn piece win over one merely owned, whatever the order of the slots.
    for (const ItemListSlot& slot : m_slots)
        if (Item[slot.item].m_SetId == suitId && Item[slot.item].m_SetFirstRow == suitFirstRow)
            colour = std::max(colour, slot.pos.place == pos_equip ? kWorn : kOwned);
    return colour;
}
