/*
 * Walks a player through the windows of the sample world by a table of ways, each with the steps
 * that open something, the signs that it is open and the steps that close it. Opens brings the
 * player to the person, if the way has one, lets Take perform the steps and waits for both signs:
 * a shown node and the exact set of open windows. Closes takes the closing steps until both are
 * gone. A step is the name of a node to tap, or a method where such a tap will not do. Since the
 * set must match exactly, a window left over from one way fails the next.
 */
#include "tests/flow/strain/WindowWays.h"

#include "core/item/KItem.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/wager/ZqOtt.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Realm.h"
#include "tests/ui/assistant/AssistantHand.h"

#include <algorithm>
#include <ranges>

using enum WorldWindowTag;
using engine::Node;
using sample::MapId::Village;
using W = WindowWays;

// clang-format off
const std::vector<W::Way> W::kWays = {
    // name            person         opening                                       windows                   shows            closing
    {"character",      {},            {"role"},                                     {RoleState},              "role-points",   {"close"}},
    {"bag",            {},            {"items"},                                    {Inventory},              "inventory-arrange", {"close"}},
    {"partner bag",    {},            {"items", "inventory-expand"},                {Inventory, PartnerBag},  "inventory-locked-grid", {"close", "close"}},
    {"tooltip",        {},            {"items", &W::TapPotions},                    {Inventory},              "Sử dụng",       {&W::TapAside, "close"}},
    {"split",          {},            {"items", &W::TapPotions, "Tách"},            {Inventory},              "btn_confirm_small", {"btn_cancel_small", &W::TapAside, "close"}},
    {"pricing",        {},            {"items", "btn_pricing", &W::TapPotions},     {Inventory},              "price-input",   {"price-cancel", "close"}},
    {"skills",         {},            {"skills"},                                   {Skills},                 "skill-points",  {"close"}},
    {"quests",         {},            {"task"},                                     {TaskInfo},               "quests",        {"close"}},
    {"system menu",    {},            {"settings"},                                 {Options},                "leave game",    {"back"}},
    {"settings",       {},            {"settings", "options"},                      {Options},                "option-checkboxes", {"close"}},
    {"treasure shop",  {},            {"shop"},                                     {DynamicShop, Inventory}, "card",          {"close", "close"}},
    {"friends",        {},            {"friend"},                                   {FriendList},             "relations",     {"close"}},
    {"party",          {},            {"team"},                                     {Team},                   "nearby",        {"close"}},
    {"guild",          {},            {"battle"},                                   {TongInfo},               "post",          {"close_guild"}},
    {"rankings",       {},            {"bxh"},                                      {ActivityGuide},          "rankings",      {"close"}},
    {"battle report",  {},            {"guide"},                                    {TongKimRank},            "close",         {"close"}},
    {"marketplace",    {},            {"chotroi", &W::AwaitMarket},                 {Marketplace},            "card-0",        {"market-close"}},
    {"hunting guide",  {},            {"cave"},                                     {MoveToMap},              "close",         {"close"}},
    {"world map",      {},            {"world_map"},                                {WorldMap},               "map picture",   {"close"}},
    {"assistant",      {},            {&W::HoldAssistantButton},                    {AutoPlay},               "ui.start_stop", {"close"}},
    {"attack mode",    {},            {"attack_mode"},                              {},                       "btn_pk_1",      {"btn_pk_0"}},
    {"emoticons",      {},            {"chat face"},                                {},                       "emoticons",     {"chat face"}},
    {"request",        {},            {&W::BeInvited, "message"},                   {MessageDialog},          "agree",         {"refuse"}},
    {"death",          {},            {&W::Die},                                    {MessageDialog},          "return",        {"return"}},
    {"question",       "healer",      {},                                           {NpcDialog},              "question",      {"answer_2"}},
    {"pages",          "clerk",       {"answer_0"},                                 {TalkDialog},             "page",          {&W::TurnPages}},
    {"input",          "clerk",       {"answer_1"},                                 {StringInput},            "input",         {"btn_cancel_small"}},
    {"hand-in",        "clerk",       {&W::ScrollAnswers, "answer_3", &W::TapPotions, "Đặt vào"},
                                                                                    {Give, Inventory},        "btn_confirm_small", {"btn_cancel_small", "close"}},
    {"shop",           "healer",      {"answer_1"},                                 {NpcShop, Inventory},     "shop buy",      {"shop close"}},
    {"storage",        "keeper",      {"answer_0"},                                 {StoreBox, Inventory},    "deposit",       {"close storage", "close"}},
    {"foundry",        "smith",       {"answer_0"},                                 {Compound, Inventory},    "action",        {"closebtn"}},
    {"founding",       "elder",       {"answer_3", "answer_0"},                     {TongCreate},             "guild_name",    {"cancel"}},
    {"player's card",  "trader",      {"target card"},                              {PlayerSelect},           "Giao dịch",     {&W::DropCard}},
    {"equipment",      "trader",      {"target card", "Tin tức"},                   {PlayerSelect, ViewRoleState}, "close",    {"close", &W::DropCard}},
    {"trade",          "trader",      {"target card", "Giao dịch"},                 {PlayerTrade},            "own-money",     {"btn_cancel_big"}},
    {"wager",          "trader",      {"target card", "OTT"},                       {PlayerSelect, Inventory}, "ott-title",    {"ott-cancel", "ott-leave", &W::DropCard}},
    {"stall",          "stallkeeper", {},                                           {PlayerShop},             "stall-seller",  {&W::LeaveStall}},
};
// clang-format on

const W::Way& W::WayTo(std::string_view name) {
    // Names are compared whole and the first match wins, so two ways of one name would hide the
    // later. An unknown name throws, which stops a test with a mistyped way at once.
    const auto found = std::ranges::find(kWays, name, &Way::name);
    if (found == kWays.end()) throw std::invalid_argument("no way to " + std::string(name));
    return *found;
}

void W::SetUp() {
    takesPictures = false;
    DealRoad::SetUp();
    // The waits in this class are multiples of this frame: 0.11s is one frame, 0.22s two, 0.33s
    // three and 0.55s five. Whoever changes it changes how many frames each of them gives the
    // client.
    frameTime = 110ms;
    server.Do(character, [](practice::Realm& realm, practice::Player& own) {
        // The purse is changed on the server and then told to the client, which would otherwise go
        // on showing the old sum. The guild's act is called directly, without a talk to anyone.
        own.bag.money.carried = 100'000;
        own.Send(own.bag.TellMoney());
        realm.rules.acts.at("guild")(realm, own, "3");
    });
    // Until the state of the wager has been synced, no way is begun.
    ASSERT_TRUE(Until([] { return ZqOtt::Current().synced; }));
}

// --- Going a way -----------------------------------------------------------------------------------------------------

testing::AssertionResult W::Opens(const Way& way) {
    if (!way.person.empty()) {
        // Put a little beside the person, not on the same spot, and given five frames for the
        // person to come into the client's sight. Known answers null when that has not happened,
        // which is reported here instead of tapping on nothing.
        server.Put(character, Village, server.PlaceOf(Village, way.person) + Point{-40, 60});
        Pass(0.55s);
        const KNpc* const person = Known(IdOf(server, character, way.person));
        if (!person) return testing::AssertionFailure() << way.name << ": no " << way.person << " in sight";
        TapCharacter(*person);
        Pass(0.22s);
    }
    Take(way.opening);
    // A missing node makes Take record a failure and return, but does not end this method: it
    // still waits here, and its message then adds which windows are open. Both conditions are
    // asked in every round, as a window can be open before the node in it is shown.
    if (!Until([&] { return FrontMost(way.shows) && Has(way.windows); }, 3s))
        return testing::AssertionFailure()
               << way.name << " does not show \"" << way.shows << "\": " << Has(way.windows).message();
    return testing::AssertionSuccess();
}

testing::AssertionResult W::Closes(const Way& way) {
    // Ways without windows, such as the attack mode, are judged by their node alone, since for
    // them the set of windows is empty all along.
    const auto isClosed = [&] { return !FrontMost(way.shows) && Has({}); };
    // Each step goes to Take by itself so that the state is asked again before the next. If the
    // first "close" of the partner bag already closed everything, the second is skipped rather
    // than failing for want of a button.
    for (const Step& step : way.closing)
        if (!isClosed()) Take({step});
    if (Until(isClosed, 3s)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << way.name << " does not close: " << Has({}).message();
}

void W::CloseAll() {
    // The loop runs over a set that OpenWindows has built for it, so a window that closes does not
    // disturb the iteration. The message box is taken off the world by its tag afterwards.
    for (const WorldWindowTag tag : OpenWindows()) g_GameWorld->windows().PressClose(tag);
    g_GameWorld->removeChild(int(MessageBox));
}

void W::Take(const std::vector<Step>& steps) {
    for (const Step& step : steps) {
        // Null when the step holds a method instead of a text, and then the variant's second
        // alternative is called on this object.
        const char* const* const name = std::get_if<const char*>(&step);
        if (!name)
            (this->*std::get<1>(step))();
        else if (Until([&] { return FrontMost(*name); }, 3s))
            Press(FrontMost(*name), 0.22s);
        else
            FAIL() << "no \"" << *name << "\" to tap";
    }
}

Node* W::FrontMost(std::string_view name) const {
    // Several open windows may have a node of the same name, "close" above all. The last one found
    // that is shown counts as the front one, so two taps on "close" in the treasure shop's way
    // close one window after the other. Null when none is shown.
    const std::vector<Node*> nodes = stage.findAll(name);
    const auto found = std::ranges::find_if(nodes | std::views::reverse, &Node::isShown);
    return found == nodes.rend() ? nullptr : *found;
}

W::Tags W::OpenWindows() {
    Tags open;
    // Without a world the set stays empty. The pieces of the HUD are erased at the end, as they
    // would otherwise keep Closes from ever seeing an empty set.
    for (const WindowKind& kind : WindowKinds())
        if (g_GameWorld && g_GameWorld->windows().IsOpen(kind.tag)) open.insert(kind.tag);
    for (const WorldWindowTag piece : {QuickUseBar, TaskTrace, TopControl, FlyNewsA, FlyNewsB}) open.erase(piece);
    return open;
}

testing::AssertionResult W::Has(const Tags& windows) const {
    testing::AssertionResult result(OpenWindows() == windows);
    // The open windows are listed on success too, because Opens and Closes quote this message even
    // when the windows are right and only the node is wrong.
    result << "open are";
    for (const WorldWindowTag tag : OpenWindows()) result << " " << int(tag);
    return result;
}

// --- Steps that are no tap on a name ---------------------------------------------------------------------------------

void W::TapPotions() {
    // The picture's name ends in the item's id, which differs from run to run, so it is built from
    // the stack that lies in the bag at this moment.
    Press(FrontMost("item_" + std::to_string(Item[InBag(sample::ItemId::LifePotion).item].m_ID)), 0.11s);
}

void W::HoldAssistantButton() { AssistantHand(stage).Open(); }
void W::TapAside() { Tap(engine::Vec2{2, 300}); }

void W::TurnPages() {
    // One tap for each page, at a fixed point. A talk with more than three pages would stay open,
    // and Closes would report it.
    for (int page = 0; page < 3; page++) Tap(engine::Vec2{520, 290});
}

void W::BeInvited() {
    server.Visit(character);
    Pass(0.33s);
    // The visit can bring other requests as well. They are dropped so that the tap on "message"
    // which follows opens the invitation to a team.
    g_GameWorld->requests().DropIf(
        [](const NotifyMessage& each) { return each.kind != NotifyMessageKind::TeamInvite; });
}

void W::ScrollAnswers() {
    ASSERT_TRUE(Until([&] { return FrontMost("answers"); }, 3s));
    // Measured only once the list is shown. The drag moves the finger by 20 units, 50 to the side
    // of the middle, and the wait after it gives the list five frames to come to rest before the
    // next step taps an answer.
    const engine::Vec2 middle = FrontMost("answers")->worldBounds().center();
    stage.drag(middle + engine::Vec2{50, -10}, middle + engine::Vec2{50, 10});
    Pass(0.55s);
}

void W::DropCard() {
    for (int tap = 0; tap < 2; tap++) TapAside();  // the first only folds it
}

/// In the field. The way back leads to the village.
void W::Die() {
    PutAt(sample::MapId::Field, "arrival");
    server.Hurt(character, 1'000'000);
}

void W::AwaitMarket() { Pass(1s); }
