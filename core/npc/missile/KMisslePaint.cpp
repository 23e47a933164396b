// What is seen of a missile. It is drawn with the scene, between the logic frames.

#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <climits>

void KMissle::Paint() {
    if (!InUse()) return;
    if (IsFlying()) {
        // Orbit updates Heading.dir but not the vector, so dir is used except under Zacc, where
        // the vector decides. Starting at 10 with a LifeTime of 50, life 30 gives a span of 40 and
        // 20 elapsed.
        const KMissleRes::Body body{
            .missle = m_nMissleId,
            .point = GetMpsPos(),
            .height = m_nHeight,
            .dir = m_Rules.Zacc ? WrapDir(g_GetNewDirIndex(m_Heading.x, m_Heading.y)) : m_Heading.dir,
            .lifeSpan = m_Rules.LifeTime - m_nStartLifeTime,
            .elapsed = m_nCurrentLife - m_nStartLifeTime,
        };
        // False skips the effects too, so ended ones stay in the list until a later DrawEffects.
        if (!m_Res.DrawBody(body)) return;
    }
    m_Res.DrawEffects();
}

bool KMissle::CreateSpecialEffect(eMissleStatus state, MapPoint point, int height, int npc) {
    return npc < kMaxNpc && m_Res.AddEffect(state, point, height, m_nEffectDir, std::max(npc, 0));
}

bool KMissle::CreateMissleForShow(std::shared_ptr<const MissleStateRecord> effect, const TMissleForShow& show) {
    if (!effect || effect->sprite.empty() || show.npc >= kMaxNpc || !IsNpcIndex(show.launcher)) return false;
    const MapPoint point = show.npc > 0 ? Npc[show.npc].GetMpsPos() : show.point;
    const int index = MissleSet.Add(point);
    if (index < 0) return false;

    KMissle& missle = Missle[index];
    missle.m_nLauncher = show.launcher;
    // HasLauncher compares this before each step; a mismatch would end the missile at once.
    missle.m_dwLauncherId = Npc[show.launcher].m_dwServerId;
    missle.m_dwBornFrame = SubWorld.m_dwFrame;
    missle.m_nEffectDir = missle.m_Heading.dir = WrapDir(OwnNpc() ? OwnNpc()->m_nDir : 0);
    // m_nCurrentLife does not get there, so the missile stays in Wait and Paint draws just its
    // effects.
    missle.m_nStartLifeTime = INT_MAX;
    missle.m_Res.InitForShow(std::move(effect));
    // DrawEffects still shows an effect in its end frame, hence one more: an effect of 16 frames
    // gives a LifeTime of 17.
    if (missle.CreateSpecialEffect(eMissleStatus::Wait, point, 0, show.npc))
        missle.m_Rules.LifeTime = missle.m_Res.Record(eMissleStatus::Wait).EffectFrames() + 1;
    return true;
}
