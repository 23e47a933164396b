// The learned skills as the windows list them.

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillList.h"
#include "core/npc/skill/KSkillManager.h"

#include <algorithm>

namespace {

// The button limit includes the weapon's entry at the head of the list.
constexpr size_t kMostInWindow = 50, kMostOnButton = 65;
constexpr int kFirstListedCategory = 2;

// Null: the slot is free, or the skill is none for the player to see.
const ISkill* ListedSkill(const KSkillListItem& item) {
    // An unlearned skill is looked up at level 1 whatever its added points. Level 3 with 2 added
    // asks for 5; with -4 added, the sum of -1 is raised to 1. The wider type keeps the sum from
    // overflowing before it is clamped.
    const int64_t level = item.SkillLevel > 0 ? int64_t{item.SkillLevel} + item.AddPoint : 1;
    const ISkill* skill =
        g_SkillManager.GetSkill(item.SkillId, static_cast<int>(std::clamp<int64_t>(level, 1, kMaxSkillLevel)));
    // Thief skills skip the category and basic skill tests below.
    if (!skill || skill->GetSkillStyle() == SkillStyle::Thief) return skill;
    const bool listed = item.SkillId == kPeacefulSkill || skill->Data().Attrib >= kFirstListedCategory;
    return listed && !IsBasicSkill(item.SkillId) ? skill : nullptr;
}

bool FitsButton(const ISkill& skill, SkillSide button) {
    if (skill.GetSkillStyle() == SkillStyle::Thief) return button == SkillSide::Right;
    return skill.Data().LRSkill == SkillSide::Both || skill.Data().LRSkill == button;
}

std::vector<KUiSkillData> ButtonList(const KSkillList& skills, SkillSide button) {
    const KNpc* own = OwnNpc();
    const int weaponSkill = own ? own->GetCurActiveWeaponSkill() : 0, ownLevel = own ? own->m_nLevel : 0;
    // The weapon's skill always comes first, with id 0 when there is none, so the list is never
    // empty.
    std::vector<KUiSkillData> list{{.obj = {UiObjKind::SkillShortcut, IsSkillId(weaponSkill) ? weaponSkill : 0}}};
    for (const KSkillListItem& item : skills.Slots()) {
        // Unlike the skill window, a button offers only learned skills.
        const ISkill* skill = item.SkillLevel > 0 ? ListedSkill(item) : nullptr;
        if (skill && ownLevel >= skill->Data().ReqLevel && FitsButton(*skill, button) && list.size() < kMostOnButton)
            list.push_back({{UiObjKind::SkillShortcut, item.SkillId}, item.SkillLevel});
    }
    return list;
}

}  // namespace

std::vector<KUiSkillData> KSkillList::GetSkillSortList() const {
    std::vector<KUiSkillData> list;
    for (const KSkillListItem& item : m_Skills)
        if (list.size() < kMostInWindow && ListedSkill(item))
            list.push_back({{UiObjKind::SkillEntry, item.SkillId}, item.SkillLevel});
    return list;
}

// Counts with the same filter and order as GetSkillSortList, so the two must change together. The
// position is not capped at kMostInWindow; -1 means the skill is not listed.
int KSkillList::GetSkillPosition(int id) const {
    int position = 0;
    for (const KSkillListItem& item : m_Skills) {
        if (!ListedSkill(item)) continue;
        if (item.SkillId == id) return position;
        position++;
    }
    return -1;
}

std::vector<KUiSkillData> KSkillList::GetLeftSkillSortList() const { return ButtonList(*this, SkillSide::Left); }
std::vector<KUiSkillData> KSkillList::GetRightSkillSortList() const { return ButtonList(*this, SkillSide::Right); }
