/*
 * Runs news one after another from right to left through a clipped view. AddMessage only queues;
 * update does the rest, taking the next message when none is shown and moving the text otherwise.
 * When the queue yields nothing more, it reports the close and removes the bar.
 */
#include "ui/chat/KuiFlyDialog.h"

#include "base/common/KTimer.h"
#include "base/text/Literals.h"
#include "base/text/NameFold.h"
#include "engine/app/App.h"
#include "engine/node/Clip.h"
#include "engine/node/Layer.h"
#include "ui/chat/ChatText.h"
#include "ui/common/Captions.h"
#include "ui/common/ScriptText.h"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr Size kGround{400, 16}, kView{400, 20};
static constexpr float kStartX = 410, kEndX = 10;  // of the text's left end, and of its right
static constexpr float kSpeed = 56;                // points a second

/// Kinds of news. Others are never shown.
enum : int { kPlain = 0, kTimed = 1, kPlainToo = 3 };

KuiFlyDialog* KuiFlyDialog::create(const KNewsMessage& message, NewsBar bar, OnClose onClose) {
    return make<KuiFlyDialog>(message, bar, std::move(onClose));
}

bool KuiFlyDialog::init(const KNewsMessage& message, NewsBar bar, OnClose onClose) {
    m_onClose = std::move(onClose);
    m_color = bar == NewsBar::B ? TextColor::kGreen : TextColor::kYellow;

    const Rect& visible = screen().visible;
    auto* const ground = ColorLayer::create({0, 0, 0, 100}, kGround);
    ground->setPosition((visible.right() - kGround.width) / 2, visible.top() - (bar == NewsBar::B ? 85 : 64));
    add(ground, -5, "news");
    auto* const view = Clip::create(kView);
    view->setPosition(0.5f, 0.5f);
    ground->add(view);
    view->add(m_text = ChatText::create(0));

    AddMessage(message);
    setUpdating(true);
    return true;
}

// --- The queue -------------------------------------------------------------------------------------------------------

void KuiFlyDialog::AddMessage(const KNewsMessage& message, uint32_t showTime, uint32_t since) {
    // The newest goes to the front, yet it waits until the text now running has passed.
    m_waiting.push_front({message, showTime, since});
}

bool KuiFlyDialog::PickAMessage() {
    while (!m_waiting.empty()) {
        KXinNewsMessageNode next = std::move(m_waiting.front());
        m_waiting.pop_front();
        const int kind = next.message.kind;
        // Dropped messages are already out of the queue, so the loop ends. A timed one with since
        // 5000 and showTime 3000 can still start at 7999 but not at 8000. The time is tested only
        // here, so a run once begun is finished.
        if (kind == kTimed ? IR_GetCurrentTime() - next.since >= next.showTime : kind != kPlain && kind != kPlainToo)
            continue;
        Show(next.message.text);
        m_shown = std::move(next);
        return true;
    }
    return false;
}

void KuiFlyDialog::update(Seconds dt) {
    if (m_shown || PickAMessage()) return onUpdatePosition(dt);
    // The callback is taken out of the member before the call, so it can't be called a second
    // time, even if it leads back here.
    if (const OnClose onClose = std::exchange(m_onClose, {})) onClose();
    remove();
}

// --- The text --------------------------------------------------------------------------------------------------------

void KuiFlyDialog::Show(const EncodedText& text) {
    constexpr float kBelowTop = 2;
    std::string markup = Tcvn3(ServerTextNormalize::StripColorTags(ScriptText(text)));
    // The bar has room for one row, so line ends become blanks.
    std::ranges::replace(markup, '\n', ' ');
    m_text->Clear();
    // Pictures may be 18 high, the view's 20 less the 2 kept free at the top.
    m_text->AppendMarkup(markup, {.color = m_color, .highestPicture = kView.height - kBelowTop});
    m_text->setPosition(kStartX, kView.height - m_text->contentSize().height - kBelowTop);
}

void KuiFlyDialog::onUpdatePosition(Seconds dt) {
    const Vec2 place = m_text->position() - Vec2{kSpeed * dt.count(), 0};
    // A text 200 wide has passed when its left end reaches -190. That is 600 points from the
    // start, or about 10.7 seconds.
    const bool hasPassed = place.x + m_text->contentSize().width <= kEndX;
    m_text->setPosition(hasPassed ? kStartX : place.x, place.y);
    if (!hasPassed) return;
    // A timed message goes to the back, so those already waiting come before its next run; other
    // kinds are let go. The reset is needed even after the move, as the optional would still count
    // as filled and update would pick nothing new.
    if (m_shown->message.kind == kTimed) m_waiting.push_back(std::move(*m_shown));
    m_shown.reset();
}
