#include "core/npc/skill/KSkillManager.h"

#include "base/file/Path.h"
#include "base/script/KLuaScript.h"
#include "core/FreshAtStart.h"
#include "core/npc/skill/KThiefSkill.h"
#include "core/shell/CoreTables.h"

#include <algorithm>

KSkillManager g_SkillManager;

namespace {

const FreshAtStart l_fresh(g_SkillManager);

constexpr int kUsualMaxLevel = 20;

bool IsTableStyle(SkillStyle style) { return style >= SkillStyle::Missles && style <= SkillStyle::Passive; }

}  // namespace

KSkillManager::KSkillManager() = default;
KSkillManager::~KSkillManager() = default;

bool KSkillManager::Init() {
    m_SkillInfo.clear();
    m_SkillInfo.resize(kMaxSkillId + 1);
    m_thiefSkill = std::make_unique<KThiefSkill>();
    m_scripts.clear();

    const KTabFile& table = g_OrdinSkillsSetting;
    m_nMaxSkillId = table.GetHeight();
    if (m_nMaxSkillId < 1) return false;

    const int ids = table.FindColumn("SkillId"), styles = table.FindColumn("SkillStyle"),
              maxLevels = table.FindColumn("MaxLevel");
    for (int row = 2; row <= table.GetHeight(); row++) {
        const int id = table.GetInteger(row, ids, -1), style = table.GetInteger(row, styles, -1);
        if (!IsSkillId(id)) continue;
        const int maxLevel = std::max(table.GetInteger(row, maxLevels, kUsualMaxLevel), 0);
        m_SkillInfo[id] = style < 0 ? TSkillInfo{} : TSkillInfo{row, SkillStyle{style}, maxLevel};
    }
    AddThiefSkill();
    return true;
}

void KSkillManager::AddThiefSkill() {
    if (!m_thiefSkill->LoadSetting(kThiefSkillFile)) return;
    const int id = m_thiefSkill->GetSettings().SkillId;
    if (IsSkillId(id)) m_SkillInfo[id] = {.m_nTabRow = 2, .m_nSkillStyle = SkillStyle::Thief, .m_nMaxLevel = 1};
}

ISkill* KSkillManager::GetSkill(int id, int level) {
    const TSkillInfo* info = FindServed(id, level);
    if (info && info->m_nSkillStyle == SkillStyle::Thief) return m_thiefSkill.get();
    return GetTableSkill(id, level);
}

KSkill* KSkillManager::GetTableSkill(int id, int level) {
    TSkillInfo* info = FindServed(id, level);
    if (!info || !IsTableStyle(info->m_nSkillStyle)) return nullptr;
    info->levels.resize(kMaxSkillLevel);
    auto& skill = info->levels[level - 1];
    if (!skill) skill = InstanceSkill(*info, id, level);
    return skill.get();
}

int KSkillManager::GetSkillMaxLevel(int id) const {
    return id > 0 && id < std::ssize(m_SkillInfo) ? m_SkillInfo[id].m_nMaxLevel : 0;
}

KSkillManager::TSkillInfo* KSkillManager::FindServed(int id, int level) {
    const bool served = IsSkillId(id) && id <= m_nMaxSkillId && IsSkillLevel(level) && m_SkillInfo[id].m_nTabRow > 0;
    return served ? &m_SkillInfo[id] : nullptr;
}

// What a level's script does not set is inherited from the level that was asked for first.
std::unique_ptr<KSkill> KSkillManager::InstanceSkill(TSkillInfo& info, int id, int level) {
    auto skill = std::make_unique<KSkill>();
    if (info.m_nInstanceLevel) {
        *skill = *info.levels[info.m_nInstanceLevel - 1];
    } else {
        skill->GetInfoFromTabFile(info.m_nTabRow);
        info.m_nInstanceLevel = level;
    }
    skill->LoadSkillLevelData(level, info.m_nTabRow);
    skill->m_data.SkillId = id;
    skill->m_data.Level = level;
    return skill;
}

KLuaScript* KSkillManager::GetLevelScript(const std::string& path) {
    g_SetFilePath("\\");
    const auto [entry, isNew] = m_scripts.try_emplace(g_GetPackPath(path));
    if (isNew) {
        auto script = std::make_unique<KLuaScript>();
        if (script->Init() && script->Load(path)) entry->second = std::move(script);
    }
    return entry->second.get();
}
