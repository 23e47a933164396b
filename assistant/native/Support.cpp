#include "assistant/native/Support.h"

#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/TeamOperationKind.h"

#include <ranges>

namespace native {

// --- Following and buffs ---------------------------------------------------------------------------------------------

std::optional<Company> FindCompany(const Session& session, const RUAutoSupportSettings& wish) {
    constexpr int kSight = 8192, kUsualRadius = 100;
    const int leader = wish.FollowPlayer && !session.pauses.follow.Holds() ? FindNpcByName(wish.FollowName, kSight) : 0;
    if (!leader) return {};
    return Company{Npc[leader].GetMpsPos(), PositiveOr(wish.FollowRadius, kUsualRadius)};
}

static void Follow(Session& session, const KNpc& own) {
    const MapPoint leader = session.company->leader;
    RunByPathTo(leader);
    const bool hasWay =
        !g_pAssistant->HasPathGrid() || g_pAssistant->IsWalking() || IsWithin(own.GetMpsPos(), leader, kNear);
    if (!hasWay && IsFreeToGo(own)) session.pauses.follow.For(10s);
}

static bool SwitchesAuraOn(const KNpc& own, int aura) {
    if (own.m_nAuraSkill == aura) return false;
    ClientPlayer().SetRightSkill(aura);
    return own.m_nAuraSkill == aura;
}

bool ProcessSupport(Session& session, const RUAutoSupportSettings& wish) {
    constexpr int kUsualCooldownMs = 8000;
    Pause& pause = session.pauses.support;
    const KNpc* const own = AliveSelf();
    if (pause.Holds() || !own) return false;
    if (session.IsLedBackFrom(own->GetMpsPos())) {
        Follow(session, *own);
        return pause.Acted(0.8s);
    }
    if (!wish.AutoBuff && !wish.SelfCastBuff && !wish.EmeiBuff) return false;

    for (const int id : wish.BuffSkills) {
        const ISkill* const skill = g_SkillManager.GetSkill(id, 1);
        if (!skill) continue;
        if (skill->IsAura()) {
            if (SwitchesAuraOn(*own, id)) return pause.Acted(1s);
        } else if (skill->IsTargetSelf() && g_pCoreShell->UseSkill(0, 0, id, AttackSide::Direct)) {
            return pause.Acted(Milliseconds(PositiveOr(wish.BuffCooldown, kUsualCooldownMs)));
        }
    }
    return false;
}

// --- Parties ---------------------------------------------------------------------------------------------------------

bool IsPartyNameAllowed(const RUAutoSupportSettings& wish, std::string_view name) {
    return wish.PartyNames.empty() || PlayerNameEqualsAny(name, wish.PartyNames);
}

void Party::Send(Options options) {
    using namespace OperationKind;
    g_pCoreShell->OperationRequest(SetAutoOption{AutoOption::Party, options.leads || options.acceptsAnybody});
    g_pCoreShell->OperationRequest(SetAutoOption{AutoOption::AcceptApplicants, options.leads});
    g_pCoreShell->OperationRequest(SetAutoOption{AutoOption::AcceptInvitations, options.acceptsAnybody});
    m_sent = options;
}

void Party::ReleasePartyOwnership(Session& session) {
    Send({});
    session.pauses.party.End();
}

static bool InviteSomebody(Pause& pause, const RUAutoSupportSettings& wish) {
    constexpr int kMostAsked = 64;
    const auto around = g_pCoreShell->GetGameData(GameDataKind::AroundPlayersForTeamInvite{});
    if (around.empty()) return false;
    for (const KUiPlayerItem& player : around | std::views::take(kMostAsked)) {
        if (!player.id || !IsPartyNameAllowed(wish, player.name)) continue;
        g_pCoreShell->TeamOperation(TeamOperationKind::Invite{player});
        return pause.Acted(3s);
    }
    return pause.Idled(1s);
}

bool Party::ProcessParty(Session& session, const RUAutoSupportSettings& wish) {
    const Options options = wish.AutoParty ? Options{true, wish.CreateParty || wish.InviteNearby,
                                                     wish.AcceptPartyInvite && !wish.AcceptPartyByName}
                                           : Options{};
    if (options != m_sent) Send(options);

    Pause& pause = session.pauses.party;
    if (!wish.AutoParty || pause.Holds() || !AliveSelf()) return false;
    const KPlayerTeam& team = ClientPlayer().m_Team;
    if (wish.CreateParty && !team.m_bInTeam) {
        g_pCoreShell->TeamOperation(TeamOperationKind::Create{});
        return pause.Acted(5s);
    }
    const bool hasRoom = g_Team.m_bOpen && g_Team.MemberCount() < KTeam::kSlots;
    return wish.InviteNearby && team.IsCaptain() && hasRoom && InviteSomebody(pause, wish);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static bool IsForSelf(const ISkill* skill) { return skill && (skill->IsTargetSelf() || skill->IsAura()); }

bool IsSelfTargetSkill(int skill) { return IsForSelf(g_SkillManager.GetSkill(skill, 1)); }

int FindFallbackSelfBuffSkill(const KNpc& npc) {
    for (const KSkillListItem& slot : npc.m_SkillList.Slots())
        if (IsForSelf(g_SkillManager.GetSkill(slot.SkillId, PositiveOr(slot.CurrentLevel, slot.SkillLevel))))
            return slot.SkillId;
    return 0;
}

}  // namespace native
