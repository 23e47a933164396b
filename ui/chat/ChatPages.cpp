/*
 * Builds the chat window's column of buttons and its stacked lists, and keeps one list visible at
 * a time. A press first reports the page's channel to the owner, then shows the page. Page values
 * start at 1, so a page's list sits at its value less one. AddTo has to run before Show, which
 * uses each list pointer unchecked; Clear skips null ones.
 */
#include "ui/chat/ChatPages.h"

#include "engine/widget/ListView.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

using namespace engine;
using Page = ChatWindowPage;

/// From the top. The city's page has no button.
// clang-format off
static constexpr struct PageButton {
    Page page;
    std::string_view caption, channel;
} kButtons[] = {
    {Page::All,     "CHAT_CHANNEL_ALL",     "CH_NEARBY"},
    {Page::Near,    "CHAT_CHANNEL_NEAR",    "CH_NEARBY"},
    {Page::World,   "CHAT_CHANNEL_WORLD",   "CH_WORLD"},
    {Page::Team,    "CHAT_CHANNEL_TEAM",    "CH_TEAM"},
    {Page::Private, "CHAT_CHANNEL_PRIVATE", "CH_JABBER"},
    {Page::Tong,    "CHAT_CHANNEL_TONG",    "CH_TONG"},
    {Page::Faction, "CHAT_CHANNEL_FACTION", "CH_FACTION"},
    {Page::Notify,  "CHAT_CHANNEL_NOTIFY",  "CH_NEARBY"},
};
// clang-format on

static constexpr ButtonSkin kSkin{
    .normal = "\\ui\\playerfun\\btn_bg.spr", .pressed = {}, .size = {91, 35}, .color = {}, .nineSlice = true};
static constexpr Size kPageSize{418, 401};

void ChatPages::AddTo(Node& frame, std::function<void(std::string_view)> chooseChannel) {
    const float top = frame.contentSize().height;
    float y = top - 45;
    for (const PageButton& row : kButtons) {
        Button* const button = CaptionedWidget(KeyText(row.caption), kSkin);
        // The handler keeps `this` and a reference to the table row. The row is static, but this
        // object must stay in place for as long as the buttons can be touched.
        button->onTouch([this, &row, chooseChannel](Widget&, TouchPhase phase, const Touch&) {
            if (phase != TouchPhase::Began) return;
            chooseChannel(row.channel);
            Show(row.page);
        });
        button->setPosition(48, y);
        frame.add(button, 0, row.caption);
        // The first button is 45 below the top and the eighth 45 + 7 * 38 = 311 below it.
        y -= 38;
    }

    Texture* const background = textures().load("ui/btn_sel.png");
    for (size_t i = 0; i < m_lists.size(); i++) {
        auto* const list = m_lists[i] = ListView::create(kPageSize);
        if (background) {
            list->setBackground(background);
            list->setBackground(Color{.a = 100});
        }
        list->setPosition(96, top - 430);
        // The tag equals the page's value: index 0 gets 1, which is All, and index 8 gets 9, which
        // is Notify.
        frame.add(list, 0, int(i) + 1);
    }
    Show(Page::All);
}

void ChatPages::Show(Page page) {
    for (ListView* const other : m_lists) other->setVisible(other == list(page));
}

void ChatPages::Clear() {
    for (ListView* const page : m_lists)
        if (page && page != list(Page::Private)) page->clear();
}
