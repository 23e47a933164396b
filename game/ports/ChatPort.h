#pragma once

#include "game/ports/Window.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class EncodedText;
struct ChatLine;
struct KNewsMessage;
namespace engine {
class ListView;
}

// Texts are TCVN3 unless they are said to be typed: those are UTF-8. A channel's `index` is its place among the activated ones,
// its `id` the server's number.

inline constexpr uint32_t kNoChannelId = UINT32_MAX;

// Bytes of a text on the wire.
inline constexpr size_t kLongestOnChannel = 149, kLongestWhisper = 254;

/// The places of the channels in their configuration.
enum class ChannelResource { None = -1, Nearby, Team, World, Faction, Tong, System, City };

/// What a channel's key may be made of.
enum class SelfChannel { Team, Faction, Tong, Screen, Messenger, GM, TongUnion };

/// A line whose turn to be sent has come.
struct QueuedChatLine {
    uint32_t channelId = kNoChannelId;
    int costKind = 0;
    std::string text;  ///< as on the wire
};

/// Servers announce under the key of a heading in place of a name.
inline constexpr std::string_view kAnnouncementKey = "K_MESSAGE_SYSTEM_ANNOUCE_HEAD";
inline constexpr std::string_view kSystemHeadKeys[] = {"G_MESSAGE_SYSTEM_ADVICE_HEAD", "MESSAGE_SYSTEM_TONGZHI_HEAD",
                                                       kAnnouncementKey};

/// Only the server itself may speak under a heading of the system's, or give notices: a player may be called like one.
struct ChannelSpeaker {
    std::string_view name;
    bool isServer;
};

/// A line for one of the lists.
struct ChatListLine {
    static constexpr int kSystem = -1, kPrivate = 12;

    std::string_view head{};  ///< who speaks
    std::string_view text{};
    int kind = kSystem;
    bool own = false;
    std::string_view partner{};  ///< UTF-8: whom a tap on the row whispers to
};

/// The chat window. It is there from the start, hidden, and carries the channels with their queues.
struct ChatPadWindow {
    static constexpr auto kTag = WorldWindowTag::PlayerFunctions;
    virtual ~ChatPadWindow() = default;

    // --- Channels; an index of -1 is none ---
    virtual void QueryAllChannel() {}  ///< asks the server for those that are not activated
    virtual int GetChannelCount() const { return 0; }
    virtual int GetChannelIndex(uint32_t /*id*/) const { return -1; }
    virtual uint32_t GetChannelID(int /*index*/) const { return kNoChannelId; }
    virtual ChannelResource GetChannelResourceIndex(int /*index*/) const { return ChannelResource::None; }
    virtual bool IsChannelType(int /*index*/, SelfChannel) const { return false; }
    virtual int EnsureActivateChannel(std::string_view /*title*/) { return -1; }  ///< its index, or it is asked for
    virtual void CheckChannel(int /*index*/, bool /*subscribe*/) {}

    // --- Their queues ---
    /// Answers the milliseconds that the line must wait; -1: the queue is full.
    virtual int PushChannelData(uint32_t /*id*/, std::string_view /*wireText*/) { return -1; }
    virtual std::optional<QueuedChatLine> GetChannelData() const { return {}; }
    virtual void PopChannelData(uint32_t /*id*/) {}

    // --- Its pages and its input ---
    virtual void NewChannelMessageArrival(uint32_t /*id*/, const ChannelSpeaker&, std::string_view /*text*/) {}
    virtual void ShowPrivateMessage(const ChatListLine&) {}
    virtual void setIuPitText(std::string_view /*typed*/) {}
    virtual bool setIuPitText_(std::string_view) { return false; }  ///< appends; false while it holds a link
    virtual void _removeDelegate(bool /*takesTouches*/) {}
};

/// The short list of all lines. It hands each on to the history of the chat panel.
struct ChatListWindow {
    virtual ~ChatListWindow() = default;

    virtual void addmsg(const ChatListLine&) {}
    virtual void NewChannelMessageArrival(uint32_t /*id*/, const ChannelSpeaker&, std::string_view /*text*/) {}
    virtual void _removeDelegate(bool /*takesTouches*/) {}
};

/// One of the two bars of scrolling news.
struct NewsWindow {
    virtual ~NewsWindow() = default;

    virtual void AddMessage(const KNewsMessage&) {}
};

enum class NewsBar { A = 1, B = 2 };

struct ChatWindows {
    Maker<OnClose> pad;        ///< a ChatPadWindow; closing only hides it
    Maker<engine::Size> list;  ///< a ChatListWindow
    /// It may remove itself, but leaves a touch on `button` alone: that one takes it away.
    Maker<engine::Node& /*button*/, std::function<void(int emoticon)>> facePicker;
    Maker<const KNewsMessage&, NewsBar, OnClose> news;  ///< a NewsWindow
};
inline ChatWindows g_ChatWindows;

/// What chat does outside its windows. By default there is no channel, and no line is a whisper.
struct ChatPort {
    virtual ~ChatPort() = default;

    // --- Channels ---
    virtual void QueryAllChannel() {}  ///< party, faction or guild may have changed, and with them the channels' keys
    virtual void NotifyChannelID(std::string_view /*key*/, uint32_t /*id*/, int /*costKind*/, int /*kind*/) {}
    /// By a title, or the name of a recent partner, whose indexes follow those of the channels. -1: neither.
    virtual int GetChannelIndex(std::string_view /*name*/) const { return -1; }
    virtual std::string ReplaceSpecialName(std::string_view name) const { return std::string(name); }  ///< its title

    // --- Sending ---
    struct Whisper {
        std::string recipient, text;  ///< typed
    };
    virtual std::optional<Whisper> ParseCommand(std::string_view /*typed*/) const { return {}; }
    virtual std::string MakeInputPrefix(std::string_view /*recipient*/) const { return {}; }
    /// As on the wire, in at most so many bytes.
    virtual std::string EncodeUtf8(std::string_view /*typed*/, size_t /*limit*/) const { return {}; }
    virtual void OnSendChannelMessage(uint32_t /*id*/, std::string_view /*wireText*/) {}  ///< into the queue
    virtual void OnDirectSendChannelMessage(const QueuedChatLine&) {}
    virtual void OnSendSomeoneMessage(std::string_view /*typedRecipient*/, std::string_view /*wireText*/) {}
    virtual int AddRecentPlayer(std::string_view /*typedName*/) { return -1; }  ///< its index

    // --- Arriving ---
    /// A line whose channel may be the server's number for the nearby one: it goes on to `ChatPanel::ChannelMessageArrival`.
    virtual void LinuxChannelMessageArrival(uint32_t /*id*/, const ChatLine&) {}
    virtual void addmsgmain(const ChatListLine&, int /*width*/) {}  ///< a row in the history's first tab
    virtual void addchatmsgmain(const ChatListLine&, engine::ListView&) {}

    // --- Speech bubbles, at a point of a character's overhead node ---
    virtual engine::Node* CreateBubble(const EncodedText&, std::string_view /*name*/, engine::Vec2) { return nullptr; }
    virtual void ShowBubble(engine::Node& /*bubble*/, const EncodedText&, std::string_view /*name*/, engine::Vec2) {}
};
inline ChatPort g_NoChat;
inline ChatPort* g_pChat = &g_NoChat;  ///< never null
