#include "core/npc/skill/KSkillList.h"

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/CoreTables.h"

#include <algorithm>
#include <utility>

namespace {

int ChangedLevel(int level, int delta) {
    return static_cast<int>(std::clamp<int64_t>(int64_t{level} + delta, 0, kMaxSkillLevel));
}

// The cool-downs go in as frame numbers, long past as a rule. So another character, whose level is set with each of its casts,
// casts whenever the server says so.
void CopyFacts(KSkillListItem& item, const ISkill& skill) {
    item.NextCastTime = skill.Data().TimePerCast;
    item.HorseNextCastTime = skill.Data().TimePerCastOnHorse;
    item.SkillStyle = skill.GetSkillStyle();
    item.EquiptLimited = skill.GetEquiptLimited();
    item.IsExpSkill = skill.Data().IsExpSkill;
    item.SkillExp = item.CurrentLevel > 0 ? skill.Data().SkillExp : 0;
}

}  // namespace

int KSkillList::FindSame(int id) const {
    if (id < 1 || id > g_SkillManager.m_nMaxSkillId) return 0;
    const auto found = std::ranges::find(m_Skills, id, &KSkillListItem::SkillId);
    return found == m_Skills.end() ? 0 : static_cast<int>(found - m_Skills.begin()) + 1;
}

int KSkillList::Add(int id, int level, int addPoint, int curExp) {
    if (id < 1 || id > g_SkillManager.m_nMaxSkillId || level < 0) return 0;
    level = std::min(level, kMaxSkillLevel);

    const int known = FindSame(id), slot = known ? known : TakeFreeSlot(id);
    if (!slot) return 0;
    KSkillListItem& item = *Slot(slot);
    if (known && item.SkillLevel < level)
        IncreaseLevel(slot, level - item.SkillLevel, false, true);
    else
        item.SkillLevel = item.CurrentLevel = IsBasicSkill(id) ? 1 : level;
    item.CurSkillExp = item.EnChance = item.LastEnChance = 0;
    item.AddPoint = addPoint;

    const ISkill* skill = g_SkillManager.GetSkill(id, std::max(item.CurrentLevel, 1));
    if (!skill) return 0;
    CopyFacts(item, *skill);
    item.CurSkillExp = curExp;
    ApplyPassive(item);
    if (item.CurrentLevel > 0) ReEnChance();
    return slot;
}

int KSkillList::TakeFreeSlot(int id) {
    const auto free = std::ranges::find(m_Skills, 0, &KSkillListItem::SkillId);
    if (free == m_Skills.end()) return 0;
    *free = {.SkillId = id, .NextCastTime = ISkill::kUsualCoolDown, .HorseNextCastTime = ISkill::kUsualCoolDown};
    return static_cast<int>(free - m_Skills.begin()) + 1;
}

void KSkillList::SetSkillLevel(int id, int level) {
    if (const int slot = FindSame(id))
        SetLevel(slot, std::max(level, 0));
    else
        Add(id, level);
}

bool KSkillList::SetLevel(int slot, int level) {
    if (!IsSkillSlot(slot) || level < 0 || level > kMaxSkillLevel) return false;
    IncreaseLevel(slot, level - Slot(slot)->SkillLevel);
    return true;
}

bool KSkillList::IncreaseLevel(int slot, int delta, bool noPassive, bool resetExp) {
    KSkillListItem* item = Slot(slot);
    if (!item || !FindSame(item->SkillId)) return false;
    item->SkillLevel = ChangedLevel(item->SkillLevel, delta);
    item->CurrentLevel = ChangedLevel(item->CurrentLevel, delta);
    if (!noPassive) ApplyPassive(*item);

    const ISkill* skill = g_SkillManager.GetSkill(item->SkillId, item->CurrentLevel);
    if (!skill) return false;
    CopyFacts(*item, *skill);
    if (resetExp) item->CurSkillExp = 0;
    ReEnChance();
    return true;
}

bool KSkillList::EndPassive(const KSkillListItem& item) const {
    if (item.SkillStyle != SkillStyle::Passive || !IsNpcIndex(m_nNpcIndex)) return false;
    KNpc& owner = Npc[m_nNpcIndex];
    const auto isServers = [&](const KStateNode& state) { return state.skillId == item.SkillId && state.announced; };
    if (std::ranges::any_of(owner.m_StateSkills, isServers)) return false;
    owner.ClearOneSkillState(item.SkillId);
    return true;
}

const KSkill* KSkillList::PassiveInForce(const KSkillListItem& item) const {
    if (item.SkillStyle != SkillStyle::Passive) return nullptr;
    const KSkill* skill = g_SkillManager.GetTableSkill(item.SkillId, item.CurrentLevel);
    return skill && skill->NewCanCastSkill(m_nNpcIndex, kAimAtNpc, m_nNpcIndex) ? skill : nullptr;
}

// Its state is made anew, as one that is there would keep the level at which it began.
const KSkill* KSkillList::JudgePassive(KSkillListItem& item) const {
    const KSkill* skill = PassiveInForce(item);
    const int level = skill ? item.CurrentLevel : 0;
    return std::exchange(item.PassiveLevel, level) != level && EndPassive(item) ? skill : nullptr;
}

void KSkillList::ApplyPassive(KSkillListItem& item) const {
    if (const KSkill* skill = JudgePassive(item)) skill->Cast(m_nNpcIndex, kAimAtNpc, m_nNpcIndex);
}

void KSkillList::JudgePassives() {
    for (KSkillListItem& item : m_Skills)
        if (const KSkill* skill = JudgePassive(item)) skill->CastPassivitySkill(m_nNpcIndex, 0);
}

void KSkillList::Clear() {
    for (const KSkillListItem& item : m_Skills) EndPassive(item);
    m_Skills = {};
}

void KSkillList::ReEnChance() {
    for (KSkillListItem& item : m_Skills) item.EnChance = item.LastEnChance = 0;
    for (KSkillListItem& item : m_Skills) {
        if (item.SkillId < 1 || IsBasicSkill(item.SkillId) || item.CurrentLevel < 1) continue;
        if (const KSkill* skill = g_SkillManager.GetTableSkill(item.SkillId, item.CurrentLevel))
            skill->EnChanceSkill(m_nNpcIndex);
        item.LastEnChance = item.EnChance;
    }
}

void KSkillList::SetAddPointByIndex(int slot, int levels) {
    if (KSkillListItem* item = Slot(slot)) item->AddPoint = levels;
}

void KSkillList::SetSkillExpByListidx(int slot, int experience) {
    if (KSkillListItem* item = Slot(slot)) item->SkillExp = experience;
}

bool KSkillList::CanCastByIndex(int slot, uint32_t now) const {
    return GetCurrentLevelByIdx(slot) > 0 && now >= Slot(slot)->NextCastTime;
}

void KSkillList::SetNextCastTimeByIndex(int slot, uint32_t frame) {
    if (KSkillListItem* item = Slot(slot)) item->NextCastTime = frame;
}

void KSkillList::MoveClock(uint32_t from, uint32_t to) {
    for (KSkillListItem& item : m_Skills)
        for (uint32_t* const readyAt : {&item.NextCastTime, &item.HorseNextCastTime})
            *readyAt = to + (std::max(*readyAt, from) - from);
}

bool KSkillList::CheckNoSkill(std::string_view column, int value) {
    const int place = g_ForbitMap.FindColumn(column);
    for (int row = 2; row <= g_ForbitMap.GetHeight(); row++)
        if (g_ForbitMap.GetInteger(row, place) == value) return true;
    return false;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static constexpr uint32_t kNever = ~0u;

uint32_t KSkillList::GetNextCastTimeByIndex(int slot) const {
    return IsSkillSlot(slot) ? Slot(slot)->NextCastTime : kNever;
}

uint32_t KSkillList::GetHorseNextCastTimeByIndex(int slot) const {
    return IsSkillSlot(slot) ? Slot(slot)->HorseNextCastTime : kNever;
}

void KSkillList::SetHorseNextCastTimeByIndex(int slot, uint32_t frame) {
    if (KSkillListItem* item = Slot(slot)) item->HorseNextCastTime = frame;
}
