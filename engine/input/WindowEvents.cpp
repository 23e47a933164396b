/*
 * Empties SDL's event queue once per `handOn` and passes each event on in the screen's units.
 * `handle` sends pointers and the wheel to `Input`, keys through `handleKey`, text to the open
 * `TextInput`, and leaves the rest to `handleWindow`. While the program is halted,
 * `waitWhileHalted` drains the same queue but heeds window events only; it sets `m_missedInput`,
 * and the next `handOn` then cancels all touches before it reads on.
 */
#include "engine/input/WindowEvents.h"

#include "engine/app/FrameLoop.h"
#include "engine/input/TextInput.h"

#include <SDL.h>
#include <algorithm>

namespace engine {

// --- From the window's measures to ours -----------------------------------------------------------------------------------

static Size windowSize() {
    int width = 1, height = 1;
    SDL_GetWindowSize(frameLoop().window(), &width, &height);
    return {float(width), float(height)};
}

/// Both count from the window's upper left corner.
static Vec2 fromWindow(float x, float y) {
    const Rect picture = frameLoop().pictureIn(windowSize());
    // With the picture's left at 100 and a width of 1600 for a screen of 800, x = 500 becomes (500
    // - 100) * 800 / 1600 = 200. y changes its direction on the way.
    return Vec2{x - picture.left(), picture.top() - y} * (screen().size.width / picture.size.width);
}

// SDL gives finger positions as shares of the window: 0.5 in a window 1200 wide is 600.
static Vec2 fromShare(float x, float y) {
    const Size window = windowSize();
    return fromWindow(x * window.width, y * window.height);
}

static Key keyOf(SDL_Keycode code) {
    // Counts on from the first of a row, so `SDLK_c` is two after `Key::A`: `Key::C`. Letters,
    // digits and F keys must therefore stay in order and without gaps in `Key`.
    const auto from = [code](Key first, SDL_Keycode firstCode) { return Key(int(first) + code - firstCode); };
    if (code >= SDLK_a && code <= SDLK_z) return from(Key::A, SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return from(Key::Digit0, SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12) return from(Key::F1, SDLK_F1);
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Return;
        case SDLK_TAB: return Key::Tab;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_PAGEUP: return Key::PageUp;
        case SDLK_PAGEDOWN: return Key::PageDown;
        case SDLK_SPACE: return Key::Space;
        default: return Key::Other;
    }
}

// The slot that holds this finger wins, then the first free one, and with all 16 taken the last is
// given over, which keeps the result within 1 to 16. Slot 0 gives 1, because 0 is the mouse.
int WindowEvents::number(int64_t finger) {
    auto at = std::ranges::find(m_fingers, finger);
    if (at == m_fingers.end()) at = std::ranges::find(m_fingers, std::optional<int64_t>());
    if (at == m_fingers.end()) at = m_fingers.end() - 1;
    *at = finger;
    return int(at - m_fingers.begin()) + 1;
}

// --- Events ---------------------------------------------------------------------------------------------------------------

void WindowEvents::handOn(Input& input) {
    // Must come before the queue is read: a new finger could otherwise get the number of a touch
    // that still counts as held.
    if (std::exchange(m_missedInput, false)) {
        input.cancelAll();
        m_fingers = {};
    }
    for (SDL_Event event; SDL_PollEvent(&event);) handle(event, input);
}

void WindowEvents::waitWhileHalted() {
    while (frameLoop().halted && !frameLoop().quitting) {
        SDL_Event event;
        // The time limit makes the loop look at its condition again even when no event comes.
        if (SDL_WaitEventTimeout(&event, 100)) handleWindow(event);
        m_missedInput = true;
    }
}

void WindowEvents::handleWindow(const SDL_Event& event) {
    if (event.type == SDL_QUIT) frameLoop().quitting = true;
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED) m_missedInput = true;
    if (event.type == SDL_APP_DIDENTERBACKGROUND && m_config.onBackground) m_config.onBackground();
    if (event.type == SDL_APP_DIDENTERFOREGROUND && m_config.onForeground) m_config.onForeground();
}

void WindowEvents::handle(const SDL_Event& event, Input& input) {
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) input.touchBegan(0, fromWindow(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION: input.touchMoved(0, fromWindow(event.motion.x, event.motion.y)); break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) input.touchEnded(0);
            break;
        case SDL_FINGERDOWN:
            input.touchBegan(number(event.tfinger.fingerId), fromShare(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERMOTION:
            input.touchMoved(number(event.tfinger.fingerId), fromShare(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERUP: {
            // Asked before the slot is emptied; afterwards the finger would count as a new one.
            const int finger = number(event.tfinger.fingerId);
            m_fingers[std::size_t(finger - 1)].reset();
            input.touchEnded(finger);
            break;
        }
        case SDL_MOUSEWHEEL:
            // SDL counts turns away from the user as positive, hence the minus.
            input.wheel({fromWindow(event.wheel.mouseX, event.wheel.mouseY), -event.wheel.preciseY});
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: handleKey(event, input); break;
        case SDL_TEXTINPUT: type(event.text.text); break;
        case SDL_TEXTEDITING: compose(event.edit.text, event.edit.start); break;
        case SDL_TEXTEDITING_EXT:
            compose(event.editExt.text, event.editExt.start);
            // SDL leaves this longer text to the receiver to free, and `compose` has to be through
            // with it first.
            SDL_free(event.editExt.text);
            break;
        default: handleWindow(event);
    }
}

/// A box that closes takes what was being composed. Input methods may hand it over all the same, and too late: then it
/// would stand in the next box as well.
void WindowEvents::type(std::string_view text) {
    // If "ka" was composed at count 1, and closing and opening raised the count to 3, then "ka"
    // arriving now is dropped. Any other text passes. The comparison has to precede the clearing
    // below.
    const bool isLate = m_composingSince != textInputChanges() && text == m_composing;
    m_composing.clear();
    if (textInput() && !isLate) textInput()->type(text);
}

void WindowEvents::compose(std::string_view text, int caret) {
    // An empty text after a change of box only ends the old composition. `m_composing` is kept
    // then, so that `type` can still recognise the text that may follow.
    const bool endsLate = m_composingSince != textInputChanges() && text.empty();
    if (!endsLate) {
        m_composing = text;
        m_composingSince = textInputChanges();
    }
    if (textInput()) textInput()->compose(text, caret);
}

void WindowEvents::handleKey(const SDL_Event& event, Input& input) {
    const auto& pressed = event.key.keysym;
    const KeyEvent key{keyOf(pressed.sym), event.type == SDL_KEYDOWN, (pressed.mod & KMOD_CTRL) != 0,
                       (pressed.mod & KMOD_SHIFT) != 0};
    TextInput* const text = textInput();
    // Pasting takes the way of typed text, and `Input` does not hear of this press. The release of
    // V still reaches it.
    if (text && key.down && key.control && key.key == Key::V) {
        char* const pasted = SDL_GetClipboardText();
        if (pasted) text->type(pasted);
        SDL_free(pasted);
        return;
    }
    const bool endsEditing = key.key == Key::Return || key.key == Key::Back;  // held on it would close the next box too
    // First presses and releases always pass. Repeats pass only while a box is open: a held
    // Backspace goes on deleting there, but counts once elsewhere.
    if (!event.key.repeat || (text && !endsEditing)) input.key(key);
}

}  // namespace engine
