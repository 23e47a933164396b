/*
 * Passes spoken lines between players, through numbered channels or as whispers, and adds a
 * server-driven player who makes remarks and an act that shows news. A client's line enters at
 * `Say`, which checks its size and hands it to `Whisper` or `SayInChannel`; channel lines end in
 * `Speak`, which picks the listening clients. The realm's `Channels` holds ids and subscriptions
 * for all of these. A client must subscribe through `Control` before it can speak or hear in a
 * channel, and `AddChat` hooks everything into the rules.
 */
#include "sample/server/game/Chat.h"

#include "base/text/Literals.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Dialogs.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"

namespace practice {

namespace {

// Nearby has a fixed id, while other channels count from 100 in the order of their first asking.
// `kNoChannel` marks a line with which the server itself answers.
constexpr uint32_t kNearby = 1, kFirstOther = 100, kNoChannel = UINT32_MAX;
constexpr std::string_view kNearbyKey = "Near", kWorldKey = "World";
constexpr size_t kNameField = 32;

// What follows the length: of a line its form, of what concerns channels a family and a kind.
constexpr uint8_t kWhisper = ' ', kInChannel = '!';
constexpr uint8_t kChannelFamily = 4, kQuery = 0x21, kActivate = 0x22, kSubscribe = 0x24;

// Ids are never taken back, so they stay dense from 100 upwards; `Subscribe` relies on this to
// tell which ones exist.
struct Channels {
    std::map<std::string, uint32_t> idByKey;
    std::map<uint32_t, std::set<uint32_t>> subscriptions;  ///< by the player's id
    int turns = 0;                                         ///< to speak, that the chatty player has had
};

}  // namespace

// The length travels in one byte, so the text is cut to 255 before the message is sized: 300 bytes
// of text make a message of 47 + 255 = 302.
Message ChannelLine(uint32_t channel, std::string_view sender, std::string_view text, uint32_t senderId) {
    text = text.substr(0, 255);
    Message line(GameAnswer::Chat, 47 + text.size());
    line.Put(3, kInChannel).Put(6, senderId).Text(10, sender.substr(0, kNameField));
    return line.Put(42, channel).Put<uint8_t>(46, text.size()).Text(47, text);
}

Message WhisperLine(std::string_view sender, std::string_view text) {
    text = text.substr(0, 254);
    Message line(GameAnswer::Chat, 43 + text.size());
    return line.Put(3, kWhisper).Text(10, sender.substr(0, kNameField)).Put<uint8_t>(42, text.size()).Text(43, text);
}

// --- Channels -------------------------------------------------------------------------------------------------------

uint32_t ChannelOf(Realm& realm, const std::string& key) {
    auto& ids = realm.State<Channels>().idByKey;
    // The size is read before the insertion, so the first new key gets 100 and the second 101. For
    // a known key `emplace` inserts nothing and returns the old entry.
    return key == kNearbyKey ? kNearby : ids.emplace(key, kFirstOther + ids.size()).first->second;
}

static void Activate(Realm& realm, Player& player, const std::string& key) {
    constexpr uint8_t kFree = 0, kCostsMoney = 1;
    if (key.empty() || key.ends_with("NULL")) return;  // of a party, faction or guild that the player has not
    Message answer(GameAnswer::ChannelControl, 43);
    // Asking for the id here also creates it, so that the subscription which may follow finds the
    // channel known.
    answer.Put(3, kChannelFamily).Put(4, kActivate).Text(5, key).Put(37, ChannelOf(realm, key));
    // This only tells the client of the price; `SayInChannel` takes the money.
    player.Send(answer.Put(41, key == kWorldKey ? kCostsMoney : kFree));
}

static bool Subscribe(Realm& realm, Player& player, uint32_t channel, bool on) {
    Channels& channels = realm.State<Channels>();
    // The subtraction is unsigned. With two channels given out, 100 and 101 pass and 102 fails; 5
    // wraps round to a huge number and fails as well.
    if (channel != kNearby && channel - kFirstOther >= channels.idByKey.size()) return false;
    if (on)
        channels.subscriptions[player.id].insert(channel);
    else
        channels.subscriptions[player.id].erase(channel);
    return true;
}

static bool Control(Realm& realm, Player& player, Request request) {
    if (Get<uint8_t>(request, 3) != kChannelFamily) return false;
    const auto kind = Get<uint8_t>(request, 4);
    // Kind and exact size together choose the form: 13 bytes for a subscription, 5 + 32 = 37 for a
    // query. Anything else is answered with false.
    if (kind == kSubscribe && request.size() == 13)
        return Subscribe(realm, player, Get<uint32_t>(request, 5), Get<uint8_t>(request, 9));
    if (kind != kQuery || request.size() != 5 + kNameField) return false;
    Activate(realm, player, GetText(request, 5, kNameField));
    return true;
}

// --- Lines ----------------------------------------------------------------------------------------------------------

static bool Listens(Realm& realm, const Player& player, uint32_t channel) {
    // The lookup leaves an empty set for a player who has not subscribed to anything, which counts
    // as not listening.
    return realm.State<Channels>().subscriptions[player.id].contains(channel);
}

// Does not ask whether the speaker listens, so that a player without a client can talk too. The
// speaker's own client gets the line back only if it is subscribed; for the nearby channel it is
// let through without a check of sight.
static void Speak(Realm& realm, const Player& speaker, uint32_t channel, std::string_view text) {
    const Message line = ChannelLine(channel, speaker.name, text, speaker.id);
    for (const Player* const player : realm.clients)
        if (Listens(realm, *player, channel) && (channel != kNearby || player == &speaker || Sees(*player, speaker)))
            player->Send(line);
}

static void SayInChannel(Realm& realm, Player& player, uint32_t channel, std::string_view text) {
    constexpr int kPriceOfWorld = 10;
    if (!Listens(realm, player, channel)) return;  // as when it has just entered anew
    if (channel == ChannelOf(realm, std::string(kWorldKey))) {
        // The payment goes to nobody, as to a shop. It must succeed before the line is spoken:
        // whoever cannot pay is told so, and his text goes nowhere.
        const DealResult paid = CarryOut({.payments = {{&player, nullptr, kPriceOfWorld}}});
        if (paid != DealResult::Done) return TellRefusal(player, paid);
    }
    Speak(realm, player, channel, text);
}

static void Whisper(Realm& realm, Player& player, const std::string& name, std::string_view text) {
    const Player* const recipient = realm.FindPlayer(name);
    if (!recipient) return player.Send(ChannelLine(kNoChannel, "", Tcvn3("Không tìm thấy người chơi này.")));
    // Without a mind the recipient is played by a person and gets the whisper itself. One with a
    // mind answers by a fixed line a second later.
    if (!recipient->mind) return recipient->Send(WhisperLine(player.name, text));
    // Keeps the id and a copy of the name, not the references, since either player may be gone
    // when the second is over.
    realm.After(kSecond, [&realm, asker = player.id, name = recipient->name] {
        if (const Player* const listener = realm.FindPlayer(asker))
            listener->Send(WhisperLine(name, Tcvn3("Ta nghe rồi, chúc bằng hữu lên đường may mắn!")));
    });
}

static bool Say(Realm& realm, Player& player, Request request) {
    const auto form = Get<uint8_t>(request, 3);
    // A whisper has its length at 42 and its text from 43, a channel line at 16 and from 18. So a
    // channel line of 5 bytes must come as a request of exactly 23.
    const size_t textAt = form == kWhisper ? 43 : 18, length = Get<uint8_t>(request, form == kWhisper ? 42 : 16);
    if ((form != kWhisper && form != kInChannel) || request.size() != textAt + length) return false;
    const std::string text(request.begin() + textAt, request.end());
    if (form == kWhisper)
        Whisper(realm, player, GetText(request, 10, kNameField), text);
    else
        SayInChannel(realm, player, Get<uint32_t>(request, 11), text);
    return true;
}

// --- The chatty player ----------------------------------------------------------------------------------------------

/// Of ordinary equipment. Its last numbers are of no use to a reader.
static std::string LinkTo(const Goods& goods) {
    // The magic levels go out in the order 1, 2, 4, 3, 5, 0, not as they are stored. With the four
    // leading zeros and the seven closing numbers a link has 24 in all.
    const auto& magic = goods.magicLevels;
    std::string link = "<item=0,0,0,0";
    for (const int number : std::initializer_list<int>{goods.detail, goods.particular, goods.level, goods.series,
                                                       goods.version, int(goods.seed), magic[1], magic[2], magic[4],
                                                       magic[3], magic[5], magic[0], goods.luck})
        link += "," + std::to_string(number);
    return link + ",0,0,0,0,0,0,-1>";
}

static std::string Remark(const Realm& realm, int turn) {
    using namespace std::string_literals;
    // The suffix `s` keeps the zero bytes within these codes; a plain literal would end at the
    // first of them.
    const std::string red = "\x02\xFF\x00\x00"s, colourEnd = "\x03", emoticon = "\x06\x0B\x00"s;
    switch (turn) {
        case 0: return Tcvn3("Hôm nay trời đẹp quá! ") + emoticon;
        case 1: return Tcvn3("Vào Mỏ Hoang thì coi chừng ") + red + Tcvn3("Ngưu Ma") + colourEnd + Tcvn3(" nhé.");
        default: return Tcvn3("Ta vừa nhặt được ") + LinkTo(Blue(realm.items.Plain(sample::ItemId::Sword, 3).goods, 7));
    }
}

/// After his remarks he rests some minutes, or they would push the players' own lines out of sight.
static void Chatter(Realm& realm) {
    constexpr int kSecondsBetween = 25, kRemarks = 3, kTurnsOfRound = 15;
    // Called once a second, this passes in one second of 25: 24, 49, 74 and so on. While the realm
    // is calm the turns do not advance either.
    if (realm.isCalm || realm.Now() / kSecond % kSecondsBetween != kSecondsBetween - 1) return;
    // Turns 0 to 2 of each 15 bring a remark, the other 12 silence. A round lasts 15 * 25 = 375
    // seconds, with 325 between its last remark and the next round's first.
    const int turn = realm.State<Channels>().turns++ % kTurnsOfRound;
    if (turn >= kRemarks) return;
    // `place` is null for those who logged in, so it is tested before its name is read.
    for (const Being* const being : realm.MapOf(sample::MapId::Village).beings)
        if (being->AsPlayer() && being->place && being->place->name == "stroller")
            Speak(realm, *being->AsPlayer(), kNearby, Remark(realm, turn));
}

// --- News -----------------------------------------------------------------------------------------------------------

static void TellNews(Realm&, Player& player, const std::string&) {
    constexpr uint8_t kFirstBar = 0, kSecondBar = 100;
    // The bar's number travels in the head's count field, which for this form does not count
    // anything.
    const auto tell = [&](uint8_t bar, const std::string& text) {
        player.Send(ScriptAction({.form = ScriptHead::News, .count = bar}, text));
    };
    tell(kFirstBar, Tcvn3("Tin mới: Tiểu Yêu lại kéo đến Đồng Cỏ, các hiệp khách hãy mau ra tay! (:14)"));
    tell(kSecondBar, Tcvn3("Chợ Vân Khê họp suốt ngày đêm, mời bà con ghé thăm."));
}

void AddChat(Rules& rules) {
    rules.requests.push_back({GameRequest::ChannelControl, Control});
    rules.requests.push_back({GameRequest::Chat, Say});
    // A player who enters again starts without subscriptions and has to subscribe anew; the
    // channels' ids remain.
    rules.atLeaving.push_back(
        [](Realm& realm, Player& player) { realm.State<Channels>().subscriptions.erase(player.id); });
    rules.eachSecond.push_back(Chatter);
    rules.acts.insert({"news", TellNews});
}

}  // namespace practice
