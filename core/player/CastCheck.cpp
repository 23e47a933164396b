// What the client can tell of a cast before it sends it.

#include "base/text/CoreStrings.h"
#include "core/FreshAtStart.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/AttackSkills.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Clock.h"

using namespace std::chrono_literals;

namespace {

enum class Reason { None, Weapon, Riding, OnFoot, TooFar };

struct Refusal {
    int skill = 0;
    Reason reason = Reason::None;
    std::array<int64_t, 3> details{};  ///< what would make it news to the player

    bool operator==(const Refusal&) const = default;
};

/// A held button asks in every frame, and the player is to hear the same answer only now and then.
struct LastRefusal {
    Refusal refusal;
    std::optional<engine::Clock::Steady> shownAt;
};

}  // namespace

static LastRefusal l_last;
static const FreshAtStart l_fresh(l_last);

static std::string_view TextKey(Reason reason) {
    switch (reason) {
        case Reason::Weapon: return "G_SkillList_1";
        case Reason::Riding: return "G_SkillList_2";
        case Reason::OnFoot: return "G_SkillList_3";
        default: return "MSG_SKILL_BEYOND_ATTACKRADIUS";
    }
}

static bool Refuse(const Refusal& refusal, bool notify) {
    if (refusal != l_last.refusal) l_last = {refusal};
    const auto now = engine::clock().steady();
    if (!notify || (l_last.shownAt && now - *l_last.shownAt < 3s)) return false;

    const std::string& text = strCoreInfo[TextKey(refusal.reason)];
    if (!text.empty()) KItemList::ClientShowMsg(text);
    l_last.shownAt = now;
    return false;
}

// The skill has passed this test, so failing it again will be news.
static void Passed(int skill, Reason reason) {
    if (l_last.refusal.skill == skill && l_last.refusal.reason == reason) l_last = {};
}

static bool FitsWeapon(int skill, const ISkill& data, bool notify) {
    const int limit = data.GetEquiptLimited(), key = OwnWeaponKey();
    if (limit != kAnyWeapon && limit != key) return Refuse({skill, Reason::Weapon, {limit, key}}, notify);
    Passed(skill, Reason::Weapon);
    return true;
}

static bool FitsHorse(int skill, const ISkill& data, bool rides, bool notify) {
    const HorseLimit limit = data.GetHorseLimited();
    if (limit < HorseLimit::Any || limit > HorseLimit::Mounted) return false;
    if (limit == HorseLimit::OnFoot && rides) return Refuse({skill, Reason::Riding}, notify);
    if (limit == HorseLimit::Mounted && !rides) return Refuse({skill, Reason::OnFoot}, notify);
    Passed(skill, Reason::Riding);
    Passed(skill, Reason::OnFoot);
    return true;
}

static bool FitsDistance(int skill, const ISkill& data, int target, bool notify) {
    const KNpc* const other = FindNpc(target);
    if (!other || other->IsPlayer() || !other->m_dwServerId || !other->IsPlaced() || !data.IsTargetOnly()) return true;

    const int distance = NpcSet.GetDistance(OwnNpcIndex(), target), radius = data.GetAttackRadius();
    if (distance > radius) return Refuse({skill, Reason::TooFar, {distance, radius, other->m_dwServerId}}, notify);
    Passed(skill, Reason::TooFar);
    return true;
}

bool ZqValidateSkillCastForClient(int skill, int target, std::string_view /*tag*/, bool notify) {
    const KNpc* const own = OwnNpc();
    const ISkill* const data = own ? g_SkillManager.GetSkill(skill, own->m_SkillList.GetCurrentLevel(skill)) : nullptr;
    if (!data) return true;  // for the server to judge
    return FitsWeapon(skill, *data, notify) && FitsHorse(skill, *data, own->m_bRideHorse, notify) &&
           FitsDistance(skill, *data, target, notify);
}
