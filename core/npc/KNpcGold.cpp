/*
 * Turns a monster into a golden variant by changing its current values, and turns it back by the
 * reverse arithmetic. Two lists pair a column of the settings table with an Entry member and the
 * monster's value it acts on, so loading, applying and undoing run over the same pairs.
 * SetGoldCurrentType calls RecoverBackData before it applies a new type. No old figures are
 * stored: the undo computes them from the entry, which must therefore still hold what was applied.
 */
#include "core/npc/KNpcGold.h"

#include "base/data/KTabFile.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"

#include <algorithm>

KNpcGoldTemplate g_NpcGoldTemplate;
static const FreshAtStart l_fresh(g_NpcGoldTemplate);

namespace {

using Entry = KNpcGoldTemplate::Entry;
constexpr int kLastGoldType = 16;

// A factor of 0 wipes out the value, so no division can bring it back; afterZero then takes its
// place, for example 100 for the greatest life.
constexpr struct {
    const char* column;
    int Entry::*factor;
    int& (*value)(KNpc&);
    int afterZero;  // what is left when a factor below 1 cannot be divided out
} kMultiplied[] = {
    {"Exp", &Entry::exp, [](KNpc& npc) -> int& { return npc.m_nExpValue; }, 1},
    {"Life", &Entry::life, [](KNpc& npc) -> int& { return npc.m_nCurLifeMax; }, 100},
    {"LifeReplenish", &Entry::lifeReplenish, [](KNpc& npc) -> int& { return npc.m_nCurLifeReplenish; }, 0},
    {"AttackRating", &Entry::attackRating, [](KNpc& npc) -> int& { return npc.m_nCurAttackRating; }, 0},
    {"Defense", &Entry::defence, [](KNpc& npc) -> int& { return npc.m_nCurDefence; }, 0},
    {"MinDamage", &Entry::minDamage, [](KNpc& npc) -> int& { return npc.m_PhysicsDamage.value1; }, 0},
    {"MaxDamage", &Entry::maxDamage, [](KNpc& npc) -> int& { return npc.m_PhysicsDamage.value3; }, 5},
};

constexpr struct {
    const char* column;
    int Entry::*amount;
    int NpcCurValues::*value;
} kAdded[] = {
    {"Treasure", &Entry::treasure, &KNpc::m_nTreasure},
    {"WalkSpeed", &Entry::walkSpeed, &KNpc::m_nCurWalkSpeed},
    {"RunSpeed", &Entry::runSpeed, &KNpc::m_nCurRunSpeed},
    {"AttackSpeed", &Entry::attackSpeed, &KNpc::m_nCurAttackSpeed},
    {"CastSpeed", &Entry::castSpeed, &KNpc::m_nCurCastSpeed},
};

constexpr const char* kResistColumns[kElementCount] = {"FireResist", "ColdResist", "PoisonResist", "LightingResist",
                                                       "PhycicsResist"};

}  // namespace

bool KNpcGoldTemplate::Init() {
    KTabFile table;
    if (!table.Load("\\settings\\npc\\NpcGoldTemplate.txt")) return false;

    m_Entries = {};
    // Type 1 stands in row 2, so a table of 17 rows gives types 1 to 16. The upper bound of 29
    // keeps the loop inside the array.
    m_nCount = std::clamp<int>(table.GetHeight() - 1, 0, m_Entries.size() - 1);
    for (int type = 1; type <= m_nCount; type++) {
        Entry& entry = m_Entries[type];
        const int row = type + 1;
        // A missing factor reads as 1, which leaves the monster's value as it is.
        for (const auto& figure : kMultiplied) entry.*figure.factor = table.GetInteger(row, figure.column, 1);
        for (const auto& figure : kAdded) entry.*figure.amount = table.GetInteger(row, figure.column);
        for (int element = 0; element < kElementCount; element++) {
            entry.resist[element] = table.GetInteger(row, kResistColumns[element]);
            entry.resistMax[element] = table.GetInteger(row, kResistColumns[element] + std::string("Max"));
        }
    }
    return true;
}

void KNpcGold::Init(int npc) {
    *this = {};
    m_nNpcIndex = npc;
}

void KNpcGold::SetGoldCurrentType(int type) {
    if (type < 1 || type > kLastGoldType) return ClientClearState();
    // This must run before m_nGoldType changes, since the undo looks up its entry by the old type.
    RecoverBackData();
    m_nGoldType = type;
    m_bApplied = true;

    KNpc& npc = Npc[m_nNpcIndex];
    const Entry& entry = g_NpcGoldTemplate[type];
    npc.m_nCurResist = entry.resist;
    npc.m_nCurResistMax = entry.resistMax;
    for (const auto& figure : kMultiplied) figure.value(npc) = WrapMul(figure.value(npc), entry.*figure.factor);
    for (const auto& figure : kAdded) npc.*figure.value = WrapAdd(npc.*figure.value, entry.*figure.amount);
    // Follows the multiplication, so that the monster starts with its new maximum.
    npc.m_nCurLife = npc.m_nCurLifeMax;
}

void KNpcGold::RecoverBackData() {
    if (!m_bApplied) return;
    // Cleared at once, so a second call cannot divide the same values again.
    m_bApplied = false;
    if (m_nGoldType > g_NpcGoldTemplate.GetCount()) return;

    KNpc& npc = Npc[m_nNpcIndex];
    const Entry& entry = g_NpcGoldTemplate[m_nGoldType];
    for (const auto& figure : kMultiplied) {
        const int factor = entry.*figure.factor;
        // The division gives back the old value as long as the product did not wrap and nothing
        // else has changed it: 120 times 3 is 360, and 360 / 3 is 120.
        figure.value(npc) = factor > 0 ? figure.value(npc) / factor : figure.afterZero;
    }
    for (const auto& figure : kAdded) npc.*figure.value = WrapSub(npc.*figure.value, entry.*figure.amount);
}
