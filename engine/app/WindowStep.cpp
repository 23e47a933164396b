/*
 * Moves the program's window by 48 units per step to the right and down, and shrinks it in the
 * same shape. Two steps turn 1000 x 800 into 880 x 704. A window no higher than twice the distance
 * is moved but keeps its size.
 */
#include "engine/app/WindowStep.h"

#include "engine/app/FrameLoop.h"

#include <SDL.h>

namespace engine {

void stepWindow(int steps) {
    constexpr int kStep = 48;  // shows the title bar of the window behind
    if (steps < 1) return;
    SDL_Window* const window = frameLoop().window();
    const int distance = steps * kStep;
    int x = 0, y = 0, width = 0, height = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    if (height > 2 * distance) SDL_SetWindowSize(window, width - width * distance / height, height - distance);
    SDL_SetWindowPosition(window, x + distance, y + distance);
}

}  // namespace engine
