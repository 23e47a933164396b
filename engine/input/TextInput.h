#pragma once

#include "engine/input/Touch.h"
#include "engine/node/Types.h"

#include <string_view>

namespace engine {

/// Who gets typed text and keys while it is open: the edit box.
class TextInput {
public:
    virtual ~TextInput() = default;

    virtual void type(std::string_view text) = 0;                ///< typed or pasted
    virtual void compose(std::string_view text, int caret) = 0;  ///< what an input method is still working on
    virtual void key(const KeyEvent&) = 0;                       ///< down, again while it is held, and up
    virtual void touchBegan(const Touch&) = 0;  ///< any touch, before somebody gets it: one elsewhere closes the box
    virtual Rect area() const = 0;              ///< on the screen: input methods show their choices beside it
};

/// Opens the keyboard for `input`, or closes it with null. Whoever opens also closes before it goes.
void setTextInput(TextInput* input);
TextInput* textInput();
int textInputChanges();  ///< how often the keyboard was opened and closed so far

}  // namespace engine
