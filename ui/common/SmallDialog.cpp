/*
 * Builds the common parts of a small dialog on its frame: typing fields, rows of buttons and the
 * pair of answers. Both answers end in buttonCallBackFunc, but the confirming one asks the virtual
 * Confirm first, so a derived dialog decides there whether it may close. Init must have succeeded
 * before anything is added, because fields and buttons are placed on the frame.
 */
#include "ui/common/SmallDialog.h"

#include "base/ClientState.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "widgets/MessageBox.h"

using namespace engine;

bool SmallDialog::init(std::string_view framePath, OnClose onClose, Claims claims) {
    return GameWindow::init(SprPicture(framePath), {.claims = claims}, std::move(onClose));
}

EditBox* SmallDialog::AddField(const Field& field) {
    auto* const box =
        EditBox::create(field.size, field.background.empty() ? nullptr : textures().load(field.background));
    box->setFont(kTypingFont, field.fontSize);
    box->setMaxLength(field.longest);
    box->setPosition(field.middle);
    if (!field.placeholderKey.empty()) box->setPlaceholder(KeyText(field.placeholderKey));
    frame().add(box, 1, field.name);
    return box;
}

void SmallDialog::AddRow(std::vector<MenuItem*> buttons, Vec2 middle, float gap) {
    // Nulls go before the row is aligned, so a button without its picture leaves no hole.
    std::erase(buttons, nullptr);
    Menu* const row = Menu::create(buttons);
    row->alignRow(gap);
    row->setPosition(middle);
    frame().add(row, 2);
}

/// Always two, of which either may be null.
std::vector<MenuItem*> SmallDialog::MakeAnswers(const Answers& answers) {
    MenuItem* const confirm = WindowButton(answers.confirm, [this] {
        if (EditBox* const open = EditBox::openBox()) open->close();  // what is still being composed becomes text
        if (Confirm()) buttonCallBackFunc();
    });
    MenuItem* const cancel = WindowButton(answers.cancel, [this] { buttonCallBackFunc(); });
    // Even when the pair is given up two entries are returned, since AddAnswers reads both by
    // index.
    if (answers.bothOrNone && !(confirm && cancel)) return {nullptr, nullptr};
    if (confirm) confirm->setName("confirm");
    if (cancel) cancel->setName("cancel");
    return {confirm, cancel};
}

void SmallDialog::AddAnswers(Vec2 confirmAt, Vec2 cancelAt, const Answers& answers) {
    const std::vector<MenuItem*> buttons = MakeAnswers(answers);
    // On a frame 200 wide the foot is {100, 0}, so an offset of {-32, 17} lands at {68, 17}.
    const Vec2 foot{frameSize().width / 2, 0};
    AddButton(buttons[0], foot + confirmAt);
    AddButton(buttons[1], foot + cancelAt);
}

void SmallDialog::AddAnswerRow(Vec2 middle, float gap, const Answers& answers) {
    AddRow(MakeAnswers(answers), middle, gap);
}

bool SmallDialog::Refuse(std::string_view key) {
    ShowMessage(this, KeyText(key));
    return false;
}
