/*
 * Keeps the one box that receives typed text and switches the system's text input on and off with
 * it. Each real change also counts up a number, by which late text can be told from new.
 */
#include "engine/input/TextInput.h"

#include "engine/app/FrameLoop.h"

#include <SDL.h>

namespace engine {

static TextInput* s_open = nullptr;
static int s_changes = 0;

TextInput* textInput() { return s_open; }
int textInputChanges() { return s_changes; }

void setTextInput(TextInput* input) {
    if (input == s_open) return;
    s_open = input;
    ++s_changes;
    if (!input) return SDL_StopTextInput();
    int width = 0, height = 0;  // of the window, in its own units
    SDL_GetWindowSize(frameLoop().window(), &width, &height);
    const Rect area = input->area(), picture = frameLoop().pictureIn({float(width), float(height)});
    const float scale = picture.size.width / screen().size.width;
    // The minus turns y over: it counts upward on the screen, downward in the window.
    const SDL_Rect place{int(picture.left() + area.left() * scale), int(picture.top() - area.top() * scale),
                         int(area.size.width * scale), int(area.size.height * scale)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

}  // namespace engine
