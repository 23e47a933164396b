/*
 * Keeps at most one text input open and tells SDL where it lies on the window. The pointer is only
 * borrowed, so an input must be closed with null before it goes away.
 */
#include "engine/TextInput.h"

#include "engine/FrameLoop.h"

#include <SDL.h>

namespace engine {

static TextInput* s_open = nullptr;

TextInput* textInput() { return s_open; }

void setTextInput(TextInput* input) {
    if (input == s_open) return;
    s_open = input;
    if (!input) return SDL_StopTextInput();
    int width = 0, height = 0;  // of the window, in its own units
    SDL_GetWindowSize(frameLoop().window(), &width, &height);
    const Rect area = input->area();
    const float x = float(width) / screen().size.width, y = float(height) / screen().size.height;
    // SDL counts y downwards from the top, in window units: with a screen 800 high in a window of
    // 1600, a top at 300 becomes (800 - 300) * 2 = 1000.
    const SDL_Rect place{int(area.left() * x), int((screen().size.height - area.top()) * y), int(area.size.width * x),
                         int(area.size.height * y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

}  // namespace engine
