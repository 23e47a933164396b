// The skills on the two attack buttons.

#include "core/player/AttackSkills.h"

#include "base/ZqCharacterProfile.h"
#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/ports/GameWorldPort.h"
#include "core/shell/CoreTables.h"

#include <algorithm>

// 0 stands for no character or no valid weapon skill.
static int WeaponSkill(const KNpc* npc) {
    const int skill = npc ? npc->GetCurActiveWeaponSkill() : 0;
    return IsSkillId(skill) ? skill : 0;
}

int EffectiveSkill(int character, int skill) {
    const KNpc* const npc = FindNpc(character);
    // A skill that is not basic, or a basic one that has been learned, passes through unchanged,
    // as does any skill when the character is not found.
    if (!npc || !IsBasicSkill(skill) || npc->m_SkillList.GetCurrentLevel(skill) > 0) return skill;
    const int weaponSkill = WeaponSkill(npc);
    return weaponSkill ? weaponSkill : skill;
}

static bool IsAura(int skill) {
    const ISkill* const data = g_SkillManager.GetSkill(skill, 1);
    return data && data->IsAura();
}

std::string WhyUnusable(const KNpc& own, int skill) {
    const bool comesWithWeapon = IsBasicSkill(skill) || skill == own.GetCurActiveWeaponSkill();
    const int level = own.m_SkillList.GetCurrentLevel(skill);
    // A skill that comes with the weapon needs no learned level, so it is accepted here before its
    // data is looked up.
    if (level < 1) return comesWithWeapon ? "" : t_sprintf("<c=red>Ban chua hoc ky nang %d.<c>", skill);

    const ISkill* const data = g_SkillManager.GetSkill(skill, level);
    if (!data) return t_sprintf("<c=red>Khong tim thay du lieu ky nang %d.<c>", skill);

    const int required = data->Data().ReqLevel;
    // An own level of 0 or less does not count against the skill; otherwise level 10 is refused a
    // skill that asks for 20.
    if (comesWithWeapon || own.m_nLevel <= 0 || own.m_nLevel >= required) return "";
    return t_sprintf("<c=red>Ky nang %d can cap %d moi su dung. Cap hien tai %d.<c>", skill, required, own.m_nLevel);
}

// Without a character nothing is refused.
static bool CheckSkillUsable(const KNpc* own, int skill) {
    const std::string refusal = own ? WhyUnusable(*own, skill) : "";
    if (!refusal.empty()) KItemList::ClientShowMsg(refusal);
    return refusal.empty();
}

// --- The character's own file ----------------------------------------------------------------------------------------------

static constexpr char kSection[] = "AAAA", kLeftSkillKey[] = "LeftSkill_0";

// The file name is derived from the character's name, so each lookup for the same name leads to
// the same file.
static std::string SettingsPath(const KNpc& own) {
    return t_sprintf("/du50di/autoset/%u_set.ini", g_FileName2Id(own.m_szName));
}

static void SaveLeftSkill(const KNpc& own, int skill) {
    const std::string path = SettingsPath(own);
    KIniFile ini;
    if (!ini.Load(path) && ZqCharacterProfile::Exists(path)) return;  // unreadable, and it holds more than this key
    ini.WriteInteger(kSection, kLeftSkillKey, skill);
    ZqCharacterProfile::SaveIniAtomically(ini, path);
}

// --- The buttons -----------------------------------------------------------------------------------------------------------

bool KPlayer::SetLeftSkill(int skill, bool save) {
    KNpc* const own = Character();
    // The replacement comes before the check, so the skill that is tested, saved and stored is the
    // one that will really be used. A refusal leaves the button as it was.
    skill = EffectiveSkill(m_nNpcIndex, skill);
    if (!CheckSkillUsable(own, skill)) return false;

    // Has to run while m_nLeftSkill still names the outgoing skill. The matching call with 1
    // follows once the new skill is in place.
    if (own) own->ReSkillEnhance(m_nLeftSkill, 0);
    if (own && save) SaveLeftSkill(*own, skill);
    m_nLeftSkill = skill;
    m_nLeftSkillSlot = own ? own->m_SkillList.FindSame(skill) : 0;
    if (own) own->ReSkillEnhance(skill, 1);
    return true;
}

bool KPlayer::SetRightSkill(int skill) {
    KNpc* const own = Character();
    skill = EffectiveSkill(m_nNpcIndex, skill);
    if (!CheckSkillUsable(own, skill)) return false;

    m_nRightSkill = skill;
    m_nRightSkillSlot = own ? own->m_SkillList.FindSame(skill) : 0;
    // Putting an aura on the right button also makes it the character's aura. Another kind of
    // skill leaves the aura setting untouched.
    if (own && IsAura(skill)) own->SetAuraSkill(skill);
    return true;
}

void KPlayer::SetDefaultImmedSkill() {
    const int weapon = m_ItemList.GetWeaponType();
    // For a weapon type outside this range both buttons keep their skills; the auxiliary buttons
    // are gone through either way.
    if (weapon >= -1 && weapon <= static_cast<int>(EquipmentKind::RangeWeapon)) {
        SetLeftSkill(WeaponSkill(Character()));
        SetRightSkill(WeaponSkill(Character()));
    }
    // An aura does not survive the change of map.
    for (int button = 0; button < GameWorldPort::kAuxiliaryButtons; button++)
        if (IsAura(g_pGameWorld->GetAuxiliarySkill(button))) g_pGameWorld->auxiliaryskillCallback(button);
}

// Whether the character has the skill only by holding a weapon.
static bool GoesWithWeapon(const KNpc* own, int skill) {
    // Generic because the melee and ranged tables may differ in type.
    const auto lists = [skill](const auto& table) { return std::ranges::find(table, skill) != table.end(); };
    if (IsBasicSkill(skill)) return true;
    // A learned skill stays on its button when the weapon changes, even if it is in a weapon
    // table. Basic skills have already been answered above and give way even when learned.
    const bool learned = own && own->m_SkillList.GetCurrentLevel(skill) > 0;
    return !learned && (lists(g_nMeleeWeaponSkill) || lists(g_nRangeWeaponSkill));
}

void KPlayer::UpdateWeaponSkill() {
    const KNpc* const own = Character();
    // Each button is judged by itself: only a skill that goes with a weapon is replaced by that of
    // the weapon now held, and a chosen skill stays.
    if (m_nLeftSkill > 0) {
        if (!g_SkillManager.GetSkill(m_nLeftSkill, 1)) return;
        if (GoesWithWeapon(own, m_nLeftSkill)) SetLeftSkill(WeaponSkill(own));
    }
    if (g_SkillManager.GetSkill(m_nRightSkill, 1) && GoesWithWeapon(own, m_nRightSkill))
        SetRightSkill(WeaponSkill(own));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::optional<int> KPlayer::SavedLeftSkill() const {
    KIniFile ini;
    // Nothing is returned without a character or when its file does not load.
    if (!HasCharacter() || !ini.Load(SettingsPath(*Character()))) return {};
    return ini.GetInteger(kSection, kLeftSkillKey);
}

void KPlayer::SetShiquSkill(int skill) const {
    // Only announces the skill to the interface; neither attack button changes, and an unlearned
    // skill is ignored.
    if (HasCharacter() && Character()->m_SkillList.GetCurrentLevel(skill) > 0)
        CoreDataChanged(CoreDataChangedId::ImmediateSkill{.skill = {UiObjKind::SkillShortcut, skill}});
}

void KPlayer::ReSkillEnhance() {
    KNpc* const own = Character();
    // Adds to the points already there, so each call counts the enhancement again. The sum does
    // not go below 0: 3 points with a total of -5 give 0.
    if (KSkillListItem* const right = own ? own->m_SkillList.Find(m_nRightSkill) : nullptr)
        right->AddPoint = std::max(WrapAdd(right->AddPoint, own->m_Totals[MagicAttribId::skill_enhance]), 0);
}
