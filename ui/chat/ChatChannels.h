#pragma once

#include "game/ports/ChatPort.h"
#include "ui/chat/ChatSendQueue.h"

#include <vector>

class KIniFile;

/// In the server's numbers.
enum class ChatChannelKind : uint8_t {
    NotSet = 0,
    Nearby = 1,
    World = 2,
    City = 4,
    Team = 5,
    Tong = 6,
    TongUnion = 7,
    Faction = 8,
    ChatRoom = 10,
};

/// A channel as the configuration has it.
struct ChatChannelResource {
    std::string title;                    ///< "CH_WORLD"
    std::vector<std::string> shortNames;  ///< UTF-8, as they are typed in "&name: text"
    std::string formatName;               ///< the pattern of its key; empty: it is never asked for
    bool neverClose = false;
    std::chrono::milliseconds interval{};
    size_t queueCapacity = 1;
};

/// A channel to which the server has given an id.
struct KChannelActivateInfo {
    uint32_t id;
    int costKind;
    ChatChannelKind kind;
    int resource;
    ChatSendQueue queue;
    bool subscribed = true;
};

/// The configured channels, and those of them that the server has activated. An index is a place among the activated ones; -1
/// is none.
class ChatChannels {
public:
    // --- The configuration ---
    void Load(const KIniFile&);
    const std::vector<ChatChannelResource>& resources() const { return m_resources; }
    int FindChannelResourceIndex(std::string_view title) const;
    std::string ReplaceChannelName(std::string_view name) const;  ///< the title for a short name; any other as it is

    // --- Asking the server ---
    void QueryAllChannel() const;  ///< for those that are not activated
    /// Asks for all. Those whose keys party, faction or guild have changed are released first.
    void Requery();
    int EnsureActivateChannel(std::string_view title) const;  ///< its index, or it is asked for
    /// The server's answer. Another id than before renews the channel.
    void OpenChannel(std::string_view key, uint32_t id, int costKind, ChatChannelKind);
    bool CheckChannel(int index, bool subscribe);  ///< false: there is no such channel, or it must stay as it is

    // --- The activated ones ---
    int GetChannelCount() const { return int(m_active.size()); }
    const KChannelActivateInfo* At(int index) const;  ///< null out of range
    int GetChannelIndex(uint32_t id) const;
    int GetChannelIndex(ChannelResource) const;
    int GetChannelIndex(std::string_view title) const;  ///< the usual titles also stand for their places in the file
    bool IsChannelType(int index, SelfChannel) const;

    // --- Their queues ---
    std::optional<std::chrono::milliseconds> PushChannelData(uint32_t id, std::string_view text);
    std::optional<QueuedChatLine> GetChannelData() const;
    void PopChannelData(uint32_t id);

private:
    template <class Test>
    int FirstActive(Test) const;
    std::vector<std::string> Keys() const;  ///< by resource
    void AddActivateChannel(KChannelActivateInfo);

    std::vector<ChatChannelResource> m_resources;
    std::vector<KChannelActivateInfo> m_active;
    std::vector<std::string> m_keys;  ///< as they were at the last release
};
