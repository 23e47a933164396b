#pragma once

#include "core/npc/skill/SkillData.h"

#include <string>

class KNpc;

/// Nothing calls this yet: where a skill's icon is to be drawn.
struct SkillIconImage {
    std::string sprite;  ///< empty: nothing to draw
    int x = 0, y = 0;
    int opacity = 255, frame = -1;
};

/// One skill at one level, shared by all characters and owned by g_SkillManager. A cast aims at the map point (x, y), or, when
/// x is kAimAtNpc, at the character y.
class ISkill {
public:
    virtual ~ISkill() = default;

    virtual int GetSkillId() const = 0;
    virtual const std::string& GetSkillName() const = 0;
    virtual SkillStyle GetSkillStyle() const = 0;
    virtual void LoadSkillLevelData(int level, int row) = 0;
    virtual const SkillData& Data() const;  ///< all 0 for a skill that does not come from the skill table

    virtual bool CanCastSkill(int caster, int& x, int& y) const = 0;   ///< may turn the aim to the caster
    virtual bool NewCanCastSkill(int caster, int x, int y) const = 0;  ///< whether its equipment allows it
    virtual NPCATTRIB GetSkillCostType() const = 0;
    virtual int GetSkillCost(const KNpc* caster) const = 0;  ///< the caster may be null

    virtual bool IsTargetOnly() const = 0;
    virtual bool IsTargetEnemy() const = 0;
    virtual bool IsTargetAlly() const = 0;
    virtual bool IsTargetOther() const = 0;
    virtual bool IsTargetObj() const = 0;
    virtual bool IsTargetSelf() const = 0;

    virtual int GetAttackRadius() const = 0;      ///< map pixels
    virtual int ChangeAttackRadius(int) = 0;      ///< the new radius
    virtual int getBackAttackRadius() const = 0;  ///< before any change

    virtual bool IsAura() const { return false; }
    virtual int GetEquiptLimited() const { return kAnyWeapon; }  ///< a weapon key
    virtual HorseLimit GetHorseLimited() const { return HorseLimit::Any; }
    virtual int GetDelayPerCast() const { return kUsualCoolDown; }  ///< logic frames
    virtual int GetHorsePerCast() const { return kUsualCoolDown; }
    virtual bool IsPhysical() const { return false; }

    virtual const std::string& getIconPath() const = 0;

    static constexpr int kUsualCoolDown = 180;

    // Nothing calls these yet.
    int GetSkillLevelUpScriptId() const { return 0; }
    SkillIconImage DrawSkillIcon(int x, int y) const { return {getIconPath(), x, y}; }
};
