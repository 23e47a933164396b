// Nothing calls these yet.

#include "ui/storage/unopened/KuiWenGamgItem.h"

#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "ui/common/Captions.h"

using namespace engine;

// Fills in a Workshop with its own look, a panel for rule texts and the buttons for closing,
// acting and cancelling. Workshop switches pages and modes and hands the rule texts back through
// ShowRule, which this class overrides.
static constexpr Color kCyan{0, 255, 255};

KuiWenGamgItem* KuiWenGamgItem::create(OnClose onClose) { return make<KuiWenGamgItem>(std::move(onClose)); }

bool KuiWenGamgItem::init(OnClose onClose) {
    // Static because Workshop keeps the address of the look for as long as the window lives.
    static constexpr Look kLook{
        .frame = "\\Spr\\Ui3\\铸造装备\\底图.spr",
        .pages = {{"\\spr\\Ui3\\铸造装备\\提炼分页图标.spr", "\\Spr\\Ui3\\铸造装备\\分页合成.spr", 20},
                  {"\\spr\\Ui3\\铸造装备\\提取分页图标.spr", "\\spr\\Ui4\\主界面\\物品铸造\\打造页面.spr", 100},
                  {"\\spr\\Ui3\\铸造装备\\打造分页图标.spr", "\\Spr\\Ui3\\铸造装备\\分页打造.spr", 180},
                  {"\\spr\\Ui3\\铸造装备\\镶嵌分页图标.spr", "\\spr\\Ui4\\主界面\\物品铸造\\打造页面.spr", 260},
                  {"\\spr\\Ui3\\铸造装备\\图谱分页图标.spr", "\\Spr\\Ui3\\铸造装备\\分页图谱.spr", 340}},
        .buttonsBelowTop = 33,
        .menuBelowTop = 66,
        .labels = kCyan,
        .menu = kCyan,
        .title = TextColor::kYellow,
        .pressedTitle = TextColor::kYellow,
        .marksPage = false,
        .replacesMessages = true,
        .countSize = 14,
    };
    if (!Workshop::init(kLook, std::move(onClose))) return false;
    // Without all pages or the file of rules there is no panel; m_rule stays null and ShowRule
    // does nothing.
    if (HasAllPages() && m_rules.Load(Gbk("\\Ui\\Ui3\\铸造装备界面.ini"))) {
        const auto [width, height] = frameSize();
        m_rule = AddCaption(frame(), {.name = "rule",
                                      .place = {width - 170, 10},
                                      .size = 12,
                                      .color = kCyan,
                                      .anchor = Caption::kLowerLeft,
                                      .box = {150, height - 50}});
        // Workshop::init picks the first page without showing its rule, so that is done here once
        // the caption exists.
        ShowRule(RuleOf(LayoutOf(page()).ruleKey));
    }
    AddButtons();
    return true;
}

void KuiWenGamgItem::AddButtons() {
    const float width = frameSize().width;
    if (!AddCloseButton(Gbk("\\spr\\Ui3\\铸造装备\\关闭.spr"), {width / 2, 13})) return;
    // Workshop finds this button by the name "action" to change its title with the page.
    AddTextButton("action", LayoutOf(page()).actionKey, {width - 140, 40}, [this] { touchOperatioEvent(); });
    AddTextButton("cancel", "Btn_Cancel", {width - 70, 40}, [this] { changePage(); });
}

void KuiWenGamgItem::ShowRule(std::string_view tcvn3) {
    // The limit counts bytes of the untranslated text, so it is cut before translate.
    constexpr size_t kLongest = 511;
    if (m_rule) m_rule->Show(translate(tcvn3.substr(0, kLongest)));
}

// With no main items nothing is sent. Otherwise changePage follows the request at once; the cancel
// button makes the same call without a request.
void KuiWenGamgItem::touchOperatioEvent() {
    if (!HasMainItems()) return;
    SendRequest();
    changePage();
}
