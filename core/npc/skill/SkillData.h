#pragma once

#include "core/item/KMagicAttrib.h"
#include "core/npc/NpcEnums.h"
#include "core/npc/skill/SkillIds.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

/// How a cast lays out its missiles; from 8 on, the action of a melee skill.
enum class MissleForm : int {
    Wall = 0,
    Line = 1,
    Spread = 2,
    Circle = 3,
    Zone = 5,       ///< cells around the launcher
    FixedZone = 6,  ///< around the target
    RoundZone = 7,  ///< around the launcher, and without a target
    BlurAttack = 8,
    Jump = 9,
    JumpAttack = 10,
    RunAttack = 11,
    ManyAttack = 12,
    Dash = 13,
};

/// When the missiles of one cast start, after the skill's WaitTime. The step is MslsGenerateData.
enum class MissleGenerate : int {
    AtOnce = 0,
    Together = 1,      ///< one step later
    InOrder = 2,       ///< a step apart
    RoughOrder = 3,    ///< a step apart, give or take
    Random = 4,        ///< within one step
    CentreOutward = 5  ///< a step apart, the middle one first
};

/// The attack buttons that may hold a skill.
enum class SkillSide : int { Both = 0, Left = 1, Right = 2 };

/// A further skill that is cast when something happens to the first or to its missiles.
struct SkillEvent {
    bool on = false;
    int skillId = 0;
};

/// One skill at one level: its row of the skill table, whose titles name the fields, overlaid with what its level script says.
/// Times are logic frames, distances map pixels.
struct SkillData {
    int SkillId = 0;
    int Level = 0;
    ::SkillStyle SkillStyle = SkillStyle::Missles;

    // --- For windows ---
    std::string SkillName, SkillDesc;
    std::string LevelDesc;  ///< the level script's own text
    std::string SkillIcon;
    SkillSide LRSkill = SkillSide::Both;
    int Attrib = 0;  ///< category; below 2 the skill is not listed
    int CharClass = 0;
    int Series = 0;        ///< -1: none
    int ShowAddition = 0;  ///< not 0: skills that enhance this one say so
    int ShowEvent = 0;
    bool IsExpSkill = false;  ///< it gains experience
    int SkillExp = 0;         ///< that this level takes

    // --- Who may cast it, and at whom ---
    uint16_t ReqLevel = 0;
    int EqtLimit = 0;  ///< a weapon key
    ::HorseLimit HorseLimit = HorseLimit::Any;
    NPCATTRIB SkillCostType = NPCATTRIB::Mana;
    int CostValue = 0;
    int TimePerCast = 0, TimePerCastOnHorse = 0;
    int AttackRadius = 0;  ///< as configured; the game's settings may allow less
    bool TargetOnly = false, TargetEnemy = false, TargetAlly = false, TargetObj = false;
    bool TargetSelf = false, TargetOther = false, TargetNoNpc = false;

    // --- The caster's action ---
    int CharAnimId = 0;  ///< an NpcAction
    std::string PreCastSpr, ManCastSnd, FMCastSnd;
    bool IsAura = false, IsMelee = false, IsPhysical = false;
    bool NeedShadow = false;  ///< the ghost trail
    int MaxShadowNum = 0;
    int StateSpecialId = 0;  ///< the effect shown on whoever has the skill as a state

    // --- Missiles and further skills ---
    MissleForm MisslesForm = MissleForm::Wall;
    int Param1 = 0, Param2 = 0;  ///< of the form
    bool BaseSkill = false;      ///< the children are missiles of the template ChildSkillId, not casts of that skill
    int ChildSkillId = 0, ChildSkillNum = 0;
    int ChildSkillLevel = 0;  ///< below 1: this skill's
    int WaitTime = 0;
    MissleGenerate MslsGenerate = MissleGenerate::AtOnce;
    int MslsGenerateData = 0;
    bool ClientSend = false;    ///< its missiles mark no hits
    bool HeelAtParent = false;  ///< a missile starts where its maker is when its wait ends
    int StopWhenMove = 0;       ///< a missile dies when its launcher moves: not 0 before its start, 2 in flight too
    SkillEvent StartEvent, FlyEvent, CollideEvent, VanishedEvent;
    int FlyEventTime = 0;     ///< between two fly events
    int EventSkillLevel = 0;  ///< 0: no event is cast; negative: this skill's level
    bool ByMissle = false;    ///< events start at the missile, not at the character

    // --- What only the server heeds ---
    bool IsUseAR = false, MustBeHit = false;
    int DoHurt = 0;

    // --- Attributes of the level ---
    std::vector<KMagicAttrib> m_MissleAttribs;     ///< override the missile's template
    std::array<KMagicAttrib, 20> m_DamageAttribs;  ///< each id has its place; unused places are empty
    std::vector<KMagicAttrib> m_ImmediateAttribs;
    std::vector<KMagicAttrib> m_StateAttribs;  ///< the effect of a passive skill

    int RelationMask() const;  ///< bits of NpcRelation: whom it may be cast at, and whom its missiles hit
};
