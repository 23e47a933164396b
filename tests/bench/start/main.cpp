#include "engine/app/App.h"
#include "engine/node/Node.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <cstring>

// An empty program that ends after its first frame: `first_frame engine`, or `first_frame window` without the engine.
// The benchmarks start it, because a program begins only once.

using namespace engine;

static int ShowWindowAlone() {
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_Window* const window = SDL_CreateWindow("", 0, 0, 1920, 1080, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window)) return 1;
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    SDL_GL_SwapWindow(window);
    SDL_Quit();
    return 0;
}

int main(int count, char** arguments) {
    if (count > 1 && !strcmp(arguments[1], "window")) return ShowWindowAlone();
    return run({.assets = "/tmp", .storage = "/tmp", .silent = true}, [] {
        app().quit();
        return Scene::create();
    });
}
