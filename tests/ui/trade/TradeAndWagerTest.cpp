/*
 * Drives the trade window and the wager's table as a player and a server would: pictures go into a
 * test folder, messages arrive through the rig, taps and keys go to the stage, and the checks read
 * what is shown and which bytes were sent. Both fixtures build on ItemWindowTest and fill the
 * global trade port, which they empty again at the end. Messages that were sent pile up until they
 * are forgotten, so the helpers that set up a state clear them before a test looks at its own. A
 * few tests need no window and feed the layout reader and the sprite decoder directly.
 */
#include "base/data/KIniFile.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/wager/WagerPort.h"
#include "core/wager/ZqOtt.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Menu.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/base/Damage.h"
#include "tests/core/Allocations.h"
#include "tests/core/WagerSays.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/trade/OttItems.h"
#include "ui/trade/OttSkins.h"
#include "ui/trade/SprCodec.h"
#include "ui/trade/TradeWindowLayout.h"

using engine::Key;
using practice::Get;
using practice::Message;
using ZqOtt::OttPhase;
using Tag = WorldWindowTag;
namespace Answer = practice::GameAnswer;
namespace Says = WagerSays;

// --- The trade window ------------------------------------------------------------------------------------------------

namespace {

// The pictures are put in the folder before any window is opened, so a test can call Start at
// once. Each button sprite has two frames of 90 by 30.
struct TradeTest : ItemWindowTest {
    TradeTest() {
        rig.folder.AddLoose("ui/spr/box_trade.spr", TestSprite{426, 400}.Bytes());
        for (const std::string name : {"agree", "confirm", "cancel"})
            rig.folder.AddLoose("ui/trade/btn_" + name + "_big.spr", TestSprite{90, 30, {}, 2}.Bytes());
        AddPicture(rig.folder, "ui/interaction/button_a_0.png", 60, 40);
        FillTradePort();
    }
    // The port is a global and outlives the fixture. Without this reset, what one test filled in
    // would still be there for the next.
    ~TradeTest() override { g_TradeWindows = {}; }

    // The 200ms let the server's messages arrive. What was sent up to then is dropped, so that a
    // test can expect an empty list or count requests from zero.
    void Start() {
        server.StartTrade();
        Pass(200ms);
        rig.Forget();
    }
    // Puts the three flags at bytes 1, 2 and 3 and hands the message straight to the client. The
    // simulated server takes no part, so a test can show any combination, even one that the server
    // did not reach by itself.
    void Locks(bool own, bool partners, bool confirmed = false) {
        rig.Receive(Message(Answer::TradeLocks).Put(1, std::array{own, partners, confirmed}));
    }
    engine::EditBox& Box() { return *static_cast<engine::EditBox*>(stage.find("own-money")); }
    engine::Rect PlaceOf(uint32_t id) { return stage.find("item_" + std::to_string(id))->worldBounds(); }
    // Reads the 32-bit sum at byte 1 of the newest message 108. One must have been sent since
    // Start, because back() needs a list that is not empty.
    int LastOffer() { return Get<int32_t>(rig.Wire(108).back(), 1); }
};

}  // namespace

TEST(TradeWindowLayout, KeysReplaceTheDefaultsOneByOne) {
    // Unusable sizes do not get through: a cell of 0 leaves 28, and an inset of -3 becomes 0. A
    // key replaces just its own coordinate, so Y=9 alone gives (214, 9) and OkX=5 alone gives (5,
    // 28).
    KIniFile file;
    file.LoadText(
        "[Grid]\nCell=0\nCellInset=-3\n[InventoryMoneyLabel]\nY=9\nFontSize=7\n"
        "[MoneyLabel]\nXOffsetFromCenter=0\nFontSize=8\n[Buttons]\nMenuY=30\nOkX=5\n");
    const TradeWindowLayout layout(file);
    EXPECT_EQ(layout.bag.cell, 28);
    EXPECT_EQ(layout.cellInset, 0);
    EXPECT_EQ(layout.bagMoney, (Vec2{214, 9}));
    EXPECT_EQ(layout.bagMoneyFontSize, 8);
    EXPECT_EQ(layout.ok, (Vec2{5, 28}));
}

TEST_F(TradeTest, ThePanelFollowsThePartnerAndCostsNothingMeanwhile) {
    const int bob = rig.Meet(ServerSays::OtherPlayer(ItemServer::kPartnerId, "Bob"));
    Give(kPotions, {0, 0}, 5);
    Start();
    EXPECT_EQ(stage.textOf("partner"), "Bob");
    EXPECT_EQ(stage.textOf("partner-guild"), "Bang: --");
    const engine::Weak<engine::Node> line = stage.find("partner-level");
    // Counted with the window already open, so that the later comparison shows whether refreshing
    // the panel creates or drops objects.
    const size_t objects = stage.objects();

    Npc[bob].m_nRebirthCount = 2;
    Npc[bob].m_nPKState = 1;
    rig.Frames(20);
    EXPECT_EQ(stage.textOf("partner-rank"), "Hạng: -- | TS: 2 | PK: On");
    // The weak pointer becomes null if the line is destroyed, so this fails when the panel is
    // rebuilt instead of getting new text in place.
    EXPECT_EQ(stage.find("partner-level"), line.get());
    EXPECT_EQ(stage.objects(), objects);
    // The slot in Npc stays the same and only its name differs from the partner's. The level must
    // then be dashes, not a number read from whoever is there now.
    Npc[bob].m_szName = "Eve";
    rig.Frames(20);
    EXPECT_EQ(stage.textOf("partner-level"), "Lv: --");
}

TEST_F(TradeTest, TheTypedMoneyIsBoundedAndOutlivesLockAndUnlock) {
    server.SetMoney(50'000, 0);
    Start();
    // Text that is not wholly a number counts as 0, so "12ab" does not become 12. The fourth entry
    // is too large for 32 bits and must end at the 50,000 held, not wrap around.
    for (const auto& [typed, offered] :
         {std::pair{"", 0}, {"-5", 0}, {"12ab", 0}, {"99999999999", 50'000}, {"32345", 32'345}}) {
        Box().setText(typed);
        Tap("btn_agree_big");
        Pass(200ms);
        EXPECT_EQ(LastOffer(), offered) << typed;
        EXPECT_EQ(Box().text(), std::to_string(offered));
        // The bag shows what remains beside the offer: with 32,345 offered, 50,000 - 32,345 =
        // 17,655.
        EXPECT_EQ(stage.textOf("bag-money"), MoneyText(50'000 - offered, 0));
    }
    EXPECT_EQ(rig.Wire(109).back()[1], 2) << "lock and unlock in turn";

    // One button serves both ways: its request has 2 in byte 1 above, and 3 once the own side is
    // locked. The lock also turns the box from plain digits into formatted money, and unlocking
    // must bring the digits back.
    Locks(true, false);
    EXPECT_EQ(Box().text(), MoneyText(32'345, 0));
    rig.Forget();
    Tap("btn_agree_big");
    EXPECT_EQ(rig.Wire(109).back()[1], 3);
    Locks(false, false);
    EXPECT_EQ(Box().text(), "32345");
    // The bag has only 17,655 left, yet 32,345 must pass. The limit therefore has to include the
    // money already on offer: 17,655 + 32,345 = 50,000.
    Tap("btn_agree_big");
    EXPECT_EQ(LastOffer(), 32'345) << "more than is left beside the offer";

    Locks(false, false);
    stage.setEdit("own-money", "7");
    Locks(false, true);
    EXPECT_EQ(Box().text(), "7") << "the partner's lock leaves what is being typed";
    // The server now ignores the tap, so the 7 in the box is never accepted. Once locked, the box
    // must show the 32,345 kept for room_trade, and then follow that sum when it changes.
    server.manners.ignores = true;
    Tap("btn_agree_big");
    Locks(true, true);
    EXPECT_EQ(Box().text(), MoneyText(32'345, 0)) << "what the server holds";
    list.SetRoomMoney(room_trade, 7);
    rig.Frames();
    EXPECT_EQ(Box().text(), MoneyText(7, 0)) << "also when it says so after the lock";
}

TEST_F(TradeTest, ItShowsTheStateThatTheServerTells) {
    Start();
    // Confirming needs both locks, and stays possible after it was done once. The own lock alone
    // decides whether money can be typed; the partner's has no say in it.
    const struct {
        bool own, partners, confirmed, mayConfirm;
        const char* status;
    } rows[] = {{true, false, false, false, "Trade_Other_Not_OK"},
                {false, true, false, false, "Trade_Other_OK"},
                {true, true, false, true, "Trade_Other_OK"},
                {true, true, true, true, "Trade_Wait_Trading"}};
    // The order of the rows matters at the end: the last one leaves both sides locked, so the
    // confirm button is enabled for the tap that follows.
    for (const auto& row : rows) {
        Locks(row.own, row.partners, row.confirmed);
        EXPECT_EQ(stage.textOf("trade-status"), KeyText(row.status));
        EXPECT_EQ(stage.find("lock-tick")->isVisible(), row.own);
        EXPECT_EQ(stage.find("confirm-tick")->isVisible(), row.confirmed);
        EXPECT_EQ(Box().isEnabled(), !row.own);
        EXPECT_EQ(static_cast<engine::MenuItem*>(stage.find("btn_confirm_big"))->isEnabled(), row.mayConfirm);
    }
    Tap("btn_confirm_big");
    EXPECT_EQ(rig.Wire(109).back()[1], 4);
}

TEST_F(TradeTest, ItemsMoveByTheirTooltipsAndNothingIsLeftBehind) {
    const uint32_t armor = Item[Give(kArmor, {2, 2})].m_ID, potions = Item[Give(kPotions, {0, 0}, 5)].m_ID;
    rig.Frames();
    // Taken before the window opens. The same count is expected after it has closed, so neither
    // the window, its items nor a tooltip may leave an object behind.
    const size_t objects = stage.objects();
    Start();
    const engine::Weak<engine::Node> untouched = stage.find("item_" + std::to_string(potions));
    const float inBag = PlaceOf(armor).left();
    Tap(PlaceOf(armor).center());
    Tap("Đặt vào");
    Pass();
    // The offer lies more than 200 to the left of the bag. Exactly one node may bear the id
    // afterwards, which shows that the item was moved and not drawn twice, while the potions keep
    // the node they had.
    EXPECT_LT(PlaceOf(armor).left(), inBag - 200);
    EXPECT_EQ(stage.findAll("item_" + std::to_string(armor)).size(), 1u);
    EXPECT_TRUE(untouched);

    server.PartnerOffers(kPotions, 3);
    Pass(200ms);
    // The partner's item has the id that follows the last one given to the player. Its tooltip
    // must lack the button for taking it out, since it is not the player's to move.
    Tap(PlaceOf(potions + 1).center());
    EXPECT_TRUE(stage.find("tooltip"));
    EXPECT_FALSE(stage.find("Tháo ra"));
    Tap(Vec2{5, 5});

    Tap("btn_cancel_big");
    EXPECT_FALSE(world.windows().IsOpen(Tag::PlayerTrade));
    EXPECT_EQ(rig.Wire(109).back()[1], 0);
    server.EndTrade(false);
    server.Settle();
    rig.Frames();
    EXPECT_EQ(server.Differences(), "");
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(TradeTest, ItIsCalledOffWhenTheSceneTakesItsWindowAway) {
    Start();
    // A second start replaces a trade that is still open. That must not send the cancelling
    // request, or the new trade would be called off as it begins.
    server.StartTrade();
    Pass(200ms);
    EXPECT_TRUE(world.windows().IsOpen(Tag::PlayerTrade) && rig.Wire(109).empty()) << "but not when it begins anew";

    world.windows().CloseShopUI();  // as the assistant does
    EXPECT_FALSE(world.windows().IsOpen(Tag::PlayerTrade));
    // Exactly one request may go out, with 0 in byte 1 as for the cancel button. The ASSERT stops
    // the test before the next line would index an empty list.
    ASSERT_EQ(rig.Wire(109).size(), 1u);
    EXPECT_EQ(rig.Wire(109)[0][1], 0);
}

TEST_F(TradeTest, AnOfferWiderThanItsGridTakesFreeCellsAndThenAList) {
    Start();
    const auto offer = [&](uint32_t id, int x, int y) {
        rig.Receive(practice::Bag::Describe({id, kPotions, 1, {ItemPlace::PartnerOffer, x, y}}));
    };
    offer(100, 0, 0);
    // Column 9 does not exist in this grid, so the item has to take a free cell. It ends 28, one
    // cell, from item 100 in the same column, which is cell (0, 1).
    offer(101, 9, 0);
    EXPECT_EQ(PlaceOf(101).center(), (PlaceOf(100).center() - Vec2{0, 28}));
    // Fills the rest of the 8 by 4 grid column by column: cell 2 is (0, 2) and cell 31 is (7, 3).
    // Cells 0 and 1 are held by items 100 and 101 already.
    for (int cell = 2; cell < 32; cell++) offer(100 + cell, cell / 4, cell % 4);
    const engine::Node& frame = *world.windows().Find(Tag::PlayerTrade)->child("frame");
    EXPECT_FALSE(frame.child("items"));
    // All 32 cells are taken, so this item cannot be placed, and only now does the frame get its
    // list.
    offer(200, 8, 0);
    ASSERT_TRUE(frame.child("items"));
    Tap(PlaceOf(200).center());
    EXPECT_TRUE(stage.find("tooltip"));
    rig.Receive(Message(Answer::RemoveItem).Put(1, 200));
    EXPECT_FALSE(stage.find("item_200"));
    EXPECT_FALSE(stage.find("tooltip")) << "it goes with its item";
}

// --- The wager's skins and items -------------------------------------------------------------------------------------

TEST(SprCodec, AFrameIsWholeOrRefused) {
    using Bytes = std::vector<uint8_t>;
    const Bytes palette{255, 128, 0};
    // Prepends an eight-byte header of four 16-bit numbers: width 2, height 1, the x offset and a
    // y offset of 0. The canvas is 3 by 1, so with an offset of 1 the frame just fits.
    const auto decode = [&](Bytes runs, uint8_t offsetX = 1) {
        runs.insert(runs.begin(), {2, 0, 1, 0, offsetX, 0, 0, 0});
        return ZqOtt::SprCodec::Pixels(runs, palette, 3, 1);
    };
    // One clear pixel, then one of alpha 128 in colour 0. Behind the offset of 1 they fill pixels
    // 1 and 2. Colours come out multiplied by alpha: 255 becomes 128, and 128 becomes 64. With an
    // offset of 2 the frame would reach 4 pixels and is refused.
    EXPECT_EQ(decode({1, 0, 1, 128, 0}), (Bytes{0, 0, 0, 0, 0, 0, 0, 0, 128, 64, 0, 128}));
    EXPECT_FALSE(decode({2, 0}, 2));
    // In turn: a row that is too short, a run that is too long, a run of length zero, data after a
    // full row, a missing colour index, and index 1 in a palette of one colour.
    for (const Bytes& runs : {Bytes{1, 0}, {3, 0}, {0, 0, 2, 0}, {2, 0, 1, 0}, {2, 9, 0}, {2, 9, 0, 1}})
        EXPECT_FALSE(decode(runs)) << testing::PrintToString(runs);

    // A damaged sprite may still decode, but then only to the full 5 * 4 * 4 = 80 bytes. A caller
    // never has to deal with a partly filled picture.
    WithDamagedCopies(TestSprite{5, 4, {}, 2}.Bytes(), [](const std::string& bytes) {
        const auto sprite = KSprFile::FromBytes({bytes.begin(), bytes.end()});
        const auto pixels = sprite ? ZqOtt::SprCodec::DecodeExpected(*sprite, 1, {5, 4, 2}) : std::nullopt;
        EXPECT_TRUE(!pixels || pixels->size() == 5 * 4 * 4);
    });
}

namespace {

// Starts each test from an idle table. Skins found or refused earlier are cleared after the new
// files are in place, because a refusal is remembered and would otherwise outlast the file that
// caused it.
struct WagerTest : ItemWindowTest {
    WagerTest() {
        AddSkin("window", 300, 566);
        AddSkin("slot", 24, 24);
        AddSkin("input", 256, 22, 4);
        for (const char* name : {"lock", "cancel"}) AddSkin(name, 96, 22);
        for (const std::string name : {"keo", "bua", "bao"}) {
            AddSkin(name, 65, 65, 3);
            for (const char* form : {"_selected", "_lose"}) AddSkin(name + form, 65, 65);
        }
        ZqOtt::ClearSkins();
        AddPicture(rig.folder, "ui/interaction/button_a_0.png", 60, 40);
        FillTradePort();
        rig.Plug<WagerPort>(g_pMarket);
        rig.Frames();
        rig.Wait(2s);
        rig.Frames();
        Answer({OttPhase::Idle, 0, 0});
    }
    ~WagerTest() override { g_TradeWindows = {}; }

    void AddSkin(const std::string& name, int width, int height, int frames = 1) {
        rig.folder.AddPackaged("spr/ui3/ott/" + name + ".spr", TestSprite{width, height, {}, frames}.Bytes());
    }
    // Acknowledges the latest request, so the client takes this as the reply to it. The state goes
    // first and its stakes after it. Earlier requests are then forgotten, and two frames let the
    // window catch up.
    void Answer(Says::Table table, const std::vector<Says::Stake>& stakes = {}) {
        table.ack = ZqOtt::Current().seq;
        rig.Receive(Says::State(table));
        for (const Says::Stake& stake : stakes) rig.Receive(Says::Item(stake));
        rig.Forget();
        rig.Frames(2);
    }
    // A game begins with an invitation for the same session, and the table follows. Answer alone
    // serves for later changes within that game.
    void Play(const Says::Table& table = {}, const std::vector<Says::Stake>& stakes = {}) {
        rig.Receive(Says::State({OttPhase::Invited, table.session, 0}));
        Answer(table, stakes);
    }
    Vec2 At(std::string_view name) { return stage.find(name)->worldBounds().center(); }
    void Press(std::string_view name) { Tap(At(name)); }
    void Type(std::initializer_list<Key> keys) {
        for (const Key key : keys) stage.key(key);
        rig.Frames(2);
    }
    /// The action, and the word that it names.
    std::pair<int, int> Sent(size_t at = 0) {
        const auto requests = rig.Wire(146);
        // An action of -1 means that nothing was sent since the last Answer, which is how the
        // tests check that a press had no effect.
        if (requests.empty()) return {-1, 0};
        return {requests.back()[44], at ? Get<int32_t>(requests.back(), at) : 0};
    }
    // The result of decoding is used unchecked, so this is for offers that are known to decode.
    // Damaged ones go through DecodeItem with a test of their own.
    static ZqOtt::ItemView View(const Message& offer) { return ZqOtt::BuildItem(*ZqOtt::DecodeItem(offer)); }
};

}  // namespace

TEST_F(WagerTest, SkinsComeFromThePacksOrElsePackagedAndFailUntilThePacksChange) {
    // Four frames instead of three make the skin unusable. Correcting the file does not help by
    // itself, as the failure is kept until the packs are opened below.
    AddSkin("keo", 65, 65, 4);
    EXPECT_FALSE(ZqOtt::Skin("../keo"));
    EXPECT_EQ(ZqOtt::SkinError(), "");
    EXPECT_FALSE(ZqOtt::SkinsReady());
    EXPECT_EQ(ZqOtt::SkinError(), "OTT resource: spr/ui3/ott/keo.spr frame 0");
    AddSkin("keo", 65, 65, 3);
    EXPECT_FALSE(ZqOtt::Skin("keo"));

    // The packaged copies now have the wrong size and the pack has the right ones, so success
    // proves that packs come first. The window is the reverse: 565 high in the pack is one too
    // few, so the packaged 566 must be used.
    AddSkin("bua", 1, 1);
    AddSkin("bao", 1, 1);
    PackWriter pack;
    pack.Add("\\spr\\ui3\\ott\\bua.spr", TestSprite{65, 65, {}, 3}.Bytes());
    pack.AddSplitSprite("\\spr\\ui3\\ott\\bao.spr", TestSprite{65, 65, {}, 3}.Bytes());
    pack.Add("\\spr\\ui3\\ott\\window.spr", TestSprite{300, 565}.Bytes());
    rig.folder.OpenPacks({pack.Finish()});
    EXPECT_TRUE(ZqOtt::SkinsReady()) << ZqOtt::SkinError();
    // With everything loaded, asking again and reconciling the windows must work from what is
    // kept, without allocating.
    EXPECT_EQ(AllocationsIn([&] { ZqOtt::SkinsReady(), g_TradeWindows.Reconcile(world); }), 0u);
}

TEST_F(WagerTest, AStakeIsBuiltWithTheAttributesThatTheServerNames) {
    // Attributes lie in blocks of 16 bytes from 208, so this fills block 7 at byte 320. It must
    // arrive as the first magic attribute, with 44 as its value, and leave the first base
    // attribute unset.
    const ZqOtt::ItemView armor =
        View(Says::Item({.goods = kArmor, .amount = 17}).Put(208 + 7 * 16, std::array{85, 44}));
    ASSERT_TRUE(armor.IsReady());
    // The amount means durability for armour, which therefore shows no count. For the default
    // goods the same field is the size of the stack.
    EXPECT_EQ(armor.item->m_Durability, 17);
    EXPECT_EQ(armor.item->m_MagicAttribs[0].value1, 44);
    EXPECT_FALSE(armor.item->m_BaseAttribs[0].IsSet());
    EXPECT_FALSE(armor.count);
    EXPECT_NE(armor.description.find("Stake"), std::string::npos);
    EXPECT_EQ(View(Says::Item({.goods = kArmor, .amount = 0})).icon, "\\spr\\item\\cucsat.spr");
    EXPECT_EQ(View(Says::Item({})).item->m_StackCount, 5);
    EXPECT_EQ(View(Says::Item({.goods = {.generation = 1, .detail = 2, .particular = 1}})).item->m_GoldId, 4);

    // Goods that the client does not know give no item, but the description must still end with
    // the id, so that the stake can be told apart.
    for (const Goods& unknown : {Goods{.genre = 3}, Goods{.detail = 2}, Goods{.genre = 1, .detail = 99}}) {
        const ZqOtt::ItemView view = View(Says::Item({.goods = unknown}));
        EXPECT_FALSE(view.IsReady());
        EXPECT_TRUE(view.description.ends_with("ID: 900"));
    }
    for (const int count : {0, 201}) EXPECT_FALSE(View(Says::Item({.amount = count})).IsReady());

    // There is nothing to expect here: the damaged copies may be refused or built, as long as
    // neither step crashes.
    WithDamagedCopies(
        engine::asText(Says::Item({.goods = kArmor}).Put(208, std::array{30, 5})), [](const std::string& bytes) {
            if (const auto offer = ZqOtt::DecodeItem({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}))
                ZqOtt::BuildItem(*offer);
        });
}

// --- The wager's window ----------------------------------------------------------------------------------------------

TEST_F(WagerTest, ItOpensTheBagForTheGameAndShowsTheResultUntilDismissed) {
    Play();
    const engine::Node& bag = *world.windows().Find(Tag::Inventory)->child("frame");
    EXPECT_NEAR(stage.find("ott-bag")->worldBounds().right(), bag.worldBounds().left() - 20, 0.01);
    EXPECT_TRUE(world.windows().WagerBlocksWorld());
    const engine::Weak<engine::Node> title = stage.find("ott-title");
    rig.Frames(5);
    EXPECT_TRUE(title) << "nothing is drawn anew";

    // Without a choice the lock sends nothing. It works only after an answer has brought back the
    // choice, 2 for "bua".
    Press("ott-lock");
    EXPECT_EQ(Sent().first, -1);
    Press("bua:0");
    EXPECT_EQ(Sent(92), std::pair(int(ZqOtt::Choose), 2));
    Answer({.ownChoice = 2});
    Press("ott-lock");
    EXPECT_EQ(Sent().first, ZqOtt::Lock);

    // Own 2 against the partner's 3 is lost. The bag that was opened for the game closes at once,
    // but the result keeps blocking the world until it is dismissed.
    Answer({.phase = OttPhase::Finished, .ownChoice = 2, .partnersChoice = 3, .result = 2});
    EXPECT_TRUE(stage.find("bua:2") && stage.find("bao:1"));
    EXPECT_EQ(stage.textOf("ott-status"), "Thất bại");
    EXPECT_FALSE(world.windows().IsOpen(Tag::Inventory));
    Press("ott-done");
    EXPECT_FALSE(world.windows().WagerBlocksWorld());
    EXPECT_TRUE(stage.find("wager")->children()[0]->children().empty());

    // This time the player opened the bag before the game. It must survive the end of the game and
    // return to its former depth.
    world.openers().openItemsPadForKind(BagKind::Plain);
    const int z = world.windows().Find(Tag::Inventory)->z();
    Play({.session = 8});
    Answer({OttPhase::Cancelled, 8});
    ASSERT_TRUE(world.windows().IsOpen(Tag::Inventory)) << "the player's own";
    EXPECT_EQ(world.windows().Find(Tag::Inventory)->z(), z);
}

TEST_F(WagerTest, TheBagAndMessageBoxesLieAboveTheTable) {
    const uint32_t id = Item[Give(kPotions, {0, 0}, 5)].m_ID;
    world.openers().openItemsPadForKind(BagKind::Plain);
    const engine::Node& bag = *world.windows().Find(Tag::Inventory);
    const int z = bag.z();
    Press("item_" + std::to_string(id));
    // Is true only if the tap reached the box. One lying under the table would stay open, so this
    // tests the order of the layers and not just that the box exists.
    const auto closesBox = [&] {
        rig.Frames();
        Tap(stage.find(int(Tag::MessageBox))->worldBounds().center());
        return !stage.find(int(Tag::MessageBox));
    };
    world.openers().ccMessageBox_new("before");
    Play();
    EXPECT_TRUE(closesBox());
    world.openers().ccMessageBox_new("during");
    EXPECT_TRUE(closesBox());

    Tap(Vec2{5, 5});
    EXPECT_FALSE(stage.find("tooltip"));
    EXPECT_GT(bag.z(), stage.find("wager")->z());
    Answer({.phase = OttPhase::Cancelled});
    EXPECT_EQ(bag.z(), z);
}

TEST_F(WagerTest, TheKeypadTakesWhatThePurseHolds) {
    // The limit is the balance plus the stake already laid: 1,000,000 + 500,000 = 1,500,000, since
    // that stake can be laid anew.
    Play({.balance = 1'000'000, .ownMoney = 500'000});
    Press("ott-own-money");
    EXPECT_EQ(stage.textOf("ott-largest"), "Tối đa: 1.500.000 lượng");
    Type({Key::Digit7, Key::Digit0});
    EXPECT_EQ(stage.textOf("ott-amount"), "70|") << "the first digit replaces the old stake";
    Press("ott-close");

    Press("ott-own-money");
    // Backspace edits the old stake where a digit would replace it: 500,000 becomes 50,000, and
    // four zeros make 500,000,000. That is over the limit, so neither Return nor OK sends it, and
    // the choice beneath the keypad cannot be pressed.
    Type({Key::Backspace, Key::Digit0, Key::Digit0, Key::Digit0, Key::Digit0, Key::Return});
    EXPECT_EQ(stage.textOf("ott-amount"), "500.000.000|");
    Press("ott-key-OK");
    Press("keo:0");
    EXPECT_EQ(Sent().first, -1);

    // Three keys bring 500,000,000 back to 500,000, the keypad's own "<" gives 50,000, and 7 makes
    // 500,007, which is within the limit.
    Type({Key::Backspace, Key::Backspace, Key::Backspace});
    Press("ott-key-<");
    Press("ott-key-7");
    Press("ott-confirm");
    EXPECT_EQ(Sent(88), std::pair(int(ZqOtt::SetMoney), 500'007));
    EXPECT_FALSE(stage.find("ott-amount"));

    Answer({});
    Type({Key::Back});
    EXPECT_TRUE(stage.find("ott-question"));
    Type({Key::Back});
    Press("ott-cancel");
    Press("ott-leave");
    EXPECT_EQ(Sent().first, ZqOtt::Leave);
}

TEST_F(WagerTest, StakesComeAndGoByTheirTooltips) {
    const uint32_t id = Item[Give(kPotions, {0, 0}, 5)].m_ID;
    // Showing a stake's tooltip takes one more item from the pool. The count at the end must be
    // this one again, or each tooltip would use up a place.
    const int pool = ItemSet.GetCount();
    Play({.partnersItems = 1}, {{}});
    Press("item_" + std::to_string(id));
    EXPECT_FALSE(stage.find("Sử dụng"));
    Tap("Đặt vào");
    EXPECT_EQ(Sent(76), std::pair(int(ZqOtt::AddItem), int(id)));
    EXPECT_FALSE(stage.find("tooltip"));

    const Says::Table both{.revision = 2, .ownItems = 1, .partnersItems = 1};
    // Both stakes bear revision 2, the same as their table. An item that is already staked stays
    // in the bag, but its button for putting it in is disabled.
    Answer(both, {{.revision = 2}, {id, 0, 2}});
    Press("item_" + std::to_string(id));
    EXPECT_FALSE(static_cast<engine::MenuItem*>(stage.find("Đặt vào"))->isEnabled());
    Tap(Vec2{5, 5});
    Press("stake_" + std::to_string(id));
    Tap("Tháo ra");
    EXPECT_EQ(Sent(76), std::pair(int(ZqOtt::RemoveItem), int(id)));

    // The same revision without stakes keeps those already received, so stake_900 can still be
    // pressed.
    Answer(both);
    stage.down(At("stake_900"));
    rig.Frames(32);
    EXPECT_TRUE(stage.find("tooltip")) << "held";
    EXPECT_FALSE(stage.find("Tháo ra"));
    stage.up();
    // The partner's stake is the same, but it belongs to a newer revision, so the tooltip of the
    // old one must go.
    Answer({.revision = 3, .partnersItems = 1}, {{.revision = 3}});
    EXPECT_FALSE(stage.find("tooltip"));

    Press("stake_900");
    EXPECT_EQ(ItemSet.GetCount(), pool + 1);
    ZqOtt::Reset();
    rig.Frames(2);
    EXPECT_FALSE(stage.find("tooltip"));
    EXPECT_EQ(ItemSet.GetCount(), pool);
}

TEST_F(WagerTest, ATapCountsOnlyOnTheTableThatWasPressed) {
    Play({.ownChoice = 1});
    stage.drag(At("ott-lock"), At("ott-lock") + Vec2{10, 0});
    rig.Frames(10);
    stage.down(At("ott-lock"));
    rig.Frames();
    // The table changes while the finger is down. The release must not lock a table that the
    // player had not seen when pressing.
    Answer({.revision = 2, .ownChoice = 1});
    stage.up();
    rig.Frames(2);
    EXPECT_FALSE(ZqOtt::Current().pending);

    // A stake that cannot be built is shown as "?", and locking is refused even when it is asked
    // for directly, past the button.
    Answer({.revision = 3, .ownChoice = 1, .partnersItems = 1}, {{.revision = 3, .goods = {.genre = 3}}});
    EXPECT_EQ(stage.textOf("stake_900"), "?");
    EXPECT_EQ(stage.textOf("ott-status"), "Thiếu dữ liệu OTT.");
    EXPECT_FALSE(ZqOtt::Send(ZqOtt::Lock));
}
