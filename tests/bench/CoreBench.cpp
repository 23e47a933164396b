/*
 * Times a frame of the core and the handling of one character's message while the pools of
 * characters and missiles are full, sparse or nearly empty. Crowd brings the global pools to a
 * wanted size, and Compare runs the same method of one shared Crowd for both sides. As the other
 * side leaves the pools at its own size, Become has to run before each turn.
 */
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "tests/bench/Bench.h"
#include "tests/core/CoreRig.h"
#include "tests/core/SkillTables.h"

#include <memory>
#include <stdexcept>

namespace {

/// Characters that walk to and fro, spread over the nine regions, and slow missiles among them that hit nobody.
class Crowd {
public:
    Crowd() : m_rig(Tables()) {
        m_rig.recording = false;
        m_rig.EnterWorld();
    }

    void Become(int characters, int missles) {
        // The count doubles as the next number to give out. Growing from 10 to 499 meets the ids
        // 20010 to 20498, and shrinking back to 10 removes the same ones, highest first.
        for (int i = NpcSet.GetCount(); i < characters; i++)
            m_rig.Meet({.id = kFirstId + i, .x = Home(i).x, .y = Home(i).y});
        for (int i = NpcSet.GetCount(); i > characters; i--) m_rig.Receive(ServerSays::Gone(kFirstId + i - 1));
        while (MissleSet.GetCount() > missles) Missle[MissleSet.GetNextIdx(0)].DoVanish();
        KSkill& skill = *g_SkillManager.GetTableSkill(kSkill, 1);
        for (int i = MissleSet.GetCount(); i < missles; i++) skill.Cast(OwnNpcIndex(), Home(i).x, Home(i).y);
        // A pool that refused a character or missile would otherwise give a plausible but
        // meaningless ratio.
        if (NpcSet.GetCount() != characters || MissleSet.GetCount() != missles)
            throw std::logic_error("the crowd is not of the size that is to be measured");
    }

    void Frame() {
        // Turn sees the counter already raised: it runs with 1, 17, 33 and so on, which gives a
        // `side` of 0, 100, 0.
        if (m_frame++ % kTurnEvery == 0) Turn();
        g_pCoreShell->Breathe();
    }

    void TellOfTheFirst() { m_rig.Receive(m_stillThere); }

private:
    static constexpr uint32_t kFirstId = 20000;
    static constexpr int kSkill = 20, kTurnEvery = 16;

    // Within 31 cells of the own character, or the client would drop them.
    static MapPoint Home(int i) { return {4750 + i * 97 % 1200, 9850 + i * 331 % 1800}; }

    static SkillTables Tables() {
        SkillTables tables;
        tables.Missle(
            1, {{"MoveKind", 1}, {"Speed", 1}, {"LifeTime", 2'000'000'000}, {"MissleHeight", 10}, {"CollidRange", 1}});
        return tables.Skill(kSkill, {{"MisslesForm", 6}, {"BaseSkill", 1}, {"ChildSkillId", 1}, {"ChildSkillNum", 1}});
    }

    void Turn() {
        const int side = m_frame / kTurnEvery % 2 * 100;
        for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) {
            // The server id gives back the number used in Become, so targets are taken from a
            // fixed home and the characters do not drift away over many turns.
            const MapPoint home = Home(Npc[index].m_dwServerId - kFirstId);
            if (!Npc[index].IsPlayer()) Npc[index].SendSerCommand(NPCCMD::Walk, home.x + side, home.y);
        }
    }

    CoreRig m_rig;
    int m_frame = 0;
    // Become removes the highest ids first, so this one is there among 499 as well as among 10.
    const ServerSays::Message m_stillThere = ServerSays::StillThere(kFirstId + 1, Home(1).x, Home(1).y, 5);
};

}  // namespace

struct Size {
    int characters, missles;
};
constexpr Size kFull{kMaxNpc - 1, kMaxMissle - 1};

static BenchPair Compare(void (Crowd::*work)(), Size subject, Size against) {
    const auto crowd = std::make_shared<Crowd>();
    const auto run = [=] { (*crowd.*work)(); };
    return {run, run, [=] { crowd->Become(subject.characters, subject.missles); },
            [=] { crowd->Become(against.characters, against.missles); }};
}

// Both counts differ by a factor of about ten, so work that grows in step with them stays near 10,
// while quadratic work would come near 100.
static const Bench fullFrame("core: frame of 499 and 29,999 missiles / of 50 and 3,000", 20, [] {
    return Compare(&Crowd::Frame, kFull, {50, 3000});
});
static const Bench emptyFrame("core: frame of one, after full pools / full frame", 1. / 200, [] {
    return Compare(&Crowd::Frame, {1, 0}, kFull);
});
static const Bench lookup("core: a character's news among 499 / among 10", 2, [] {
    return Compare(&Crowd::TellOfTheFirst, {kFull.characters, 0}, {10, 0});
});
