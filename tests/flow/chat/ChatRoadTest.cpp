/*
 * Lets the player at the screen talk with a visitor who exists only as messages on the wire, and
 * with the village's own characters. Visit brings the visitor in and opens his channels, and must
 * come before he speaks or listens. Sent lines are looked for among the bytes he has received, and
 * his replies in the last row of the chat history. Texts travel as TCVN3 bytes but are shown as
 * Unicode, so expectations on his side pass through Tcvn3 and those on the screen do not.
 */
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "engine/app/FrameLoop.h"
#include "engine/input/WindowEvents.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/Openers.h"
#include "sample/server/game/Chat.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "scene/draw/Kgetinidata.h"
#include "tests/flow/PlayRoad.h"
#include "tests/sample/Guest.h"
#include "ui/chat/Emoticon.h"

#include <SDL.h>

using namespace practice;
using namespace sample;
using engine::Node;
using Texts = std::vector<std::string>;

namespace {

class ChatRoad : public PlayRoad {
protected:
    static constexpr uint32_t kNearby = 1;
    // Between the two words stands the byte 0xD9, not a space; on the screen the name still reads
    // "Lữ Khách".
    const std::string visitor = Tcvn3("Lữ") + "\xD9" + Tcvn3("Khách");

    // --- The player at the screen ---
    void Send(std::string_view line = {}) {
        if (!line.empty()) Type("chat input", line);
        Tap("chat send");
        Pass(0.3s);
    }
    /// As the window reports it when an input method shows a word while it works on it, and then hands it over.
    static void Compose(const std::string& shown, const std::string& word) {
        // The events start zeroed and one byte less than the buffer is copied, so the text stays
        // terminated. Each event gets a frame of its own, so that the unfinished word has been
        // handled before the finished one arrives.
        SDL_Event editing{.type = SDL_TEXTEDITING}, typed{.type = SDL_TEXTINPUT};
        shown.copy(editing.edit.text, sizeof editing.edit.text - 1);
        word.copy(typed.text.text, sizeof typed.text.text - 1);
        const engine::Config config;
        engine::WindowEvents events(config);
        for (SDL_Event* const event : {&editing, &typed}) {
            SDL_PushEvent(event);
            engine::frameLoop().frame([&](engine::Input& input) { events.handOn(input); });
        }
    }
    static Node& LastText() {
        const auto& list = g_GameWorld->chat().history().list(ChatListTag::All);
        return *list.row(list.count() - 1)->child("chat text");
    }
    static std::string LastLine() { return LastText().shownText(); }
    void TapRun(const Node& run) { Tap(run.worldBounds().center()); }
    /// What the open tooltip says, a text for each line.
    Texts Tooltip() const {
        // The tooltip must be open, as the node is used without a check; callers wait for it with
        // Reaches first.
        Texts lines;
        for (const Node* const line : stage.find("tooltip")->children())
            if (!line->shownText().empty()) lines.push_back(line->shownText());
        return lines;
    }

    // --- The visitor, who has no screen ---
    void Visit() {
        server.Admit(visitor);
        server.Put(visitor, MapId::Village, FreePointNearby(260));
        guest.emplace(server, lockstep, visitor);
        // Channels are asked for by name but switched on by number. The number of the world
        // channel is therefore read from the realm between the two steps, after a wait in which
        // the first requests are handled.
        for (const char* key : {"Near", "World"})
            guest->Send(Message(GameRequest::ChannelControl, 37).Put<uint16_t>(3, 0x2104).Text(5, key));
        Pass(0.3s);
        server.Do([&](Realm& realm) { world = ChannelOf(realm, "World"); });
        for (const uint32_t id : {kNearby, world})
            guest->Send(Message(GameRequest::ChannelControl, 13).Put<uint16_t>(3, 0x2404).Put(5, id).Put(9, true));
        Pass(0.3s);
    }
    void VisitorSays(uint32_t channel, const std::string& text) {
        // The text starts at byte 18 and its length is a single byte at 16, so a line may have at
        // most 255 bytes once encoded.
        Message line(GameRequest::Chat, 18 + text.size());
        guest->Send(line.Put(3, '!').Put(11, channel).Put<uint8_t>(16, text.size()).Text(18, text));
        Pass(0.3s);
    }
    /// All bytes that have come to the visitor since the last call.
    std::string Heard() {
        std::string bytes;
        for (const auto& payload : guest->TakePayloads()) bytes.append(payload.begin(), payload.end());
        return bytes;
    }
    // Listening empties what has been received, so a second question about the same bytes finds
    // nothing. To search one delivery twice, keep the result of Heard, as is done for the item
    // link.
    bool Hears(const std::string& text) { return Heard().find(text) != std::string::npos; }

    std::optional<Guest> guest;
    uint32_t world = 0;
};

}  // namespace

TEST_P(ChatRoad, TwoPlayersTalk) {
    const uint32_t ring = server.GiveGoldItem(character, GoldIndex::Ring);
    server.Do(character, [](Realm&, practice::Player& player) { GiveMoney(player, 100); });
    Visit();

    // Nearby, with the twelfth emoticon.
    Type("chat input", "Xin chào ");
    Tap("chat face");
    Pass(0.3s);
    SavePicture("chat-picker");
    // Cells are 26 wide and counted from 0, so the twelfth starts at 11 * 26 = 286, and 12 more
    // lands inside it.
    Tap(stage.find("emoticons")->toWorld({11 * 26 + 12, 12}));
    Send();
    // The emoticon travels as the bytes 6, 11 and 0, where 11 is the twelfth counted from zero.
    // The closing zero is added as a character, since within the literal it would end the string.
    EXPECT_TRUE(Hears(Tcvn3("Xin chào ") + "\6\x0B" + '\0'));
    EXPECT_EQ(LastLine(), "Vân Phong:Xin chào ");
    const auto showsTwelfth = [](const Node& text) {
        return text.child<Emoticon>("emoticon")->texture() ==
               _getinidata.findinidata_one(Gbk("\\spr\\ui3\\表情\\12.spr"), 0);
    };
    EXPECT_TRUE(Until([&] { return showsTwelfth(LastText()); }, 1s));

    VisitorSays(kNearby, Tcvn3("Đường đến Mỏ Hoang còn xa lắm, phải qua Đồng Cỏ rồi men theo lối lát đá về phía đông, "
                               "nhớ mang theo thật nhiều thuốc trị thương nhé bằng hữu!"));
    EXPECT_EQ(stage.findAll("bubble").size(), 2u);
    SavePicture("chat-bubbles");

    // A tap on the line whispers.
    TapRun(*LastText().children().back());
    ASSERT_EQ(stage.textOf("chat input"), "/Lữ Khách : ");
    Send("/Lữ Khách : đa tạ");
    EXPECT_TRUE(Hears(Tcvn3("đa tạ")));
    guest->Send(Message(GameRequest::Chat, 45).Put(3, ' ').Text(10, character).Put<uint8_t>(42, 2).Text(43, "ok"));
    Pass(0.3s);
    EXPECT_EQ(LastLine(), "Lữ Khách:ok");
    Send("/Ai Đó : alo");
    EXPECT_EQ(LastLine(), "Hệ thốngKhông tìm thấy người chơi này.");

    // The visitor repeats a link, whose tooltip is that of the owner's item.
    Type("chat input", "Xem ");
    Tap("items");
    Pass(0.5s);
    TapRun(*stage.find("item_" + std::to_string(ring)));
    ASSERT_TRUE(Reaches("tooltip"));
    // Kept as the measure: the tooltip opened from the visitor's copy of the link must have the
    // same lines.
    const Texts owned = Tooltip();
    Tap("Rao");
    Tap("close");
    Send();
    const std::string heard = Heard();
    const size_t link = heard.find("<item=");
    ASSERT_NE(link, heard.npos);
    // Cuts out the link with its closing bracket: from 10 to a bracket at 30 makes 30 - 10 + 1 =
    // 21 bytes.
    VisitorSays(kNearby, heard.substr(link, heard.find('>', link) - link + 1));
    TapRun(*LastText().children().back());
    ASSERT_TRUE(Reaches("tooltip"));
    EXPECT_EQ(Tooltip(), owned);
    SavePicture("chat-link");
    Tap(engine::Vec2{1000, 250});

    // The second line to the world waits, and is not lost by a wound.
    Tap("chat channel");
    Tap("CH_WORLD");
    Send("thứ nhất");
    EXPECT_TRUE(Hears(Tcvn3("thứ nhất")));
    Send("thứ hai");
    SavePicture("chat-wait");
    Tap(engine::Vec2{520, 300});
    server.Hurt(character, 10);
    Pass(1s);
    // This also discards what has come so far, so the next check can only be met by bytes from the
    // five seconds that follow.
    EXPECT_FALSE(Hears(Tcvn3("thứ hai")));
    Pass(5s);
    EXPECT_TRUE(Hears(Tcvn3("thứ hai")));

    // Out of sight only the world is heard.
    server.Put(visitor, MapId::Field, server.PlaceOf(MapId::Field, "arrival"));
    server.Do(visitor, [](Realm&, practice::Player& player) { GiveMoney(player, 10); });
    // The order matters: were the nearby line to arrive too, it would stand last in place of
    // "far".
    VisitorSays(world, "far");
    VisitorSays(kNearby, "unheard");
    EXPECT_EQ(LastLine(), "Lữ Khách:far");
    guest.reset();

    if (GetParam() == 0) {  // the window is higher than the wide screen
        g_GameWorld->openers().playerfunCallbackMain();
        SavePicture("chat-window");
        Tap("btn_close_3");
    }
    Tap("world_map");
    Pass(0.3s);
    SavePicture("chat-list");
    Tap("close");
}

TEST_P(ChatRoad, ComposedLettersReachTheOtherPlayer) {
    Visit();
    EXPECT_TRUE(Hears(character)) << "a name of such letters, in sight";
    Tap("chat input");
    // The first text is what shows while the keys are worked on and must not stay in the line. The
    // second brings horn and tilde as separate marks, which have to join into "ữ", or no player of
    // that name would be found.
    Compose("/Luw", "/Lu\u031B\u0303 ");  // some hand over marks apart from their letters
    Compose("Khachs", "Khách : ");
    Compose("dduwowngf", "đường về huyện ");
    Compose("Nguyeenx", "Nguye\u0302\u0303n");
    Tap("chat send");
    Pass(0.3s);
    const std::string line = "đường về huyện Nguyễn";
    EXPECT_TRUE(Hears(Tcvn3(line)));
    VisitorSays(kNearby, Tcvn3(line));
    EXPECT_EQ(LastLine(), "Lữ Khách:" + line);
}

TEST_P(ChatRoad, TheStrollerChatsAndNewsRun) {
    PutAt(MapId::Village, "stroller");
    Send("/Lâm Phong : chào huynh");
    Pass(1.5s);
    EXPECT_TRUE(LastLine().starts_with("Lâm Phong:Ta nghe"));

    server.Calm(false);
    // 4 * 76 steps of 250 ms are 76 seconds, in which the stroller tells of something he has
    // found.
    stage.step(250ms, 4 * 76);
    server.Calm();
    EXPECT_TRUE(LastLine().starts_with("Lâm Phong:Ta vừa nhặt được "));
    // An item link in his line must be shown as a name, without its markup.
    EXPECT_EQ(LastLine().find("<item"), std::string::npos);

    server.SendLine(character, "GM", Tcvn3("Quản trị"), Tcvn3("Máy chủ sẽ bảo trì lúc nửa đêm."));
    server.Do(character,
              [](Realm& realm, practice::Player& player) { realm.rules.acts.at("news")(realm, player, ""); });
    Pass(10s);
    // The news started after the notice adds no line to the history, so the notice is still the
    // last one.
    EXPECT_EQ(LastLine(), "Quản trị:Máy chủ sẽ bảo trì lúc nửa đêm.");
    EXPECT_EQ(stage.findAll("news").size(), 2u);
    SavePicture("chat-news");
    EXPECT_TRUE(Until([&] { return !stage.find("news"); }));
}

INSTANTIATE_TEST_SUITE_P(Displays, ChatRoad, testing::Values(0, 1), PlayRoad::SexName);
