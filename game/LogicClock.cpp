#include "game/LogicClock.h"

#include "core/shell/CoreTables.h"
#include "core/shell/KCoreShell.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <algorithm>

static constexpr uint32_t kMostAtOnce = 2;

// After some 31 hours the clock begins again, so that its numbers fit 32 bits.
static constexpr uint64_t kLongestRun = 111'111'111;  // ms
static constexpr uint32_t kMostFrames = 2'000'000;

void LogicClock::Start() {
    m_frames = 0;
    timerStart.Start();
}

void LogicClock::Step() {
    RepresentFrame& represent = m_scene.view().represent();
    const uint64_t elapsed = timerStart.GetElapse();
    if (elapsed > kLongestRun || m_frames > kMostFrames) {
        Start();
        return represent.ResetMobileRenderInterpolation();
    }

    const auto thousandths = static_cast<uint32_t>(elapsed * kFramesPerSecond);
    const uint32_t wanted = thousandths / 1000 + 1;
    for (const uint32_t last = std::min(wanted, m_frames + kMostAtOnce); m_frames < last; m_frames++) {
        g_pCoreShell->Breathe();
        represent.CaptureMobileRenderTick();
    }
    if (m_frames >= wanted) return represent.SetMobileRenderPhase(static_cast<float>(thousandths % 1000) / 1000);
    m_frames = wanted;
    represent.ResetMobileRenderInterpolation();
}
