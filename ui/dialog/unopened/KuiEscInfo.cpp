// Nothing calls these yet.

#include "ui/dialog/unopened/KuiEscInfo.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/Buttons.h"
#include "ui/role/KuiOptionsVN.h"

#include <algorithm>

using namespace engine;

// Hangs five sprite buttons on a framed picture and leads every press through its tag into one
// switch. Leaving, hosting and going back run on to the close below the switch, while help does
// nothing and the settings keep the window alive behind them.
static const std::string kFolder = "\\spr\\Ui3\\系统\\";
/// In the order of `Choice`.
static constexpr struct {
    const char* sprite;
    float belowTop;
} kButtons[] = {
    {"系统－退出.spr", 15},      {"系统－帮助.spr", 55},  {"系统－选项.spr", 92},
    {"系统－离线托管.spr", 130}, {"系统－返回.spr", 165},
};

KuiEscInfo* KuiEscInfo::create(OnClose onClose) { return make<KuiEscInfo>(std::move(onClose)); }

bool KuiEscInfo::init(OnClose onClose) {
    const WindowStyle style{.claims = Claims::Everything, .dragBy = DragBy::Frame};
    if (!GameWindow::init(SprPicture(Gbk(kFolder + "系统2.spr")), style, std::move(onClose))) return false;

    std::vector<MenuItem*> items;
    for (const auto& button : kButtons)
        items.push_back(
            SprButton(Gbk(kFolder + button.sprite), [this](MenuItem& item) { btnCallBackFunc(Choice(item.tag())); }));
    // All five or none: if one button could not be made, the window still opens, but bare.
    if (std::ranges::count(items, nullptr)) return true;
    // The distance counts down from the upper edge. The tag is i + 1 because `Choice` starts at 1,
    // so the third row, the settings, gets 3.
    for (size_t i = 0; i < items.size(); i++)
        AddButton(items[i], {frameSize().width / 2, frameSize().height - kButtons[i].belowTop})->setTag(i + 1);
    return true;
}

void KuiEscInfo::btnCallBackFunc(Choice choice) {
    if (!g_pCoreShell) return;
    switch (choice) {
        case Choice::Help: return;
        case Choice::Options:
            // The menu steps aside only once the settings exist, so a failed create leaves it in
            // use.
            if (Node* const options = KuiOptionsVN::create([this] { SetAside(false); })) {
                add(options, 5);
                SetAside(true);
            }
            return;
        case Choice::Exit: nisgetinfo = false; break;
        case Choice::Hosting: g_pCoreShell->OperationRequest(OperationKind::GoOffline{}); break;
        case Choice::Back: break;
    }
    buttonCallBackFunc();
}

void KuiEscInfo::SetAside(bool aside) {
    // Only the frame is hidden, as the settings are a child of the window itself and must stay
    // visible.
    frame().setVisible(!aside);
    setTouch(aside ? TouchMode::None : TouchMode::OneByOne);
}
