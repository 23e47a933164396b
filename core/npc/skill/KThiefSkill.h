#pragma once

#include "core/npc/skill/ISkill.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct MissleStateRecord;

inline constexpr int kThiefSkillId = 400;
inline constexpr std::string_view kThiefSkillFile = "\\SETTINGS\\THIEFSKILL.TXT";

/// The skill of stealing from another character. It has a table of its own and one level; what is stolen, the server decides.
class KThiefSkill final : public ISkill {
public:
    /// The table's one row, named by its titles.
    struct Settings {
        int SkillId = kThiefSkillId;  ///< under which the manager serves it
        std::string SkillName, Desc, SkillIcon;
        int AttackRadius = 50;  ///< map pixels
        int TimePerCast = 40;   ///< logic frames
        NPCATTRIB SkillCostType = NPCATTRIB::Mana;
        int Cost = 50;
        bool CostUsePrecent = false;
        std::string Movie;                                     ///< played on the thief
        std::shared_ptr<const MissleStateRecord> TargetMovie;  ///< on the victim

        // Only the server heeds these.
        bool TargetEnemy = false, TargetAlly = false, TargetObj = false;
        int ThiefPercent = 0, ThiefStyle = 0;
        uint32_t Param1 = 0;
    };

    bool LoadSetting(std::string_view path);  ///< false: no such table, and all stays as it was
    const Settings& GetSettings() const { return m_settings; }

    bool CanCastSkill(int caster, int& x, int& y) const override;
    bool NewCanCastSkill(int caster, int x, int y) const override;
    bool DoSkill(KNpc& thief, int x, int y) const;  ///< starts the action
    void OnSkill(KNpc& thief) const;                ///< at its stroke: starts the cool-down

    int GetSkillId() const override { return kThiefSkillId; }
    const std::string& GetSkillName() const override { return m_settings.SkillName; }
    SkillStyle GetSkillStyle() const override { return SkillStyle::Thief; }
    void LoadSkillLevelData(int, int) override {}
    NPCATTRIB GetSkillCostType() const override { return m_settings.SkillCostType; }
    int GetSkillCost(const KNpc* caster) const override;
    bool IsTargetOnly() const override { return true; }
    bool IsTargetEnemy() const override { return true; }
    bool IsTargetAlly() const override { return true; }
    bool IsTargetOther() const override { return false; }
    bool IsTargetObj() const override { return false; }
    bool IsTargetSelf() const override { return false; }
    int GetAttackRadius() const override { return m_settings.AttackRadius; }
    int getBackAttackRadius() const override { return m_settings.AttackRadius; }
    int ChangeAttackRadius(int delta) override;
    const std::string& getIconPath() const override { return m_settings.SkillIcon; }

private:
    Settings m_settings;
};
