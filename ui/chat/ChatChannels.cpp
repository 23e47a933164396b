#include "ui/chat/ChatChannels.h"

#include "base/data/KIniFile.h"
#include "base/text/ZqTextEncoding.h"
#include "core/send/ClientMessage.h"
#include "ui/chat/ChannelKey.h"

#include <algorithm>
#include <utility>

namespace {

// clang-format off
constexpr struct KnownChannel {
    std::string_view title;
    ChatChannelKind kind;   ///< unless the server names one
    ChannelResource place;  ///< where configurations list it
} kKnownChannels[] = {
    {"CH_NEARBY",    ChatChannelKind::Nearby,    ChannelResource::Nearby},
    {"CH_TEAM",      ChatChannelKind::Team,      ChannelResource::Team},
    {"CH_WORLD",     ChatChannelKind::World,     ChannelResource::World},
    {"CH_FACTION",   ChatChannelKind::Faction,   ChannelResource::Faction},
    {"CH_TONG",      ChatChannelKind::Tong,      ChannelResource::Tong},
    {"CH_CITY",      ChatChannelKind::City,      ChannelResource::City},
    {"CH_TONGUNION", ChatChannelKind::TongUnion, ChannelResource::None},
    {"CH_CHATROOM",  ChatChannelKind::ChatRoom,  ChannelResource::None},
};
// clang-format on

KnownChannel Known(std::string_view title) {
    const auto* const known = std::ranges::find(kKnownChannels, title, &KnownChannel::title);
    return known != std::end(kKnownChannels) ? *known
                                             : KnownChannel{title, ChatChannelKind::NotSet, ChannelResource::None};
}

constexpr uint8_t kChannelFamily = 4, kQuery = 0x21, kSubscribe = 0x24;

void SendQueryChannelID(std::string_view key) {
    if (!key.empty())
        ClientMessage(ClientMessageId::Extend).length().u8(kChannelFamily).u8(kQuery).text(key, 32).Send();
}

void SendSubscription(uint32_t id, bool on) {
    ClientMessage(ClientMessageId::Extend).length().u8(kChannelFamily).u8(kSubscribe).u32(id).u8(on).zeros(3).Send();
}

}  // namespace

// --- The configuration -----------------------------------------------------------------------------------------------

static ChatChannelResource ReadResource(const KIniFile& file, const std::string& title) {
    constexpr int kShortNames = 8;
    constexpr uint32_t kLongestQueue = 10;
    ChatChannelResource resource{
        .title = title,
        .shortNames = {},
        .formatName = file.GetString(title, "FormatName"),
        .neverClose = file.GetInteger(title, "NeverClose") != 0,
        .interval = std::chrono::milliseconds(uint32_t(file.GetInteger(title, "SendMsgInterval"))),
        .queueCapacity = std::clamp(uint32_t(file.GetInteger(title, "SendMsgNum")) + 1, 1u, kLongestQueue)};
    for (int i = 0; i < kShortNames; i++)
        if (const std::string name = file.GetString(title, "ShortName" + std::to_string(i)); !name.empty())
            resource.shortNames.push_back(ZqTextEncoding::Tcvn3ToUtf8(name));
    return resource;
}

void ChatChannels::Load(const KIniFile& file) {
    constexpr int kMostChannels = 8;
    *this = {};
    for (int i = 0; i < kMostChannels; i++) {
        const std::string* const title = file.GetValue("Channels", "Channel" + std::to_string(i));
        if (!title) break;
        m_resources.push_back(ReadResource(file, *title));
    }
    m_keys = Keys();
}

int ChatChannels::FindChannelResourceIndex(std::string_view title) const {
    const auto found = std::ranges::find(m_resources, title, &ChatChannelResource::title);
    return title.empty() || found == m_resources.end() ? -1 : int(found - m_resources.begin());
}

std::string ChatChannels::ReplaceChannelName(std::string_view name) const {
    for (const ChatChannelResource& resource : m_resources)
        if (std::ranges::count(resource.shortNames, name) > 0) return resource.title;
    return std::string(name);
}

// --- The activated ones ----------------------------------------------------------------------------------------------

template <class Test>
int ChatChannels::FirstActive(Test test) const {
    const auto found = std::ranges::find_if(m_active, test);
    return found == m_active.end() ? -1 : int(found - m_active.begin());
}

const KChannelActivateInfo* ChatChannels::At(int index) const {
    return index >= 0 && index < GetChannelCount() ? &m_active[index] : nullptr;
}

int ChatChannels::GetChannelIndex(uint32_t id) const {
    return FirstActive([=](const auto& channel) { return channel.id == id; });
}

int ChatChannels::GetChannelIndex(ChannelResource resource) const {
    return FirstActive([=](const auto& channel) { return channel.resource == int(resource); });
}

int ChatChannels::GetChannelIndex(std::string_view title) const {
    const int index = GetChannelIndex(ChannelResource(FindChannelResourceIndex(title)));
    return index >= 0 ? index : GetChannelIndex(Known(title).place);
}

bool ChatChannels::IsChannelType(int index, SelfChannel type) const {
    constexpr ChannelResource kPlaceOfType[] = {ChannelResource::Team, ChannelResource::Faction, ChannelResource::Tong,
                                                ChannelResource::Nearby};
    if (!At(index) || type == SelfChannel::TongUnion) return false;
    if (size_t(type) < std::size(kPlaceOfType) && At(index)->resource == int(kPlaceOfType[size_t(type)])) return true;
    return index == FirstActive([&](const auto& channel) {
               return m_resources[channel.resource].formatName.find(kChannelPlaceholders[size_t(type)]) !=
                      std::string::npos;
           });
}

// --- Asking the server -----------------------------------------------------------------------------------------------

std::vector<std::string> ChatChannels::Keys() const {
    const auto values = ChannelValues::OfPlayer();
    std::vector<std::string> keys;
    for (const ChatChannelResource& resource : m_resources)
        keys.push_back(ReplaceSpecialField(resource.formatName, values));
    return keys;
}

void ChatChannels::QueryAllChannel() const {
    const auto keys = Keys();
    for (size_t resource = 0; resource < keys.size(); resource++)
        if (GetChannelIndex(ChannelResource(resource)) < 0) SendQueryChannelID(keys[resource]);
}

// It runs at every change of life, mana or stamina, which must not cost the lines that wait.
void ChatChannels::Requery() {
    const auto before = std::exchange(m_keys, Keys());
    std::erase_if(m_active, [&](const auto& channel) { return m_keys[channel.resource] != before[channel.resource]; });
    for (const std::string& key : m_keys) SendQueryChannelID(key);
}

int ChatChannels::EnsureActivateChannel(std::string_view title) const {
    const int resource = FindChannelResourceIndex(title), index = GetChannelIndex(ChannelResource(resource));
    if (index < 0 && resource >= 0) SendQueryChannelID(Keys()[resource]);
    return index;
}

void ChatChannels::OpenChannel(std::string_view key, uint32_t id, int costKind, ChatChannelKind kind) {
    const auto keys = Keys();
    const auto asked = std::ranges::find(keys, key);
    if (id == kNoChannelId || key.empty() || asked == keys.end()) return;

    const int place = int(asked - keys.begin());
    const ChatChannelResource& resource = m_resources[place];
    if (kind == ChatChannelKind::NotSet) kind = Known(resource.title).kind;
    AddActivateChannel({id, costKind, kind, place, {resource.interval, resource.queueCapacity}});
    SendSubscription(id, true);
}

void ChatChannels::AddActivateChannel(KChannelActivateInfo channel) {
    const int old = GetChannelIndex(ChannelResource(channel.resource)), holder = GetChannelIndex(channel.id);
    if (old < 0 && holder < 0) m_active.push_back(std::move(channel));
    if (old < 0 || old == holder) return;

    // The next server may deal out the same ids in another order: the channel that had this one waits for its own answer.
    m_active[old] = std::move(channel);
    if (holder >= 0) m_active.erase(m_active.begin() + holder);
}

bool ChatChannels::CheckChannel(int index, bool subscribe) {
    if (!At(index) || m_resources[At(index)->resource].neverClose) return false;
    KChannelActivateInfo& channel = m_active[index];
    if (std::exchange(channel.subscribed, subscribe) != subscribe) SendSubscription(channel.id, subscribe);
    return true;
}

// --- Their queues ----------------------------------------------------------------------------------------------------

std::optional<std::chrono::milliseconds> ChatChannels::PushChannelData(uint32_t id, std::string_view text) {
    const int index = GetChannelIndex(id);
    return index < 0 ? std::nullopt : m_active[index].queue.Push(text);
}

std::optional<QueuedChatLine> ChatChannels::GetChannelData() const {
    for (const KChannelActivateInfo& channel : m_active)
        if (const std::string* const text = channel.queue.Due()) return {{channel.id, channel.costKind, *text}};
    return {};
}

void ChatChannels::PopChannelData(uint32_t id) {
    if (const int index = GetChannelIndex(id); index >= 0) m_active[index].queue.Pop();
}
