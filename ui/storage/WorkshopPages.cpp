// The pages of a workshop, and the buttons that choose among them.

#include "base/text/CutUtf8.h"
#include "base/text/Literals.h"
#include "core/shell/SystemMessage.h"
#include "engine/app/App.h"
#include "ui/common/Captions.h"
#include "ui/storage/Workshop.h"

using namespace engine;

// Builds a workshop window from the foundry's page table and a look: page buttons with their
// pictures, a menu of modes for the Compound page, and text buttons for derived classes. Pages are
// added in table order, and ShowPage counts through m_pages and the table side by side, so the two
// orders must agree. A touched page button leads through touchPageBtnEvent to ShowPage, then to
// ShowMode or ShowRule; a touched menu item leads through menuTanCallback to ShowMode. Both
// handlers do nothing while IsBusy.
static constexpr WindowStyle kStyle{.offset = {-220, 0}, .claims = Claims::Everything, .dragBy = DragBy::Frame};
static constexpr int kItemsZ = 1, kButtonsZ = 4;
static constexpr float kPageBelowMiddle = 10, kMenuStep = 20;
static constexpr float kTitleMargins = 16, kTextButtonHeight = 20;
static constexpr std::string_view kAction = "action";

bool Workshop::init(const Look& look, OnClose onClose) {
    if (!GameWindow::init(SprPicture(Gbk(look.frame)), kStyle, std::move(onClose))) return false;
    // The look is kept by address and later touches read colours from it, so it must outlive the
    // window.
    m_look = &look;
    m_items.emplace(frame(),
                    ItemStyle{.fitMargin = 0, .countFromCell = true, .z = kItemsZ, .countSize = look.countSize});
    // Stops at the first page that fails, since skipping one would shift later entries of m_pages
    // against the table.
    for (int i = 0; i < kFoundryPages; i++)
        if (!AddPage(FoundryPages()[i], look.pages[i])) break;
    if (!m_pages.empty()) AddModeMenu();
    ShowPage(FoundryPage::Compound);
    setUpdating(true);
    return true;
}

bool Workshop::AddPage(const FoundryPageLayout& layout, const Look::Page& look) {
    const auto [width, height] = frameSize();
    Texture* const resting = _getinidata.findinidata_one(Gbk(look.button), 0);
    Texture* const pressed = _getinidata.findinidata_one(Gbk(look.button), 1);
    Sprite* const picture = SprPicture(Gbk(look.picture));
    // Checked before anything joins the frame, so a page that fails leaves no part of itself
    // there.
    if (!resting || !pressed || !picture) return false;

    Button* const button = Button::create();
    button->setPosition(resting->size().width / 2 + look.buttonLeft, height - m_look->buttonsBelowTop);
    button->onTouch([this, &layout](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) touchPageBtnEvent(layout);
    });
    frame().add(button, kButtonsZ, layout.ruleKey);

    picture->setPosition(width / 2, height / 2 - kPageBelowMiddle);
    frame().add(picture);
    const bool isCompound = layout.page == FoundryPage::Compound;
    const Size size = picture->contentSize();
    // A label's place is a fixed offset plus a share of the picture: with a picture 300 wide,
    // place.x 10 and share.x 0.5 give x = 160.
    for (const auto& [key, place, share] : layout.labels)
        AddCaption(*picture, {.name = key,
                              .place = place + Vec2{share.x * size.width, share.y * size.height},
                              .color = m_look->labels,
                              .text = KeyText(key),
                              .anchor = isCompound ? Caption::kLowerLeft : Caption::kMiddle});
    m_pages.push_back({button, picture, resting, pressed});
    return true;
}

void Workshop::AddModeMenu() {
    m_modeMenu = Menu::create();
    // Rows run downwards from the menu's origin at y = 10, -10, -30 and so on. The callbacks hold
    // references into the mode table, which must therefore outlive the menu.
    for (float y = kMenuStep / 2; const FoundryModeLayout& mode : FoundryModes()) {
        Node* const label = ZqLegacyBitmapText::CreateLabel(KeyText(mode.menuKey), 14);
        label->setColor(m_look->menu);
        auto* const item =
            MenuItem::create(label, nullptr, nullptr, [this, &mode](MenuItem&) { menuTanCallback(mode); });
        item->setPosition(0, y);
        m_modeMenu->add(item, 0, mode.menuKey);
        y -= kMenuStep;
    }
    m_modeMenu->setPosition(m_pages.front().button->position().x, frameSize().height - m_look->menuBelowTop);
    m_modeMenu->setVisible(false);
    frame().add(m_modeMenu, kButtonsZ);
}

// The text goes in first because the width is measured from it: a label 50 wide makes a button of
// 66 by 20.
static void SetTitle(Button& button, std::string_view key) {
    button.setTitle(KeyText(key));
    button.setContentSize({button.titleLabel()->contentSize().width + kTitleMargins, kTextButtonHeight});
}

Button* Workshop::AddTextButton(std::string_view name, std::string_view titleKey, Vec2 middle, ButtonAction action) {
    Button* const button = Button::create({.normal = "ui/textbg_1.png", .pressed = "ui/state/life_pk.png"});
    button->setNineSlice(true);
    button->setTints({}, {}, {128, 128, 128});
    // The blank title sets font, size and colour; SetTitle then puts in the real text and fits the
    // button to it.
    button->setTitle(" ", "fonts/VNCOUR_TCVN3.ttf", 14, m_look->title);
    SetTitle(*button, titleKey);
    button->setPosition(middle);
    // The action runs when the finger goes down, not when it lifts. Phases other than Began and
    // Moved just restore the title's colour.
    button->onTouch([this, button, action](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Moved) return;
        button->titleLabel()->setColor(phase == TouchPhase::Began ? m_look->pressedTitle : m_look->title);
        if (phase == TouchPhase::Began) action();
    });
    frame().add(button, kButtonsZ, name);
    return m_textButtons.emplace_back(button);
}

void Workshop::EnableButtons(bool on) {
    for (Button* const button : m_textButtons) button->setEnabled(on);
    for (const Page& page : m_pages) page.button->setTouch(on);
}

void Workshop::Tell(std::string_view key) const {
    constexpr size_t kLongest = 127;  // bytes
    ccMessageBox_new(CutUtf8(KeyText(key), kLongest), {}, m_look->replacesMessages);
}

// --- Pages and modes -------------------------------------------------------------------------------------------------

void Workshop::ShowPage(FoundryPage shown) {
    m_page = shown;
    for (int index = 0; const Page& page : m_pages) {
        const bool isShown = FoundryPages()[index++].page == shown;
        page.picture->setVisible(isShown);
        page.button->setTextures(isShown && m_look->marksPage ? page.pressed : page.resting, page.pressed,
                                 page.resting);
    }
}

void Workshop::ShowMode(const FoundryModeLayout& mode) {
    m_mode = mode.mode;
    ShowRule(RuleOf(mode.ruleKey));
    // A mode with a labelKey gives the same text to every label; otherwise each label shows the
    // text of its own key. The labels are sought on the first picture, so Compound must be the
    // first page.
    for (const FoundryPageLayout::Label& label : LayoutOf(FoundryPage::Compound).labels) {
        std::string text = KeyText(mode.labelKey.empty() ? label.key : mode.labelKey);
        if (!mode.secondLabelKey.empty()) text += " " + KeyText(mode.secondLabelKey);
        m_pages.front().picture->child<CaptionLabel>(label.key)->Show(text);
    }
}

void Workshop::touchPageBtnEvent(const FoundryPageLayout& layout) {
    if (IsBusy()) return;
    // Runs while m_page still names the page being left.
    changePage();
    ShowPage(layout.page);
    if (auto* const action = frame().child<Button>(kAction)) SetTitle(*action, layout.actionKey);
    m_modeMenu->setVisible(layout.page == FoundryPage::Compound);
    // Coming back to Compound starts again with the first mode, whatever was chosen before.
    if (layout.page == FoundryPage::Compound)
        ShowMode(FoundryModes().front());
    else
        ShowRule(RuleOf(layout.ruleKey));
}

/// What lies in the slots stays there.
void Workshop::menuTanCallback(const FoundryModeLayout& mode) {
    if (IsBusy()) return;
    ShowMode(mode);
    Tell(mode.chosenKey);
    m_modeMenu->setVisible(false);
}
