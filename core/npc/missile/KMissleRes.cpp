/*
 * Holds the look and sound of one missile: it picks a record for each state, works out the body's
 * frame and keeps the effects left behind. A record comes from one of the template's two sets,
 * chosen by a bit per state, or from the single wait record of a missile made for show. AddEffect
 * stamps an effect with its first and last world frame; DrawEffects draws it between them and then
 * retires it. List nodes move between the missiles and one shared spare list.
 */
#include "core/npc/missile/KMissleRes.h"

#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/ports/DrawPort.h"
#include "core/ports/SoundPort.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int kEffectLift = 5;  // map pixels north of what it belongs to

// Effects that have ended wait here for their next use, so that a fight allocates nothing.
std::list<KSkillSpecial> l_spareEffects;

constexpr uint8_t BitOf(eMissleStatus state) { return 1 << static_cast<int>(state); }

int Truncate(double value) { return static_cast<int>(std::min<double>(value, INT_MAX)); }

// Which of a sprite's directions lies nearest to one of the 64.
int NearestDirection(int dir, int directions) {
    // With 16 directions the width is 4: 7 gives 1 with 3 left over, which rounds up to 2, and 63
    // reaches 16, which wraps to 0. The minimum of 1 stops 64 directions from rounding up every
    // time.
    const int width = kDirections / directions;
    const int nearest = dir / width + (dir % width >= std::max(kDirections / 2 / directions, 1) ? 1 : 0);
    return nearest < directions ? nearest : 0;
}

}  // namespace

void KMissleRes::Init(const MissleTemplate& from, bool swapSets) {
    Clear();
    m_template = &from;
    m_fromSetB = swapSets ? 0xFF : 0;
}

void KMissleRes::InitForShow(std::shared_ptr<const MissleStateRecord> wait) {
    Clear();
    m_ownWait = std::move(wait);
}

void KMissleRes::Clear() {
    // The effects go before m_ownWait does, as they may point at it. Spares keep that old pointer
    // until AddEffect overwrites them, so they must not be drawn.
    l_spareEffects.splice(l_spareEffects.begin(), m_effects);
    m_template = nullptr;
    m_ownWait.reset();
}

const MissleStateRecord& KMissleRes::Record(eMissleStatus state) const {
    static const MissleStateRecord kNone;
    if (m_template) return m_template->states[m_fromSetB & BitOf(state) ? 1 : 0][static_cast<int>(state)];
    return m_ownWait && state == eMissleStatus::Wait ? *m_ownWait : kNone;
}

void KMissleRes::PlaySound(eMissleStatus state) const {
    if (const std::string& sound = Record(state).sound; !sound.empty()) g_pSound->PlayFileSound(sound);
}

bool KMissleRes::AddEffect(eMissleStatus state, MapPoint point, int height, int dir, int npc) {
    // The flip stays, so the sound below and later lookups of this state use the other set too.
    if (Record(state).sprite.empty()) m_fromSetB ^= BitOf(state);  // the other set may have one
    const MissleStateRecord& record = Record(state);
    if (record.sprite.empty()) return false;

    const auto follows = [npc](const KSkillSpecial& other) { return other.m_nNpcIndex == npc; };
    if (npc && std::ranges::any_of(m_effects, follows)) return false;
    PlaySound(state);

    KSkillSpecial effect;
    effect.m_pRecord = &record;
    effect.m_Point = {point.x, point.y - kEffectLift};
    effect.m_nHeight = height;
    effect.m_nDir = static_cast<int>(int64_t{dir} * std::max(record.directions, 1) / kDirections);
    effect.m_nNpcIndex = npc;
    effect.m_dwBeginTime = SubWorld.m_dwFrame;
    effect.m_dwEndTime = SubWorld.m_dwFrame + record.EffectFrames();
    if (!effect.SetFrameSpr()) return false;

    if (l_spareEffects.empty()) l_spareEffects.emplace_back();
    l_spareEffects.front() = effect;
    m_effects.splice(m_effects.end(), l_spareEffects, l_spareEffects.begin());
    return true;
}

bool KMissleRes::DrawBody(const Body& body) const {
    if (body.elapsed < 0 || (body.lifeSpan && body.lifeSpan < body.elapsed)) return false;
    const MissleStateRecord& record = Record(eMissleStatus::Fly);
    // True although nothing is drawn, because Paint would skip the effects on false.
    if (record.directions < 1 || record.frames < 1) return true;

    const int directions = std::min(record.directions, kDirections), perDirection = record.frames / directions;
    const float time = std::max(g_pDraw->GetMobileMissilePresentationLife(body.missle, body.elapsed), 0.0f);
    const int frame = perDirection ? std::max(FrameAt(time, body.lifeSpan, perDirection), 0) : 0;
    if (frame >= perDirection) return false;

    if (record.sprite.empty()) return true;
    const int first = NearestDirection(body.dir, directions) * perDirection;
    g_pDraw->DrawMissle(body.missle, {record.sprite, record.spriteId, first + frame, body.point, body.height});
    return true;
}

int KMissleRes::FrameAt(double time, int lifeSpan, int perDirection) const {
    const MissleTemplate& look = *m_template;
    // Without LoopPlay the frames are spread over the flight: time 20 of 40 with 8 frames gives
    // frame 4, and time 40 gives 8, which DrawBody takes as over.
    if (!look.LoopPlay) return Truncate(lifeSpan ? time * perDirection / lifeSpan : time);

    const int64_t frame = Truncate(time / std::max(Record(eMissleStatus::Fly).interval, 1));
    if (!look.SubLoop) return static_cast<int>(frame % perDirection);
    if (frame < look.SubStart) return static_cast<int>(frame);
    // With SubStart 4 and SubStop 8 the frames 4 to 7 repeat: frame 9 gives 4 + 5 % 4 = 5. An
    // empty range holds SubStart.
    const int64_t length = int64_t{look.SubStop} - look.SubStart;
    return static_cast<int>(look.SubStart + (length > 0 ? (frame - look.SubStart) % length : 0));
}

void KMissleRes::DrawEffects() {
    const uint32_t now = SubWorld.m_dwFrame;
    for (auto next = m_effects.begin(); next != m_effects.end();) {
        // Advanced before the splice, which would leave the loop's iterator walking the spare
        // list.
        const auto effect = next++;
        if (effect->m_dwEndTime < now)
            l_spareEffects.splice(l_spareEffects.begin(), m_effects, effect);
        else if (effect->m_dwBeginTime <= now)
            effect->DrawC(now);
    }
}
