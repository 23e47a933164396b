#include "engine/test/Stage.h"
#include "engine/widget/EditBox.h"

#include <gtest/gtest.h>

namespace engine::test {

void Stage::setEdit(std::string_view name, std::string_view text) {
    auto* const box = dynamic_cast<EditBox*>(find(name));
    if (!box) {
        ADD_FAILURE() << "no edit box is called \"" << name << '"';
        return;
    }
    // As by hand, so that the box tells its listener.
    box->setText(text.empty() ? " " : "");
    if (text.empty())
        box->key({Key::Backspace});
    else
        box->type(text);
}

}  // namespace engine::test
