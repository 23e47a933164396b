#pragma once

#include "engine/node/Types.h"

#include <functional>
#include <string>

namespace engine {

class Scene;

/// What the program tells the engine before the first frame.
struct Config {
    std::string title;
    int pixelWidth = 1920, pixelHeight = 1080;         ///< of the window at first, where the desktop has the room
    float width = 1040;                                ///< of the window in points; the height follows its shape
    std::string assets;                                ///< folder of the packaged, read-only files
    std::string storage;                               ///< folder of the stored files
    std::string font;                                  ///< the default font: a packaged name or a full path
    bool silent = false;                               ///< no sound device; voices run on the engine's clock
    std::function<void()> onBackground, onForeground;  ///< a phone lets the program sleep, and wakes it
};

/// Opens the window, asks `first` for the first scene and runs until the program ends: the whole of `main`.
/// The answer is the program's exit code: 1 when there is no window or no first scene.
int run(Config config, const std::function<Scene*()>& first);

/// The running program: scenes and frames.
class App {
public:
    /// Asks for a scene change in this frame; the last request wins. Null is no request.
    void show(Scene* scene);
    Scene* scene() const;

    void quit();  ///< after this frame
    void setFrameInterval(Seconds interval);
    long frameCount() const;  ///< frames drawn

    /// Halt and resume the frames; the window is still listened to.
    void stopFrames();
    void startFrames();

    // Nothing calls these yet.
    Seconds frameInterval() const;
};
App& app();

/// The size in which a window opens: that wanted, or as large in the same shape as a desktop's usable area allows.
Size fitWindow(Size wanted, Size desktop);

/// The window in points. `size` is also the answer to "size in pixels": nobody deals with device pixels.
struct Screen {
    Rect visible;
    Size size;
    Rect safe;  ///< the part without notches; may change between frames
};
const Screen& screen();

/// Runs `work` on the main thread in the next frame, after input and before time. From any thread, in order.
void post(std::function<void()> work);

}  // namespace engine
