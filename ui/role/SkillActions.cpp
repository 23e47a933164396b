/*
 * Decides which buttons stand beside a skill's description and carries out their taps. OfferedFor
 * works out where the skill may go and returns sprites paired with callbacks, and each callback
 * leads back to one of the public functions below. These hand the choice to the game world, the
 * core shell or the stored input mode; nothing is remembered here. A basic attack is exchanged for
 * the skill of the active weapon before it is compared with what the buttons hold.
 */
#include "ui/role/SkillActions.h"

#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/skills/SkillButtons.h"
#include "ui/common/Captions.h"

#include <algorithm>

namespace SkillActions {
namespace {

// CheckSkill scans the whole list, so the ids need no order.
constexpr int kTrainingOnly[] = {380,  328,  357,  359,  372,  375,  318,  319,  321,  339,  302,  342,
                                 361,  362,  322,  323,  325,  365,  368,  353,  355,  336,  337,  717,
                                 716,  715,  714,  713,  712,  711,  710,  709,  708,  1055, 1056, 1057,
                                 1058, 1059, 1060, 1066, 1067, 1069, 1070, 1071, 1110, 1061, 1062, 1114,
                                 1063, 1065, 1073, 1074, 1075, 1076, 1078, 1079, 1080, 1081};

// The order of the rows is that of the aim buttons from top to bottom, and ChooseAim looks up its
// message here by mode.
constexpr struct Aim {
    SkillInputMode mode;
    std::string_view sprite, message;
} kAims[] = {
    {SkillInputMode::AutoTarget, "\\ui\\btn_skill\\tutim.spr", "Đã đặt kỹ năng ở chế độ tự tìm mục tiêu."},
    {SkillInputMode::ManualTarget, "\\ui\\btn_skill\\chidinh.spr", "Đã đặt kỹ năng ở chế độ chọn mục tiêu."},
    {SkillInputMode::Navigation, "\\ui\\btn_skill\\dieuhuong.spr", "Đã đặt kỹ năng ở chế độ định hướng."},
};

int EffectiveSkill(int skill) {
    const int weaponSkill = IsBasicSkill(skill) && OwnNpc() ? OwnNpc()->GetCurActiveWeaponSkill() : 0;
    // A basic skill stays itself when there is no player character or the weapon gives no valid
    // skill id.
    return IsSkillId(weaponSkill) ? weaponSkill : skill;
}

std::string_view IconOf(int skill) {
    // The weapon's icon is preferred, and the skill's own serves when that one is missing or
    // empty.
    for (const int id : {EffectiveSkill(skill), skill})
        if (const ISkill* const found = g_SkillManager.GetSkill(id, 1); found && !found->getIconPath().empty())
            return found->getIconPath();
    return {};
}

bool IsOnMainButton(int skill) { return EffectiveSkill(skill) == ClientPlayer().m_nLeftSkill; }
bool IsOnRing(int skill) { return g_GameWorld && g_GameWorld->skills().InAuxiliary(EffectiveSkill(skill)); }

enum class Fits { Nowhere, Ring, Anywhere };

Fits ButtonsFor(const ISkill& skill) {
    const SkillStyle style = skill.GetSkillStyle();
    // Tested before the side, so a thief skill goes on the ring alone even if its data says Both.
    if (style == SkillStyle::Thief) return Fits::Ring;
    const SkillSide side = skill.Data().LRSkill;
    if (style > SkillStyle::Passive || IsBasicSkill(skill.GetSkillId()) || side == SkillSide::Both)
        return Fits::Anywhere;
    return side == SkillSide::Right ? Fits::Ring : Fits::Nowhere;
}

}  // namespace

std::vector<Action> OfferedFor(const SkillReference& skill) {
    const int id = skill.id;
    Fits fits = Fits::Nowhere;
    // A skill not yet learned skips the lookup and fits nowhere, which leaves the point button as
    // the only possible offer.
    if (skill.level >= 1) {
        const ISkill* const learned = g_SkillManager.GetSkill(id, skill.level);
        if (!learned) return {};
        fits = ButtonsFor(*learned);
    }

    std::vector<Action> actions;
    if (fits == Fits::Anywhere)
        actions.push_back({IsOnMainButton(id) ? "\\ui\\btn_skill\\remove_main.spr" : "\\ui\\btn_skill\\main.spr",
                           [skill] { mainCallBackFunc(skill); }});
    if (fits != Fits::Nowhere)
        actions.push_back({IsOnRing(id) ? "\\ui\\btn_skill\\remove_extra.spr" : "\\ui\\btn_skill\\extra.spr",
                           [skill] { extraCallBackFunc(skill); }});
    // Added levels do not use up the maximum: level 12 with 2 added points is 10 own levels, so
    // with a maximum of 11 the button is still offered.
    if (skill.OwnLevels() < g_SkillManager.GetSkillMaxLevel(id))
        actions.push_back({"\\ui\\btn_skill\\addpoint.spr", [id] { addPointCallBackFunc(id); }});
    if (fits != Fits::Nowhere)
        for (const Aim& aim : kAims) actions.push_back({aim.sprite, [id, mode = aim.mode] { ChooseAim(id, mode); }});
    return actions;
}

void mainCallBackFunc(const SkillReference& skill) {
    if (!g_GameWorld) return;
    // A basic attack clears the button instead of being stored by id, and so does a second tap on
    // the skill that is already there.
    if (IsBasicSkill(skill.id) || !IsSkillId(skill.id) || IsOnMainButton(skill.id))
        g_GameWorld->skills().setattackSprInfo(0, 0, "", true);
    else
        g_GameWorld->skills().setattackSprInfo(skill.id, static_cast<int>(skill.kind), IconOf(skill.id), true);
}

void extraCallBackFunc(const SkillReference& skill) {
    const std::string_view icon = IconOf(skill.id);
    if (!g_GameWorld || icon.empty()) return;
    // The ring stores the effective id, the same one IsOnRing looks for. The last argument tells
    // whether the skill is there already, which makes the tap a toggle.
    g_GameWorld->skills().setaauxiliaryskillInfo(EffectiveSkill(skill.id), static_cast<int>(skill.kind), icon,
                                                 IsOnRing(skill.id));
}

void addPointCallBackFunc(int skill) {
    // OfferedFor shows the point button for these skills too, so they are turned down here, before
    // any request is sent.
    if (CheckSkill(skill))
        KItemList::ClientShowMsg("Skill khong the nang cap!! chi co luyen tap moi len duoc!!!");
    else if (!IsSkillId(skill))
        RefuseInLine("Skill_Miss_Upgrade_Error");
    else if (g_pCoreShell)
        g_pCoreShell->OperationRequest(OperationKind::AddSkillPoint{skill});
}

/// A choice that cannot be stored does not hold, so it is not confirmed.
void ChooseAim(int skill, SkillInputMode mode) {
    if (!IsSkillId(skill))
        return KItemList::ClientShowMsg(Tcvn3("Kỹ năng hiện tại không thể sử dụng lên mục tiêu này."));
    const Aim* const aim = std::ranges::find(kAims, mode, &Aim::mode);
    // A mode without a row in kAims stops here before anything is stored.
    if (aim == std::end(kAims) || !ZqSetSkillInputMode(skill, mode)) return;
    KItemList::ClientShowMsg(Tcvn3(aim->message));
    _refreshSkillModeCache();
}

bool CheckSkill(int skill) { return std::ranges::count(kTrainingOnly, skill) > 0; }

}  // namespace SkillActions
