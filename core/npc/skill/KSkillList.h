#pragma once

#include "core/Wrapping.h"
#include "core/npc/skill/SkillIds.h"
#include "core/records/SkillRecords.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

class KSkill;

inline constexpr int kMaxSkillSlot = 79;
constexpr bool IsSkillSlot(int slot) { return slot >= 1 && slot <= kMaxSkillSlot; }

struct KSkillListItem {
    int SkillId = 0;                 ///< 0: the slot is free
    int SkillLevel = 0;              ///< as learned, 0..63
    uint32_t NextCastTime = 0;       ///< world frame from which it may be cast again
    uint32_t HorseNextCastTime = 0;  ///< the same for a rider
    int CurrentLevel = 0;            ///< at which it is cast, 0..63
    int AddPoint = 0;                ///< bonus levels
    int EnChance = 0;                ///< enhancement in percent, from other skills and from attributes
    ::SkillStyle SkillStyle{-1};     ///< this and the next three are the skill's own, copied
    int EquiptLimited = kAnyWeapon;
    bool IsExpSkill = false;
    int SkillExp = 0;  ///< experience that the level takes
    int CurSkillExp = 0;
    int LastEnChance = 0;  ///< EnChance right after this skill's turn in the enhancement pass
    int PassiveLevel = 0;  ///< at which a passive skill was last found in force; 0: it was not

    /// Changes the enhancement of a skill that has a level. Below 0 it is lost altogether.
    void Enhance(int percent) {
        if (CurrentLevel <= 0) return;
        EnChance = WrapAdd(EnChance, percent);
        if (EnChance < 0) EnChance = LastEnChance = 0;
    }
};

/// The skills that one character has learned, in slots 1..79. Whenever a level changes, a passive skill takes effect or ends,
/// and all enhancements are worked out anew. An unknown skill or a slot out of range answers 0 and changes nothing.
class KSkillList {
public:
    int m_nNpcIndex = 0;  ///< the owner

    // --- Slots ---
    int FindSame(int id) const;  ///< its slot; 0: not learned
    KSkillListItem* Slot(int slot) { return IsSkillSlot(slot) ? &m_Skills[slot - 1] : nullptr; }
    const KSkillListItem* Slot(int slot) const { return IsSkillSlot(slot) ? &m_Skills[slot - 1] : nullptr; }
    KSkillListItem* Find(int id) { return Slot(FindSame(id)); }  ///< null: not learned
    const KSkillListItem* Find(int id) const { return Slot(FindSame(id)); }
    std::span<KSkillListItem> Slots() { return m_Skills; }  ///< from slot 1 on, the free ones too
    std::span<const KSkillListItem> Slots() const { return m_Skills; }

    // --- Learning ---
    void Clear();  ///< the owner stays
    /// The slot. 0: the list is full, or the tables lack the skill, which then keeps its slot all the same.
    int Add(int id, int level, int addPoint = 0, int curExp = 0);
    void SetSkillLevel(int id, int level);  ///< learns it if need be
    bool SetLevel(int slot, int level);
    bool IncreaseLevel(int slot, int delta, bool noPassive = false, bool resetExp = false);
    void ReEnChance();     ///< the enhancement pass
    void JudgePassives();  ///< when the weapon may have changed. Sets off no events

    // --- Levels and experience ---
    int GetLevel(int id) const { return GetLevelByListidx(FindSame(id)); }
    int GetLevelByListidx(int slot) const { return Read(slot, &KSkillListItem::SkillLevel); }
    int GetCurrentLevel(int id) const { return GetCurrentLevelByIdx(FindSame(id)); }
    int GetCurrentLevelByIdx(int slot) const { return Read(slot, &KSkillListItem::CurrentLevel); }
    int GetEnChanceByIdx(int slot) const { return Read(slot, &KSkillListItem::EnChance); }
    int GetCurSkillExp(int id) const { return Read(FindSame(id), &KSkillListItem::CurSkillExp); }
    void SetAddPointByIndex(int slot, int levels);
    void SetSkillExpByListidx(int slot, int experience);

    // --- Cool-downs, in world frames ---
    bool CanCast(int id, uint32_t now) const { return CanCastByIndex(FindSame(id), now); }
    bool CanCastByIndex(int slot, uint32_t now) const;
    void SetNextCastTimeByIndex(int slot, uint32_t frame);
    void MoveClock(uint32_t from, uint32_t to);  ///< what is left of a cool-down is left on the new clock

    /// Whether a row of the table of restrictions holds the value in that column.
    static bool CheckNoSkill(std::string_view column, int value);

    // --- For windows, in the order of the slots ---
    std::vector<KUiSkillData> GetSkillSortList() const;      ///< the skill window: 50 at most
    int GetSkillPosition(int id) const;                      ///< in that list, from 0 and past 50 too; -1: not listed
    std::vector<KUiSkillData> GetLeftSkillSortList() const;  ///< an attack button: the weapon's skill first, 65 at most
    std::vector<KUiSkillData> GetRightSkillSortList() const;

private:
    int Read(int slot, int KSkillListItem::*field) const { return IsSkillSlot(slot) ? Slot(slot)->*field : 0; }
    int TakeFreeSlot(int id);
    /// A passive skill needs the own character, a level and a fitting weapon. Null: it has no effect.
    const KSkill* PassiveInForce(const KSkillListItem&) const;
    const KSkill* JudgePassive(KSkillListItem&) const;  ///< the skill, when it takes effect now
    void ApplyPassive(KSkillListItem&) const;
    bool EndPassive(const KSkillListItem&) const;  ///< false: the state is the server's

    std::array<KSkillListItem, kMaxSkillSlot> m_Skills{};

    // Nothing calls these yet.
public:
    uint32_t GetNextCastTimeByIndex(int slot) const;  ///< all bits set for a slot out of range
    uint32_t GetHorseNextCastTimeByIndex(int slot) const;
    void SetHorseNextCastTimeByIndex(int slot, uint32_t frame);
};
