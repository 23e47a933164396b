/*
 * Picks the picture, its size and the colours with which a chat row begins, from the row's kind
 * and the list it goes into. One table gives its channels two looks, one for the history and one
 * for the chat window; it is searched by page for a list of one channel and by kind for a mixed
 * list. Whispers, nearby lines and system lines are settled outside that table. The last functions
 * recognise system headings among names and swap them for the client's own text.
 */
#include "ui/chat/ChatHeads.h"

#include "base/text/CoreStrings.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "scene/text/TextRoutines.h"

#include <algorithm>

using engine::Color;
using Kind = ChatLineKind;
using Page = ChatWindowPage;

namespace {

constexpr bool kFitted = ChatLook::kFitted, kOwnSize = ChatLook::kOwnSize;
constexpr Color kWhite{255, 255, 255}, kRed{255, 0, 0}, kYellow{255, 255, 0};

constexpr std::string_view kTabSystem = "\\ui\\spr\\main_chat\\GM_Image.spr",
                           kTabWhisper = "\\ui\\spr\\main_chat\\Friend_Image.spr",
                           kPageSystem = "\\update10\\spr\\ui3\\chat\\system.spr",
                           kPageWhisper = "\\ui\\chat\\private.spr";

struct ChannelLooks {
    Kind kind;
    Page page;               ///< on which every row looks so
    std::string_view title;  ///< while this channel is chosen, nearby lines borrow its picture
    ChatLook inTab, inPage;
};

// clang-format off
constexpr ChannelLooks kChannels[] = {
    {Kind::World,   Page::World,   "",        {"\\ui\\spr\\main_chat\\World_Image.spr",   kFitted, {146, 255, 143}}, {"\\ui\\chat\\world.spr",   kFitted, {146, 255, 143}}},
    {Kind::City,    Page::City,    "",        {"\\ui\\spr\\main_chat\\City_Image.spr",    kFitted, {169, 255, 224}}, {"\\ui\\chat\\city.spr",    kFitted, {169, 255, 224}}},
    {Kind::Tong,    Page::Tong,    "CH_TONG", {"\\ui\\spr\\main_chat\\Tong_Image.spr",    kFitted, {255, 245, 66}},  {"\\ui\\chat\\tong.spr",    kFitted, {255, 244, 0}}},
    {Kind::Team,    Page::Team,    "CH_TEAM", {"\\ui\\spr\\main_chat\\Team_Image.spr",    kFitted, {64, 190, 255}},  {"\\ui\\chat\\team.spr",    kFitted, {64, 190, 255}}},
    {Kind::Faction, Page::Faction, "",        {"\\ui\\spr\\main_chat\\Faction_Image.spr", kFitted, {225, 210, 165}}, {"\\ui\\chat\\faction.spr", kFitted, {255, 244, 0}}},
};
constexpr ChannelLooks kNearby  {Kind::Nearby,  Page::Near,    "CH_NEARBY", {"\\ui\\spr\\main_chat\\Near_Image.spr", kFitted, kWhite}, {"\\ui\\chat\\nearby.spr", kFitted, kWhite}};
constexpr ChannelLooks kWhispers{Kind::Private, Page::Private, "CH_JABBER", {kTabWhisper,                            kFitted, kWhite}, {kPageWhisper,             kFitted, kWhite}};
// clang-format on

template <class Value>
const ChannelLooks* ChannelWith(Value ChannelLooks::*field, const Value& value) {
    // The first row that matches wins; no match becomes null, on which the callers build their
    // fallbacks.
    const auto* const found = std::ranges::find(kChannels, value, field);
    return found == std::end(kChannels) ? nullptr : found;
}

// The text stays white whatever picture is borrowed. With CH_TEAM chosen, a nearby line shows the
// team's picture; with CH_WORLD, which no row has as its title, it keeps the nearby one.
ChatLook NearbyLook(ChatLook ChannelLooks::*set) {
    const std::string_view title = g_GameWorld ? std::string_view(g_GameWorld->chat().channelTitle()) : "";
    // An empty title must not reach the search: World, City and Faction have empty titles too, so
    // World would be found.
    const ChannelLooks* chosen = title.empty() ? nullptr : ChannelWith(&ChannelLooks::title, title);
    if (!chosen) chosen = title == kWhispers.title ? &kWhispers : &kNearby;
    return {(chosen->*set).picture, kFitted, kWhite};
}

// Rows of several channels meet in these two lists, so the row's kind decides its look; elsewhere,
// whispers aside, the page does.
bool MixesChannels(Page list) { return list == Page::All || list == Page::Notify; }

// Whispers colour the name like the text; the other looks leave the name's colour at its default.
ChatLook WhisperLook(std::string_view picture, bool fitted, Color color) { return {picture, fitted, color, color}; }

}  // namespace

// --- Looks -----------------------------------------------------------------------------------------------------------

ChatLook SystemLineLook(bool isSystemHead) { return {kTabSystem, kOwnSize, isSystemHead ? kRed : kYellow}; }

ChatLook TabLook(Page list, Kind kind, bool own) {
    constexpr Color kSent{255, 190, 70}, kReceived{255, 226, 168};
    // The private list is settled first because the table has no row for it. Only a Whisper that
    // is not the player's own takes the received colour; OwnWhisper and other kinds count as sent.
    if (list == Page::Private)
        return WhisperLook(kTabWhisper, kOwnSize, own || kind != Kind::Whisper ? kSent : kReceived);
    if (!MixesChannels(list)) {
        const auto* const channel = ChannelWith(&ChannelLooks::page, list);
        return channel ? channel->inTab : ChatLook{kTabSystem, kOwnSize, kWhite};
    }
    if (const auto* const channel = ChannelWith(&ChannelLooks::kind, kind)) return channel->inTab;
    if (kind == Kind::Nearby) return NearbyLook(&ChannelLooks::inTab);
    if (kind == Kind::Private) return WhisperLook(kTabWhisper, kFitted, own ? kSent : kReceived);
    // Kinds without a look of their own end here, such as Gazette and the unnamed notices: red,
    // with yellow kept for GM.
    return {kTabSystem, kOwnSize, kind == Kind::GM ? kYellow : kRed};
}

ChatLook PageLook(Page list, Kind kind) {
    constexpr Color kSent{255, 127, 0}, kReceived{255, 0, 255};
    if (list == Page::Private) return WhisperLook(kPageWhisper, kOwnSize, kind != Kind::Whisper ? kSent : kReceived);
    if (!MixesChannels(list)) {
        const auto* const channel = ChannelWith(&ChannelLooks::page, list);
        return channel ? channel->inPage : ChatLook{kPageSystem, kOwnSize, kWhite};
    }
    // In a mixed list Tong's picture keeps its own size, although the table has it fitted for
    // Tong's own page.
    if (const auto* const channel = ChannelWith(&ChannelLooks::kind, kind))
        return {channel->inPage.picture, kind == Kind::Tong ? kOwnSize : kFitted, channel->inPage.text};
    if (kind == Kind::Nearby) return NearbyLook(&ChannelLooks::inPage);
    return {kPageSystem, kOwnSize, kind == Kind::GM || kind == Kind::Private ? kYellow : kRed};
}

ChatLook ChatListLook(Kind kind, bool own, bool isSystemHead) {
    // Takes whatever lies outside 0 to 12, such as System at -1, before the kinds are told apart.
    if (kind < Kind::Whisper || kind > Kind::Private) return {kPageSystem, kOwnSize, isSystemHead ? kRed : kYellow};
    // Only the colour comes from the private page: 255, 127, 0 for an own line and 255, 0, 255 for
    // a received one. The picture is fitted here, while on that page it is not.
    if (kind == Kind::Private)
        return WhisperLook(kPageWhisper, kFitted, PageLook(Page::Private, own ? Kind::OwnWhisper : Kind::Whisper).text);
    // GM has to be caught before the shared path below, where PageLook would make it yellow.
    if (kind == Kind::GM) return {kPageSystem, kOwnSize, kRed};
    ChatLook look = PageLook(Page::All, kind);
    // Only the picture changes: the line keeps Tong's colour and the picture's own size.
    if (kind == Kind::Tong && isSystemHead) look.picture = kPageSystem;
    return look;
}

// --- Names -----------------------------------------------------------------------------------------------------------

/// Empty for any other name.
static std::string_view SystemHeadKey(std::string_view head) {
    // The first key that matches wins, so the order of kSystemHeadKeys matters for a head that
    // could match two.
    for (const std::string_view key : kSystemHeadKeys)
        if (head.find(key) != head.npos || ContainsUiTextKey(head, key)) return key;
    return {};
}

bool IsChatSystemHead(std::string_view head) { return !SystemHeadKey(head).empty(); }

std::string ChatHeadText(std::string_view head) {
    // The heading's text replaces the whole head, so whatever stood around the key is dropped.
    const std::string_view key = SystemHeadKey(head);
    return key.empty() ? std::string(head) : strCoreInfo[key];
}
