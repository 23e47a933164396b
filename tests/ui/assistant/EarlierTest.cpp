/*
 * Runs the assistant routines of namespace earlier against a rig that records outgoing messages
 * and a test server that answers on request. A test fills state.values or state.lists, builds a
 * routine or an editor from that state and calls it repeatedly, because the routines keep their
 * waits and progress between calls. Results are read from rig.sent, from the character and global
 * objects, or from the settings files after a save. Where an answer matters, server.Settle() has
 * to come before the next call. Pauses are counted in calls, not in clock time.
 */
#include "assistant/core/DefaultFiles.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/KTeam.h"
#include "core/world/KObj.h"
#include "engine/widget/Switch.h"
#include "game/chat/PendingRequests.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/assistant/unopened/Fight.h"
#include "ui/assistant/unopened/ListEditor.h"
#include "ui/assistant/unopened/Loot.h"
#include "ui/assistant/unopened/Movement.h"
#include "ui/assistant/unopened/Pages.h"
#include "ui/assistant/unopened/Party.h"
#include "ui/assistant/unopened/Recovery.h"
#include "ui/assistant/unopened/TownTrip.h"
#include "ui/common/Captions.h"

using namespace earlier;

namespace {

struct Earlier : ItemWindowTest {
    Earlier() { ResetAuto(); }
    // g_ScenePlaceVN is global and outlives the fixture, so a route loaded by one test would
    // otherwise still be there in the next.
    ~Earlier() override { g_ScenePlaceVN.LoadNode(""); }

    // The first element of a message is its kind, so every recorded message must have at least one
    // element. The count covers what was sent since the last rig.Forget().
    int Sent(ClientMessageId id) const {
        return std::ranges::count(rig.sent, id, [](const auto& message) { return ClientMessageId(message[0]); });
    }
    /// In which call of it a message of this kind first leaves; 0: in none.
    int CallsUntil(ClientMessageId id, const std::function<void()>& routine, int most = 400) {
        // Messages from before must go, or the count would end at call 1. The routine keeps its
        // own waits, so a second CallsUntil right after a hit measures the pause: 50 means 49
        // silent calls and then one that sends.
        rig.Forget();
        for (int call = 1; call <= most; call++)
            if (routine(); Sent(id)) return call;
        return 0;
    }

    State state;
    KNpc& own = *OwnNpc();
};

}  // namespace

TEST_F(Earlier, ThePagesWriteTheirValuesAndTheRouteIntoTheCharactersFile) {
    const std::string path = AutoLegacySettingsPath(own.m_szName);
    // No control here is bound to LeftSkill_0. It must still be 7 after the save, which shows that
    // saving keeps keys it did not set.
    rig.folder.AddLoose(path, "[AAAA]\nLeftSkill_0=7\n");
    Pages* const pages = Pages::create(state);
    world.add(pages, 55);
    const engine::Switch* const origin = pages->AddSwitch("IsXiTong", {600, 300});
    pages->AddSwitch("IsMoveRoute", {700, 300});
    const std::vector<std::string> options{"1", "2", "3", "4", "5", "6", "7"};
    for (const auto& [binding, y] : {std::pair{"blood", 400}, {"Mana", 250}}) {
        Tap(pages->AddComboBox(pages->Page(1), options, {100, 24}, {500, float(y)}, "none", binding));
        auto& choices = static_cast<engine::ListView&>(*stage.find(std::string(binding) + " options"));
        EXPECT_EQ(choices.contentSize().height, 160);
        Tap(choices.row(2));
        EXPECT_EQ(stage.textOf(binding), "3");
    }
    pages->touchPageBtnEvent(2);
    // The order counts: IsXiTong is tapped first and must be off once IsMoveRoute has been tapped
    // too.
    for (const char* key : {"IsXiTong", "IsMoveRoute"}) Tap(key);
    EXPECT_FALSE(origin->isOn());
    EXPECT_EQ(ClientPlayer().m_AutoPlay.options[9], 2);

    g_ScenePlaceVN.LoadNode("300,700");
    RouteEditor* const route = RouteEditor::create({120, 100});
    route->AddPointHere();
    // The notes show cells, and the numbers fit cells of 256 by 512 units rounded down: 300,700
    // gives (1,1), and the character's place 5376,10752 gives (21,21).
    EXPECT_EQ(route->row(0)->note() + route->row(1)->note(), "(1,1)(21,21)");
    state.SaveConfig();
    KIniFile file;
    file.Load(path);
    // The old 7 is followed by a single 3. Both boxes were set to 3, so one of the two Kind keys
    // reads back empty.
    EXPECT_EQ(file.GetString("AAAA", "LeftSkill_0") + file.GetString("FFFF", "KindBlood") +
                  file.GetString("FFFF", "KindMana"),
              "73");
    EXPECT_EQ(file.GetString("BBBB", "IsJiaoBen") + file.GetString("BBBB", "IsXiTong"), "10");
    // The route is stored in world coordinates, not in cells, and a space follows each point, the
    // last one included.
    EXPECT_EQ(file.GetString("BBBB", "PathEditBox"), "300,700 5376,10752 ");
    // state is a member of this fixture and is destroyed before the members of its base, so pages,
    // created from state, leaves the world while state still exists.
    pages->remove();
}

TEST_F(Earlier, SavedListsComeBackWithAllTheirEntries) {
    rig.folder.AddLoose(std::string(LegacyFile::kAttributeNames), "200\tSpeed\n");
    state.lists.Load();
    ListEditor* const editor = ListEditor::create(state.lists, {320, 200});
    editor->ShowListAutoFilter(ListKind::Black);
    for (int i = 0; i < 70; i++) editor->AddName(std::string(80, 'a' + i % 26));
    // The last letter takes three bytes in UTF-8, which makes the row 65 bytes long. A plain cut
    // at 63 would keep one byte of that letter, so the name has to end at 62.
    editor->row(0)->setNote(std::string(62, 'a') + "ệ");
    editor->SaveListAutoFilter();
    editor->ShowListAutoFilter(ListKind::Red);
    editor->clear();
    for (const char* row : {"ring,3", "sword"}) editor->AddName(row);
    editor->SaveListAutoFilter();
    editor->ShowListAutoFilter(ListKind::AttributeRules);
    editor->clear();
    // One rule is left of these three. Luck is not among the attribute names loaded above, which
    // hold only Speed, and of the two rules for Speed the one with minimum 12 stays.
    for (const auto& [name, minimum] : {std::pair{"Speed", "0"}, {"Luck", "5"}, {"Speed", "12"}})
        editor->AddRule(name, minimum);
    editor->SaveListAutoFilter();

    // A second object reads the files again, so the checks see what was stored and not what the
    // editor still holds in memory.
    LegacyLists loaded;
    loaded.Load();
    // The names repeat after 26 rows, so 64 entries also mean that equal names are not merged.
    EXPECT_EQ(loaded.m_BlackList.size(), 64u);
    EXPECT_EQ(loaded.m_BlackList.back().size(), 63u);
    EXPECT_EQ(loaded.m_BlackList.front(), std::string(62, 'a'));  // not a part of a letter
    ASSERT_EQ(loaded.m_RedList.size(), 2u);
    EXPECT_EQ(loaded.m_RedList[0].name + std::to_string(loaded.m_RedList[0].value) + loaded.m_RedList[1].name,
              "ring3sword");
    ASSERT_EQ(loaded.m_AttributeRules.size(), 1u);
    EXPECT_EQ(loaded.m_AttributeRules[0].minimum, 12);
}

TEST_F(Earlier, ItDrinksWithPausesAndTakesAPortalWhenPotionsRunShort) {
    Give(kPotions, {0, 0}, 5);
    Recovery recovery(state);
    const auto tick = [&] { recovery.VLRecover(); };
    own.m_nCurLife = 100;
    EXPECT_EQ(CallsUntil(ClientMessageId::UseItem, tick, 5), 0);
    state.values = {{"nBaohuInfo1", "100"}, {"AmountBlood", "8"}};
    EXPECT_EQ(CallsUntil(ClientMessageId::UseItem, tick), 1);
    EXPECT_EQ(CallsUntil(ClientMessageId::UseItem, tick), 50);
    // Two of the five potions are used by now, and the wanted amount is 8: 8 - 3 = 5.
    EXPECT_EQ(NeedNum(state, Potion::Life), 5);  // three are left

    Give({.genre = 5}, {1, 0});
    // The assignment replaces the whole map, so nBaohuInfo1 is gone and the UseItem messages
    // counted from here come from the portal. It leaves on call 1, so the pause after the last
    // potion does not hold it back.
    state.values = {{"nBaohuInfo4", "1"}, {"AmountBlood", "8"}};
    EXPECT_EQ(CallsUntil(ClientMessageId::UseItem, tick), 1);
    EXPECT_EQ(CallsUntil(ClientMessageId::UseItem, tick), 150);
}

TEST_F(Earlier, AMonsterThatCannotBeHurtIsGivenUpForTheNext) {
    // The character stands at 5376,10752, so the two are 24 and 224 units away, both within the
    // FindNpcDis of 400.
    const int near = rig.Meet({.id = 1, .x = 5400, .y = 10752}), far = rig.Meet({.id = 2, .x = 5600, .y = 10752});
    state.values = {
        {"IsOpenZhanDou", "1"}, {"FindNpcDis", "400"}, {"AttackTime", "50"}, {"HorseAuto", KeyText("HorseAuto2")}};
    own.m_nLevel = 200;
    own.m_nCurAttackSpeed = 10;
    Fight fight(state);
    fight.VLAttack();
    EXPECT_EQ(own.m_nAttackTarget, near);
    EXPECT_EQ(own.m_nAttackRadius, 1000);
    int calls = 0;
    // The first VLAttack above is not in this count. The limit of 200 ends the loop should the
    // target never change.
    for (; own.m_nAttackTarget == near && calls < 200; calls++) fight.VLAttack();
    EXPECT_EQ(calls, 80);
    EXPECT_EQ(own.m_nAttackTarget, far);
}

TEST_F(Earlier, GatheringGoesRoundTheNodeAndEndsOnIt) {
    g_ScenePlaceVN.LoadNode("5376,10752");
    state.values = {{"IsMoveRoute", "1"}, {"IsGatherNpc", "1"}, {"WalkRange", "100"}};
    Movement movement(state);
    std::vector<std::pair<int, int>> visited;
    for (int step = 0; step < 9; step++) {
        movement.VLMove();
        visited.emplace_back(g_WalkState.m_nOrgX - 5376, g_WalkState.m_nOrgY - 10752);
        own.DoSpecial4(g_WalkState.m_nOrgX, g_WalkState.m_nOrgY);
    }
    // Offsets from the node: four points at a distance of 160, the same four directions at 92, and
    // the node itself as the ninth target.
    EXPECT_EQ(visited, (decltype(visited){
                           {-160, 0}, {0, -160}, {160, 0}, {0, 160}, {-92, 0}, {0, -92}, {92, 0}, {0, 92}, {0, 0}}));
    // The range is measured inclusively: 5476 - 5376 = 100 equals WalkRange and is inside, 101 is
    // not.
    EXPECT_TRUE(IsNpcInRange(state, {5476, 10752}));
    EXPECT_FALSE(IsNpcInRange(state, {5477, 10752}));
}

TEST_F(Earlier, EquipmentIsKeptByTheFirstRuleThatHolds) {
    state.values = {{"KeepPrices", "100"}};
    state.lists.m_RedList = {{"red", 2}};
    state.lists.m_AttributeNames = {{200, "Speed"}};
    // The 0 is a position in m_AttributeNames, here Speed with id 200, and 10 is the minimum. The
    // last row of the table carries that id with the value 11.
    state.lists.m_AttributeRules = {{0, 10}};
    using enum KeepReason;
    // Each row changes a fresh item and gives the reason to keep it, first in general, then when
    // it is about to be sold. Points and price protect only in the first case, attribute rules
    // only in the second. The red list wants name and series: red with series 3 misses the entry
    // {"red", 2} and is kept for its price, 101 against 100.
    const struct {
        std::function<void(KItem&)> change;
        KeepReason kept, keptFromSale;
    } rows[] = {
        {[](KItem&) {}, None, None},
        {[](KItem& item) { item.m_GoldId = 1; }, Special, Special},
        {[](KItem& item) { item.m_Point = 2; }, Purple, None},
        {[](KItem& item) { item.m_Name = "red", item.m_Series = 2; }, RedList, RedList},
        {[](KItem& item) { item.m_Name = "red", item.m_Series = 3, item.m_Price = 101; }, Price, None},
        {[](KItem& item) {
             item.m_MagicAttribs[1] = {MagicAttribId(200), 11};
         },
         None, AttributeRule},
    };
    for (const auto& row : rows) {
        KItem item;
        row.change(item);
        EXPECT_EQ(KeepTheItem(state, item, false), row.kept);
        EXPECT_EQ(KeepTheItem(state, item, true), row.keptFromSale);
    }
    // The item's name is lowered before the comparison but the list entry is not, so an entry with
    // a capital letter never matches.
    EXPECT_TRUE(IsInList({"ring"}, "Ring"));
    EXPECT_FALSE(IsInList({"Ring"}, "Ring"));
}

TEST_F(Earlier, ItThrowsAwayWhatNoRuleKeepsAndItsRequestToSortStaysInTheClient) {
    const int armor = Give(kArmor, {0, 0});
    Give(kPotions, {3, 0}, 5);
    // A price of 10 is below the KeepPrices of 100, so no rule keeps the armor and only the
    // potions remain.
    Item[armor].m_Price = 10;
    state.values = {{"AutoPickUp", "1"}, {"AutoSort", "1"}, {"KeepPrices", "100"}};
    Loot loot(state);
    for (int call = 0; call < 15; call++) loot.VLCollect();
    server.Settle();
    EXPECT_EQ(list.GetItemCount(), 1);
    EXPECT_EQ(CallsUntil(ClientMessageId::AutoCollect, [&] { loot.VLCollect(); }), 15);
    // The request was counted in rig.sent a line above, yet nothing has reached the wire.
    EXPECT_TRUE(rig.wire.empty());
}

TEST_F(Earlier, ATownTripSellsThenStoresTheMoneyAboveItsLimit) {
    own.SetFightMode(false);
    Give(kArmor, {0, 0});
    server.SetMoney(80000, 0);
    state.values = {{"SaleItems", "1"}, {"SaveMoney", "5"}};
    TownTrip trip(state);
    EXPECT_EQ(CallsUntil(ClientMessageId::Sell, [&] { trip.VLMap(); }), 1);
    // The server takes the sold armor out of its bag and tells the client, and the trip can go on
    // to the money. No money is added for the sale.
    server.Say(server.bag.Take(server.bag.Items().front().id));
    for (int call = 0; call < 4; call++) {
        // Answers must arrive before the next call, so that the trip decides on the current bag
        // and money. The Settle after the loop handles what the last call sent.
        server.Settle();
        trip.VLMap();
    }
    server.Settle();
    // SaveMoney counts in units of 10000: 80000 - 5 * 10000 = 30000 goes into the store.
    EXPECT_EQ(server.bag.money.stored, 30000);
}

TEST_F(Earlier, ThePartyRulesAnswerKickAndLeaveInTheirTime) {
    Party party(state);
    const auto tick = [&] { party.VLParty(); };
    state.values = {
        {"AutoAccept", KeyText("AutoAccept2")}, {"KickTeam", "5"}, {"LeaveTeam", "3"}, {"LeaveTeamSecond", "5"}};
    world.requests().saveMessage("Join us", NotifyMessageKind::TeamInvite, 77);
    tick();
    EXPECT_TRUE(world.requests().waiting().empty() && rig.sent.size() == 1);

    // Unlike CallsUntil, this waits for a message of any kind and returns 400 when none leaves.
    // The call that sends is included in the result.
    const auto callsUntilSent = [&] {
        rig.Forget();
        int calls = 0;
        for (; rig.sent.empty() && calls < 400; calls++) tick();
        return calls;
    };
    ClientPlayer().m_Team.m_bInTeam = true;
    g_Team.CreateTeam(own.m_dwServerId, own.m_szName, 10, 1);
    g_Team.AddMember(77, 10, "Bob");
    EXPECT_EQ(callsUntilSent(), 201);
    // From here the character is an ordinary member, so the next two counts time its own messages
    // and no longer those of a leader. The same Party object goes on, with the waits it has
    // already built up.
    ClientPlayer().m_Team.m_Figure = TeamFigure::Member;
    EXPECT_EQ(callsUntilSent(), 200);
    EXPECT_EQ(callsUntilSent(), 298);
}
