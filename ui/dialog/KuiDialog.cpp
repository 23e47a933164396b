#include "ui/dialog/KuiDialog.h"

#include "base/ClientState.h"
#include "base/file/Path.h"
#include "core/records/DialogRecords.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KSubWorldSet.h"
#include "scene/draw/KuiShowSprite.h"
#include "ui/common/Captions.h"
#include "ui/common/ScriptText.h"
#include "ui/common/TextRuns.h"
#include "ui/dialog/AnswerList.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kFrame = "\\spr\\ui3\\talk2.spr";
static constexpr Size kSmallestPicture{360, 180}, kPlainSize{433, 240};
static constexpr Color kPlainColor{10, 12, 18}, kBackingColor{0, 0, 0, 155};
static constexpr float kMargin = 18;
static constexpr int kFramesPerCount = 18;
static constexpr uint32_t kDoubleTapFrames = 5;  // logic frames

KuiDialog* KuiDialog::create(const KUiQuestionAndAnswer& dialog, const KUiNpcSpr* portrait, int autoClose,
                             OnClose onClose) {
    return make<KuiDialog>(dialog, portrait, autoClose, std::move(onClose));
}

bool KuiDialog::init(const KUiQuestionAndAnswer& dialog, const KUiNpcSpr* portrait, int autoClose, OnClose onClose) {
    Node* const picture = SprPicture(kFrame);
    const Size size = picture ? picture->contentSize() : Size{};
    const bool usable = size.width >= kSmallestPicture.width && size.height >= kSmallestPicture.height;
    if (!GameWindow::init(usable ? picture : PlainFrame(kPlainColor, kPlainSize), {.claims = Claims::Everything},
                          std::move(onClose)))
        return false;
    if (usable) AddBacking(kBackingColor, 7);
    if (g_pCoreShell) addDialogData(dialog);
    if (portrait) AddPortrait(*portrait);
    if (autoClose > 1) StartCountdown(int64_t{autoClose} * kFramesPerCount);
    return true;
}

void KuiDialog::addDialogData(const KUiQuestionAndAnswer& dialog) {
    AddQuestion(dialog.question);
    m_answers = AnswerList::create(dialog.answers, frameSize().width - 2 * kMargin,
                                   [this](int index, Node& cell) { chooseAnswer(index, cell); });
    if (!m_answers) return;
    m_answers->setPosition(kMargin, 22);
    frame().add(m_answers, 1, "answers");
}

void KuiDialog::AddQuestion(const EncodedText& question) {
    constexpr float kLeft = 168, kAbove = 28, kBelow = 135;
    const auto [width, height] = frameSize();
    const Size area{std::max(width - kLeft - kMargin, 150.f), std::clamp(height - kAbove - kBelow, 86.f, 190.f)};

    auto* const text = TextRuns::create(area.width, 2);
    text->AppendScriptText(ScriptText(question), TextColor::kWhite, int(_FontSize));
    const float textHeight = text->contentSize().height, innerHeight = std::max(textHeight, area.height);
    text->setPosition(0, innerHeight - textHeight);

    auto* const view = ScrollView::create(area);
    view->setInnerSize({area.width, innerHeight});
    view->setTouch(innerHeight > area.height + 1);
    view->setSwallow(false);  // a double tap on the question closes the dialog too
    view->setAnchor({0, 0});
    view->setPosition(kLeft, height - kAbove - area.height);
    view->add(text, 0, "question");
    view->jumpToTop();
    frame().add(view, 1);
}

void KuiDialog::AddPortrait(const KUiNpcSpr& portrait) {
    const auto path = g_GetOutsidePath(portrait.path);
    if (portrait.path.empty() || !path) return;
    const Vec2 place = portrait.frame < 2 ? Vec2{12, 95} : Vec2{70, 170};  // a still's corner, an animation's middle
    frame().add(KuiShowSprite::create(*path, place.x, place.y, {}, {.centred = true, .frameCount = portrait.frame}), 0,
                "portrait");
}

// --- The countdown ---------------------------------------------------------------------------------------------------

void KuiDialog::StartCountdown(int64_t frames) {
    m_countdown = frames;
    m_countdownLabel = AddCaption(frame(), {.name = "countdown", .place = {50, frameSize().height - 20}, .size = 16});
    ShowCountdown();
    setUpdating(true);
}

void KuiDialog::ShowCountdown() { m_countdownLabel->Show(KeyText("Label_Close") + std::to_string(m_countdown)); }

void KuiDialog::update(Seconds) {
    if (!g_pCoreShell) return;
    if (--m_countdown > 0)
        ShowCountdown();
    else
        buttonCallBackFunc();
}

// --- Touches ---------------------------------------------------------------------------------------------------------

void KuiDialog::chooseAnswer(int index, Node& cell) {
    if (IsClosed()) return;
    cell.setColor(TextColor::kRed);
    buttonCallBackFunc();  // first: a script of the client's own asks its next question at once
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{index});
}

bool KuiDialog::isTouchInsideAnswerList(Vec2 point) const { return m_answers && m_answers->hit(point); }

bool KuiDialog::touchBegan(const Touch& touch) {
    if (isTouchInsideAnswerList(touch.point)) return false;
    const uint32_t now = g_SubWorldSet.GetGameTime();
    if (m_lastOutsideTouch && now - *m_lastOutsideTouch <= kDoubleTapFrames)
        buttonCallBackFunc();
    else
        m_lastOutsideTouch = now;
    return true;
}
