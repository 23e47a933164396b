/*
 * Loads the item tables of one version and finds rows in them by index, by type and level, or by
 * kind. Init loads table after table and stops at the first failure; once all are in, InitMAIT
 * sorts the rows of the magic attribute table into lists by position, kind, series and level.
 * GetCMIT hands out those lists, so it has nothing to offer until Init has succeeded. The lists
 * are appended to, so a second Init on the same object would enter each row again.
 */
#include "core/item/KLibOfBPT.h"

#include "base/common/KRandom.h"
#include "core/Wrapping.h"

#include <algorithm>

static constexpr bool Within(int value, int count) { return value >= 0 && value < count; }

bool KLibOfBPT::LoadEquipment(int version) {
    using enum EquipmentKind;
    // The number of the kind is its place in m_equipment, the same one that GetEquipmentRecord
    // looks up.
    const auto load = [&](EquipmentKind kind, auto... names) {
        return m_equipment[static_cast<int>(kind)].Load(version, {names...});
    };
    // clang-format off
    return load(MeleeWeapon, "MeleeWeapon.txt")
        && load(RangeWeapon, "RangeWeapon.txt")
        && load(Armor,       "Armor.txt")
        && load(Helm,        "Helm.txt")
        && load(Boot,        "Boot.txt")
        && load(Belt,        "Belt.txt")
        && load(Amulet,      "Amulet.txt")
        && load(Ring,        "Ring.txt")
        && load(Cuff,        "Cuff.txt")
        && load(Pendant,     "Pendant.txt")
        && load(Horse,       "Horse.txt")
        && load(Mask,        "Mask.txt")
        && load(Pifeng,      "Pifeng.txt", "Mantle.txt")
        && load(Yinjian,     "Yinjian.txt", "Signet.txt")
        && load(Shipin,      "Shipin.txt");
    // clang-format on
}

// The && chain leaves every table after a failed one unloaded, and the index is then not built
// either.
bool KLibOfBPT::Init(int version) {
    // clang-format off
    const bool loaded = LoadEquipment(version)
        && m_gold.Load(version,      {"goldequip.txt", "golditem.txt"})
        && m_medicine.Load(version,  {"potion.txt"})
        && m_quest.Load(version,     {"questkey.txt"})
        && m_script.Load(version,    {"magicscript.txt"})
        && m_portal.Load(version,    {"TownPortal.txt"})
        && m_mine.Load(version,      {"mine.txt"})
        && m_magic.Load(version,     {"magicattrib.txt"})
        && m_goldMagic.Load(version, {"magicattrib_ge.txt"})
        && m_levels.Load(version,    {"magicattriblevel.txt"})
        && m_fusion.Load(version,    {"fusion.txt"})
        && m_platina.Load(version,   {"platinaequip.txt"});
    // clang-format on
    if (loaded) InitMAIT();
    return loaded;
}

void KLibOfBPT::InitMAIT() {
    // Taking the rows in table order on the outside is what keeps the indexes in each list rising.
    for (int index = 0; index < m_magic.GetCount(); index++) {
        const KBASICPROP_MAGICATTRIB& row = m_magic.Rows()[index];
        if (!Within(row.Position, kPositions)) continue;
        for (int kind = 0; kind < kMagicKinds; kind++) {
            for (int series = 0; series < kSeriesCount; series++) {
                // A weight of 0 bars the row from that kind, and series -1 admits it to all five.
                if (row.KindWeights[kind] == 0 || (row.Series != -1 && row.Series != series)) continue;
                // A row is open from its own level upwards. One of level 3 enters the lists for 3
                // to 10, so with series -1 it lands in 40 lists for each kind it has a weight for.
                for (int level = std::max(row.Level, 1); level <= kLevels; level++)
                    m_index[row.Position][kind][series][level - 1].push_back(index);
            }
        }
    }
}

const KBPT_ClassMAIT* KLibOfBPT::GetCMIT(int position, int kind, int series, int level) const {
    if (!Within(position, kPositions) || !Within(kind, kMagicKinds) || !IsSeries(series)) return nullptr;
    // Levels count from 1 and the lists from 0. A valid slot that no row fits answers an empty
    // list, not null.
    return level >= 1 && level <= kLevels ? &m_index[position][kind][series][level - 1] : nullptr;
}

const KBASICPROP_EQUIPMENT* KLibOfBPT::GetEquipmentRecord(EquipmentKind kind, int index) const {
    const int table = static_cast<int>(kind);
    return Within(table, kEquipmentKinds) ? m_equipment[table].GetRecord(index) : nullptr;
}

// Ten rows for each particular type, levels 1 to 10; masks have no levels.
const KBASICPROP_EQUIPMENT* KLibOfBPT::FindEquipment(EquipmentKind kind, int particular, int level) const {
    if (kind == EquipmentKind::Mask) return GetEquipmentRecord(kind, particular);
    // Particular type 3 at level 4 is row 3 * 10 + 4 - 1 = 33. The level has to be within 1 to 10,
    // as level 11 would give row 40, the first of type 4. The product is taken in 64 bits, so a
    // large type cannot overflow before Wrap.
    return GetEquipmentRecord(kind, Wrap(int64_t{particular} * kLevels + level - 1));
}

const KBASICPROP_MINE* KLibOfBPT::GetMine(int index) const {
    // Only -1 draws at random; any other index goes to the table as it is.
    return m_mine.GetRecord(index == -1 ? static_cast<int>(g_Random(m_mine.GetCount())) : index);
}

const KBASICPROP_MAGICSCRIPT* KLibOfBPT::FindMagicScriptRecord(int detail, int particular) const {
    // Searches from the top, so the order of the rows decides when several match.
    for (const auto& row : m_script.Rows())
        if (row.DetailType == detail && (particular < 0 || row.ParticularType == particular)) return &row;
    return nullptr;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KLibOfBPT::GetEquipmentRecordNumber(EquipmentKind kind) const {
    const int table = static_cast<int>(kind);
    return Within(table, kEquipmentKinds) ? m_equipment[table].GetCount() : 0;
}
