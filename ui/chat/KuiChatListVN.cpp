/*
 * Builds the panel with its list, turns incoming lines into rows and passes each line on to the
 * history. Channel messages first get a kind, a head and a partner in NewChannelMessageArrival and
 * then take the same way through addmsg as other lines. _removeDelegate only moves the panel and
 * switches its input, so lines are still added while it is out of sight.
 */
#include "ui/chat/KuiChatListVN.h"

#include "base/text/CoreStrings.h"
#include "base/text/EncodedText.h"
#include "engine/app/App.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/chat/ChannelLine.h"
#include "ui/chat/ChatRow.h"
#include "ui/chat/ChatText.h"
#include "ui/chat/IncomingChat.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"

using namespace engine;

static constexpr ChatRowStyle kRows{.mostRows = 1000,
                                    .indent = 0,
                                    .leastHeight = 24,
                                    .highlights = false,
                                    .coloursLink = true,
                                    .emoticons = Emoticon::Motion::Still};

// --- The panel -------------------------------------------------------------------------------------------------------

KuiChatListVN* KuiChatListVN::create(Size size) { return make<KuiChatListVN>(size); }

bool KuiChatListVN::init(Size size) {
    m_size = size;
    m_panel = SprPicture("\\ui\\chatlist\\chatlistbox.spr");
    // A plain node stands in for a picture that can't be had, as the list needs a parent and
    // _removeDelegate uses the panel without a test.
    if (!m_panel) m_panel = Node::create();
    const Rect& visible = screen().visible;
    m_panel->setPosition(visible.center().x - 10, visible.bottom() + m_panel->contentSize().height / 2 + 40);
    add(m_panel, 0, "chat list");

    m_list = ListView::create({size.width, size.height - 1});
    m_list->setPosition(2, 3);
    m_panel->add(m_list);
    AddWelcome();
    return true;
}

void KuiChatListVN::AddWelcome() {
    auto* const text = ChatText::create(0);
    text->AppendRichTextRuns(strCoreInfo["Chat_Welcome_InGame"], TextColor::kGreen, {.size = 12});
    text->setPosition(m_size.width / 2 - 70, 0);
    auto* const row = Node::create();
    // The row takes over the size of the finished text, so the text has to be filled before this.
    row->setContentSize(text->contentSize());
    row->add(text, 1, "chat text");
    m_list->append(row);
}

void KuiChatListVN::_removeDelegate(bool shown) {
    const float middle = screen().visible.size.width / 2;
    // Out of sight, the panel lies two list heights below zero: a list 100 high puts it at -200.
    // Touch and bounce are switched along with the place.
    m_panel->setPosition(shown ? Vec2{middle - 10, m_panel->contentSize().height / 2 + 36}
                               : Vec2{middle, -2 * m_size.height});
    m_list->setTouch(shown);
    m_list->setBounce(shown);
}

// --- Lines -----------------------------------------------------------------------------------------------------------

/// A guild greets its members with a word that the client replaces, with all that follows it.
static std::string WithWelcome(std::string_view text) {
    std::string greeting = ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText(text));
    // Everything from the word on is cut, while what stands before it is kept: "Hi SendWelcomeMsg
    // abc" becomes "Hi " and the client's greeting. A text without the word comes back in its
    // canonical form only.
    if (const size_t word = greeting.find("SendWelcomeMsg"); word != greeting.npos)
        greeting.replace(word, greeting.npos, strCoreInfo["K_MESSAGE_SYSTEM_SEND_WELCOME"]);
    return greeting;
}

void KuiChatListVN::addmsg(const ChatListLine& line) {
    // The line goes through addmsg once more under the looked-up head. Its kind, partner and own
    // flag fall back to their defaults, so those of the incoming line are dropped.
    if (line.head == kAnnouncer) return addmsg({.head = strCoreInfo[kAnnouncementKey], .text = line.text});
    const auto kind = ChatLineKind(line.kind);
    // A line with a partner doesn't count as a system line, whatever its head says. Only guild
    // lines that pass this test have the greeting replaced, so a member who types the word doesn't
    // set it off.
    const bool isSystem = line.partner.empty() && IsChatSystemHead(line.head);
    const LinkedText body =
        isSystem && kind == ChatLineKind::Tong ? ReadChatBody(WithWelcome(line.text)) : ReadChatBody(line.text);
    ChatRow{ChatListLook(kind, line.own, isSystem), line.head, body, line.partner}.AddTo(*m_list, kRows);
    // The history gets the text as ReadChatBody left it, with the greeting already put in, and not
    // the raw line.
    IncomingChat::addmsgmain({line.head, body.text, line.kind, line.own, line.partner}, int(m_size.width));
}

void KuiChatListVN::NewChannelMessageArrival(uint32_t id, const ChannelSpeaker& speaker, std::string_view text) {
    if (!g_GameWorld) return;
    const ChatPadWindow& pad = g_GameWorld->chat().pad();
    // The id leads to an index and that to a resource. A channel without a resource ends here,
    // before any row is made.
    const ChannelResource resource = pad.GetChannelResourceIndex(pad.GetChannelIndex(id));
    if (resource == ChannelResource::None) return;
    // A notice goes on without a partner, which lets addmsg treat it as a system line if its head
    // is one.
    if (const auto kind = NoticeKind(speaker, "G_MESSAGE_SYSTEM_ADVICE_HEAD"))
        return addmsg({.head = ChatHeadText(speaker.name), .text = text, .kind = int(*kind)});
    const auto [kind, head, key] = ChannelLine::Of(resource, speaker);
    addmsg({.head = head, .text = text, .kind = int(kind), .partner = key});
}
