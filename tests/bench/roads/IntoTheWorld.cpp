#include "game/KgameWorldVN.h"
#include "tests/bench/roads/Libraries.h"
#include "tests/flow/Road.h"

namespace {

class IntoTheWorld : public Road {
protected:
    /// Of all threads but the server's.
    Work ClientsWork() {
        Work servers;
        server.Do([&](practice::Realm&) { servers = ThreadWork(); });
        return ProcessWork() - servers;
    }
};

}  // namespace

// The character is new, so that this process has not seen the world before.
TEST_F(IntoTheWorld, ForTheFirstTime) {
    UseDisplay(kDisplays[0]);
    ASSERT_TRUE(Update());
    ASSERT_TRUE(ChooseServer());
    LogIn("nguoichoi", "matkhau");
    ASSERT_TRUE(Reaches("btn_creplayer"));
    ASSERT_TRUE(ChooseHomeTown());
    Type("name", "Vân Phong");

    Work waiting{};
    stage.holdTime([&] {
        const Work began = ThreadWork();
        lockstep.Exchange();
        waiting += ThreadWork() - began;
    });
    LetRendererDraw(false);
    stage.step(20ms, 200);  // the scene's own figure has gone through its pictures while the player typed
    stage.tap("btn_confirm");
    waiting = {};
    const Work work = ClientsWork(), reading = ReadingWork();
    // Long frames pass over the second for which the loading scene stands.
    for (int frame = 0; frame < 100 && !g_GameWorld; frame++) stage.step(250ms);
    ASSERT_TRUE(ReachesWorld());
    Tell("village", ClientsWork() - work - waiting, ReadingWork() - reading);
    LetRendererDraw(true);
    HoldTime();
    ExpectNoComplaints();
}
