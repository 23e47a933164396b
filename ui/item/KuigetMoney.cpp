/*
 * Asks for an amount of money and requests its transfer into or out of the storage. The direction
 * given to init() sets the caption and the flag in the request. Confirming passes the typed text
 * through the checks in MoveMoney(), and the window closes only if that answers true, so a refused
 * amount can be corrected.
 */
#include "ui/item/KuigetMoney.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/item/ItemActions.h"

using namespace engine;

static constexpr char kFrame[] = "\\Spr\\Ui3\\特殊对话条\\输入文字条2.spr";
static constexpr char kConfirm[] = "\\ui\\task\\btn_confirm_small.spr", kCancel[] = "\\ui\\task\\btn_cancel_small.spr";
static constexpr Size kFieldSize{112, 24};
static constexpr Vec2 kFieldAt{57, 50}, kTitleAt{57, 71};
static constexpr Vec2 kConfirmAt{-28, 14}, kCancelAt{32, 14};  // from the middle of the frame's lower edge
static constexpr float kButtonScale = 0.9f, kFontSize = 14;
// Nine digits reach 999,999,999 at most, which fits a signed number of 32 bits.
static constexpr int kFieldTag = 500, kMostDigits = 9;

KuigetMoney* KuigetMoney::create(Direction direction, OnClose onClose) {
    return make<KuigetMoney>(direction, std::move(onClose));
}

bool KuigetMoney::init(Direction direction, OnClose onClose) {
    // The path holds Chinese characters and is turned into GBK before the picture is looked up;
    // the button paths are plain ASCII.
    if (!GameWindow::init(SprPicture(Gbk(kFrame)), {}, std::move(onClose))) return false;
    m_direction = direction;
    AddCaption(frame(), {.name = "direction",
                         .place = kTitleAt,
                         .size = 12,
                         .color = TextColor::kYellow,
                         .text = direction == Direction::ToStorage ? "Gửi" : "Rút"});
    addDialogData();
    AddButtons();
    return true;
}

void KuigetMoney::addDialogData() {
    m_amount = EditBox::create(kFieldSize);
    m_amount->setName("amount");
    m_amount->setFont(_language_FontPath, kFontSize);
    m_amount->setPlaceholder(KeyText("InputMoney"));
    m_amount->setMaxLength(kMostDigits);
    m_amount->setMode(EditBox::Mode::Numeric);
    m_amount->setPosition(kFieldAt);
    frame().add(m_amount, 1, kFieldTag);
}

void KuigetMoney::AddButtons() {
    MenuItem* const confirm = WindowButton(kConfirm, [this] { getmoneyCallBackFunc(); });
    MenuItem* const cancel = WindowButton(kCancel, [this] { buttonCallBackFunc(); });
    // Places both buttons or neither.
    if (!confirm || !cancel) return;
    // In a frame 200 wide this is {100, 0}, which puts confirm at {72, 14} and cancel at {132,
    // 14}.
    const Vec2 foot{frameSize().width / 2, 0};
    AddButton(confirm, foot + kConfirmAt)->setScale(kButtonScale);
    AddButton(cancel, foot + kCancelAt)->setScale(kButtonScale);
}

void KuigetMoney::getmoneyCallBackFunc() {
    if (MoveMoney(m_amount->text())) buttonCallBackFunc();
}

// The tests run from the general to the particular: the shell, the lock, then the text. The answer
// true means that the request was sent, not that the money has moved.
bool KuigetMoney::MoveMoney(const std::string& typed) const {
    if (!g_pCoreShell) return RefuseInBox("G_TEXT_ERROR");
    if (IsStorageLocked()) return RefuseInLine("Chest_NotUnlockYet");
    if (typed.empty()) return RefuseInBox("G_GET_MONEY_INVALID_MIN");
    // Tested for emptiness before this, so a missing amount and an unreadable one get different
    // messages.
    const auto amount = ExactNumber(typed);
    if (!amount) return RefuseInBox("Input_Invalid_Number");
    // Zero sends no request and shows no message; the window just stays open.
    if (*amount == 0) return false;
    g_pCoreShell->OperationRequest(OperationKind::ExchangeMoney{m_direction == Direction::ToStorage, *amount});
    return true;
}
