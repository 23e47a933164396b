#pragma once

#include "core/npc/skill/ISkill.h"

#include <string>
#include <string_view>

class KITabFile;
class KMissle;

enum class eSkillLauncherType : int { Npc = 0, Missle = 2 };

/// In place of a line's or spread's x: its y is then a direction.
inline constexpr int kAimAtDirection = -2;

/// One cast of a table skill.
struct SkillCast {
    int launcher = 0;  ///< index of a character, or of a missile
    int x = 0, y = 0;
    int waitTime = 0;  ///< logic frames by which every missile starts later
    eSkillLauncherType type = eSkillLauncherType::Npc;
    int formArg = 0;  ///< kept in its missiles
};

enum class MissleEvent { Start = 1, Fly = 2, Collide = 3, Vanish = 4 };

/// A skill of the skill table at one level.
class KSkill final : public ISkill {
public:
    // --- Loading ---
    bool GetInfoFromTabFile(int row);  ///< of the skill table
    bool GetInfoFromTabFile(const KITabFile&, int row);
    void LoadSkillLevelData(int level, int row) override;
    bool ParseString2MagicAttrib(int level, std::string_view name, std::string_view value);  ///< false: no such name

    // --- What it is ---
    const SkillData& Data() const override { return m_data; }
    int GetSkillId() const override { return m_data.SkillId; }
    const std::string& GetSkillName() const override { return m_data.SkillName; }
    SkillStyle GetSkillStyle() const override { return m_data.SkillStyle; }
    NPCATTRIB GetSkillCostType() const override { return m_data.SkillCostType; }
    int GetSkillCost(const KNpc*) const override { return m_data.CostValue; }
    bool IsTargetOnly() const override { return m_data.TargetOnly; }
    bool IsTargetEnemy() const override { return m_data.TargetEnemy; }
    bool IsTargetAlly() const override { return m_data.TargetAlly; }
    bool IsTargetOther() const override { return m_data.TargetOther; }
    bool IsTargetObj() const override { return m_data.TargetObj; }
    bool IsTargetSelf() const override { return m_data.TargetSelf; }
    int GetAttackRadius() const override { return m_attackRadius; }
    int getBackAttackRadius() const override { return m_attackRadius; }
    int ChangeAttackRadius(int) override { return m_attackRadius; }  ///< a table skill keeps the radius that it has
    bool IsAura() const override { return m_data.IsAura; }
    int GetEquiptLimited() const override { return m_data.EqtLimit; }
    HorseLimit GetHorseLimited() const override { return m_data.HorseLimit; }
    int GetDelayPerCast() const override { return m_data.TimePerCast; }
    int GetHorsePerCast() const override { return m_data.TimePerCastOnHorse; }
    bool IsPhysical() const override { return m_data.IsPhysical; }
    const std::string& getIconPath() const override { return m_data.SkillIcon; }

    // --- Casting ---
    bool CanCastSkill(int caster, int& x, int& y) const override;
    bool NewCanCastSkill(int caster, int x, int y) const override;  ///< false for all but the own character
    void PlayPreCastSound(bool female) const;
    void SetEnChance(int percent) { m_enChance = percent; }  ///< the enhancement of the cast, before each one
    int GetEnChance() const { return m_enChance; }

    /// Casts it and then its start skills. `stateMode` goes to the state of a passive skill. False: refused, or its start skill
    /// cannot be had.
    bool Cast(int launcher, int x, int y, int waitTime = 0, eSkillLauncherType = eSkillLauncherType::Npc,
              int formArg = 0, int stateMode = 0) const;
    void CastMissles(const SkillCast&) const;
    bool CastPassivitySkill(int caster, int stateMode) const;
    int GetMissleGenerateTime(int i) const;  ///< frames that the i-th child waits; some modes draw random numbers
    void EnChanceSkill(int owner) const;     ///< enhances the owner's skills that this one names

    // Kinds of cast that only the server carries out.
    bool CastStateSkill() const { return true; }
    bool CastToolStateSkill() const { return true; }
    bool CastInitiativeSkill() const { return true; }
    bool CastSkill() const { return true; }

    // --- Told by its missiles; true when a further skill was cast ---
    bool FlyEvent(const KMissle& missle) const { return OnMissleEvent(MissleEvent::Fly, missle); }
    bool Collidsion(const KMissle& missle) const { return OnMissleEvent(MissleEvent::Collide, missle); }
    bool Vanish(const KMissle& missle) const { return OnMissleEvent(MissleEvent::Vanish, missle); }
    bool OnMissleEvent(MissleEvent, const KMissle&) const;

    // --- Descriptions, with colour tags ---
    /// Appends cost, attributes and event skills. `full` adds the range, and puts the series damage before the whole text.
    void GetDescAboutLevel(std::string& text, bool full) const;
    std::string GetWeaponLimitDescription() const;  ///< empty: any weapon will do, or the settings have no text

private:
    friend class KSkillManager;

    void SetAttackRadius(int configured);
    void TakeSkillParameter(const KMagicAttrib&, std::string_view text);
    void TakeEvent(const KMagicAttrib&);

    SkillData m_data;
    int m_attackRadius = 0;
    int m_enChance = 0;
};

/// Whether the attribute enhances another skill: that of its first value, by its third.
bool IsSkillDamageAttrib(MagicAttribId);
/// Whether it switches an event on or off, by its first value. The third names the skill.
bool IsSkillEventAttrib(MagicAttribId);
