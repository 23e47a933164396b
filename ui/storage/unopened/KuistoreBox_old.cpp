// Nothing calls these yet.

#include "ui/storage/unopened/KuistoreBox_old.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/shell/SystemMessage.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "ui/item/KuigetMoney.h"
#include "ui/storage/StorePage.h"
#include "ui/storage/unopened/ExpansionWindows.h"
#include "widgets/MessageBox.h"

using namespace engine;

// Shows the storage box as a grid with the stored money, and opens the dialog for withdrawing and
// the window of expansions. OlderStore does the work on items, while this class words the refusals
// itself. The expansions window is a child found by its tag, through which UpdateExItem passes
// changes on. It takes the bag's place while open, and its close callback brings the bag back.
static constexpr int kMoneyPadTag = 1002, kExpansionsTag = 1004, kDialogZ = 2;

KuistoreBox_old* KuistoreBox_old::create(OnClose onClose) { return make<KuistoreBox_old>(std::move(onClose)); }

static MenuItem* SpriteButton(const std::string& name, ButtonAction action) {
    return WindowButton(Gbk("\\spr\\Ui3\\储物箱\\" + name + ".spr"), std::move(action));
}

bool KuistoreBox_old::init(OnClose onClose) {
    constexpr Layout kLayout{.form = Form::Grid, .gridTop = 72, .tooltipValue = 10};
    if (!OlderStore::init("\\spr\\Ui3\\储物箱\\储物箱更新.spr", kLayout, pos_repositoryroom, Claims::Everything,
                          std::move(onClose)))
        return false;
    PlaceFrame(screen().visible.center() + Vec2{-frameSize().width / 2 - 40, 45});

    m_money = Label::create("", _language_FontPath, 12);
    m_money->setAnchor({0, 0});
    m_money->setPosition(60, 88);
    frame().add(m_money, 1, "stored money");

    const auto withdraw = [this] {
        OpenDialog(kMoneyPadTag, KuigetMoney::create(KuigetMoney::Direction::FromStorage), kDialogZ);
    };
    // Places count from the middle of the width, 45 above the bottom: withdraw lands 50 left of
    // the middle at y = 48.
    AddButtons({
        {"withdraw", SpriteButton("储藏箱－取钱", withdraw), {-50, 3}},
        {"close storage", SpriteButton("储藏箱－关闭", [this] { buttonCallBackFunc(); }), {50, 3}},
        {"expansion", SpriteButton("扩展储物箱", [this] { openboxCallBackFunc(); }), {65, 30}},
    });
    setUpdating(true);
    return true;
}

// The amount is read anew at each update, so no change of money has to be reported to this window.
void KuistoreBox_old::update(Seconds) { m_money->setText(std::to_string(StoreState::Money())); }

void KuistoreBox_old::UpdateExItem(const KUiObjAtRegion& item, bool added, ItemContainerKind expansion) {
    // With the expansions window closed the change is dropped; the window reads its items itself
    // when it opens.
    if (auto* const window = child<KuiItemKuo>(kExpansionsTag)) window->UpdateItem(&item, added, expansion);
}

// Refusals come as boxes or as messages on this window, depending on the case; NotUsable passes in
// silence.
void KuistoreBox_old::Refuse(Refusal why) {
    const auto tell = [](std::string_view text) { ccMessageBox_new(Gbk(text), Gbk("提示:")); };
    switch (why) {
        case Refusal::NothingChosen: return tell("请选择一个物品!");
        case Refusal::NotToBeThrown: return tell("限时/邦定物品禁止丢弃");
        case Refusal::NothingToArrange: ShowMessage(this, Gbk("请选择一个物品")); break;
        case Refusal::AssistantRuns: ShowMessage(this, Gbk("挂机中,禁止整理!")); break;
        case Refusal::NotUsable: break;
    }
}

void KuistoreBox_old::openboxCallBackFunc() {
    const auto showBag = [](bool shown) {
        if (g_GameWorld) g_GameWorld->openers().open2CloseItemPad(shown);
    };
    // A second press while the window is open must not create another one.
    if (IsDialogOpen(kExpansionsTag)) return;
    // The bag is hidden only once the dialog has opened, so a failure leaves it in view. The
    // callback holds its own copy of showBag because it runs after this function has returned.
    if (OpenDialog(kExpansionsTag, KuiItemKuo_old::create([showBag] { showBag(true); }), 1)) showBag(false);
}
