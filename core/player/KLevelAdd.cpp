#include "core/player/KLevelAdd.h"

#include "base/data/KTabFile.h"
#include "core/Wrapping.h"
#include "core/npc/NpcEnums.h"
#include "core/shell/Series.h"

#include <algorithm>

static constexpr SeriesTable kLifePerVitality{8, 5, 6, 7, 3};
static constexpr SeriesTable kStaminaPerVitality{0, 0, 0, 0, 0};
static constexpr SeriesTable kManaPerEnergy{1, 3, 3, 2, 4};

static int Factor(const SeriesTable& factors, int series) { return IsSeries(series) ? factors[series] : 0; }
static bool IsLevel(int level) { return level >= 1 && level <= KLevelAdd::kMaxLevel; }

bool KLevelAdd::Init() {
    KTabFile table;
    if (!table.Load("\\settings\\npc\\player\\level_exp.txt")) return false;
    for (int level = 1; level <= kMaxLevel; level++)
        m_levelExp[level - 1] = static_cast<int>(std::clamp<double>(table.GetDouble(level + 1, 2), 0, INT32_MAX));

    if (!table.Load("\\settings\\npc\\player\\level_add.txt")) return false;
    for (int series = 0; series < kSeriesCount; series++) {
        const auto column = [&](int number) { return table.GetInteger(series + 2, number); };
        m_growth[series] = {
            .life = column(2),
            .mana = column(5),
            .leadExpShare = column(9),
            .stamina = {column(3), column(4)},
            .staminaBase = {column(15), column(16)},
            .resistPercent = {column(10), column(11), column(12), column(13), column(14)},
        };
    }
    return true;
}

const KLevelAdd::Growth& KLevelAdd::Of(int series) const {
    static const Growth none;
    return IsSeries(series) ? m_growth[series] : none;
}

int KLevelAdd::GetLevelExp(int level) const { return IsLevel(level) ? m_levelExp[level - 1] : 0; }

int KLevelAdd::GetLifePerVitality(int series) const { return Factor(kLifePerVitality, series); }
int KLevelAdd::GetStaminaPerVitality(int series) const { return Factor(kStaminaPerVitality, series); }
int KLevelAdd::GetManaPerEnergy(int series) const { return Factor(kManaPerEnergy, series); }

int KLevelAdd::GetResist(int series, int level, int element) const {
    if (level < 1 || level >= kMaxLevel || element < 0 || element >= kElementCount)
        return 0;  // the last level has none
    return WrapMul(level, Of(series).resistPercent[element]) / 100;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KLevelAdd::GetStaminaCurLevelBase(int series, bool second, int level) const {
    if (!IsLevel(level)) return 0;
    return WrapAdd(GetStaminaBase(series, second), WrapMul(level - 1, GetStaminaPerLevel(series, second)));
}
