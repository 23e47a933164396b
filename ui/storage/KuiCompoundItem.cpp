/*
 * Runs the foundry window around one pending request. Pressing the action button sends the items,
 * then stores the request, switches the buttons off and starts both a timer and the light effect.
 * The server's answer and the end of the effect may come in either order; each calls
 * completeFoundryRequestIfReady, and the later one finishes the request. ForceClearFoundryItems is
 * the common way out, whether the request was answered, the window is being closed or the caller
 * demands it.
 */
#include "ui/storage/KuiCompoundItem.h"

#include "core/shell/SystemMessage.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "ui/storage/FoundryEffect.h"
#include "ui/storage/RuleText.h"

using namespace engine;
using namespace std::chrono_literals;

static constexpr Size kRuleSize{150, 190};
static constexpr int kEffectZ = 20;
static constexpr std::string_view kEffect = "effect", kWatch = "no answer";
static constexpr auto kPatience = 10s;

KuiCompoundItem* KuiCompoundItem::create(OnClose onClose) { return make<KuiCompoundItem>(std::move(onClose)); }

bool KuiCompoundItem::init(OnClose onClose) {
    static constexpr Look kLook{
        .frame = "\\ui\\spr\\uicomitemsheet\\main.spr",
        .pages = {{"\\ui\\spr\\uicomitemsheet\\compoundbtn.spr", "\\Spr\\Ui3\\铸造装备\\分页合成.spr", 20},
                  {"\\ui\\spr\\uicomitemsheet\\distillbtn.spr", "\\Spr\\Ui3\\铸造装备\\分页提取.spr", 99},
                  {"\\ui\\spr\\uicomitemsheet\\forgebtn.spr", "\\Spr\\Ui3\\铸造装备\\分页打造.spr", 177},
                  {"\\ui\\spr\\uicomitemsheet\\enchasebtn.spr", "\\Spr\\Ui3\\铸造装备\\分页镶嵌.spr", 257},
                  {"\\ui\\spr\\uicomitemsheet\\atlasbtn.spr", "\\Spr\\Ui3\\铸造装备\\分页图谱.spr", 335}},
        .buttonsBelowTop = 32,
        .menuBelowTop = 64,
        .labels = {120, 100, 0},
        .menu = {218, 165, 105},
        .title = {218, 165, 105},
        .pressedTitle = {255, 253, 122},
        .marksPage = true,
        .replacesMessages = false,
        .countSize = 18,
    };
    if (!Workshop::init(kLook, std::move(onClose))) return false;
    if (HasAllPages()) AddRuleText();
    AddButtons();
    return true;
}

void KuiCompoundItem::AddRuleText() {
    // The second file is tried only when the first does not load. Without either, m_ruleText stays
    // null and ShowRule does nothing.
    if (!m_rules.Load("\\Ui\\Ui3\\UiFoundryItem.ini") && !m_rules.Load("ui/ui3/uifoundryitem_legacy.ini")) return;
    m_ruleText = RuleText::create(kRuleSize);
    m_ruleText->setPosition(frameSize().width - 170, 64);
    frame().add(m_ruleText, 2, "rules");
    ShowRule(RuleOf(LayoutOf(page()).ruleKey));
}

void KuiCompoundItem::AddButtons() {
    const float width = frameSize().width;
    m_close =
        AddButton(WindowButton("\\ui\\spr\\uicomitemsheet\\closebtn.spr", [this] { PressClose(); }), {width / 2, 13});
    // The action button exists only together with the close button. As it is the one way to start
    // a request, GiveUpWaiting can use m_close without a check.
    if (m_close)
        AddTextButton("action", LayoutOf(page()).actionKey, {width - 120, 40}, [this] { touchOperatioEvent(); });
}

void KuiCompoundItem::ShowRule(std::string_view tcvn3) {
    if (m_ruleText) m_ruleText->setFoundryDescription(tcvn3);
}

void KuiCompoundItem::changePage() {
    if (g_GameWorld) g_GameWorld->windows().clearFoundryItemAction();
    Workshop::changePage();
}

// --- Request and answer ----------------------------------------------------------------------------------------------

void KuiCompoundItem::touchOperatioEvent() {
    // While a request is pending, a further press must not send the same items again.
    if (IsBusy() || !HasMainItems()) return;
    if (SendRequest())
        beginFoundryRequest();
    else
        ccMessageBox_new("Khong the gui yeu cau che tao.");
}

void KuiCompoundItem::beginFoundryRequest() {
    // The type is kept as it was when sent, so that OnFoundryResult can match the answer to it.
    m_request = Request{RequestType()};
    setFoundryControlsEnabled(false);
    once(kWatch, kPatience, [this] { GiveUpWaiting(); });
    frame().add(CreateFoundryEffect(page(), [this] { completeFoundryRequestIfReady(); }), kEffectZ, kEffect);
}

void KuiCompoundItem::GiveUpWaiting() {
    // The request stays pending, so a late answer is still taken. Only the close button comes
    // back; the others stay off to keep a second request from starting.
    m_request->isOverdue = true;
    m_close->setEnabled(true);
    ccMessageBox_new("May chu chua phan hoi. Co the dong bang va ket noi lai neu can.");
}

bool KuiCompoundItem::OnFoundryResult(int type, uint32_t, int code) {
    // False tells the caller that the answer was not for this window: nothing is pending, or the
    // type is another.
    if (!m_request || int(m_request->type) != type) return false;
    m_request->code = code;
    completeFoundryRequestIfReady();
    return true;
}

void KuiCompoundItem::completeFoundryRequestIfReady() {
    // Needs both the code and the end of the effect. An answer after 0.3 s waits for an effect of
    // 0.6 s, while a later answer finds the effect gone and finishes at once.
    if (!m_request || !m_request->code || frame().child(kEffect)) return;
    // Copied out first, since clearing the items destroys the request that holds it.
    const int code = *m_request->code;
    ForceClearFoundryItems();
    ccMessageBox_new(GetClientFoundryResultText(code));
}

void KuiCompoundItem::setFoundryControlsEnabled(bool on) {
    EnableButtons(on);
    if (m_close) m_close->setEnabled(on);
}

// --- Leaving ---------------------------------------------------------------------------------------------------------

void KuiCompoundItem::ForceClearFoundryItems() {
    // The request goes first, so the window is no longer busy when changePage runs. The timer must
    // go with it, because GiveUpWaiting dereferences the request.
    m_request.reset();
    cancel(kWatch);
    frame().removeChild(kEffect);
    setFoundryControlsEnabled(true);
    changePage();
}

void KuiCompoundItem::PressClose() {
    // Closing is refused until the answer has come or kPatience, ten seconds, has run out.
    if (m_request && !m_request->isOverdue) return ccMessageBox_new("Dang cho may chu xu ly.");
    ForceClearFoundryItems();
    buttonCallBackFunc();
}
