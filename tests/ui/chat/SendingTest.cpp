// Channels, their queues, and the roads of a typed line.

#include "base/data/KIniFile.h"
#include "core/player/KPlayer.h"
#include "engine/widget/EditBox.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ItemLink.h"
#include "game/windows/Openers.h"
#include "tests/ui/chat/ChatRig.h"
#include "ui/chat/ChannelKey.h"
#include "ui/chat/ChatSender.h"
#include "ui/chat/ZqLegacyWireText.h"
#include "ui/common/ZqChatWhisper.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace std::literals;
using practice::Get;
using practice::GetText;
using Texts = std::vector<std::string>;

TEST(ChannelKey, FillsItsPlaceholders) {
    const ChannelValues values{{17, std::nullopt, 4'000'000'000u}};
    const std::pair<std::string, std::string> cases[] = {
        {"Party<Team#>", "Party17"}, {"F<Faction#>", "FNULL"},
        {"<Tong#>!", "4000000000!"}, {"a<>b>c", "aNULLbc"},
        {"x<Nobody>", ""},           {std::string(30, 'k') + "<Team#>", std::string(30, 'k') + "1"},
    };
    for (const auto& [pattern, key] : cases) EXPECT_EQ(ReplaceSpecialField(pattern, values), key) << pattern;
}

TEST(ChatChannels, ReadUpToTheFirstGapAndBoundTheirQueues) {
    for (const auto& [written, capacity] : {std::pair{0, 1u}, {9, 10u}, {50, 10u}, {-1, 1u}, {-5, 10u}}) {
        KIniFile file;
        file.LoadText("[Channels]\nChannel0=A\nChannel2=B\n[A]\nSendMsgNum=" + std::to_string(written) + "\n");
        ChatChannels channels;
        channels.Load(file);
        ASSERT_EQ(channels.resources().size(), 1u);
        EXPECT_EQ(channels.resources()[0].queueCapacity, capacity) << written;
    }
}

TEST(Whisper, IsANameAndAText) {
    const std::pair<const char*, const char*> cases[] = {
        {"/Bob hi there", "Bob|hi there"},
        {"/Bob:hi", "Bob|hi"},
        {"/Lan Anh :  hi", "Lan Anh|hi"},
        {"/Lan Anh: hi", "Lan|Anh: hi"},
        {"/Bob", ""},
        {"/Bob  \t", ""},
        {"/ hi", ""},
        {"/Bob : ", ""},
        {"Bob hi", ""},
    };
    for (const auto& [line, expected] : cases) {
        const auto whisper = ZqChatWhisper::ParseCommand(line);
        EXPECT_EQ(whisper ? whisper->recipient + "|" + whisper->text : "", expected) << line;
    }
}

TEST(WireText, IsCutBetweenRecordsAndBeforeALink) {
    const std::string link = "<item=" + std::string(13, '1') + ">";
    const struct {
        size_t at;
        std::string piece;
        size_t length;
    } cases[] = {{0, "", 149},     {147, "\2\xFF\0\0"s, 147}, {146, "\6\1\0"s, 149}, {140, link, 140},
                 {129, link, 149}, {146, link, 146},          {100, "<item=", 100},  {140, "\7\x10\0"s, 140}};
    for (const auto& [at, piece, length] : cases)
        EXPECT_EQ(ZqLegacyWireText::SafeEncodedPrefixLength(std::string(at, 'a') + piece + std::string(200, 'b'), 149),
                  length)
            << at;
    EXPECT_EQ(ZqLegacyWireText::EncodeUtf8("à(:07)(:1234)汉", 149), Tcvn3("à") + "\6\7\0(:1234)?"s);
}

struct Sending : testing::Test {
    /// "channel text" or "name text" of what has left since the last call.
    Texts Said() {
        rig.Frames();
        Texts lines;
        for (const auto& message : rig.Wire(251))
            lines.push_back(message[3] == '!'
                                ? std::to_string(Get<uint32_t>(message, 11)) + " " +
                                      std::string(message.begin() + 18, message.end())
                                : GetText(message, 10, 32) + " " + std::string(message.begin() + 43, message.end()));
        rig.Forget();
        return lines;
    }
    Texts Asked() {
        Texts keys;
        for (const auto& message : rig.Wire(250))
            if (message[4] == 0x21) keys.push_back(GetText(message, 5, 32));
        rig.Forget();
        return keys;
    }
    Texts Type(std::string_view line) {
        rig.chat.setchatInputText(line);
        rig.chat.onsendCallback();
        return Said();
    }
    std::string Box() const {
        const engine::Node* const box = rig.stage.find(KuiWarnInfo::kTag);
        return box ? box->shownText() : "";
    }

    ChatRig rig;
};

TEST_F(Sending, AnAnswerActivatesItsChannelAndSubscribes) {
    rig.chat.QueryAllChannel();
    EXPECT_EQ(Asked(), (Texts{"Near", "PartyNULL", "World", "FactionNULL", "GuildNULL", "GM", "City"}));
    rig.Activate("Elsewhere", 7);
    rig.Activate("City", kNoChannelId);
    EXPECT_EQ(rig.pad().GetChannelCount(), 0);

    rig.Activate("World", 0x0201);
    EXPECT_EQ(rig.Wire(250), (std::vector<CoreRig::Bytes>{{250, 12, 0, 4, 0x24, 1, 2, 0, 0, 1, 0, 0, 0}}));
    rig.Activate("World", 0x0201, 4);
    rig.Forget();
    rig.chat.setchatInputText("hi");
    rig.chat.onsendCallback();
    rig.Frames();
    EXPECT_EQ(
        rig.Wire(251),
        (std::vector<CoreRig::Bytes>{{251, 19, 0, '!', 16, 0, 255, 255, 255, 255, 1, 1, 2, 0, 0, 0, 2, 2, 'h', 'i'}}));

    rig.pad().QueryAllChannel();
    EXPECT_EQ(Asked().size(), 6u);
    rig.Activate("World", 300);
    EXPECT_EQ(Type("&tg: renewed"), Texts{"300 renewed"});
    EXPECT_EQ(rig.pad().GetChannelCount(), 1);

    rig.Activate("GM", 301);
    EXPECT_TRUE(rig.pad().channels().CheckChannel(0, false));
    EXPECT_FALSE(rig.pad().channels().CheckChannel(1, false));  // it never closes
    ASSERT_EQ(rig.Wire(250).size(), 2u);
    EXPECT_EQ(rig.Wire(250)[1][9], 0);
}

TEST_F(Sending, LinesWaitTheirTurnThroughARequery) {
    rig.ActivateAll();
    rig.chat.setchatCurChannel("CH_WORLD");
    EXPECT_EQ(Type("one"), Texts{"100 one"});
    EXPECT_EQ(Box(), "");
    rig.Wait(1500ms);
    EXPECT_EQ(Type("two"), Texts{});
    EXPECT_NE(Box().find("sau 4 giây"), std::string::npos) << Box();
    Type("three");
    Type("lost");
    EXPECT_NE(Box().find("nhanh quá"), std::string::npos) << Box();

    rig.ReceiveRecords(CoreRig::Bytes{96, 9, 0, 0, 0});  // a party is founded
    EXPECT_EQ(Asked().size(), 7u);
    EXPECT_EQ(rig.pad().GetChannelCount(), 6) << "all but the party's";
    rig.ActivateAll();
    for (const Texts& due : {Texts{"100 two"}, Texts{"100 three"}, Texts{}}) {
        rig.Wait(5s);
        EXPECT_EQ(Said(), due);
    }
}

TEST_F(Sending, AGuildLineGoesToTheGuildAfterJoiningAParty) {
    ClientPlayer().m_Tong.SetTongNameID(77);
    rig.chat.QueryAllChannel();
    for (const auto& [key, id] : {std::pair{"Near", 1}, {"Guild77", 104}, {"World", 100}}) rig.Activate(key, id);
    rig.chat.setchatCurChannel("CH_TONG");
    EXPECT_EQ(Type("before"), Texts{"104 before"});

    rig.ReceiveRecords(CoreRig::Bytes{96, 9, 0, 0, 0});  // party 9 is founded
    EXPECT_EQ(Asked().at(1), "Party9");
    for (const auto& [key, id] : {std::pair{"Near", 1}, {"World", 100}, {"Party9", 101}, {"Guild77", 104}})
        rig.Activate(key, id);
    EXPECT_EQ(Type("after"), Texts{"104 after"});
}

TEST_F(Sending, ALineKeepsItsChannelWhenTheNextServerSwapsTheIds) {
    for (const auto& [key, id] : {std::pair{"Near", 1}, {"World", 100}, {"City", 105}}) rig.Activate(key, id);
    rig.chat.setchatCurChannel("CH_CITY");
    rig.chat.QueryAllChannel();
    for (const auto& [key, id] : {std::pair{"Near", 1}, {"World", 105}, {"City", 100}}) rig.Activate(key, id);
    EXPECT_EQ(rig.pad().GetChannelCount(), 3);
    EXPECT_EQ(Type("town"), Texts{"100 town"});
}

TEST_F(Sending, TheWindowsRoad) {
    rig.ActivateAll();
    rig.world.openers().playerfunCallbackMain();
    const struct {
        std::string line;
        Texts said;
        std::string input;  // afterwards
    } cases[] = {
        {"plain", {"1 plain"}, ""},
        {"&CH_CITY: by title", {"105 by title"}, ""},
        {"&thành: by a short name", {"105 by a short name"}, ""},
        {"&CH_CITY:no blank", {}, "&CH_CITY:no blank"},
        {"&CH_SYSTEM: no", {}, "&CH_SYSTEM: no"},
        {"a <item=1> b", {"1 a  b"}, ""},
        {"/Lan Anh : psst",
         {"Lan\xD9"
          "Anh psst"},
         "/Lan Anh : "},
        {"/Ann myself", {}, "/Ann myself"},
        {"/reloadpak ", {}, ""},
    };
    for (const auto& [line, said, input] : cases) {
        rig.stage.setEdit("chat window input", line);
        rig.stage.tap("btn_send");
        rig.Frames();
        EXPECT_EQ(Said(), said) << line;
        EXPECT_EQ(rig.stage.find("chat window input")->shownText(), input) << line;
    }

    nlinkItemData = {5, "sword", "<item=5>"};
    ASSERT_TRUE(rig.chat.setInputMsg("<sword>"));
    EXPECT_FALSE(rig.chat.setInputMsg("<second>"));
    rig.stage.tap("btn_send");
    rig.Frames();
    EXPECT_EQ(Said(), Texts{"1 <item=5> "});
    EXPECT_EQ(nlinkItemData.text, "");
}

TEST_F(Sending, TheEleventhPartnerPushesOutTheFirst) {
    rig.ActivateAll();
    for (int i = 0; i < 10; i++) EXPECT_EQ(ChatSender::AddRecentPlayer("p" + std::to_string(i)), 7 + i);
    EXPECT_EQ(ChatSender::AddRecentPlayer("p3"), 10);
    EXPECT_EQ(ChatSender::AddRecentPlayer("last"), 16);
    EXPECT_EQ(ChatSender::GetChannelIndex("p0"), -1);
}
