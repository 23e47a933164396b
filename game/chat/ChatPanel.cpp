/*
 * Joins the chat bar, the history and the two chat windows, and keeps the channel that a typed
 * line goes to. AddBar has to run before Open, because choosing the first channel already updates
 * the bar. A channel is held as an index together with its title; the index can be negative or out
 * of date, so ChannelOfPlainLine checks it before use. Typed text goes to the bar, or to the chat
 * window as well or instead while that is open.
 */
#include "game/chat/ChatPanel.h"

#include "base/text/CoreStrings.h"
#include "base/text/CutUtf8.h"
#include "base/text/Translate.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatHistory.h"
#include "game/hud/ExpBar.h"
#include "game/hud/Hud.h"
#include "game/windows/WindowRegistry.h"

using engine::Node;

static constexpr auto kPad = WorldWindowTag::PlayerFunctions;

ChatPanel::ChatPanel(KgameWorldVN& scene) : m_scene(scene) {}

ChatPanel::~ChatPanel() = default;

// --- Set-up ----------------------------------------------------------------------------------------------------------

void ChatPanel::AddBar() {
    m_bar = std::make_unique<ChatBar>(*this, m_scene.hud().chatHolder());
    m_scene.hud().expBar().AddTo(m_bar->node());
    AddList({310, 105});
    if (m_list) m_list->setVisible(false);
}

void ChatPanel::Open() {
    // The history first: whatever the chat window has to say on being made finds its list.
    m_history = std::make_unique<ChatHistory>(m_scene.hud().chatHolder(),
                                              [this](std::string_view title) { setchatCurChannel(title); });
    // Makes the chat window without showing it. This comes before the first channel is chosen,
    // since setchatCurChannel may ask that window to activate it.
    ShowPad(false);
    setchatCurChannel("CH_NEARBY");
}

void ChatPanel::AddList(engine::Size size) {
    constexpr int kZ = 5, kTag = 7;
    m_list = g_ChatWindows.list(size);
    m_scene.hud().chatHolder().add(m_list, kZ, kTag);
}

// --- The two windows -------------------------------------------------------------------------------------------------

ChatPadWindow& ChatPanel::pad() const { return m_scene.windows().Get<ChatPadWindow>(); }

ChatListWindow& ChatPanel::list() const {
    // Stands in when the list is gone or is of another type, so that callers can use the reference
    // without a check. It is one object shared by all such calls.
    static ChatListWindow nobody;
    auto* const list = dynamic_cast<ChatListWindow*>(m_list.get());
    return list ? *list : nobody;
}

void ChatPanel::ShowPad(bool shown) {
    WindowRegistry& windows = m_scene.windows();
    if (!windows.Find(kPad)) {
        // If the window cannot be made, nothing below may run, as it all relies on finding it. The
        // channels are queried just once here, when the window is new.
        if (!windows.Open(kPad, g_ChatWindows.pad)) return;
        pad().QueryAllChannel();
    }
    pad()._removeDelegate(shown);
    windows.Find(kPad)->setVisible(shown);
    // A hidden window stays registered and is found again next time; the open mark is what tells
    // the text functions below whether to use it.
    windows.SetOpen(kPad, shown);
}

void ChatPanel::hidechatCallback() {
    if (__ui_model == 1) return;
    PlayClick();
    // A list that no longer exists is made anew, and this click does not toggle it.
    if (!m_list) return AddList({284, 50});
    m_list->setVisible(!m_list->isVisible());
    setchatDelegate(m_list->isVisible());
}

void ChatPanel::setchatDelegate(bool on) { list()._removeDelegate(on); }

void ChatPanel::ShowNotice(std::string_view headKey, std::string_view text) {
    list().addmsg({.head = strCoreInfo[headKey], .text = text});
}

// --- The channel of a typed line -------------------------------------------------------------------------------------

void ChatPanel::QueryAllChannel() { g_pChat->QueryAllChannel(); }

void ChatPanel::setchatCurChannel(std::string_view title) {
    m_channel = g_pChat->GetChannelIndex(title);
    // An unknown channel is activated on demand. If the index is still negative afterwards, the
    // title is kept and shown all the same.
    if (m_channel < 0) m_channel = pad().EnsureActivateChannel(title);
    m_channelTitle = title;
    m_bar->ShowChannel(m_channelTitle);
}

int ChatPanel::FirstChannelOf(SelfChannel type) const {
    const ChatPadWindow& channels = pad();
    for (int index = 0; index < channels.GetChannelCount(); index++)
        if (channels.IsChannelType(index, type)) return index;
    return -1;
}

int ChatPanel::ChannelOfPlainLine() const {
    const int count = pad().GetChannelCount();
    // The number of channels can have shrunk since the choice: index 7 of 5 channels falls through
    // to the first Screen channel, or to 0 if there is none.
    if (m_channel >= 0 && m_channel < count) return m_channel;
    return count > 0 ? std::max(FirstChannelOf(SelfChannel::Screen), 0) : -1;
}

// --- The typed line --------------------------------------------------------------------------------------------------

void ChatPanel::setchatInputText(std::string_view text) {
    m_bar->input().setText(text);
    if (m_scene.windows().IsOpen(kPad)) pad().setIuPitText(text);
}

bool ChatPanel::setInputMsg(std::string_view text) {
    constexpr size_t kLongest = 255;
    if (m_scene.windows().IsOpen(kPad)) return pad().setIuPitText_(text);
    engine::EditBox& input = m_bar->input();
    // A '<' in the line counts as the start of a link, and nothing is appended after it.
    if (input.text().find('<') != std::string::npos) return false;
    // The limit applies to the old and new text together, so what is too long is lost at the end,
    // and the answer is still true.
    input.setText(CutUtf8(input.text() + translate(text), kLongest));
    return true;
}
