/*
 * Checks the bridge that turns the server's packets into the records the client's core
 * understands, and the few requests and events that go the other way. Some tests compare
 * translated bytes directly through Records; others pass a message through the rig and look at the
 * model, the reported changes or the wire. Damaged, short or overlong input appears throughout,
 * since it must neither produce a wrong record nor swallow the packet behind it. The shop tests at
 * the end feed script values in and read the goods back.
 */
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "core/bridge/ServerNotices.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "core/send/ClientMessage.h"
#include "net/BridgePort.h"
#include "net/bridge/NpcIdentity.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"
#include "tests/core/ScriptSays.h"
#include "tests/net/MessageBytes.h"

#include <gtest/gtest.h>

using ServerSays::Message;
namespace Answer = ServerSays::Answer;
using Bytes = CoreRig::Bytes;

// Translates packet after packet until the translator reports a length of 0, then appends the rest
// as it came. Bytes that were not translated therefore show up unchanged in the result, which
// later tests rely on.
static Bytes Records(std::span<const uint8_t> payload) {
    Bytes records;
    while (const size_t length = TranslateServerPacket(payload, records)) payload = payload.subspan(length);
    records.insert(records.end(), payload.begin(), payload.end());
    return records;
}

// --- Notices -----------------------------------------------------------------------------------------------------------

static Message Notice(uint16_t code, const std::string& payload) {
    const Bytes bytes = MessageBytes(payload);
    // The code sits at byte 3 and the payload starts at byte 5, so the frame is 5 bytes longer
    // than its payload.
    return Message(Answer::Notice, 5 + bytes.size()).Put(3, code).Text(5, engine::asText(bytes));
}

TEST(ServerNotices, BecomeTheClientsRecords) {
    // The texts are supplied here so that the expected records do not depend on real game data.
    CoreRig rig([](GameFolder& folder) {
        folder.AddLoose("update10/stringtable_core.txt",
                        "key\tvalue\nMSG_ADD_ITEM\t%dx%s\nG_ProtocolProcess_27\tafter%2ldh\nMSG_ITEM_DAMAGED\t%s!\n");
    });
    // Payloads and records are written as hex, with quoted text and * for repeats. The record's
    // length field leaves out its first byte: the shortest record has 13 bytes and says 0C, short
    // texts being padded with zeros. Text is cut at 1000 bytes, hence ED 03, which is 1005.
    // Payloads too short for their code give no record, code 15 gives two, and text that is
    // already in the client's encoding passes unchanged.
    const struct {
        uint16_t code;
        std::string payload, records;
    } rows[] = {
        {1, "", "83 0C 00 00 00 00*8"},
        {3, "01 02 03", ""},
        {16, "01..09", "83 0D 00 0E 00 01..09"},
        {33, "", "83 0C 00 20 00 00*8"},
        {52, "21 1C 00 00", "83 0C 00 37 00 'after2h' 00"},  // 7201 seconds
        {52, "21 1C 00", ""},
        {15, "01..04 03 00", "83 0C 00 FE 7F 01..04 03 00*3 83 0F 00 37 00 '3xV' CB 't' 20 'ph' C8 'm' 00"},
        {50, "01..04", "83 0E 00 37 00 'V' CB 't' 20 'ph' C8 'm!' 00"},
        {60, "'abc'", "83 0C 00 37 00 'abc' 00*5"},
        {0, "'a' 07", ""},
        {60, "C4 91 'i'", "83 0C 00 37 00 AE 'i' 00*6"},  // from UTF-8
        {60, "AE 'i'", "83 0C 00 37 00 AE 'i' 00*6"},
        {60, "41*1200", "83 ED 03 37 00 41*1000 00"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(MessageWords(Records(Notice(row.code, row.payload))), MessageWords(MessageBytes(row.records)))
            << row.code;

    // Without a text of its own the notice still reaches the player, as a general message that
    // names the code.
    rig.Receive(Notice(60, ""));
    ASSERT_EQ(rig.SystemMessages().size(), 1u);
    EXPECT_NE(rig.SystemMessages()[0].find(Tcvn3("thao tác (GS 60).")), std::string::npos);
}

TEST(ServerNotices, PatternsAreNoFormats) {
    // There is a single argument, so a second placeholder finds none and stays in the text as
    // written. Flags, width, precision and length are skipped, and %n is plain text and takes no
    // argument.
    const std::string one[] = {"A"};
    const std::pair<const char*, const char*> rows[] = {
        {"100%%", "100%"}, {"%d and %d", "A and %d"}, {"%n %-08.3hs", "%n A"}, {"%5%s", "%5A"}, {"%", "%"}};
    for (const auto& [pattern, text] : rows) EXPECT_EQ(ZqLinuxShowMessage::Format(pattern, one), text);
}

// --- Stalls ------------------------------------------------------------------------------------------------------------

TEST(StallFrames, GoodsBecomeTradeRecords) {
    CoreRig rig;
    // The told number of rows counts only if the frame can hold it: with 3 rows, 2 is obeyed,
    // while 9 and -1 fall back to what the frame contains. 70 rows are cut to 60, and the empty
    // first one leaves 59.
    const struct {
        int rows, told, records;
    } cases[] = {{3, 2, 1}, {3, 9, 2}, {3, -1, 2}, {70, 0, 59}};  // the first row has no item
    for (const auto& each : cases) {
        // A head of 12 bytes is followed by rows of 92. Within a row the item's id is at 0 and its
        // price at 80, so row 1 has its price at byte 184.
        Message frame(Answer::Extension, 12 + 92 * each.rows);
        frame.Put<uint8_t>(3, 2).Put(4, 777).Put(8, each.told);
        for (int row = 1; row < each.rows; row++)
            frame.Put(12 + 92 * row, row).Put<uint8_t>(16 + 92 * row, 0x14).Put(92 + 92 * row, 500);

        const Bytes records = Records(frame);
        // An opening and a closing record of 9 bytes enclose 126 bytes per item, so two items make
        // 270.
        ASSERT_EQ(records.size(), 9u + 126 * each.records + 9) << each.rows << " " << each.told;
        EXPECT_EQ(MessageWords({records.begin(), records.begin() + 16}), "9B 09 03 00*6 9C 01 00*3 01 04");
        EXPECT_EQ(practice::Get<int>(records, 9 + 92), 500);
        EXPECT_EQ(MessageWords({records.end() - 9, records.end()}), "9B 09 03 00*2 01 00*3");
    }
}

TEST(StallFrames, TheMarketplaceAndTheWagerGameGetTheirOwn) {
    struct Market : MarketPort {
        // Only the first row names an item, so one trade record is expected; the goods come from
        // these rows, as the 20-byte frame has no room for any.
        std::vector<KStallPriceWire::ViewRow> rows{{.itemId = 5}, {}};
        int wagers = 0;
        // Accepts only frames with D at byte 3. A frame the port declines yields no records.
        bool Receive(std::span<const uint8_t> frame) override { return frame[3] == 'D'; }
        void ReceiveWager(std::span<const uint8_t>) override { wagers++; }
        std::span<const KStallPriceWire::ViewRow> NearbyItems() const override { return rows; }
    };
    CoreRig rig;
    const Market& market = rig.Plug<Market>(g_pMarket);
    EXPECT_EQ(Records(Message(Answer::Extension, 20).Text(3, "DSTP1").Put(12, 9)).size(), 9u + 126 + 9);
    EXPECT_TRUE(Records(Message(Answer::Extension, 20).Text(3, "\x02MKP1")).empty());

    rig.Receive(Message(Answer::Extension, 20).Text(3, "fOTT1"));
    EXPECT_EQ(market.wagers, 1);
    EXPECT_TRUE(rig.changes.empty());
}

TEST(StallFrames, TheOwnCharacterSitsWhileItsStallIsOpen) {
    CoreRig rig;
    const KNpc& own = Npc[rig.EnterWorld()];
    rig.Receive(Message(Answer::Extension, 4).Put<uint8_t>(3, 3));
    EXPECT_TRUE(own.m_cStallOpen);
    EXPECT_EQ(own.m_nActionState, NpcActionState::Sit);
    EXPECT_EQ(rig.Wire(practice::GameRequest::Sit.id).size(), 1u);

    // The sign is addressed by the server's id of the character, and its text runs from byte 12 to
    // the end of the frame.
    rig.Receive(Message(Answer::Extension, 15).Put<uint8_t>(3, 1).Put(4, own.m_dwServerId).Put(8, 99).Text(12, "buy"));
    EXPECT_EQ(own.GetstrInfo(NpcInfo::StallText), "buy");
    rig.Receive(Message(Answer::Extension, 4).Put<uint8_t>(3, 5));
    EXPECT_FALSE(own.m_cStallOpen);

    // Closing the stall did not make the character stand up, so opening it again must not send a
    // second request to sit.
    rig.Receive(Message(Answer::Extension, 4).Put<uint8_t>(3, 3));
    EXPECT_EQ(rig.Wire(practice::GameRequest::Sit.id).size(), 1u);  // it sits still
    // This frame goes only through the translator, not through the rig, and still the stall is
    // closed: translating itself changes the character's state.
    EXPECT_EQ(MessageWords(Records(Message(Answer::Extension, 4).Put<uint8_t>(3, 4))), "9B 00*8");
    EXPECT_FALSE(own.m_cStallOpen);
}

// --- The rest ----------------------------------------------------------------------------------------------------------

TEST(CoreBridge, ScriptQuestionsAndGuildExtensionsAreRewritten) {
    CoreRig rig;
    // Two text fields of 32 bytes start at 5 and 45 and are joined with a bar, so the text length
    // in the record is 6. The number 300 is kept whole as 2C 01 further on, but in the single byte
    // at 6 it is capped at FF.
    const Bytes ask = Records(
        Message(Answer::ScriptDialog, 77).Put<uint8_t>(3, 2).Text(5, "ab").Put(37, 1).Put(41, 300).Text(45, "cde"));
    ASSERT_EQ(ask.size(), 3280u);
    EXPECT_EQ(MessageWords({ask.begin(), ask.begin() + 24}),
              "74 CF 0C 00 0B 00 FF 01*2 00*3 01 00*3 2C 01 00*2 06 00*3");
    EXPECT_EQ(practice::GetText(ask, 1224, 32), "ab|cde");

    // Only the first byte changes to FD and the rest is copied. The same extension one byte longer
    // is dropped.
    EXPECT_EQ(MessageWords(Records(MessageBytes("C2 0C 00 17 45 00*8"))), "FD 0C 00 17 45 00*8");
    EXPECT_TRUE(Records(MessageBytes("C2 0D 00 17 45 00*9")).empty());
    EXPECT_EQ(MessageWords(Records(MessageBytes("A5 04 00 01 10"))), "FD 04 00 01 10");
}

TEST(CoreBridge, ADamagedScriptQuestionIsDroppedOrCutAndWhatFollowsItArrives) {
    CoreRig rig;
    const auto question = [](size_t size, uint8_t kind) { return Message(Answer::ScriptDialog, size).Put(3, kind); };
    const Bytes next = MessageBytes("A5 04 00 01 10");
    // One byte short of 77, far too short, and of another kind. Each question must vanish while
    // the packet behind it still comes through.
    for (const Message& damaged : {question(76, 2), question(4, 2), question(77, 1)}) {
        const std::span<const uint8_t> bytes = damaged;
        Bytes payload(bytes.begin(), bytes.end());
        payload.insert(payload.end(), next.begin(), next.end());
        EXPECT_EQ(Records(payload), Records(next)) << bytes.size();
    }
    // The length field claims 500 bytes, so the translator waits and Records hands back the 77
    // bytes untouched.
    EXPECT_EQ(Records(question(77, 2).Put<uint16_t>(1, 500)).size(), 77u) << "longer than what came: no record is made";

    // The x's leave no terminating zero in either text field, so each must stop at its 32 bytes.
    // The -7 is written over them afterwards and ends up as 0 in the byte that capped 300 at FF.
    const Bytes unended = Records(question(90, 2).Text(5, std::string(85, 'x')).Put(41, -7));
    ASSERT_EQ(unended.size(), 3280u);
    EXPECT_EQ(unended[6], 0) << "the longest answer";
    EXPECT_EQ(practice::GetText(unended, 1224, 100), std::string(32, 'x') + "|" + std::string(32, 'x'));
}

TEST(CoreBridge, TitlesCampsAndCoinsReachTheModel) {
    CoreRig rig;
    rig.EnterWorld();
    rig.Receive(Message(Answer::ScriptAction, 20).Put<uint8_t>(4, 14).Put(8, 31).Put(12, 4).Put(16, 555));
    rig.Receive(Message(Answer::Camp).Put(1, 555).Put(5, 2));
    // Kind 3 sets the amount of Xu. Kind 2 comes after it, so the 9 would show if it went to the
    // same place.
    rig.Receive(Message(Answer::Purse).Put<uint8_t>(1, 3).Put(2, 250));
    rig.Receive(Message(Answer::Purse).Put<uint8_t>(1, 2).Put(2, 9));

    EXPECT_EQ(ZqLinuxNpcIdentity::State().find(555)->title, 31);
    EXPECT_EQ(ZqLinuxNpcIdentity::State().find(555)->camp, 2u);
    EXPECT_EQ(ClientPlayer().m_ItemList.GetXuAmount(), 250);
    EXPECT_TRUE(rig.changes.empty());
}

TEST(CoreBridge, TheRideRequestSwitchesAtOnce) {
    CoreRig rig;
    const KNpc& own = Npc[rig.EnterWorld()];
    for (const bool rides : {true, false}) {
        ClientMessage(ClientMessageId::Ride).Send();
        EXPECT_EQ(own.m_bRideHorse, rides);
        // The request carries the state before the switch: 0 when mounting and 1 when dismounting.
        // The character has already changed by then, with no answer from the server.
        EXPECT_EQ(rig.wire.back()[11], !rides);
    }
    EXPECT_FALSE(rig.Changes<CoreDataChangedId::PlayerDataRefresh>().empty());
}

TEST(CoreBridge, TheAssistantHearsOfAPickupThatHasLeft) {
    struct Watcher : AssistantPort {
        std::vector<int64_t> heard;
        void ZqAutoObservePickupRequest(uint32_t id, int place, int x, int y) override { heard = {id, place, x, y}; }
    };
    CoreRig rig;
    const auto& assistant = rig.Plug<Watcher>(g_pAssistant);
    g_pBridge->PickupSent(1000, 3, 4, 5);
    EXPECT_EQ(assistant.heard, (std::vector<int64_t>{1000, 3, 4, 5}));
}

TEST(DynamicShop, HoldsTheScriptsGoodsAndLeavesThePoolAlone) {
    using namespace ServerSays;
    CoreRig rig;
    rig.EnterWorld();
    // A potion is written as a table of three keys, whose count must match the pairs that follow.
    const auto potion = [](int price) {
        return "\x03" + Count(3) + Key("tbProp") + Array({Number(1)}) + Key("nPrice") + Number(price) + Key("nCount") +
               Number(5);
    };
    const std::string sword = "\x03" + Count(2) + Key("tbProp") + Array({Number(0)}) + Key("nUpgradeLevel") + Number(2);
    // The bare number 4 is not a table and is skipped, while the potion with price 0 stays. The
    // four goods thus have indexes 0 to 3, with the potion for 30 at 2 and the sword at 3.
    const std::string values = ValuesOf({potion(10), Number(4), potion(0), potion(30), sword});
    // The pool's count is taken before the goods arrive, because the shop must hold its items
    // without using up places there.
    const int used = ItemSet.GetCount();
    rig.Receive(Goods(values));

    ASSERT_EQ(BuySell.GetDynamicCount(), 4);
    EXPECT_EQ(BuySell.GetItemDataByidx(2)->m_Genre, ItemGenre::Medicine);
    EXPECT_EQ(BuySell.GetItemDataByidx(2)->m_Price, 30);
    EXPECT_EQ(BuySell.GetItemDataByidx(2)->m_StackCount, 5);
    EXPECT_EQ(BuySell.GetItemDataByidx(0)->m_BasePrice, 10);
    EXPECT_EQ(BuySell.GetItemDataByidx(3)->IsPurple(), 2);
    EXPECT_EQ(ItemSet.GetCount(), used);
    EXPECT_EQ(rig.ChangeNumbers(), std::vector{CoreDataChangedId::NpcShopOpen::kNumber});

    rig.Receive(Goods(values.substr(0, 30)));
    EXPECT_EQ(BuySell.GetDynamicCount(), 4);  // a damaged list changes nothing
}

TEST(DynamicShop, ScriptsCountGoldPiecesFromOne) {
    using namespace ServerSays;
    CoreRig rig(AddItemTables);
    rig.EnterWorld();
    // The script's row is one higher than the table's, so 1 is added here and the bridge has to
    // take it off again.
    const auto piece = [](int quality, int row) {
        return "\x03" + Count(3) + Key("tbProp") + Array({Number(0), Number(row + 1)}) + Key("nQuality") +
               Number(quality) + Key("nCurDurability") + Number(7);
    };
    using namespace TestItems;
    rig.Receive(Goods(ValuesOf({piece(1, kGoldArmor.detail), piece(4, kPlatinumSword.detail)})));

    ASSERT_EQ(BuySell.GetDynamicCount(), 2);
    // The expected names come from pieces made directly with the recipes' own rows; a row off by
    // one would bring up another piece.
    EXPECT_EQ(BuySell.GetItemDataByidx(0)->m_Name, Item[ItemSet.AddGold(kGoldArmor)].m_Name);
    EXPECT_EQ(BuySell.GetItemDataByidx(1)->m_Name, Item[ItemSet.AddGold(kPlatinumSword)].m_Name);
    EXPECT_EQ(BuySell.GetItemDataByidx(1)->m_Durability, 7);
}
