#include "core/npc/ai/ShowCreatures.h"

#include "base/common/KRandom.h"
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

namespace {

enum class Mode {
    Flyer = 11,
    RestlessFlyer = 12,  // without a walk speed it decides in every frame
    Runner = 13,
    Stroller = 14,
    SecondRunner = 15,
    Drifter = 16,
    LeashedFlyer = 17,
};

bool Flies(Mode mode) { return mode == Mode::Flyer || mode == Mode::RestlessFlyer || mode == Mode::LeashedFlyer; }

// Indexes into the AI parameters. The wait and the frames waited change as it lives.
enum Param { kLongestWalk, kWalkSpread, kWidestTurn, kNarrowestTurn, kWait, kWaited, kHeightOrFlight };

constexpr int kRestFrames = 5;
constexpr int kHeightSpread = 4;

// From `low` to `high`; 0 when they lie more than one the wrong way round.
int Draw(int64_t low, int64_t high) {
    return high - low < -1 ? 0 : Wrap(low + g_Random(static_cast<uint32_t>(high - low + 1)));
}

int DrawSigned(int64_t a, int64_t b) { return a < 0 && b < 0 ? WrapNeg(Draw(-a, -b)) : Draw(a, b); }

// All creatures draw from the game's one random sequence: the order of the draws matters, the unused ones too.
class Creature {
public:
    explicit Creature(KNpc& npc) : m_npc(npc), m_param(npc.m_nAIParam) {}

    void Step() {
        const int waited = m_param[kWaited];
        m_param[kWaited] = WrapAdd(waited, 1);
        if (waited < m_param[kWait]) return;
        if (g_Random(2)) return Wait(kRestFrames);
        if (!KeepActiveRange()) Decide(Mode{m_npc.m_nAIMode});
    }

private:
    // Once beyond its radius it is walked home until it is within half of it.
    bool KeepActiveRange() {
        const int radius = m_npc.m_nBaseActiveRadius;
        if (!LeashPulls(m_npc, OriginOf(m_npc), radius, radius / 2)) return false;
        m_npc.SendSerCommand(NPCCMD::Walk, m_npc.m_nSpawnX, m_npc.m_nSpawnY);
        return true;
    }

    void Decide(Mode mode) {
        if (Flies(mode)) return Fly();
        switch (mode) {
            case Mode::Runner:
            case Mode::SecondRunner: return Run();
            case Mode::Stroller: return Stroll();
            case Mode::Drifter: return Drift();
            default: return;
        }
    }

    void Fly() {
        m_npc.m_nHeight = DrawSigned(int64_t{m_param[kHeightOrFlight]} - kHeightSpread, m_param[kHeightOrFlight]);
        const int turn = DrawTurn(), length = DrawLength();
        WaitToWalk(length);
        Walk(turn, length);
    }

    void Run() {
        DrawTurn();
        const int length = DrawLength();
        WaitToWalk(length);
        if (!FleeFromPlayer()) Walk(0, length);
    }

    void Stroll() {
        if (const uint32_t whim = g_Random(10); whim >= 3 && whim <= 5) return m_npc.SendSerCommand(NPCCMD::Stand);
        const int turn = DrawTurn(), length = DrawLength();
        WaitToWalk(length);
        Walk(turn, length);
    }

    void Drift() {
        DrawTurn();
        const int length = DrawLength();
        if (FleeFromPlayer()) return;
        WaitToWalk(length);
        Walk(static_cast<int>(g_Random(7)), length);
    }

    // It runs ahead of the player. One who walks comes four times nearer than one who runs.
    bool FleeFromPlayer() {
        const KNpc* own = OwnNpc();
        if (!own) return false;
        const int64_t distance = std::max(NpcSet.GetDistance(own->m_nPoolIndex, m_npc.m_nPoolIndex), 1);
        if (distance >= m_npc.m_nBaseVisionRadius) return false;
        if (!ClientPlayer().m_bRun && 4 * distance >= m_npc.m_nCurVisionRadius) return false;

        const int flight = m_param[kHeightOrFlight];
        m_npc.m_nDir = own->m_nDir;
        Wait(m_npc.m_nBaseWalkSpeed ? Wrap(int64_t{flight} / m_npc.m_nBaseWalkSpeed) : 0);
        Walk(0, flight);
        return true;
    }

    int DrawTurn() {
        const int narrowest = m_param[kNarrowestTurn], widest = m_param[kWidestTurn];
        const int turn = narrowest > 0 ? Draw(narrowest, widest) : widest;
        return g_Random(2) ? WrapNeg(turn) : turn;
    }

    int DrawLength() {
        return DrawSigned(int64_t{m_param[kLongestWalk]} - m_param[kWalkSpread], m_param[kLongestWalk]);
    }

    void WaitToWalk(int length) { Wait(length / m_npc.WalkPace()); }

    void Wait(int frames) {
        m_param[kWait] = frames;
        m_param[kWaited] = 0;
    }

    // It aims 1024 times too far, and with the two tables crossed; the wait is what ends the walk.
    void Walk(int turn, int64_t length) {
        const int dir = m_npc.m_nDir = WrapDir(WrapAdd(m_npc.m_nDir, turn));
        const MapPoint here = m_npc.GetMpsPos();
        m_npc.SendSerCommand(NPCCMD::Walk, Wrap(here.x - length * g_nSin[dir]), Wrap(here.y - length * g_nCos[dir]));
    }

    KNpc& m_npc;
    int* const m_param;
};

}  // namespace

void SetFlyingHeight(KNpc& npc) {
    if (Flies(Mode{npc.m_nAIMode})) npc.m_nAIParam[kHeightOrFlight] = npc.m_nAIMode;
}

void StepShowCreature(KNpc& npc) {
    if (npc.m_cKind >= NPCKIND::Bird && Mode{npc.m_nAIMode} >= Mode::Flyer) Creature(npc).Step();
}
