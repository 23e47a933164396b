/*
 * Passes the calls of App on to the frame loop, which holds the state: they read or set its fields
 * and leave the acting to the loop.
 */
#include "engine/app/App.h"

#include "engine/app/FrameLoop.h"

namespace engine {

App& app() {
    static App instance;
    return instance;
}

void App::show(Scene* scene) {
    // Only a request: scene() reads another field, which this does not change. Null is ignored.
    if (scene) frameLoop().asked = scene;
}
Scene* App::scene() const { return frameLoop().scene; }

void App::quit() { frameLoop().quitting = true; }
void App::setFrameInterval(Seconds interval) { frameLoop().interval = interval; }
long App::frameCount() const { return frameLoop().frames; }
// Sets paused as well, while startFrames clears halted alone and leaves paused as it is.
void App::stopFrames() { frameLoop().halted = frameLoop().paused = true; }
void App::startFrames() { frameLoop().halted = false; }

const Screen& screen() { return frameLoop().screen; }

void post(std::function<void()> work) { frameLoop().post(std::move(work)); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Seconds App::frameInterval() const { return frameLoop().interval; }

}  // namespace engine
