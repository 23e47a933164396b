#pragma once

#include "engine/app/App.h"
#include "engine/app/Clock.h"
#include "engine/input/Input.h"
#include "engine/node/Node.h"
#include "engine/node/Object.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

struct SDL_Window;

namespace engine {

/// The window, and what happens in a frame in its order. `run` drives it by events and real time, the test stage by hand.
class FrameLoop {
public:
    /// Opens the window with its GL context. A second call gives the context another window and keeps all pictures.
    bool openWindow(const std::string& title, int pixelWidth, int pixelHeight);
    void closeWindow();
    SDL_Window* window() const { return m_window; }

    /// One whole frame but for showing the picture and waiting; `input` hands on what has arrived since the last one.
    void frame(const std::function<void(Input&)>& input);
    void post(std::function<void()> work);

    void changeScene();  ///< to the one asked for, if any
    Node* overlay() const { return m_overlay; }
    void setOverlay(Node* node);
    void setScreen(Size points, Rect safe = {});  ///< the whole is safe unless told otherwise
    /// Where the picture lies in a window of this size: as large as its shape allows, in the middle.
    Rect pictureIn(Size window) const;
    /// Lets everything go but the window and its pictures.
    void end();

    static constexpr Size kSize{1040, 585};

    Input& input() { return m_input; }

    Ref<Scene> scene, asked;
    Screen screen = {{{}, kSize}, kSize, {{}, kSize}};
    Seconds interval{1.f / 60};
    long frames = 0;  ///< drawn
    bool quitting = false, halted = false;
    bool paused = true;  ///< the time up to the next frame does not count

private:
    std::vector<std::function<void()>> takePosted();
    void draw();
    void placeRoots() { m_input.setRoots({scene.get(), m_overlay.get()}); }

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    Ref<Node> m_overlay;  // lies above every scene
    Input m_input;
    Clock::Steady m_lastFrame;
    std::mutex m_mutex;  // for `m_posted`
    std::vector<std::function<void()>> m_posted;
};
FrameLoop& frameLoop();

}  // namespace engine
