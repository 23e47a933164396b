// Nothing calls these yet.

#include "ui/dialog/unopened/KuiLockscree.h"

#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

using namespace engine;

// Spreads a clear frame over the visible screen, claims all touches and sets its buttons around
// the middle of the lower edge. The unlock button, ok and cancel all close the window, while
// hosting only sends its request and leaves the lock in place.
static const std::string kOk = Gbk("\\Spr\\Ui3\\特殊对话条\\输入文字条－确定.spr"),
                         kCancel = Gbk("\\Spr\\Ui3\\特殊对话条\\输入文字条－取消.spr"),
                         kHosting = Gbk("\\spr\\Ui3\\买卖\\摆摊\\托管.spr");
// Half the frame's width is added to x later: on a frame 960 wide, cancel stands at (508, 14).
static constexpr Vec2 kUnlockAt{0, 60}, kOkAt{-28, 14}, kCancelAt{28, 14},
    kHostingAt{0, 37};  // from the lower edge's middle

KuiLockscree* KuiLockscree::create(OnClose onClose) { return make<KuiLockscree>(std::move(onClose)); }

bool KuiLockscree::init(OnClose onClose) {
    // The frame is as large as the visible screen, so `frameSize()` further down measures the
    // screen.
    Node* const cover = PlainFrame({112, 128, 144, 0}, screen().visible.size);
    if (!GameWindow::init(cover, {.claims = Claims::Everything}, std::move(onClose))) return false;
    AddUnlockButton();
    AddMenu();
    return true;
}

/// It acts before the finger lifts.
void KuiLockscree::AddUnlockButton() {
    Button* const button = CaptionedWidget(KeyText("Btn_Lock_Screen_UnLocked"), {"ui/textbg.png", "ui/textbg.png"});
    button->setPosition(kUnlockAt + Vec2{frameSize().width / 2, 0});
    button->onTouch([this](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) buttonCallBackFunc();
    });
    frame().add(button, 0, "unlock");
}

void KuiLockscree::AddMenu() {
    const auto close = [this] { buttonCallBackFunc(); };
    MenuItem *const ok = WindowButton(kOk, close), *const cancel = WindowButton(kCancel, close);
    MenuItem* const hosting = WindowButton(kHosting, [] {
        if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
    });
    // One missing button drops the other two as well. The unlock button was added before this and
    // still offers a way out.
    if (!ok || !cancel || !hosting) return;
    const Vec2 middle{frameSize().width / 2, 0};
    AddButton(ok, middle + kOkAt)->setName("ok");
    AddButton(cancel, middle + kCancelAt)->setName("cancel");
    AddButton(hosting, middle + kHostingAt)->setName("hosting");
}
