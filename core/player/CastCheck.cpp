// What the client can tell of a cast before it sends it.

#include "core/player/CastCheck.h"

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "core/FreshAtStart.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/AttackSkills.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Clock.h"

#include <map>
#include <utility>

using namespace std::chrono_literals;

namespace {

/// Weapon, horse or distance do not fit.
struct Misfit {
    int skill = 0;
    CastRefusal reason = CastRefusal::None;
    std::string_view textKey;
    std::array<int64_t, 3> details{};  ///< what else would make it news to the player

    bool operator==(const Misfit&) const = default;
};

struct Told {
    std::map<std::pair<int, CastRefusal>, engine::Clock::Steady> at;  ///< by skill
    Misfit misfit;                                                    ///< the last, until the skill fits
};

}  // namespace

static Told l_told;
static const FreshAtStart l_fresh(EndOf::Character, l_told);

static const ISkill* OwnSkill(int skill) {
    const KNpc* const own = OwnNpc();
    return own ? g_SkillManager.GetSkill(skill, own->m_SkillList.GetCurrentLevel(skill)) : nullptr;
}

void TellRefusal(int skill, CastRefusal reason, std::string_view text) {
    const auto now = engine::clock().steady();
    const auto [told, isNews] = l_told.at.try_emplace({skill, reason}, now);
    if (!isNews && now - told->second < 3s) return;
    told->second = now;
    if (!text.empty()) KItemList::ClientShowMsg(text);
}

// --- Weapon, horse and distance ------------------------------------------------------------------------------------------

static Misfit FindMisfit(int skill, int target) {
    const ISkill* const data = OwnSkill(skill);
    if (!data) return {};  // for the server to judge

    const int weapon = data->GetEquiptLimited(), held = OwnWeaponKey();
    if (weapon != kAnyWeapon && weapon != held) return {skill, CastRefusal::Weapon, "G_SkillList_1", {weapon, held}};

    const bool rides = OwnNpc()->m_bRideHorse;
    switch (data->GetHorseLimited()) {
        case HorseLimit::Any: break;
        case HorseLimit::OnFoot:
            if (rides) return {skill, CastRefusal::Mount, "G_SkillList_2"};
            break;
        case HorseLimit::Mounted:
            if (!rides) return {skill, CastRefusal::Mount, "G_SkillList_3"};
            break;
        default: return {skill, CastRefusal::Mount};
    }

    const KNpc* const other = FindNpc(target);
    if (!other || other->IsPlayer() || !other->m_dwServerId || !other->IsPlaced() || !data->IsTargetOnly()) return {};
    const int distance = NpcSet.GetDistance(OwnNpcIndex(), target), radius = data->GetAttackRadius();
    if (distance <= radius) return {};
    return {skill, CastRefusal::Distance, "MSG_SKILL_BEYOND_ATTACKRADIUS", {distance, radius, other->m_dwServerId}};
}

static void Tell(const Misfit& misfit) {
    if (std::exchange(l_told.misfit, misfit) != misfit) l_told.at.erase({misfit.skill, misfit.reason});
    TellRefusal(misfit.skill, misfit.reason, strCoreInfo[misfit.textKey]);
}

bool ZqValidateSkillCastForClient(int skill, int target, std::string_view /*tag*/, bool notify) {
    const Misfit misfit = FindMisfit(skill, target);
    const bool fits = misfit.reason == CastRefusal::None;
    const bool wasTested = target || l_told.misfit.reason != CastRefusal::Distance;
    if (!fits && notify) Tell(misfit);
    if (fits && wasTested && l_told.misfit.skill == skill) l_told.misfit = {};
    return fits;
}

// --- What it has to know and to pay ---------------------------------------------------------------------------------------

static std::string Shortage(const KNpc& own, int skill, NPCATTRIB pool, int cost) {
    switch (pool) {
        case NPCATTRIB::Mana:
            return t_sprintf("<c=red>Khong du mana de dung ky nang %d. Can %d, hien co %d.<c>", skill, cost,
                             own.m_nCurMana);
        case NPCATTRIB::Stamina:
            return t_sprintf("<c=red>Khong du the luc de dung ky nang. Can %d, hien co %d.<c>", cost,
                             own.m_nCurStamina);
        case NPCATTRIB::Life:
            return t_sprintf("<c=red>Khong du sinh luc de dung ky nang. Can %d, hien co %d.<c>", cost, own.m_nCurLife);
    }
    return "";
}

bool ZqSkillCast::ValidatePacketRequirements(int skill) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    if (const std::string refusal = WhyUnusable(*own, skill); !refusal.empty()) {
        TellRefusal(skill, CastRefusal::Skill, refusal);
        return false;
    }
    const ISkill* const data = OwnSkill(skill);
    if (!data) return true;

    const NPCATTRIB pool = data->GetSkillCostType();
    const int cost = data->GetSkillCost(own);
    if (own->Cost(pool, cost, true)) return true;
    TellRefusal(skill, CastRefusal::Cost, Shortage(*own, skill, pool, cost));
    return false;
}
