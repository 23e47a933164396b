/*
 * Reads the body of a chat line once and makes from it a row for each list that shows the line,
 * with a look chosen for that list. Lines reach the history through addmsgmain and addchatmsgmain,
 * and the chat window through NewChannelMessageArrival and ShowPrivateMessage. The rows of a
 * channel line are built by PageRows, which also copies them to the history's first tab. The
 * history hangs on g_GameWorld, so its lists are touched only after a test for null.
 */
#include "ui/chat/IncomingChat.h"

#include "core/ports/GameWorldPort.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "scene/text/TextRoutines.h"
#include "ui/chat/ChannelLine.h"
#include "ui/chat/ChatRow.h"
#include "ui/chat/Kuiplayerfun.h"

using engine::ListView;
using Kind = ChatLineKind;
using Page = ChatWindowPage;
using enum Emoticon::Motion;

namespace IncomingChat {

// clang-format off
//                                           most  indent  height  highlights  colours link  emoticons
static constexpr ChatRowStyle kSystemRows   {1000, 2,      24,     true,       false,        Still};
static constexpr ChatRowStyle kTabRows      {1000, 2,      24,     true,       true,         Animated};
static constexpr ChatRowStyle kChannelRows  {1000, 0,      0,      false,      true,         Animated};  // in the history
// A page of the window gets a limit of 50 rows, where the lists of the history get 1000.
static constexpr ChatRowStyle kPageRows     {50,   0,      0,      false,      true,         Animated};
// clang-format on

static ListView& HistoryList(ChatListTag tag) { return g_GameWorld->chat().history().list(tag); }

void LinuxChannelMessageArrival(uint32_t id, const ChatLine& line) {
    constexpr uint32_t kServersNearby = 1;
    if (!g_GameWorld) return;
    // Only the id 1 is exchanged, and only while the scene has a chat window. The line is dropped
    // when the index found for the nearby channel leads to no id; any other id goes on as it came.
    if (Kuiplayerfun* const pad = Kuiplayerfun::OfScene(); pad && id == kServersNearby) {
        id = pad->GetChannelID(pad->channels().GetChannelIndex(ChannelResource::Nearby));
        if (id == kNoChannelId) return;
    }
    g_GameWorld->chat().ChannelMessageArrival(id, line);
}

// --- The history -----------------------------------------------------------------------------------------------------

void addmsgmain(const ChatListLine& line, int width) {
    // Kinds from zero up are turned away, though KuiChatListVN hands over every line it shows.
    // Channel lines come into this tab through AddToHistory, so letting them pass here would show
    // them twice.
    if (!g_GameWorld || line.kind >= 0) return;
    ChatRow{SystemLineLook(IsChatSystemHead(line.head)), line.head, ReadChatBody(line.text), line.partner}.AddTo(
        HistoryList(ChatListTag::All), kSystemRows, float(width));
}

static ChatListTag TabOf(Kind kind) {
    switch (kind) {
        case Kind::Tong: return ChatListTag::Tong;
        case Kind::Team: return ChatListTag::Team;
        case Kind::Private: return ChatListTag::Private;
        default: return ChatListTag::Other;
    }
}

void addchatmsgmain(const ChatListLine& line, ListView& list) {
    const LinkedText body = ReadChatBody(line.text);
    // The look depends on the tag of the tab, so it is worked out anew for each of the two lists,
    // while the body is shared.
    const auto addTo = [&](ListView& tab) {
        const ChatLook look = TabLook(Page(tab.tag()), Kind(line.kind), line.own);
        ChatRow{look, line.head, body, line.partner}.AddTo(tab, kTabRows);
    };
    addTo(list);
    if (!g_GameWorld) return;
    // The second list is the counterpart of the first. A team line given to the first tab also
    // goes to the team tab; given to any other tab, it also goes to the first one. The lists are
    // compared by address, so `list` has to be the history's own object and not a copy.
    addTo(HistoryList(&list == &HistoryList(ChatListTag::All) ? TabOf(Kind(line.kind)) : ChatListTag::All));
}

// --- The chat window -------------------------------------------------------------------------------------------------

namespace {

/// Makes the rows of one line.
struct PageRows {
    Kuiplayerfun& pad;
    LinkedText body;

    void addchatmsg(Page page, Kind kind, std::string_view head, const std::string& key = {}) const {
        ListView* const list = pad.pages().list(page);
        // A page that has no list is passed over, and the other rows of the line are still made.
        if (!list) return;
        ChatRow row{PageLook(page, kind), head, body, key};
        if (!key.empty())
            row.longPress = [&pad = pad, key](engine::Vec2 point) { return pad.openChatContactActions(key, point); };
        row.AddTo(*list, kPageRows);
    }

    void AddToHistory(Kind kind, std::string_view head, std::string_view key = {}) const {
        // The history has no pages, so the row borrows the look of the window's page for all
        // lines.
        if (g_GameWorld)
            ChatRow{PageLook(Page::All, kind), head, body, key}.AddTo(HistoryList(ChatListTag::All), kChannelRows);
    }
};

std::optional<Page> PageOf(Kind kind) {
    switch (kind) {
        case Kind::Nearby: return Page::Near;
        case Kind::Team: return Page::Team;
        case Kind::World: return Page::World;
        case Kind::Faction: return Page::Faction;
        case Kind::Tong: return Page::Tong;
        case Kind::City: return Page::City;
        default: return {};
    }
}

}  // namespace

void NewChannelMessageArrival(Kuiplayerfun& pad, ChannelResource resource, const ChannelSpeaker& speaker,
                              std::string_view text) {
    constexpr std::string_view kNoticeKey = "CHAT_CHANNEL_NOTIFY";
    const PageRows rows{pad, ReadChatBody(text)};
    // A notice ends here: it gets a row on the page for all lines, one without a head on the
    // notice page, and one in the history. None carries a key.
    if (const auto kind = NoticeKind(speaker, kNoticeKey)) {
        const std::string head = ChatHeadText(speaker.name);
        rows.addchatmsg(Page::All, *kind, head);
        rows.addchatmsg(Page::Notify, Kind::System, "");
        return rows.AddToHistory(*kind, head);
    }

    const auto [kind, head, key] = ChannelLine::Of(resource, speaker);
    rows.addchatmsg(Page::All, kind, head, key);
    // Kinds that PageOf doesn't know, such as GM, get no page of their own besides the one for all
    // lines.
    if (const auto page = PageOf(kind)) rows.addchatmsg(*page, kind, head, key);
    rows.AddToHistory(kind, head, key);
    if (kind != Kind::GM || !speaker.isServer) return;

    // The text of a key may end in a colon, which only the head has.
    for (const std::string_view noticeKey : {kNoticeKey, kBattleNoticeKeys[0], kBattleNoticeKeys[1]}) {
        // What the server says as GM is shown again on the notice page and in the history if its
        // head contains the text of one of these keys. Kind::Private only picks the look here; the
        // row doesn't go to the private page.
        if (!ContainsUiTextKey(head, noticeKey)) continue;
        rows.addchatmsg(Page::Notify, Kind::Private, head);
        rows.AddToHistory(Kind::Private, head);
    }
}

void ShowPrivateMessage(Kuiplayerfun& pad, const ChatListLine& line) {
    // The partner becomes the key, so a long press opens the actions for that player, whichever
    // side wrote the line. An empty partner leaves the row without them.
    PageRows{pad, ReadChatBody(line.text)}.addchatmsg(Page::Private, line.own ? Kind::OwnWhisper : Kind::Whisper,
                                                      line.head, std::string(line.partner));
}

}  // namespace IncomingChat
