/*
 * Fills the one PlayerSet with its tables and prepares the player records. KPlayerSet::Init first
 * returns to the defaults, loads the two tables of levels, then releases and numbers each record,
 * and reads the starting attributes and guild settings last. A table that cannot be loaded ends it
 * with false at that point, but the guild settings may be missing.
 */
#include "core/player/KPlayerSet.h"

#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"
#include "core/player/KPlayer.h"

KPlayerSet PlayerSet;
static const FreshAtStart l_fresh(PlayerSet);

bool KNewPlayerAttribute::Init() {
    static constexpr const char* kSections[] = {"metal", "wood", "water", "fire", "earth"};
    KIniFile ini;
    if (!ini.Load("\\settings\\npc\\player\\NewPlayerBaseAttribute.ini")) return false;
    for (size_t series = 0; series < m_BySeries.size(); series++) {
        const auto read = [&](const char* key) { return ini.GetInteger(kSections[series], key); };
        m_BySeries[series] = {read("Strength"), read("Dexterity"), read("Vitality"), read("Engergy"), read("Lucky")};
    }
    return true;
}

void TongSettings::Load() {
    KIniFile ini;
    if (!ini.Load("\\settings\\tong\\TongSet.ini")) return;
    level = ini.GetInteger("TongCreate", "Level", level);
    leadLevel = ini.GetInteger("TongCreate", "LeadLevel", leadLevel);
    money = ini.GetInteger("TongCreate", "Money", money);
    item = ini.GetInteger("TongCreate", "Item", item);
    // A file without this key gives -1, whereas a missing file leaves the fee at 0.
    campFee = ini.GetInteger("TongSet", "CampFee", -1);
}

bool KPlayerSet::Init() {
    *this = {};
    m_nFree = ClientPlayerIndex;
    if (!m_LevelAdd.Init() || !m_LeadExp.Init()) return false;
    for (int index = 0; index < kMaxPlayer; index++) {
        Player[index].Release();
        Player[index].SetPlayerIndex(index);
        Player[index].m_ItemList.Init(index);
    }
    if (!m_NewPlayerAttribute.Init()) return false;
    m_TongSettings.Load();
    return true;
}
