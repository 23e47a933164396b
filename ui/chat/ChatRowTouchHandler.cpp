/*
 * Decides what a touch on a chat row does. The handler lives in the row's touch callback and
 * carries the start time and the has-left flag from Began to Ended; nothing happens before the
 * finger is lifted.
 */
#include "ui/chat/ChatRowTouchHandler.h"

#include "engine/app/Clock.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "ui/chat/ChatText.h"
#include "ui/common/ZqChatWhisper.h"

using namespace engine;

namespace {

class ChatRowTouchHandler {
public:
    ChatRowTouchHandler(const ChatText& text, ChatRowActions actions) : m_text(&text), m_actions(std::move(actions)) {}

    void operator()(Widget& row, TouchPhase phase, const Touch& touch) {
        if (phase == TouchPhase::Began) {
            m_hasLeft = false;
            m_began = engine::clock().steady();
        }
        // Once set, the flag stays until the next Began, so a finger that slides off and comes
        // back no longer counts as a tap.
        if (phase == TouchPhase::Moved && !row.isPressed()) m_hasLeft = true;
        // The clip test ignores a release on a part of the row that the list has scrolled out of
        // view.
        if (phase == TouchPhase::Ended && !m_hasLeft && row.insideClips(touch.point)) Act(row, touch.point);
    }

private:
    void Act(Widget& row, Vec2 point) const {
        constexpr std::chrono::milliseconds kLongPress{500};
        // The item goes first however long the press was. Otherwise a release after 500 ms or more
        // tries the long press, and a false answer falls through to the whisper.
        if (m_actions.item && m_text->HasItemAt(point)) return menuTtsCallback();
        const bool isLong = engine::clock().steady() - m_began >= kLongPress;
        if (isLong && m_actions.longPress && m_actions.longPress(point)) return;
        if (!m_actions.key.empty()) menuNameCallback(row);
    }

    void menuTtsCallback() const {
        PlayClick();
        m_actions.item->OpenTooltip();
    }

    void menuNameCallback(const Widget& row) const {
        // Clears the siblings' highlights in the same pass, so one row at most is lit; rows made
        // without a highlight are skipped.
        for (Node* const other : row.parent()->children())
            if (Node* const highlight = other->child(ChatRowHighlightTag)) highlight->setVisible(other == &row);
        if (g_GameWorld) g_GameWorld->chat().setchatInputText(ZqChatWhisper::MakeInputPrefix(m_actions.key));
    }

    // Not owned: the text has to live as long as the row, which holds it as a child.
    const ChatText* m_text;
    ChatRowActions m_actions;
    bool m_hasLeft = false;  ///< the finger, the row
    Clock::Steady m_began;
};

}  // namespace

void bindMainChatRow(Widget& row, const ChatText& text, ChatRowActions actions) {
    row.setTouch(true);
    row.onTouch(ChatRowTouchHandler(text, std::move(actions)));
}
