/*
 * Builds the chat history from a layout file and then handles its tabs, its dragging and its
 * folding. Lists, tabs and the drag handle are children of the panel, so they move and hide with
 * it; the collapse button has a menu of its own that MoveTo keeps at the panel's corner. A tap on
 * a tab shows its list and passes the tab's channel to the callback. A drag is first kept inside
 * the safe area, then pushed off the stick, and ends in MoveTo.
 */
#include "game/chat/ChatHistory.h"

#include "base/data/KIniFile.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "game/chat/ChatBoxes.h"
#include "game/input/HRocker.h"
#include "scene/draw/Kgetinidata.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kPanelTag = 1, kBackgroundTag = 735901, kCaptionTag = 735903;
constexpr Size kHandleSize{54, 44};
constexpr int kLeastTabHeight = 36;

// The position in kChatTabs is also the index into m_lists and the layout's tabs, so these must
// keep the same order: Team has tag 5 but index 2. A tag without a row would give an index past
// the end.
size_t IndexOf(ChatListTag tag) { return size_t(std::ranges::find(kChatTabs, tag, &ChatTab::tag) - kChatTabs); }

}  // namespace

// --- Building it -----------------------------------------------------------------------------------------------------

ChatHistory::ChatHistory(Node& holder, std::function<void(std::string_view)> chooseChannel)
    : m_holder(holder), m_chooseChannel(std::move(chooseChannel)) {
    KIniFile file;
    file.Load("\\ui\\ui3\\main_chat.ini");
    const auto layout = ChatLayout::Read(file, MainChatSafeRect(&holder));
    m_home = layout.panel;
    m_listHeight = layout.list.size.height;
    m_normal = layout.normal;
    m_active = layout.active;

    m_panel = MakeClearBox(m_home.size);
    m_panel->setName("chat history");
    holder.add(m_panel, 5, kPanelTag);
    m_background = ColorLayer::create({0, 0, 0, layout.panelOpacity}, m_home.size);
    m_panel->add(m_background, 0, kBackgroundTag);
    AddLists(layout);

    // Handle and collapse button follow the tabs, or end with the panel.
    const int tabsEnd = AddTabs(layout), width = int(m_home.size.width);
    // Keeps 80 free for handle and button. In a panel 430 wide, tabs that end at 254 put left at
    // 256; tabs that end at 360 would need 440, so left falls back to 430 - 78 = 352. It does not
    // go left of the first tab.
    const auto left = float(std::max(tabsEnd + 80 > width ? width - 78 : tabsEnd + 2, layout.tabsX));
    AddHandle({left + 53, float(layout.tabsY + 10)});
    m_collapseAt = {left + 30, float(layout.tabsY + 37)};
    AddCollapseButton();

    // MoveTo needs the collapse menu and ShowTab needs lists and tabs, so both come last. ShowTab
    // is used, not switchMainChatTab, so that the callback is not called while the owner is still
    // constructing this object.
    MoveTo(m_home.origin);
    ShowTab(ChatListTag::All);
}

void ChatHistory::AddLists(const ChatLayout& layout) {
    // The upper edge of the area in which tabs are touched, which is at least 36 high and centred
    // on the row: Y 32 and height 20 give 32 + (20 + 36) / 2 = 60.
    const float tabsTop = float(layout.tabsY + (layout.tabHeight + std::max(layout.tabHeight, kLeastTabHeight)) / 2);
    Texture* const background = textures().load("ui/btn_sel.png");
    for (size_t i = 0; i < m_lists.size(); i++) {
        auto* const list = m_lists[i] = ListView::create(layout.list.size);
        if (background) {
            list->setBackground(background);
            list->setBackground(Color{.a = layout.listOpacity});
        }
        list->setPosition(layout.list.origin);
        // The padding is the part of the list that the tabs' touch area covers. With a tab height
        // of 10 and the other defaults the list starts at 52 and the tabs reach up to 55, so it is
        // 3.
        list->setPadding(std::max(tabsTop - layout.list.bottom(), 0.f));  // the last line can be tapped
        m_panel->add(list, 2, int(kChatTabs[i].tag));
    }
}

/// Answers where their row ends. A tab is touched a little beyond its caption.
int ChatHistory::AddTabs(const ChatLayout& layout) {
    constexpr int kReach = 10;
    const int height = std::max(layout.tabHeight, kLeastTabHeight);
    m_tabs = Menu::create();
    m_panel->add(m_tabs, 4);

    int x = layout.tabsX;
    for (size_t i = 0; i < layout.tabs.size(); i++) {
        const auto& [text, width] = layout.tabs[i];
        // The first tab gets no extra reach on its left and so starts exactly at tabsX. With the
        // default widths and gap it covers 0 to 58 and the second 46 to 98, so neighbours overlap.
        const int before = i == 0 ? 0 : kReach;
        auto* const tab = MenuItem::create(Size{float(before + width + kReach), float(height)},
                                           [this, i](MenuItem&) { switchMainChatTab(kChatTabs[i].tag); });
        tab->setName(kChatTabs[i].name);
        tab->setAnchor({0, 0});
        tab->setPosition(float(x - before), float(layout.tabsY - (height - layout.tabHeight) / 2));
        m_tabs->add(tab, 0, int(kChatTabs[i].tag));

        Node* const caption = MakeChatLabel(text, layout.fontSize, m_normal, false);
        caption->setPosition(float(before + width / 2), float(height / 2));
        tab->add(caption, 0, kCaptionTag);
        x += width + layout.tabGap;
    }
    // The gap after the last tab is included: the default widths add up to 214, and five gaps of 8
    // make it 254.
    return x;
}

void ChatHistory::AddHandle(Vec2 place) {
    auto* const picture = Sprite::create(_getinidata.findinidata_one("\\ui\\spr\\main_chat\\MoveImg.spr", 0));
    // Without its picture there is no handle, and the panel cannot be dragged.
    if (!picture) return;
    Node* const handle = MakeClearBox(kHandleSize);
    handle->setAnchor({0.5f, 0.5f});
    handle->setPosition(place);
    picture->setPosition(kHandleSize.width / 2, kHandleSize.height / 2);
    handle->add(picture, 1);
    handle->setTouchListener({.began =
                                  [this, handle](const Touch& touch) {
                                      if (!handle->hit(touch.point)) return false;
                                      // A drag is measured from this position, so it is taken anew
                                      // at each touch on the handle.
                                      m_dragStart = m_panel->position();
                                      return true;
                                  },
                              .moved = [this](const Touch& touch) { onMainChatMoveMoved(touch); }});
    m_panel->add(handle, 6, "chat handle");
}

/// Its menu lies beside the panel, not in it: it stays when the panel is folded away.
void ChatHistory::AddCollapseButton() {
    m_collapse =
        MenuItem::create(MakeChatCollapseIcon(false), nullptr, nullptr, [this](MenuItem&) { closeListChatMain(); });
    m_collapse->setName("chat collapse");
    m_collapse->setAnchor({0, 0});
    m_collapse->setPosition(m_collapseAt);
    m_collapseMenu = Menu::create({m_collapse});
    m_holder.add(m_collapseMenu, 6);
}

// --- Tabs ------------------------------------------------------------------------------------------------------------

ListView& ChatHistory::list(ChatListTag tag) const { return *m_lists[IndexOf(tag)]; }

void ChatHistory::ShowTab(ChatListTag shown) {
    for (const ChatTab& tab : kChatTabs) {
        list(tab.tag).setVisible(tab.tag == shown);
        // Relies on AddTabs having given each tab its list's tag and each caption kCaptionTag; a
        // child that is not found would be dereferenced as null.
        m_tabs->child(int(tab.tag))->child(kCaptionTag)->setColor(tab.tag == shown ? m_active : m_normal);
    }
    list(shown).jumpToBottom();
}

void ChatHistory::switchMainChatTab(ChatListTag tag) {
    ShowTab(tag);
    // A tab without a channel, such as TabPrivate, changes the list but leaves the channel for
    // typing as it was.
    if (const std::string_view channel = kChatTabs[IndexOf(tag)].channel; !channel.empty()) m_chooseChannel(channel);
}

// --- Its place -------------------------------------------------------------------------------------------------------

Rect ChatHistory::GetMainChatPanelRect() const { return m_panel->bounds(); }

void ChatHistory::MoveTo(Vec2 place) {
    m_panel->setPosition(place);
    // While the panel is folded away the button has its own place at the screen's edge, which a
    // move must not disturb.
    if (m_panel->isVisible()) m_collapseMenu->setPosition(place);
}

float ChatHistory::KeptInside(float y) const {
    const Rect safe = MainChatSafeRect(&m_holder);
    // The inner max keeps the upper limit from falling below the lower one, which std::clamp does
    // not allow. A panel of height 215 in a safe area from 0 to 200 ends up at 0.
    return std::clamp(y, safe.bottom(), std::max(safe.bottom(), safe.top() - m_panel->contentSize().height));
}

/// The stick lies above the panel, and would keep it. The panel slides along its area: down on the right, or else across the top.
Vec2 ChatHistory::KeptOffTheStick(Vec2 place) const {
    const Rect stick = HRocker::FreeGrabArea();
    const Vec2 corner = m_holder.toLocal({stick.right(), stick.top()});
    if (place.x >= corner.x || place.y >= corner.y) return place;
    const float above = KeptInside(corner.y);
    // The side is judged by where the panel stands before this move. With the corner at (300, 250)
    // and a wish for (280, 100), a panel now at x 320 goes to (300, 100), but one at x 200 goes to
    // (200, 250). If there is no room above the stick, it goes beside it in either case.
    const bool isBeside = m_panel->position().x >= corner.x || above < corner.y;
    return isBeside ? Vec2{corner.x, place.y} : Vec2{place.x, above};
}

void ChatHistory::onMainChatMoveMoved(const Touch& touch) {
    // Counted from the start of the drag, not from the last step, so a panel held back at a limit
    // meets the finger again when that returns.
    const Vec2 place = m_dragStart + touch.point - touch.start;
    MoveTo(KeptOffTheStick({place.x, KeptInside(place.y)}));
}

void ChatHistory::closeListChatMain() {
    const bool folds = m_panel->isVisible();
    m_panel->setVisible(!folds);
    m_collapse->setNormal(MakeChatCollapseIcon(folds));
    // Folded, the button sits at its menu's origin, so that the menu's position alone places it.
    m_collapse->setPosition(folds ? Vec2{} : m_collapseAt);
    // The panel is visible again by now, which MoveTo needs in order to bring the menu back to its
    // corner.
    if (!folds) return MoveTo(m_panel->position());

    constexpr float kMargin = 2, kShareOfHeight = 0.78f;
    const Rect safe = MainChatSafeRect(&m_holder);
    const float height = m_collapse->contentSize().height;
    // Centres the button at 78% of the safe height: from 0 to 400 with a button 36 high, y is 312
    // - 18 = 294. The upper limit is applied last and wins if the area is too low for both.
    const float y = std::max(safe.bottom() + kShareOfHeight * safe.size.height - height / 2, safe.bottom() + kMargin);
    m_collapseMenu->setPosition(safe.left() + kMargin, std::min(y, safe.top() - height - kMargin));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void ChatHistory::onMainChatResizeClicked() {
    constexpr int kResizeMenuTag = 735902;
    constexpr float kResizeStep = 25;
    m_enlarged = !m_enlarged;
    const float extra = m_enlarged ? kResizeStep : 0;
    const Size size{m_home.size.width, m_home.size.height + extra};
    m_panel->setContentSize(size);
    m_background->setContentSize(size);
    for (ListView* const list : m_lists) list->setContentSize({list->contentSize().width, m_listHeight + extra});
    if (Node* const menu = m_panel->child(kResizeMenuTag)) {
        menu->setPosition(menu->position().x, size.height - 10);
        if (auto* const button = dynamic_cast<MenuItem*>(menu->children().empty() ? nullptr : menu->children()[0]))
            button->setNormal(MakeChatResizeIcon(m_enlarged));
    }
    MoveTo({m_panel->position().x, m_enlarged ? KeptInside(m_panel->position().y) : m_home.bottom()});
}
