#include "net/bridge/ClientChat.h"

#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>

using Message = std::span<const uint8_t>;

// Both sides begin a chat message alike: the id, at 1 the length of what follows it, the form, at 4 the length from there on.
constexpr uint8_t kInChannel = '!', kWhisper = ' ';

// Where the text begins in the game server's layout. The client's long layout has another 256 bytes in front of it.
constexpr size_t kChannelText = 18, kWhisperText = 43, kReserved = 256;

namespace {
struct Channel {
    uint8_t kind;
    uint32_t id;
};
}  // namespace

// A message that names no kind of channel goes by the id alone.
static Channel ChannelById(uint32_t id) {
    static constexpr Channel kChannels[] = {{5, 0}, {2, 1}, {1, 1}, {8, 3}, {1, 1}, {6, 5}, {4, 6}};
    return id < std::size(kChannels) ? kChannels[id] : Channel{1, 1};
}

// The chat window marks the end of the texts that it has encoded, which is nothing to the server.
static Message WithoutMark(Message text) {
    static constexpr uint8_t kMark[] = {'[', 'U', ']'};
    const bool isMarked = text.size() >= 3 && std::ranges::equal(text.last(3), kMark);
    return isMarked ? text.first(text.size() - 3) : text;
}

static RecordWriter StartChat(uint8_t form, size_t textAt, Message text, std::vector<uint8_t>& out) {
    const size_t size = textAt + text.size();
    RecordWriter record(out, ClientMessageId::ExtendChat, size);
    record.length().put(3, form).put(4, static_cast<uint16_t>(size - 4)).put(6, -1).copy(textAt, text);
    return record;
}

static RecordWriter AppendInChannel(Message message, Channel channel, Message text, std::vector<uint8_t>& out) {
    if (channel.kind == 1) channel.id = 1;
    return StartChat(kInChannel, kChannelText, text, out)
        .put<uint8_t>(10, 1)
        .put(11, channel.id)
        .put(15, message[15])  // what speaking costs
        .put(16, static_cast<uint8_t>(text.size()))
        .put(17, channel.kind);
}

static void AppendWhisper(Message message, Message text, std::vector<uint8_t>& out) {
    StartChat(kWhisper, kWhisperText, text, out)
        .copy(10, message.subspan(10, 32))  // to whom
        .put(42, static_cast<uint8_t>(text.size()));
}

// The server's own layout already, with a text of up to 255 bytes of which it takes 149.
static bool IsShort(Message message, size_t rest) {
    return message.size() >= kChannelText && rest + 4 == message.size() && message[16] == message.size() - kChannelText;
}

static void AppendShort(Message message, std::vector<uint8_t>& out) {
    constexpr size_t kLongest = 149;
    const auto text = WithoutMark(message.subspan(kChannelText));
    const Channel channel{std::max<uint8_t>(message[17], 1), PacketReader(message).at(11).u32()};
    AppendInChannel(message, channel, text.first(std::min(text.size(), kLongest)), out).copy(6, message.subspan(6, 5));
}

bool TranslateClientChat(std::span<const uint8_t> message, std::vector<uint8_t>& out, bool& dropped) {
    PacketReader in(message);
    const size_t told = in.skip(1).u16();
    const uint8_t form = in.u8();
    const size_t rest = in.u16();
    if (message.size() < 4 || told + 1 != message.size()) return false;
    if (form != kInChannel && form != kWhisper) {
        dropped = true;
        return true;
    }
    if (form == kInChannel && IsShort(message, rest)) {
        AppendShort(message, out);
        return true;
    }

    const size_t textAt = kReserved + (form == kInChannel ? kChannelText : kWhisperText);
    if (rest + 4 < textAt || rest + 4 > message.size()) return false;
    const size_t length = std::min<size_t>(rest + 4 - textAt, message[form == kInChannel ? 16 : 42]);
    const auto text = WithoutMark(message.subspan(textAt, length));
    if (form == kWhisper) {
        AppendWhisper(message, text, out);
    } else {
        const uint8_t kind = message[textAt - 1];
        const uint32_t id = in.at(11).u32();
        AppendInChannel(message, kind ? Channel{kind, id} : ChannelById(id), text, out);
    }
    return true;
}
