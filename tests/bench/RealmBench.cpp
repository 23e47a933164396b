#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "sample/server/game/Crowd.h"
#include "sample/server/game/Entering.h"
#include "tests/bench/Bench.h"
#include "tests/sample/PlayRig.h"

#include <memory>
#include <stdexcept>

namespace {

/// A realm with its largest crowd, and a client that follows it.
class Throng {
public:
    Throng() {
        m_rig.recording = false;
        m_rig.Plug<SampleGround>(g_pPlace);
        practice::LogIn(m_realm, m_character, m_link);
        SetCrowd(m_realm, practice::kLargestCrowd);
    }

    void StepRealm() { m_realm.Step(); }

    /// The client has missed the steps that were measured: it enters anew, and plays along until the crowd is astir.
    void CatchUp() {
        m_isHeard = true;
        practice::Player& player = *m_character.player;
        Enter(m_realm, player, *player.map, player.at);
        for (int step = 0; step < 3 * practice::kSecond; step++) {
            m_realm.Step();
            m_rig.Step();
        }
        m_isHeard = false;
        if (NpcSet.GetCount() < practice::kLargestCrowd - 5) throw std::runtime_error("the client lacks the crowd");
    }

    void StepClient() {
        g_pCoreShell->Breathe();
        SubWorld.m_dwFrame--;  // or it would soon drop those of whom it hears no more
    }

private:
    SampleRig m_rig;
    practice::Realm m_realm{SampleWorld()};
    practice::Character m_character{.name = "Traveller"};
    bool m_isHeard = false;
    practice::Link m_link{[this](std::span<const uint8_t> payload) {
                              if (m_isHeard) m_rig.Receive(payload);
                          },
                          [] {}};
};

}  // namespace

static const Bench step("realm: step with a crowd of 499 / the client's logic frame", 1, [] {
    const auto throng = std::make_shared<Throng>();
    return BenchPair{[=] { throng->StepRealm(); }, [=] { throng->StepClient(); }, [] {}, [=] { throng->CatchUp(); }};
});
