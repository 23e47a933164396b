#pragma once

#include "engine/node/Types.h"

#include <string>
#include <string_view>

// How a row begins: with a picture that tells its channel, and the name of who speaks.

/// The values between those with a name are notices of several sorts; all below 0 are the client's own.
enum class ChatLineKind {
    System = -1,
    Whisper = 0,
    OwnWhisper = 1,
    World = 4,
    City,
    Tong,
    Team,
    Faction,
    GM,
    Nearby,
    Gazette,
    Private
};

/// The tags of the chat window's pages, which the lists of the history share.
enum class ChatWindowPage { All = 1, Near, World, City, Team, Private, Tong, Faction, Notify };

struct ChatLook {
    static constexpr bool kFitted = true, kOwnSize = false;

    std::string_view picture;
    bool fitted = kOwnSize;  ///< to 25 x 25
    engine::Color text;
    engine::Color name{};
};

ChatLook SystemLineLook(bool isSystemHead);                        ///< in the history
ChatLook TabLook(ChatWindowPage list, ChatLineKind, bool own);     ///< of a whisper in the history
ChatLook PageLook(ChatWindowPage list, ChatLineKind);              ///< of a row that the chat window makes
ChatLook ChatListLook(ChatLineKind, bool own, bool isSystemHead);  ///< in the chat list

// Of names that the client or the server itself gives, never of a player's.
bool IsChatSystemHead(std::string_view head);     ///< it holds the key of one of the system's headings, or its text
std::string ChatHeadText(std::string_view head);  ///< that heading alone, else the name

inline constexpr std::string_view kAnnouncer = "K_MESSAGE_SYSTEM_ANNOUCE_HEAD :";  ///< the key as some servers write it
