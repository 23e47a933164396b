// The attack button, and the search for somebody to attack.

#include "core/npc/KNpc.h"
#include "core/npc/ai/CellSearch.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/Errand.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

namespace {

constexpr int kNearEnemy = 180;  // map pixels: whoever is so near goes before the order of the search

bool IsForShow(const KNpc& npc) {
    return npc.m_cKind >= NPCKIND::Bird || (npc.m_bClientOnly && npc.m_cKind != NPCKIND::Dialog);
}

bool Matches(const KNpc& npc, int value, int searcher, NpcSearch mode) {
    if (npc.m_nCurLife <= 0) return false;
    switch (mode) {
        case NpcSearch::Template: return npc.m_nTemplateRow == value;
        case NpcSearch::ServerId: return npc.m_dwServerId == static_cast<uint32_t>(value);
        case NpcSearch::VisibleNonPlayer:
            if (npc.IsPlayerKind() || npc.IsHidden() || npc.IsDead() || IsForShow(npc)) return false;
            [[fallthrough]];
        case NpcSearch::Relation: return NpcSet.GetRelation(searcher, npc.m_nPoolIndex) & value;
    }
    return false;
}

bool IsJumping(const KNpc& npc) { return npc.m_nActionState == NpcActionState::Jump; }

bool IsFightingPlayer(const KNpc& npc) {
    return npc.IsPlayerKind() && npc.m_dwServerId && !npc.IsDead() && npc.m_nCurLife > 0 && npc.m_cFightMode &&
           npc.IsPlaced() && !npc.m_cStallOpen && !npc.IsHidden() && !IsJumping(npc);
}

int NearestEnemyPlayer(int own) {
    int nearest = 0;
    int64_t limit = int64_t{Npc[own].m_nBaseVisionRadius} * kPlayerSight;
    for (int other = NpcSet.GetNextIdx(0); other; other = NpcSet.GetNextIdx(other)) {
        if (other == own || !IsFightingPlayer(Npc[other]) || !(NpcSet.GetRelation(own, other) & NpcRelation::Enemy))
            continue;
        if (const int distance = NpcSet.GetDistance(own, other); distance <= limit) {
            nearest = other;
            limit = distance;
        }
    }
    return nearest;
}

int ChooseEnemy(int own, int present) {
    if (const int kept = ZqSkillCast::RetainedEnemy(present)) return kept;
    const bool huntsPlayers = ClientPlayer().m_PK.GetNormalPKState() == PKState::Murder;
    if (const int player = huntsPlayers ? NearestEnemyPlayer(own) : 0) return player;
    return FindEnemy(own, kNearEnemy);
}

}  // namespace

int KNpcAI::GetNearestCharacter(int value, int searcher, NpcSearch mode, int maxDistance) {
    const KNpc* from = FindNpc(searcher);
    if (!from || !from->IsPlaced()) return 0;
    const auto wanted = [&](int npc) {
        return Matches(Npc[npc], value, searcher, mode) && !Npc[npc].IsGivenUpBy(*from) &&
               (maxDistance < 1 || NpcSet.GetDistance(searcher, npc) <= maxDistance);
    };
    const bool farSighted = from->IsPlayerKind() || from->m_cKind == NPCKIND::Companion;
    const int64_t radius = int64_t{from->m_nBaseVisionRadius} * (farSighted ? kPlayerSight : 1);
    return SearchCells(from->m_Place, radius, [&](const Place& cell) {
        const int npc = SubWorld.m_Region[cell.region].FindNpcInCell(cell.column, cell.row, wanted);
        return npc && Npc[npc].IsHidden() ? 0 : npc;  // a hidden one covers the rest of its cell
    });
}

bool KNpcAI::mainSkillattack(int index, bool rightHand) {
    if (!IsNpcIndex(index)) return false;
    m_nIndex = index;
    KNpc& own = Npc[index];
    if (g_pAssistant->IsWalking() || own.IsDead() || !own.IsPlaced()) {
        ForgetTargets(own);
        return false;
    }
    if (!GetReadyToFight(own)) return false;
    CallOffOrder();
    ClientPlayer().m_TappedInBlow = 0;

    const KNpc* present = FindNpc(own.m_nAttackTarget);
    own.m_nAttackTarget = 0;
    if (own.HasState(NormalState::RandomMove)) return false;
    if (present && IsJumping(*present)) {
        RestartAttackTimer();
        return false;
    }

    const int enemy = ChooseEnemy(index, present ? present->m_nPoolIndex : 0);
    if (!ActivateButtonSkill(own, rightHand ? AttackButton::Right : AttackButton::Left)) return false;
    if (!enemy) {
        StopInPlace(false);
        if (own.m_nActionState == NpcActionState::Sit)
            SitOrStand(false);
        else
            own.SendSerCommand(NPCCMD::Stand);
    }
    if (!enemy || Npc[enemy].IsDead()) return false;
    ZqSkillCast::SelectTarget(own.m_nActiveSkillId, enemy);
    own.m_nAttackTarget = enemy;
    return true;
}
