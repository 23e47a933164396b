/*
 * Owns the window with its GL context and carries out a frame in a fixed order: input, posted
 * work, timers, scene change, drawing, music, clean-up. Scene requests wait in `asked` until the
 * frame reaches the change, and work from other threads waits in a locked list. Scene and overlay
 * are the two roots, which both the input and the renderer receive, the overlay last. `end` brings
 * the loop back to its starting state but leaves the window open.
 */
#include "engine/app/FrameLoop.h"

#include "engine/app/Timers.h"
#include "engine/draw/Renderer.h"
#include "engine/input/TextInput.h"
#include "engine/io/Log.h"
#include "engine/sound/Sound.h"

#include <SDL.h>
#include <algorithm>
#include <array>
#include <clocale>

namespace engine {

FrameLoop& frameLoop() {
    static auto& instance = *new FrameLoop;  // other threads may post until the very end
    return instance;
}

// --- The window ---------------------------------------------------------------------------------------------------------

static bool failed(const char* what) {
    log(LogLevel::Error, "window", std::string(what) + ": " + SDL_GetError());
    return false;
}

/// Without a display SDL takes a driver that shows nothing. Only tests want one, and ask for it.
static bool openDisplay() {
    if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const char* const asked = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if ((asked && *asked) || (driver != "offscreen" && driver != "dummy")) return true;
    SDL_SetError("neither DISPLAY nor WAYLAND_DISPLAY leads to one");
    return false;
}

bool FrameLoop::openWindow(const std::string& title, int pixelWidth, int pixelHeight) {
    if (!openDisplay()) return failed("no display");
    std::setlocale(LC_CTYPE, "C.UTF-8");  // by which the window system reads the title
    // SDL reads these attributes when it creates the window and the context, so they have to be
    // set before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_Window* const window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, pixelWidth, pixelHeight,
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return failed("no window");
    // The context outlives a change of window: textures belong to it and not to the window, so a
    // second call only makes it current on the new one.
    if (!m_context) m_context = SDL_GL_CreateContext(window);
    const bool works = m_context && SDL_GL_MakeCurrent(window, m_context) == 0;
    if (!works) failed("no GL ES 2 context");
    // The old window goes only after the context works on the new one. If that fails, the new
    // window is destroyed and `m_window` stays as it was.
    SDL_Window* const old = std::exchange(m_window, works ? window : m_window);
    if (SDL_Window* const unused = works ? old : window) SDL_DestroyWindow(unused);
    if (!works) return false;
    SDL_GL_SetSwapInterval(0);  // the frame interval sets the pace
    SDL_StopTextInput();
    return true;
}

void FrameLoop::closeWindow() {
    if (m_context) SDL_GL_DeleteContext(std::exchange(m_context, nullptr));
    if (m_window) SDL_DestroyWindow(std::exchange(m_window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// --- Scenes -------------------------------------------------------------------------------------------------------------

void FrameLoop::changeScene() {
    // The request is cleared before any scene code runs, so a `show` from within `exit` or `enter`
    // stays in `asked` for the next frame.
    const Ref<Scene> next = std::exchange(asked, nullptr);
    if (!next || next == scene) return;
    // `old` holds a reference, so that the scene lives through its own `exit` although `scene`
    // already names the next one.
    const Ref<Scene> old = std::exchange(scene, next);
    placeRoots();
    if (old) old->exit();
    next->enter();
}

void FrameLoop::setOverlay(Node* node) {
    if (m_overlay) m_overlay->exit();
    m_overlay = node;
    placeRoots();
    if (node) node->enter();
}

void FrameLoop::setScreen(Size points, Rect safe) {
    const Rect whole{{}, points};
    screen = {whole, points, safe == Rect{} ? whole : safe};
}

Rect FrameLoop::pictureIn(Size window) const {
    // The smaller ratio wins, so nothing is cut off: a screen of 1040 x 585 in a window of 1920 x
    // 1200 becomes 1920 x 1080, with 60 free above and below.
    const Size picture = screen.size * std::min(window.width / screen.size.width, window.height / screen.size.height);
    return {{(window.width - picture.width) / 2, (window.height - picture.height) / 2}, picture};
}

void FrameLoop::end() {
    m_input.cancelAll();
    if (scene) scene->exit();
    scene = asked = nullptr;
    setOverlay(nullptr);
    // The answer is dropped, so work still waiting is destroyed without being run.
    takePosted();
    // The timers hold references to tasks that have ended; they let go of them before the bin is
    // emptied.
    timers().sweep();
    Object::emptyBin();
    frames = 0;
    quitting = halted = false;
    paused = true;
}

// --- The frame ----------------------------------------------------------------------------------------------------------

void FrameLoop::post(std::function<void()> work) {
    std::lock_guard lock(m_mutex);
    m_posted.push_back(std::move(work));
}

std::vector<std::function<void()>> FrameLoop::takePosted() {
    std::lock_guard lock(m_mutex);
    return std::exchange(m_posted, {});
}

void FrameLoop::frame(const std::function<void(Input&)>& input) {
    if (halted) return;
    clock().beginFrame();
    const auto now = clock().frame();
    // The first frame after a pause counts as no time at all, and a frame time that went back
    // counts as zero, not as negative.
    const Seconds time = paused ? Seconds{} : std::max<Seconds>(Seconds{}, now - m_lastFrame);
    paused = false;
    m_lastFrame = now;

    input(m_input);
    // The list is taken out under the lock but run without it. Work may therefore post again
    // without a deadlock, and what it posts waits for the next frame.
    for (const auto& work : takePosted())
        if (work) work();
    timers().step(time);
    // After input, work and timers, so that a scene requested by one of them is drawn in this same
    // frame.
    changeScene();
    draw();
    music().update();
    // Needed again after the sweep in `step`, because a scene change or an overlay may have put
    // tasks to sleep since.
    timers().sweep();
    Object::emptyBin();
}

void FrameLoop::draw() {
    int width = 0, height = 0;
    // The drawable size is in device pixels, which on a dense display are more than the window's
    // own units.
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    const std::array<Node*, 2> roots{scene, m_overlay};
    renderer().drawFrame(roots, pictureIn({float(width), float(height)}), screen.size);
    ++frames;
}

}  // namespace engine
