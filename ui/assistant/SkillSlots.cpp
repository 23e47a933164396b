/*
 * Maps the numbered skill slots of the window to the places in the settings where their skills are
 * kept, and works out what each may hold. The table kSlots drives both halves: the get and set
 * functions follow its buff index and field pointer, while the option list filters the learned
 * skills by its kind. Settings are read from and written to KAutoPlayCore directly, so nothing is
 * cached here. Texts are made from an option's id and level, with a fallback for stored skills
 * that are no longer offered.
 */
#include "ui/assistant/SkillSlots.h"

#include "assistant/core/KAutoPlayCore.h"
#include "base/text/CutUtf8.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace {

enum class Kind { Attack, Self, Aura };
constexpr int kNoBuff = -1;

/// A skill is kept among the buffs, in a field of the fight settings, or in both: then the buff counts.
struct Slot {
    std::string_view name;
    Kind kind;
    // Index into BuffSkills, or kNoBuff for a slot that lives in the fight settings alone.
    int buff;
    // Null for a slot that is kept among the buffs alone.
    int PCAutoFightSettings::*field;
};

// clang-format off
constexpr Slot kSlots[] = {
    {"attack",   Kind::Attack, kNoBuff, &PCAutoFightSettings::RightHandSkill0},
    {"support1", Kind::Self,   0,       &PCAutoFightSettings::SupportSkill0},
    {"support2", Kind::Self,   1,       &PCAutoFightSettings::SupportSkill1},
    {"support3", Kind::Self,   2,       &PCAutoFightSettings::SupportSkill2},
    {"defense",  Kind::Attack, kNoBuff, &PCAutoFightSettings::ManaSmallSkill0},
    {"boss",     Kind::Attack, kNoBuff, &PCAutoFightSettings::ManaSmallSkill1},
    {"aura1",    Kind::Aura,   3,       &PCAutoFightSettings::AuraSkill0},
    {"aura2",    Kind::Aura,   4,       &PCAutoFightSettings::AuraSkill1},
    {"buff1",    Kind::Self,   5,       nullptr},
    {"buff2",    Kind::Self,   6,       nullptr},
    {"buff3",    Kind::Self,   7,       nullptr},
};
// clang-format on

bool HasAnyBuff(const AutoSettings& settings) {
    return std::ranges::any_of(kSlots, [&](const Slot& slot) {
        // The field counts even if its buff is empty, just as ruAutoGetSkillIdForSlot falls back
        // on it.
        return slot.buff != kNoBuff &&
               (settings.RU.Support.BuffSkills[slot.buff] > 0 || (slot.field && settings.Fight.*slot.field > 0));
    });
}

bool Suits(const ISkill& skill, Kind kind, int characterLevel) {
    constexpr int kFirstListedCategory = 2;
    // The order decides: an aura that also targets its caster is offered to aura slots only, and a
    // skill on oneself never to an attack slot.
    if (skill.IsAura()) return kind == Kind::Aura;
    if (skill.IsTargetSelf()) return kind == Kind::Self;
    if (kind != Kind::Attack) return false;
    // Of the styles after Initiative only Thief is let through, and it skips the check of category
    // and level below.
    if (skill.GetSkillStyle() > SkillStyle::Initiative) return skill.GetSkillStyle() == SkillStyle::Thief;
    return skill.Data().Attrib >= kFirstListedCategory && skill.Data().ReqLevel <= characterLevel;
}

}  // namespace

// --- What a slot holds -----------------------------------------------------------------------------------------------

int ZqRuAutoSkillSlotForName(std::string_view name) {
    // The position in kSlots is the slot's number, so the rows can't be reordered freely:
    // kAttackSlot relies on "attack" being first.
    const Slot* const found = std::ranges::find(kSlots, name, &Slot::name);
    return found == std::end(kSlots) ? -1 : static_cast<int>(found - kSlots);
}

int ruAutoGetSkillIdForSlot(int number) {
    const AutoSettings& settings = KAutoPlayCore::getInstance().Settings();
    const Slot& slot = kSlots[number];
    const int buff = slot.buff == kNoBuff ? 0 : settings.RU.Support.BuffSkills[slot.buff];
    // With an empty buff and 85 in the field the answer is 85; with 90 as the buff it is 90,
    // whatever the field says.
    return buff == 0 && slot.field ? settings.Fight.*slot.field : buff;
}

void ruAutoSetSkillIdForSlot(int number, int skill) {
    KAutoPlayCore& core = KAutoPlayCore::getInstance();
    AutoSettings& settings = core.Settings();
    const Slot& slot = kSlots[number];
    // Both places are written. If 0 went to the buff alone, reading would fall back on the old
    // skill in the field.
    if (slot.field) settings.Fight.*slot.field = skill;
    if (slot.buff != kNoBuff) {
        RUAutoSupportSettings& support = settings.RU.Support;
        support.BuffSkills[slot.buff] = skill;
        // Any skill set here switches the buffs on, even if others were stored while they were
        // off.
        if (skill > 0) support.AutoBuff = support.SelfCastBuff = true;
        // Asked after the write, so the slot just emptied no longer counts. EmeiBuff goes off here
        // as well, though the line above does not switch it on.
        if (!HasAnyBuff(settings)) support.AutoBuff = support.SelfCastBuff = support.EmeiBuff = false;
    }
    core.NotifySettingsChanged();
}

// --- What it may hold ------------------------------------------------------------------------------------------------

int BasicAttackOfWeapon() {
    constexpr int kMeleeAttack = 1, kRangeAttack = 2, kHandAttack = 53;
    const int weapon = ClientPlayer().m_ItemList.GetWeaponType();
    return weapon == 0 ? kMeleeAttack : weapon == 1 ? kRangeAttack : kHandAttack;
}

std::vector<AutoSkillOption> ruAutoCollectSkillOptions(int slot) {
    // One default entry with id 0 is the "no skill" choice. The result is therefore never empty,
    // which the dropdown needs for its first row.
    std::vector<AutoSkillOption> options(1);
    const KNpc* const own = OwnNpc();
    if (!own) return options;
    const Kind kind = kSlots[slot].kind;
    if (kind == Kind::Attack) options.push_back({BasicAttackOfWeapon(), 1});

    for (const KSkillListItem& learned : own->m_SkillList.Slots()) {
        // This level is the one shown; the skill's data is looked up by another one below.
        const int level = learned.CurrentLevel > 0 ? learned.CurrentLevel : learned.SkillLevel;
        if (!IsSkillId(learned.SkillId) || level < 1 || options.size() == kMostSkillOptions) continue;
        // SkillLevel 18 with AddPoint 3 looks up level 21, if kMaxSkillLevel allows it. A sum that
        // is not positive, as after wrapping round, gives way to the level above.
        const int raised = WrapAdd(learned.SkillLevel, learned.AddPoint);
        const ISkill* const skill =
            g_SkillManager.GetSkill(learned.SkillId, std::min(raised > 0 ? raised : level, kMaxSkillLevel));
        // The count keeps out a skill learned twice, and also the basic attack that was put in
        // before the loop.
        if (skill && Suits(*skill, kind, own->m_nLevel) &&
            std::ranges::count(options, learned.SkillId, &AutoSkillOption::id) == 0)
            options.push_back({learned.SkillId, level});
    }
    return options;
}

std::string ZqRuAutoFormatSkillText(const AutoSkillOption& option, std::string_view emptyText) {
    constexpr size_t kLongestName = 34;
    if (option.id < 1) return std::string(emptyText);
    if (IsBasicSkill(option.id)) return "Đánh thường";
    const int level = std::clamp(option.level, 1, kMaxSkillLevel);
    const ISkill* const skill = g_SkillManager.GetSkill(option.id, level);
    // The name is cut before the level is appended, so the level is never lost. An id without a
    // skill reads "Skill Lv" and the level.
    return std::string(CutUtf8(translate(skill ? skill->GetSkillName() : "Skill"), kLongestName)) + " Lv" +
           std::to_string(level);
}

std::string ruAutoGetSkillSlotDisplayText(int slot) {
    const int stored = ruAutoGetSkillIdForSlot(slot);
    const std::vector<AutoSkillOption> options = ruAutoCollectSkillOptions(slot);
    const auto found = std::ranges::find(options, stored, &AutoSkillOption::id);
    // From the options comes the learned level; a stored skill that is not among them is written
    // with level 1.
    if (found != options.end()) return ZqRuAutoFormatSkillText(*found);
    // Whatever the weapon, it has a basic attack; another attack that is not offered can't be used.
    return ZqRuAutoFormatSkillText({slot == kAttackSlot && !IsBasicSkill(stored) ? 0 : stored, 1});
}
