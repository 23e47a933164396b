// A missile's life: from the wait over its start to its end.

#include "core/npc/missile/KMissle.h"

#include "base/common/KRandom.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/ports/PlacePort.h"
#include "core/world/KSubWorld.h"
#include "core/world/KSubWorldSet.h"

namespace {

constexpr int kStrayDistance = 30;  // pixels: a missile that does not home forgets a target further away
constexpr int kDrawnObject = 2, kLightObject = 8;

bool l_inMissleStep = false;

}  // namespace

void KMissle::Begin(int index, const Place& place) {
    *this = {};
    m_nMissleId = index;
    m_Place = place;
    // At game time 500 a missile made during another's step gets 500, so Activate refuses it until
    // 501. Made elsewhere it gets 499 and may step in this same frame.
    m_lastTurn = g_SubWorldSet.GetGameTime() - (l_inMissleStep ? 0 : 1);
}

void KMissle::TakeTemplate(const MissleTemplate& from) {
    m_Rules = from.rules;
    m_nHeight = m_Rules.FineHeight >> 10;
    m_Res.Init(from, from.MultiShow && g_Random(2));
}

void KMissle::DoWait() {
    m_eStatus = eMissleStatus::Wait;
    CreateSpecialEffect(eMissleStatus::Wait, GetMpsPos(), m_nHeight);
}

// A character's slot can pass to another one, so the index is not enough; the server id noted at
// the cast must match too.
bool KMissle::HasLauncher() const {
    const KNpc* launcher = FindNpc(m_nLauncher);
    return launcher && launcher->m_dwServerId == m_dwLauncherId && launcher->IsPlaced();
}

bool KMissle::Activate() {
    if (!InUse() || !m_Place.IsPlaced() || m_lastTurn == g_SubWorldSet.GetGameTime()) return false;
    m_lastTurn = g_SubWorldSet.GetGameTime();
    // Checked before each step, because HeelAtParent, LauncherMoved and Orbit index Npc with
    // m_nLauncher without testing it.
    if (!HasLauncher()) {
        DoVanish();
        return false;
    }
    l_inMissleStep = true;
    TakeStep();
    l_inMissleStep = false;
    return true;
}

void KMissle::TakeStep() {
    DropLostTarget();
    // The end is tested before the start, so a missile whose m_nStartLifeTime is not below its
    // LifeTime never flies.
    if (m_nCurrentLife >= m_Rules.LifeTime) return EndLife();
    if (m_nCurrentLife == m_nStartLifeTime) PrePareFly();
    if (IsFlying()) OnFly();
    if (IsFlying() && m_bFlyEvent) RaiseFlyEvent();
    // The calls above can free the slot. m_nMissleId is then kFree, and MoveObject would be given
    // -1.
    if (!InUse()) return;

    const MapPoint point = GetMpsPos();
    const int flags = kDrawnObject | (IsFlying() && m_Rules.LightRadius ? kLightObject : 0);
    g_pPlace->MoveObject(SceneObjectKind::Missle, m_nMissleId, point.x, point.y, m_nHeight, flags);
    m_nCurrentLife++;
}

void KMissle::DropLostTarget() {
    const KNpc* target = FindNpc(m_nFollowNpc);
    // With FollowKind 0 a target 31 pixels away is forgotten, even if the missile's MoveKind is
    // Follow; 30 is still near enough.
    if (!target || !target->IsPlaced() || target->IsDead() ||
        (!m_Rules.FollowKind && Distance(GetMpsPos(), target->GetMpsPos()) > kStrayDistance))
        m_nFollowNpc = 0;
}

void KMissle::PrePareFly() {
    if (m_nStopWhenMove && LauncherMoved()) return DoVanish();
    if (m_bHeelAtParent) HeelAtParent();
    if (!InUse()) return;
    m_Res.PlaySound(eMissleStatus::Fly);
    m_eStatus = eMissleStatus::Fly;
}

// It starts where its parent, or else its launcher, is by now.
void KMissle::HeelAtParent() {
    // Release leaves place and launcher id in the slot, so a parent that has just vanished still
    // serves. A different launcher id shows that the slot now holds somebody else's missile.
    if (m_nParent && Missle[m_nParent].m_dwLauncherId != m_dwLauncherId) return DoVanish();
    MoveTo(Place::At(m_nParent ? Missle[m_nParent].GetMpsPos() : Npc[m_nLauncher].GetMpsPos()));
}

// A place outside the window frees it, without its vanish event.
void KMissle::MoveTo(const Place& place) {
    const int oldRegion = m_Place.region;
    m_Place = place;
    if (place.region != oldRegion) SubWorld.MissleChangeRegion(oldRegion, place.region, m_nMissleId);
}

bool KMissle::LauncherMoved() const { return Npc[m_nLauncher].GetMpsPos() != m_CasterPoint; }

void KMissle::RaiseFlyEvent() {
    if (!m_nFlyEventTime) return DoVanish();
    // Starting at 10 with an event time of 5, it raises the event at 10, 15, 20 and so on, the
    // first in the frame it takes off. The test above keeps 0 from being the divisor.
    if ((m_nCurrentLife - m_nStartLifeTime) % m_nFlyEventTime == 0) Raise(&KSkill::FlyEvent);
}

void KMissle::Raise(bool (KSkill::*event)(const KMissle&) const) const {
    if (const KSkill* skill = g_SkillManager.GetTableSkill(m_nSkillId, m_nLevel)) (skill->*event)(*this);
}

void KMissle::EndLife() {
    if (m_Rules.AutoExplode) {
        ProcessCollision();
        if (m_bCollideEvent) Raise(&KSkill::Collidsion);
    }
    DoVanish();
}

// The effect goes with the slot before it is ever drawn: what remains is its sound.
void KMissle::VanishWithEffect() {
    CreateSpecialEffect(eMissleStatus::Vanish, GetMpsPos(), m_nHeight);
    DoVanish();
}

void KMissle::DoVanish() {
    if (!InUse()) return;
    // Raised while the slot is still in use, so that the skill is handed a missile with a valid
    // id; after Remove it would be kFree.
    if (m_bVanishedEvent) Raise(&KSkill::Vanish);
    m_eStatus = eMissleStatus::Vanish;
    if (m_Place.IsPlaced()) SubWorld.m_Region[m_Place.region].RemoveMissle(m_nMissleId);
    MissleSet.Remove(m_nMissleId);
}

void KMissle::Release() {
    g_pPlace->RemoveObject(SceneObjectKind::Missle, m_nMissleId);
    m_Res.Clear();
    m_lastHit = m_nFollowNpc = 0;
    m_nMissleId = kFree;
}
