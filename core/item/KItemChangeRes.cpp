/*
 * Finds the number of the look that a worn piece gives the body, using tables that Init loads and
 * that must be there before any look-up. Ordinary pieces go from particular type and level through
 * RowOf to a row, and LookIn turns that row's cell into a look counted from 0. Gold and platinum
 * pieces are instead searched for by their id.
 */
#include "core/item/KItemChangeRes.h"

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"

#include <cstdio>

KItemChangeRes g_ItemChangeRes;
static const FreshAtStart l_fresh(g_ItemChangeRes);

// Column 2 holds the look as a row of the body part's own table, whose first look stands in row 2.
static constexpr int kLookColumn = 2, kFirstLook = 2;
static constexpr int kPlainClothes = 19;
static constexpr int kBareRow = 2;  // the look without a piece; ten rows for each particular type follow

bool KItemChangeRes::Init() {
    constexpr char kPlatinum[] = "\\settings\\item\\PlatinaequipRes.txt";
    // Loading stops at the first failure, so the tables named after it stay unloaded; only a
    // failure of the platinum table is printed.
    if (!m_melee.Load("\\settings\\item\\MeleeRes.txt") || !m_range.Load("\\settings\\item\\RangeRes.txt") ||
        !m_armor.Load("\\settings\\item\\ArmorRes.txt") || !m_helm.Load("\\settings\\item\\HelmRes.txt") ||
        !m_horse.Load("\\settings\\item\\HorseRes.txt") || !m_pifeng.Load("\\settings\\item\\PiFengRes.txt") ||
        !m_gold.Load("\\settings\\item\\GolditemRes.txt") || !m_chiBang.Load("\\settings\\item\\ChiBangRes.txt"))
        return false;
    if (m_platina.Load(kPlatinum)) return true;
    std::printf("load config(%s)error!\n", kPlatinum);
    return false;
}

static int RowOf(int particular, int level) {
    // Type 0 fills rows 3 to 12 with levels 1 to 10 and type 1 begins at row 13; type 3 at level 4
    // is row 36. The sum is made in 64 bits so that a huge type cannot overflow it.
    return level == 0 ? kBareRow : Wrap(int64_t{particular} * 10 + level + kBareRow);
}

static int LookIn(const KTabFile& table, int row, int fallback = kFirstLook) {
    // The fallback is shifted like a cell from the table, so kPlainClothes comes out as look 17.
    return WrapSub(table.GetInteger(row, kLookColumn, fallback), kFirstLook);
}

int KItemChangeRes::GetWeaponRes(EquipmentKind kind, int particular, int level) const {
    // Level 0 is answered from the melee table whatever the kind, because bare hands have their
    // row there.
    if (level == 0 || kind == EquipmentKind::MeleeWeapon) return LookIn(m_melee, RowOf(particular, level));
    if (kind != EquipmentKind::RangeWeapon) return 0;
    return LookIn(m_range, WrapSub(RowOf(particular, level), 1));  // this table has no row for bare hands
}

int KItemChangeRes::GetArmorRes(int particular, int level) const {
    return LookIn(m_armor, RowOf(particular, level), kPlainClothes);
}

int KItemChangeRes::GetHelmRes(int particular, int level) const {
    return LookIn(m_helm, RowOf(particular, level), kPlainClothes);
}

int KItemChangeRes::GetHorseRes(int particular, int level) const {
    return level == 0 ? -1 : LookIn(m_horse, RowOf(particular, level));
}

int KItemChangeRes::GetPifengRes(int particular, int level) const {
    // The cell is returned as it stands, without the shift by kFirstLook that LookIn makes.
    return m_pifeng.GetInteger(RowOf(particular, level), kLookColumn, kFirstLook);
}

static int LookOfId(const KTabFile& table, int id) {
    // Walks the table from the top on each call, and the first row with the id wins.
    for (int row = 1; row <= table.GetHeight(); row++)
        if (table.GetInteger(row, 1, 2) == id) return LookIn(table, row);
    return 0;
}

int KItemChangeRes::GetGoldItemRes(int goldId) const { return LookOfId(m_gold, goldId); }
int KItemChangeRes::GetPlatinaRes(int goldId) const { return LookOfId(m_platina, goldId); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KItemChangeRes::GetChiBangRes(int particular, int level) const {
    // As with GetPifengRes, the cell is not shifted.
    return m_chiBang.GetInteger(RowOf(particular, level), kLookColumn, kFirstLook);
}
