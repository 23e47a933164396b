// What stands on the panel: tabs, title, footer buttons, the status line and the page.

#include "engine/node/Sprite.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/KuiAutoPlayVN.h"
#include "ui/assistant/PageBuilder.h"
#include "ui/assistant/ZqAutoScroll.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"

#include <algorithm>

using namespace engine;

// The content has the lowest order of the four, so a page or an open list that reaches too far is
// drawn beneath the tabs, the title and the buttons.
static constexpr int kContentZ = 4, kTabsZ = 5, kTitleZ = 6, kButtonsZ = 7;
static constexpr Color kTitleColor{250, 231, 177}, kDisabledCaption{150, 150, 150};

// The lookup is dereferenced unchecked, so the index must belong to a section that exists.
// IsPageShown tests the range first for that reason.
static AutoSection PageSection(int page) { return *kAutoUi.Indexed("Page", page); }
static bool IsPageShown(int page) {
    // The range test has to stand before PageSection: with a PageCount of 5, the indices -1 and 5
    // are refused without a lookup.
    return page >= 0 && page < kAutoUi.Int("PageCount") && PageSection(page).Int("Visible");
}

/// A tab or a footer, named like its section. Null without its pictures.
static Button* AddSectionButton(Node& parent, const AutoSection& section, std::string_view skin, bool selected,
                                Color color, AutoTap tap) {
    const Size size = section.SizeOf("W", "H");
    Button* const button =
        AddAt(parent, AutoUiCreateSkinButton(skin, size, std::move(tap), selected), section.Point("X", "Y"));
    if (!button) return nullptr;
    button->setName(section.name());
    button->setEnabled(!section.Int("Disabled"));
    // Without a label position in the layout the caption goes to the middle: a button of 120 by 40
    // has it at 60, 20.
    AddAt(*button, AutoUiCreateText(section.Text("Text", 127), color, section.Float("FontSize")),
          section.Point("LabelX", "LabelY", {size.width / 2, size.height / 2}));
    return button;
}

static void AddIcon(Node& tab, const std::string& file) {
    constexpr float kSide = 38;
    Sprite* const icon = AddAt(tab, Sprite::create(textures().load(file)), {30, tab.contentSize().height / 2});
    // A picture that yields no sprite leaves the tab with its caption alone.
    if (icon) FitInSquare(*icon, kSide);
}

// Hidden pages leave no gap in the numbering: tags and callbacks carry the index of the page, not
// the place of the tab. If page 1 is hidden, the tabs of pages 0 and 2 get FirstTab + 0 and
// FirstTab + 2.
void KuiAutoPlayVN::AddTabs() {
    auto* const tabs = Node::create();
    frame().add(tabs, kTabsZ, AutoTag::Tabs);
    for (int index = 0; index < kMostAutoPages; index++) {
        if (!IsPageShown(index)) continue;
        const AutoSection page = PageSection(index);
        const bool selected = index == m_nCurrentPage;
        // The current page's tab reads its colour under "Selected", the others read the plain one.
        Button* const tab = AddSectionButton(*tabs, page, "tab", selected, page.Color(selected ? "Selected" : ""),
                                             [this, index](Node&) { ruAutoTabCallback(index); });
        if (!tab) continue;
        tab->setTag(AutoTag::FirstTab + index);
        if (IsAutoStyleA() && page.HasText("Icon")) AddIcon(*tab, page.Text("Icon"));
    }
}

void KuiAutoPlayVN::AddTitle() {
    AddAt(frame(), AutoUiCreateText(kAutoMain.Text("Title", 95, "AUTO"), kTitleColor, 36), {664, 762}, kTitleZ)
        ->setTag(AutoTag::Title);
    Button* const close =
        AddAt(frame(), AutoUiCreateSkinButton("tab", {44, 44}, [this](Node&) { buttonCallBackFunc(); }), {1278, 762},
              kButtonsZ);
    // Without its picture there is no close button, but the title set above stays.
    if (!close) return;
    close->setTag(AutoTag::Close);
    close->setName("close");
    AddAt(*close, AutoUiCreateText("X", kTitleColor, 26), {22, 22});
}

void KuiAutoPlayVN::AddFooters() {
    auto* const footers = Node::create();
    frame().add(footers, kButtonsZ, AutoTag::Footers);
    for (int index = 0; index < kAutoUi.Int("FooterCount"); index++) {
        const AutoSection footer = *kAutoUi.Indexed("Footer", index);
        const AutoAction action = ZqRuAutoActionIdForKey(footer.Text("Action"));
        // A footer whose action key is unknown is left out like an invisible one, as a tap on it
        // would have nothing to run.
        if (!footer.Int("Visible") || action == AutoAction::None) continue;
        // A disabled footer turns grey whatever colour the layout gives it.
        Button* const button = AddSectionButton(*footers, footer, action == AutoAction::StartOrStop ? "start" : "gold",
                                                false, footer.Int("Disabled") ? kDisabledCaption : footer.Color(),
                                                [this, action](Node& sender) { ruAutoActionCallback(action, sender); });
        // The tag is the number of the action, so a footer can be found by what it does rather
        // than by its place in the layout.
        if (button) button->setTag(static_cast<int>(action));
    }
}

// Builds the whole panel anew. The old content goes with the frame's other children, so
// rebuildRuAutoContent finds no previous one and the page starts at its top.
void KuiAutoPlayVN::addRuAutoDialogData() {
    frame().removeChildren();
    // The current page may be hidden or out of range. This must be settled before AddTabs, which
    // marks the tab of m_nCurrentPage as selected. With pages 0 and 1 hidden, page 2 is taken.
    if (!IsPageShown(m_nCurrentPage)) {
        m_nCurrentPage = 0;
        while (!IsPageShown(m_nCurrentPage)) m_nCurrentPage++;  // a valid layout shows one
    }
    AddTabs();
    if (IsAutoStyleA()) AddTitle();
    AddFooters();
    rebuildRuAutoContent();
}

// Replaces the page and leaves tabs, title and footers alone. The edits are cleared before the
// builder receives them, so none of the old page's linger. If no page can be built, the old
// content stays in the frame, and the status line is refreshed either way.
void KuiAutoPlayVN::rebuildRuAutoContent() {
    m_edits.Clear();
    const PageOwner owner{.core = m_core,
                          .edits = m_edits,
                          .selected = m_selected,
                          .onToggle = [this](int toggle) { ruAutoToggleCallback(toggle); },
                          .onAction = [this](AutoAction action, Node& sender) { ruAutoActionCallback(action, sender); },
                          .onSkillSlot = [this](int slot, Node& sender) { ruAutoSkillSelectCallback(slot, sender); },
                          .onSelection =
                              [this] {
                                  // The draft is committed before the rebuild, which clears the
                                  // edits and replaces the controls it was entered in.
                                  commitAutoDraftToCore(false);
                                  rebuildRuAutoContent();
                              }};
    if (Node* const page = PageBuilder(owner).Build(PageSection(m_nCurrentPage), m_bDetailView)) {
        // Wrap reads the scroll position from the old content, so that may be removed only
        // afterwards.
        Node* const content = ZqAutoScroll::Wrap(*page, AutoViewport(), kAutoPanelSize, Content());
        frame().removeChild(AutoTag::Content);
        frame().add(content, kContentZ, AutoTag::Content);
    }
    updateRuAutoStatusLabel();
}

// Null before the first page is built and after the frame has been emptied, so callers must allow
// for it.
Node* KuiAutoPlayVN::Content() const { return frame().child(AutoTag::Content); }

void KuiAutoPlayVN::updateRuAutoStatusLabel() { m_status.Show(frame(), m_core.IsRunning(), m_core.GetProgressText()); }
