/*
 * Shows a box with a title, a field and two buttons, checks what is typed and passes it on to the
 * core or to the owner. The request's mode decides the encoding, whether the bounds apply to a
 * length or a value, and where the answer goes. Confirm takes the text from TypedText, has
 * Objection judge it, and then sends it or hands it over. Accepting and cancelling both end in
 * finishInput, which gives the owner its result through the window's close callback.
 */
#include "ui/common/KuigetStringInUI.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kFrame = "\\ui\\spr\\askclient.spr";
static constexpr std::string_view kConfirm = "\\ui\\task\\btn_confirm_small.spr",
                                  kCancel = "\\ui\\task\\btn_cancel_small.spr";
static constexpr Size kPlainSize{260, 120}, kButtonSize{48, 22};
static constexpr Color kPlainColor{10, 12, 18, 230};
static constexpr WindowStyle kStyle{.offset = {0, 50}, .claims = Claims::Everything};
static constexpr int kMostDigits = 12;
static constexpr size_t kLongestInitial = 255;  // bytes

static constexpr std::string_view kWrongLength = "G_GET_STRING_INVALID_MIN", kNoNumber = "Input_Invalid_Number",
                                  kHasBlanks = "G_GET_STRING_INVALID_STRING";

KuigetStringInUI* KuigetStringInUI::create(const InputRequest& request, OnInput onInput) {
    return make<KuigetStringInUI>(request, std::move(onInput));
}

bool KuigetStringInUI::init(const InputRequest& request, OnInput onInput) {
    Node* const picture = SprPicture(kFrame);
    // The box needs the core even in local mode, but can do without its picture. No close callback
    // is passed here, because the result is not known until finishInput.
    if (!g_pCoreShell || !GameWindow::init(picture ? picture : PlainFrame(kPlainColor, kPlainSize), kStyle))
        return false;
    m_request = request;
    m_onInput = std::move(onInput);
    // The request must be stored first, since this virtual call reads it. An override has to call
    // AddField, as Confirm uses m_field unchecked.
    addDialogData();
    AddButtons();
    return true;
}

void KuigetStringInUI::addDialogData() {
    const auto [width, height] = frameSize();
    auto* const title = Label::create(translate(m_request.title), _language_FontPath, 12);
    title->setAnchor({0, 0});
    title->setPosition({8, height - 22});
    NarrowTo(*title, width - 16);
    frame().add(title, 1, "title");
    // For a value the maximum may be 500 and says nothing about the number of characters, so the
    // field gets a fixed limit instead.
    AddField({std::max(width - 22, 80.f), 24}, {width / 2, height / 2 - 2},
             AsksForValue() ? kMostDigits : m_request.maximum);
}

EditBox& KuigetStringInUI::AddField(Size size, Vec2 middle, int longest) {
    m_field = EditBox::create(size);
    m_field->setFont(kTypingFont, 16);
    m_field->setMaxLength(std::max(longest, 0));
    m_field->setMode(m_request.kind < InputRequest::kText ? EditBox::Mode::Numeric : EditBox::Mode::Any);
    // The cut counts bytes before conversion, so the text in the field may be longer.
    const std::string_view initial = std::string_view(m_request.initial).substr(0, kLongestInitial);
    m_field->setText(AsksForText() ? ZqTextEncoding::Tcvn3ToUtf8(initial) : translate2(initial));
    m_field->setPosition(middle);
    frame().add(m_field, 0, "input");
    return *m_field;
}

void KuigetStringInUI::AddButtons() {
    auto* const confirm = WindowButton(
        kConfirm, [this] { Confirm(); }, kButtonSize);
    auto* const cancel = WindowButton(
        kCancel, [this] { finishInput({}); }, kButtonSize);
    if (!confirm || !cancel) return;
    const float middle = frameSize().width / 2;
    AddButton(confirm, {middle - 25, 14});
    AddButton(cancel, {middle + 25, 14});
}

// --- OK and cancel ---------------------------------------------------------------------------------------------------

/// The server wants a number: the bounds are those of its value, and not of its length.
bool KuigetStringInUI::AsksForValue() const {
    return m_request.mode == InputMode::AskNumber || m_request.mode == InputMode::AnswerNumber;
}

/// The server wants a text, in its own encoding.
bool KuigetStringInUI::AsksForText() const {
    return m_request.mode == InputMode::AskString || m_request.mode == InputMode::AnswerString;
}

std::string KuigetStringInUI::TypedText() const {
    // Only a local request heeds the flag. The conversion comes before the check of the length, so
    // a letter of three bytes in UTF-8 can count as one.
    const bool converts = m_request.mode == InputMode::Local ? convertToTcvn3 : AsksForText();
    return converts ? ZqTextEncoding::Utf8ToTcvn3(m_field->text()) : m_field->text();
}

/// The key of the message that refuses a text; empty when it is good.
std::string_view KuigetStringInUI::Objection(const std::string& text) const {
    const bool local = m_request.mode == InputMode::Local;
    const int length = std::ssize(text), least = m_request.minimum, most = m_request.maximum;
    // An empty text is refused even when the minimum is 0. The length in bytes is compared only
    // where the bounds are not those of a value.
    if (text.empty() || (!AsksForValue() && (length < least || length > most))) return kWrongLength;
    // Three blanks would pass a minimum of 1, so a text of nothing but blanks is refused
    // separately.
    if (local && allowInnerBlanks && text.find_first_not_of(" \t\n\r") == text.npos) return kWrongLength;

    if (m_request.kind >= InputRequest::kText) {
        // For the server, blanks pass only in the two modes that ask for a string; a script's text
        // may hold none.
        const bool allowsBlanks = local ? allowInnerBlanks : AsksForText();
        return allowsBlanks || text.find_first_of(" \t\n\v\f\r") == text.npos ? "" : kHasBlanks;
    }
    if (m_request.kind != InputRequest::kNumber) return {};
    // Here the length is already checked and only digits pass, so "-5" is refused.
    if (!AsksForValue()) return text.find_first_not_of("0123456789") == text.npos ? "" : kNoNumber;

    const std::optional<int> value = ExactNumber(text);
    // The range counts only for AnswerNumber and only when it makes sense: with 1 to 100, 150 is
    // refused, but a maximum of 0 sets no limit.
    const bool bounded = m_request.mode == InputMode::AnswerNumber && most > 0 && most >= least;
    return value && (!bounded || (*value >= least && *value <= most)) ? "" : kNoNumber;
}

void KuigetStringInUI::Confirm() {
    if (IsClosed()) return;
    m_field->close();  // what an input method is still composing becomes text
    const std::string text = TypedText();
    if (const std::string_view objection = Objection(text); !objection.empty()) {
        // The box stays open with its text, so the player can correct it.
        RefuseInBox(objection);
    } else if (m_request.mode == InputMode::Local) {
        finishInput(text);
    } else {
        // The owner gets no text here, since the answer goes to the core. A kind below kNumber
        // closes the box without sending.
        if (g_pCoreShell && m_request.kind >= InputRequest::kNumber) SendAnswer(text);
        finishInput({});
    }
}

void KuigetStringInUI::SendAnswer(const std::string& text) const {
    using namespace OperationKind;
    switch (m_request.mode) {
        case InputMode::AskNumber: g_pCoreShell->OperationRequest(AskNumberReply{TypedNumber(text)}); break;
        case InputMode::AskString: g_pCoreShell->OperationRequest(AskStringReply{text}); break;
        case InputMode::AnswerNumber: g_pCoreShell->OperationRequest(AnswerNumberInput{TypedNumber(text)}); break;
        case InputMode::AnswerString: g_pCoreShell->OperationRequest(AnswerStringInput{text}); break;
        case InputMode::Script:  // the core has no use for this answer
        case InputMode::Local: break;
    }
}

void KuigetStringInUI::finishInput(const std::optional<std::string>& result) {
    if (IsClosed()) return;
    // The lambda borrows the result by reference, which holds because buttonCallBackFunc runs it
    // before this method returns. Run any later, it would read a dead object.
    if (m_onInput) setcoloseButton([&] { m_onInput(result); });
    buttonCallBackFunc();
}
