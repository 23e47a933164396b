#pragma once

#include "core/Pools.h"
#include "core/npc/KNpcFindPath.h"
#include "core/npc/KNpcGold.h"
#include "core/npc/NpcFields.h"
#include "core/npc/NpcLook.h"
#include "core/npc/NpcStates.h"
#include "core/npc/NpcValues.h"
#include "core/npc/skill/KSkillList.h"

#include <array>
#include <optional>
#include <span>
#include <string_view>

struct KNpcTemplate;
class ISkill;
class KSkill;

/// One character that the client knows: the own one, another player, a monster, a companion, somebody to talk to. Others do
/// not move or animate it: they give it a command, which it carries out in its next step.
///
/// The fields stand in one struct a subject, and each group of operations has its own source file.
class KNpc : public NpcIdentity,
             public NpcPosition,
             public NpcFrames,
             public NpcDoing,
             public NpcOwnFields,
             public NpcLook,
             public NpcStanding,
             public NpcHeadTop,
             public NpcBaseValues,
             public NpcCurValues,
             public NpcStates {
public:
    KSkillList m_SkillList;
    KNpcGold m_Gold;
    KNpcFindPath m_PathFinder;

    // --- The record (KNpc.cpp) ---
    void Init();       ///< all as in a new record. It must not be placed
    void Remove();     ///< takes it off the map and out of the picture, then Init
    void RemoveRes();  ///< takes it out of the picture only

    bool InUse() const { return m_nPoolIndex > 0; }
    bool IsPlayer() const;  ///< it is the own character
    bool IsPlayerKind() const { return m_cKind == NPCKIND::Player; }
    bool IsPlaced() const { return m_Place.IsPlaced(); }
    bool IsDead() const { return m_nActionState == NpcActionState::Death || m_nActionState == NpcActionState::Revive; }
    bool IsHidden() const { return HasState(NormalState::Hidden); }
    bool IsFrozen() const { return m_Totals[MagicAttribId::frozen_action] != 0; }  ///< may neither cast nor walk up
    bool IsGivenUpBy(const KNpc& other) const { return m_dwGivenUpBy && m_dwGivenUpBy == other.m_dwServerId; }
    MapPoint GetMpsPos() const { return m_Place.Point(); }  ///< (0, 0) when not placed

    bool SetPlayerIdx(int player);  ///< only the client player, and only for a player character
    void SetCamp(NpcCamp camp) { m_cCamp = camp; }
    void SetCurrentCamp(NpcCamp camp) { m_cCurrentCamp = camp; }
    void RestoreCurrentCamp() { m_cCurrentCamp = m_cCamp; }
    void SetFightMode(bool fights) { m_cFightMode = fights; }
    void MarkSynced();  ///< the server has spoken of it in this frame, which keeps it from being dropped

    std::optional<std::string_view> GetstrInfo(NpcInfo key) const;
    int SearchAroundID(uint32_t serverId) const;  ///< in its own region, then in the neighbours; 0: not there

    // --- Templates and looks (KNpcLoad.cpp, KNpcLook.cpp) ---
    void Load(int row, int level);  ///< fills a new record that has its pool index; it does not place it
    void LoadDataFromTemplate(const KNpcTemplate* from);
    void GetFrameCopyFromTemplate(int row, int level);  ///< portrait, corpse and animation lengths only
    void InitRes();                                     ///< binds its picture to m_szResKind
    void ShowPlace() const;                             ///< moves its picture, and the view if it is the own character
    void ReSetRes(bool ownLook);                        ///< builds the picture anew, with the own look or the mask's
    int MaskToShow() const;  ///< the template row: the uniform look's, or its mask's; 0: none
    void SetNpcState(const NpcStateBytes& graphics) { m_StateBytes = graphics; }
    void SetInstantSpr(int effect);

    // --- Commands and doing states (KNpcCommand.cpp) ---
    void SendSerCommand(NPCCMD, int a = 0, int b = 0, int c = 0);  ///< for the next step
    void ProcNetCommand(NPCCMD, int a = 0, int b = 0, int c = 0);  ///< the server's, at once
    void ProcCommand(bool ready);
    void ProcStatus();
    void DoStand();

    // --- The logic frame (KNpcActivate.cpp) ---
    void Activate();
    bool ProcessState();  ///< steps the timed states; true: it cannot act in this frame

    // --- Walking and running (KNpcMove.cpp) ---
    int WalkPace() const;       ///< pixels a frame: its speed, but never below 5
    int RunPace() const;        ///< the same for 10, and 0 for who cannot run at all
    int ExhaustedPace() const;  ///< of who runs without stamina
    void Goto(int x, int y);
    void RunTo(int x, int y);
    void OnRun();
    void ServeMove(int speed);
    void DoSpecial4(int x, int y);  ///< stands there at once
    void setNpcDir(int x, int y);
    void TurnTo(int npc);

    struct Reach {
        MapPoint point;
        int distance = 0;
    };
    /// How far it gets on the straight way to a point, in steps of 1..32 pixels and `limit` pixels at most. With `pass` it
    /// crosses what can be jumped. Nothing for bad arguments and for ground that is not known.
    std::optional<Reach> TestMovePos(MapPoint target, int limit, int step, bool pass) const;

    // --- Jumps (KNpcJump.cpp) ---
    bool NewJump(int x, int y);  ///< plans one, as far as the way is free; false: none is possible
    void JumpTo(int x, int y);   ///< it runs when it cannot jump
    void ServeJump(int speed);
    void DoSecMove(int distance);  ///< the dash: at once along the planned jump

    // --- Skills (KNpcSkill.cpp) ---
    bool SetActiveSkill(int slot);
    ISkill* GetActiveSkillByIndex() const;  ///< at its current level; null: none
    int GetCurActiveWeaponSkill() const;    ///< 0: none
    void SetAuraSkill(int skillId);         ///< and tells the server; what is no learned aura counts as none
    void DoSkill(int x, int y);             ///< starts the active skill at a point, or with kAimAtNpc at character y
    /// Only the own character pays, and only with more than the amount in the pool. False: it has too little; nobody is told.
    bool Cost(NPCATTRIB pool, int amount, bool testOnly = false);
    bool DoOrdinSkill(KSkill& skill, int x, int y);
    bool CastMeleeSkill(const KSkill& skill);  ///< false: it is over already, or could not begin
    void OnSkill();
    int AttackFrameCount() const;  ///< length of an attack at its present speed
    int CastFrameCount() const;

    // --- Attacks in several phases (KNpcSpecialAttack.cpp) ---
    bool DoBlurAttack();
    void OnSpecial1();
    bool DoRunAttack();
    void OnRunAttack();
    bool DoJumpAttack();
    void OnJumpAttack();
    bool DoManyAttack();
    void OnManyAttack();
    void OnSpecial2();  ///< the step of the steal skill

    // --- Hurt and death (KNpcHurt.cpp) ---
    void DoHurt(int frames, int x, int y);
    void OnHurt();
    void DoDeath();
    void OnDeath();   ///< at its end a monster's record is freed
    void DoRevive();  ///< it lies dead until the server revives it

    // --- Figures (KNpcValues.cpp) ---
    void AddBaseLifeMax(int amount);
    void AddCurLifeMax(int amount);
    void AddBaseManaMax(int amount);
    void AddCurManaMax(int amount);
    void AddBaseStaminaMax(int amount);
    void AddCurStaminaMax(int amount);
    void SetSeries(int series);  ///< 0 for what is no series
    void SetPhysicsDamage(int minimum, int maximum);
    void SetBaseAttackRating(int rating);  ///< adds to the current one
    void SetBaseDefence(int defence);
    void ModifyAttrib(KMagicAttrib attrib);
    int ModifyMissleSpeed(int speed) const { return m_Totals[MagicAttribId::slowmissle_b] ? speed / 2 : speed; }
    int ModifyMissleLifeTime(int frames) const { return frames; }

    void RestoreNpcBaseInfo();  ///< as fresh from its template: full pools, no timed states
    /// The first step of a recalculation: current values from base values. Life, mana, stamina, gauge and states stay.
    void ResetCurValues();
    /// The last step: each figure with two stacks becomes the larger one.
    void TakeLargerStacks();
    void DropEqualSpeedOverrides();  ///< an override that says what the current speed says is none

    // --- A companion's items (KNpcCompanion.cpp) ---
    void UpdataNpcCurData(int player, int slot);
    void ReCalcNpcEquip(int player, int slot);  ///< the five slots around one; with -1 those of its template
    bool UpMagicAttrib(int slot, int player);   ///< false: the slot is empty

    // --- The own character's further bonuses (KNpcMeridian.cpp) ---
    bool NpcNewInitJinMaiVal();                          ///< applies the meridians; false without their table
    void ReSkillEnhance(int skillId, int mode);          ///< the left skill's enhancement: 1 on, 0 off
    void ReFullManaSkillEnhance(int skillId, int slot);  ///< keeps it in step with the mana

    // --- States (KNpcState.cpp) ---
    void SetStateSkillEffect(int skillId, int level, std::span<const KMagicAttrib> attribs, int time, int mode);
    void SetImmediatelySkillEffect(std::span<const KMagicAttrib> attribs);  ///< without a state; 50 at most
    int GetSkillLeftTime(int skillId) const;                                ///< -1 without that state
    void ReCalcStateEffect();                                               ///< applies them again after a reset
    void ClearOneSkillState(int skillId);
    void ClearStateSkillEffect();                    ///< ends the timed ones, but for the four reserved skills
    void ClearNpcState() { m_StateSkills.clear(); }  ///< without undoing them
    void ClearNormalState() { m_NormalStates = {}; }

    // --- Drawing, and what stands over its head (KNpcPaint.cpp) ---
    void Paint();
    void PaintOther();                 ///< name, titles, bars
    int PaintBlood();                  ///< the damage numbers, as high as their age; gives the height of the last
    int GetNpcPate() const;            ///< pixels from its feet to the top of its head
    int GetNpcPatePeopleInfo() const;  ///< what name and life bar add to that
    void SetBlood(int damage);
    bool SetChatInfo(const EncodedText&);  ///< one with an item link clears the bubble; an empty one does nothing

    MenuState GetMenuState() const;  ///< the fifth state while it sleeps
    void SetMenuState(MenuState);
    void SetMenuStateDrawOverride(MenuState);
    void SetSleepState(bool sleeps);

private:
    static constexpr int kSlowBeat = 10;  // steps between two refills of the gauge, and two payments for running

    struct Beat {
        bool strikes, ends;
    };
    bool AdvanceFrame();  // true: the cycle has ended and begins again
    Beat AdvanceBlow();   // the same for an action that strikes once, at 60 % of its length
    void BeginAction(NpcActionState, int frames);
    void FinishAction();  // it stands and is ready
    void CarryOutCommand();
    void DoSit();
    void StandUpAgain();
    void ChooseStandAction();

    bool IsOutOfSight() const;
    void TimeOutStateSkills();
    void FollowMask();
    void ShowBody() const;
    void UpdatePicture() const;
    void ShowMenuIcon() const;

    void StepBy(int dir, int speed);
    void MoveAtOnce(MapPoint to);
    void BeginJump(NpcActionState);

    void TakeBaseValues(std::initializer_list<MagicAttribId> keptTotals);  // what the three resets share
    void SetResistances(const ElementValues&);

    KSkill* ActiveTableSkill() const;  // null when it has left the list
    bool AimAtPosition(int aside);     // a character as the destination becomes its position; false: it has none
    void FaceSkillTarget();
    void BeginStrike(NpcActionState, int frames);
    void StrikeWithChild(KSkill&) const;
    void EndWithStrike();

    // Nothing calls these yet.
public:
    void CheckTrap();
    int SetSkillLeftTime(int skillId, int time);  ///< the old time; 0 without that state
};

extern std::array<KNpc, kMaxNpc> Npc;

int OwnNpcIndex();  ///< of the client player's character; 0 while there is none
KNpc* OwnNpc();     ///< null while there is none

/// The character of an index that may be anything; null when there is none.
inline KNpc* FindNpc(int index) { return IsNpcIndex(index) && Npc[index].InUse() ? &Npc[index] : nullptr; }
