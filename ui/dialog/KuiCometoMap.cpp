/*
 * Holds the pages of a window and shows one at a time. `AddPage` puts each page, still hidden,
 * into the frame and into `m_pageLayers`; `ShowPage` makes one visible and hides the others, and
 * both the page buttons and `showRankPage` go through it. Pages are numbered from 1, their slots
 * from 0.
 */
#include "ui/dialog/KuiCometoMap.h"

#include "scene/draw/Kgetinidata.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

using namespace engine;

static constexpr std::string_view kPageButton = "\\spr\\Ui3\\activityguide\\pagebutton.spr";
static constexpr std::string_view kPageKeys[] = {"Btn_Event_GetOnline", "Btn_Event_Teleport", "Btn_Event_EventAnnounce",
                                                 "Btn_Event_TopServer", "Btn_Event_WarReport"};
static constexpr float kFirstButtonX = 20, kButtonGap = 5, kButtonsBelowTop = 45, kButtonHeight = 20;
static constexpr ButtonSkin kCaption{.normal = kPageButton, .size = {80, 30}, .fontSize = 20, .nineSlice = true};

void KuiCometoMap::AddPage(ActivityPage number, Node* page) {
    page->setVisible(false);
    frame().add(page, 0, FormatText("page %d", int(number)));
    m_pageLayers[int(number) - 1] = page;
}

void KuiCometoMap::AddPageButtons() {
    // Both frames of the picture must be found; otherwise there are neither page buttons nor a
    // caption.
    if (!_getinidata.findinidata_one(kPageButton, 0) || !_getinidata.findinidata_one(kPageButton, 1)) return;
    Vec2 left{kFirstButtonX, frameSize().height - kButtonsBelowTop};
    for (int page = 1; page <= kPages; page++) {
        // The text is measured at size 14 by a label made just for that. A width of 60 puts the
        // first button at 20 and the next at 20 + 60 + 5 = 85.
        const float width = ZqLegacyBitmapText::CreateLabel(KeyText(kPageKeys[page - 1]), 14)->contentSize().width;
        Button* const button =
            CaptionedWidget("", {.normal = kPageButton, .size = {width, kButtonHeight}, .nineSlice = true});
        button->setAnchor(Caption::kLeft);
        button->setPosition(left);
        button->setVisible(false);
        button->onTouch([this, page](Widget&, TouchPhase phase, const Touch&) {
            if (phase == TouchPhase::Began) ShowPage(ActivityPage(page));
        });
        frame().add(button, 1, FormatText("page button %d", page));
        left.x += width + kButtonGap;
    }

    Button* const caption = CaptionedWidget("BXH", kCaption);
    caption->setAnchor(Caption::kLeft);
    caption->setPosition(frameSize().width / 2 - 60, frameSize().height - 18);
    frame().add(caption, 1);
}

void KuiCometoMap::ShowPage(ActivityPage shown) {
    m_page = shown;
    // An empty slot is passed over, so `shown` may name a page that was never added; then no page
    // is visible.
    for (int page = 1; page <= kPages; page++)
        if (Node* const layer = m_pageLayers[page - 1]) layer->setVisible(ActivityPage(page) == shown);
}

void KuiCometoMap::showRankPage() {
    ShowPage(ActivityPage::TopServer);
    // Marked before the call, so that the update finds the flag already set.
    m_store.m_indexDirty = true;
    m_store.UpdateRankData();
}

/// Not later: its successor may have begun the file anew by the end of the frame.
void KuiCometoMap::onExit() {
    RankingStore::DeleteTempFile();
    GameWindow::onExit();
}
