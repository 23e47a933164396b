#pragma once

#include "core/npc/skill/KSkill.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class KLuaScript;
class KThiefSkill;

/// Makes each skill at each level when it is first asked for, and keeps it until the next Init.
class KSkillManager {
public:
    KSkillManager();
    ~KSkillManager();

    bool Init();  ///< after the skill table is loaded; false: it is empty

    ISkill* GetSkill(int id, int level);       ///< null: the tables have no such skill, or the level is not 1..63
    KSkill* GetTableSkill(int id, int level);  ///< null for the steal skill too
    int GetSkillMaxLevel(int id) const;        ///< 0 for an unknown skill

    KLuaScript* GetLevelScript(const std::string& path);  ///< loaded once for all its skills; null: it does not load

    int m_nMaxSkillId = 0;  ///< the rows of the skill table; no id above it is served

private:
    struct TSkillInfo {
        int m_nTabRow = 0;  ///< 0: no usable definition
        SkillStyle m_nSkillStyle{-1};
        int m_nMaxLevel = 0;
        int m_nInstanceLevel = 0;                     ///< the level that was made first: later ones are copied from it
        std::vector<std::unique_ptr<KSkill>> levels;  ///< by level - 1, once one was made
    };

    TSkillInfo* FindServed(int id, int level);
    std::unique_ptr<KSkill> InstanceSkill(TSkillInfo&, int id, int level);
    void AddThiefSkill();

    std::vector<TSkillInfo> m_SkillInfo;  ///< by id
    std::unique_ptr<KThiefSkill> m_thiefSkill;
    std::map<std::string, std::unique_ptr<KLuaScript>> m_scripts;
};
extern KSkillManager g_SkillManager;
