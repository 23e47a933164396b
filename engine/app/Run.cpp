#include "engine/app/AlertView.h"
#include "engine/app/App.h"
#include "engine/app/FrameLoop.h"
#include "engine/input/WindowEvents.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"
#include "engine/text/Font.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <thread>

namespace engine {

static void setHints() {
    // Mouse and fingers stay apart: each is its own touch.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the tap that turns to this window counts, too
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
}

static Size usableDesktop() {
    SDL_Rect usable{};
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || SDL_GetDisplayUsableBounds(0, &usable) != 0) return {};
    return {float(usable.w), float(usable.h)};
}

Size fitWindow(Size wanted, Size desktop) {
    constexpr float kTitleBar = 40;  // the desktop tells its height only once the window is there
    if (desktop.width <= 0 || desktop.height <= kTitleBar) return wanted;
    const float scale = std::min({1.f, desktop.width / wanted.width, (desktop.height - kTitleBar) / wanted.height});
    return {std::floor(wanted.width * scale), std::floor(wanted.height * scale)};
}

/// What nobody sees goes on in silence: for a server the player is still there.
static void showPicture(SDL_Window* window) {
    const bool isSeen = !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
    soundDevice().mute(!isSeen);
    if (isSeen)
        SDL_GL_SwapWindow(window);
    else
        glFinish();  // else the driver would pile up what was drawn
}

static void runFrames(const Config& config) {
    using Clock = std::chrono::steady_clock;
    FrameLoop& loop = frameLoop();
    WindowEvents events(config);
    auto due = Clock::now();
    while (!loop.quitting) {
        loop.frame([&events](Input& input) { events.handOn(input); });
        showPicture(loop.window());
        due = std::max(due + std::chrono::duration_cast<Clock::duration>(loop.interval), Clock::now());
        std::this_thread::sleep_until(due);
        events.waitWhileHalted();
    }
}

int run(Config config, const std::function<Scene*()>& first) {
    FrameLoop& loop = frameLoop();
    setHints();
    const Size window = fitWindow({float(config.pixelWidth), float(config.pixelHeight)}, usableDesktop());
    if (!loop.openWindow(config.title, int(window.width), int(window.height))) return 1;
    loop.setScreen({config.width, config.width * float(config.pixelHeight) / float(config.pixelWidth)});
    setFolders(config.assets, config.storage);
    initSound(config.silent);
    if (!config.font.empty()) fonts().setDefault(config.font);

    Scene* const scene = first();
    if (scene) {
        app().show(scene);
        loop.setOverlay(AlertView::create());
        runFrames(config);
    }
    loop.end();
    http().close();
    closeSound();
    loop.closeWindow();
    return scene ? 0 : 1;
}

}  // namespace engine
