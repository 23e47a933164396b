/*
 * Compares the main thread's own work in a frame among 499 characters with what drawing that frame
 * adds in all threads. Fifteen times over, a second of frames runs with drawing switched off, then
 * the frame on show is measured with and without drawing; the medians are told. The checks at the
 * end make sure that the crowd, the fight and the windows lasted.
 */
#include "assistant/core/KAutoPlayCore.h"
#include "core/world/KNpcSet.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/WindowRegistry.h"
#include "tests/bench/roads/Libraries.h"
#include "tests/flow/AssistantRoad.h"

#include <GLES2/gl2.h>

namespace {

class InTheCrowd : public AssistantRoad {
protected:
    static constexpr engine::Seconds kFrame{1.f / 60};
    static constexpr int kFramesInSecond = 60;

    /// The main thread's mean work in the frames of a second, of which some have a logic frame and some none.
    Work OwnShare() {
        Work sum{}, began = ThreadWork();
        // Work is summed up to each exchange with the server and the count starts anew after it,
        // so the exchange itself is left out.
        stage.holdTime([&] {
            sum += ThreadWork() - began;
            lockstep.Exchange();
            began = ThreadWork();
        });
        stage.step(kFrame, kFramesInSecond);
        // The callback above refers to locals of this method, so it must be replaced before they
        // are gone.
        HoldTime();
        return sum / kFramesInSecond;
    }

    /// By how much the frame that is shown now gets dearer, in all threads, when it is drawn.
    Work RenderersShare() {
        const auto again = [this](bool draws) {
            LetRendererDraw(draws);
            const Work began = ProcessWork();
            stage.step(0ms);
            glFinish();
            return ProcessWork() - began;
        };
        // A step of no time shows the same frame, so the difference is the drawing: 9 ms with it
        // and 6 ms without give 3 ms. The run without comes last and leaves drawing off, as
        // OwnShare needs it.
        const Work drawn = again(true);
        return drawn - again(false);
    }
};

}  // namespace

TEST_P(InTheCrowd, FightsWithBagAndChatOpen) {
    stage.setPainting(false);
    hand.Open();
    SetUpFighting();
    Start();
    Tap("items");
    g_GameWorld->chat().ShowPad(true);
    server.Calm(false);
    server.Crowd(499);
    const auto progress = ReadBooks().progress;

    LetRendererDraw(false);
    stage.setPainting(true);
    Pass(3s);
    RenderersShare();  // it compiles its programs
    std::vector<Work> own, renderers;
    for (int second = 0; second < 15; second++) {
        server.SendLine(character, "World", "Khach", "a line <c=red>with<c> an emoticon (:03)");
        own.push_back(OwnShare());
        renderers.push_back(RenderersShare());
    }
    Tell(ByScript() ? "script" : "native rules", Median(own), Median(renderers));

    EXPECT_NEAR(NpcSet.GetCount(), 499, 5);
    EXPECT_GT(ReadBooks().progress, progress) << "it kills";
    EXPECT_TRUE(KAutoPlayCore::getInstance().IsRunning());
    for (const auto window : {WorldWindowTag::Inventory, WorldWindowTag::PlayerFunctions})
        EXPECT_TRUE(g_GameWorld->windows().IsOpen(window));
    LetRendererDraw(true);
    SavePicture("bench-crowd");
}

INSTANTIATE_TEST_SUITE_P(By, InTheCrowd, AssistantRoad::Backends(), AssistantRoad::BackendName);
