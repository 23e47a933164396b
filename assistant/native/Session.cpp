#include "assistant/native/Session.h"

#include "assistant/MatchName.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"

namespace native {

void Pauses::Pass(Seconds step) {
    for (Pause* pause : {&recovery, &experience, &pick, &fight, &move, &support, &party, &npc, &logistics, &revive,
                         &depart, &follow, &talk})
        pause->Pass(step);
}

bool Pursuit::GetsOn(uint32_t id, int64_t left, Seconds patience) {
    constexpr Seconds kSamePursuit = 2s, kShortestRest = 2min;
    if (id != m_id || !m_recent.Holds() || left < m_least) {
        m_least = left;
        m_patience.For(patience);
    }
    m_id = id;
    m_recent.For(kSamePursuit);
    if (m_patience.Holds()) return true;
    m_id = 0;
    Rest& rest = m_laidAside[id];
    rest.left = rest.length = std::max(2 * rest.length, kShortestRest);
    return false;
}

bool Pursuit::RunTo(uint32_t id, MapPoint point, bool byPath) {
    const Seconds patience = byPath ? 30s : 5s;  // a path may begin with a detour
    if (!GetsOn(id, DistanceSquare(AliveSelf()->GetMpsPos(), point), patience)) return false;
    KAutoPlayCore::DispatchMoveToMps(point.x, point.y, GotoMode::Run, byPath);
    return true;
}

void Pursuit::AskFor(uint32_t id) { GetsOn(id, 0, 2s); }

void Pursuit::Strike(uint32_t id, int life) {
    constexpr Seconds kLongestRecharge = 10s;
    GetsOn(id, life, 20s);
    m_least = life;  // who heals in between has been hurt all the same
    m_recent.For(kLongestRecharge);
}

bool Pursuit::HasLaidAside(uint32_t id) const {
    const auto found = m_laidAside.find(id);
    return found != m_laidAside.end() && found->second.left.count() > 0;
}

bool Pursuit::HasJustGivenUp() const {
    return std::ranges::any_of(m_laidAside, [](const auto& entry) {
        const Rest& rest = entry.second;
        return rest.length - rest.left < 10s;
    });
}

void Pursuit::Pass(Seconds step) {
    m_patience.Pass(step);
    m_recent.Pass(step);
    for (auto& [id, rest] : m_laidAside) rest.left -= step;
    // What has been let alone for as long again is no longer known for it.
    std::erase_if(m_laidAside, [](const auto& entry) { return entry.second.left < -entry.second.length; });
}

void Session::Pass(Seconds step) {
    pauses.Pass(step);
    for (Pursuit* pursuit : {&enemies, &loot, &people, &victims, &routePoints, &wayBack}) pursuit->Pass(step);
}

bool Session::CaptureOrigin() {
    if (!AliveSelf() || InCity()) return false;
    origin = {AliveSelf()->GetMpsPos(), CurrentMapId()};
    return true;
}

void Session::ReturnToOrigin() {
    constexpr uint32_t kOrigin = 1;
    const bool isHeldUp = !IsFreeToGo(*AliveSelf());  // by a trade, perhaps for long
    if (!isHeldUp && !wayBack.RunTo(kOrigin, origin->point, /*byPath=*/true)) CaptureOrigin();
}

bool Session::IsOnOriginMap() const { return origin && origin->map == CurrentMapId(); }

bool Session::IsLedBackFrom(MapPoint point) const {
    return company && !IsWithin(point, company->leader, company->radius);
}

void Session::ClearCombatTarget() {
    SetAttackTarget(0);
    pauses.fight.End();
}

KNpc* AliveSelf() { return OwnCharacter() && !OwnCharacter()->IsDead() ? OwnCharacter() : nullptr; }
bool HasHorse() { return ClientPlayer().m_ItemList.GetEquipment(EquipPart::Horse) != 0; }
bool InCity() { return g_ScenePlaceVN.IsCity(); }

bool RunByPathTo(MapPoint point) { return KAutoPlayCore::DispatchMoveToMps(point.x, point.y, GotoMode::Run, true); }

void SetAttackTarget(int npc) {
    if (KNpc* const own = OwnCharacter()) own->m_nAttackTarget = npc;
    ClientPlayer().m_nSelectedNpc = npc;
}

void ClearTargets() {
    if (KNpc* const own = OwnCharacter()) own->m_nAttackTarget = own->m_nObjectTarget = 0;
    ClientPlayer().ClearSelection();
}

int FindNpcByName(std::string_view fragment, int radius) {
    const KNpc* const own = OwnCharacter();
    if (!own) return 0;
    int nearest = 0;
    int64_t least = Squared(radius) + 1;
    for (int index = 1; index < kMaxNpc; index++) {
        const KNpc& npc = Npc[index];
        if (&npc == own || !npc.m_dwServerId || npc.IsDead() || !npc.IsPlaced()) continue;
        const int64_t distance = DistanceSquare(npc.GetMpsPos(), own->GetMpsPos());
        const auto contains = npc.IsPlayerKind() ? PlayerNameContains : NameContains;
        if (distance >= least || !contains(npc.m_szName, fragment)) continue;
        nearest = index;
        least = distance;
    }
    return nearest;
}

bool IsEquipmentRoomFull() { return !ClientPlayer().m_ItemList.Room(room_equiproom).FindRoom(1, 1); }

bool UseInventoryAutoItem(AutoItemKind kind) {
    const bool isPortal = kind == AutoItemKind::TownPortal;
    if (!AliveSelf() || (isPortal && !AliveSelf()->m_cFightMode)) return false;
    if (const auto slot = FindAutoItem(kind)) return UseAutoItem(*slot);
    if (isPortal) ClientPlayer().m_AutoPlay.returnTrip = 0;
    return false;
}

}  // namespace native
