/*
 * Puts a new character among the goblins, sets the assistant up by working its window, and reads
 * the outcome from the server. Pass() and Until() let time go by in frames of the stage. Questions
 * to the server go through server.Do(), whose function leaves its result in a local variable of
 * the caller. SetUp() fills route and gives the potions that the other steps build on.
 */
#include "tests/flow/AssistantRoad.h"

#include "assistant/core/KAutoPlayCore.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"

#include <fstream>

using practice::ItemPlace;
using practice::Realm;
using namespace sample;

static constexpr auto kFrame = 55ms;  // just shorter than a logic frame, so no state is passed over

void AssistantRoad::SetUp() {
    // The bool serves as index: native rules take display 0, the script display 1.
    UseDisplay(kDisplays[ByScript()]);
    // The unnamed stream closes at the end of the statement, so the file is whole before the
    // character enters.
    if (!ByScript()) std::ofstream(stage.storage() + "AutoPlayCore.ini") << "[LuaAuto]\nBackend=0\n";
    server.Calm();
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    server.Do(character, [&](Realm& realm, practice::Player& player) {
        GiveMoney(player, 2000);
        // Takes the places of the first three goblins. At least one is needed, as route.back() is
        // used below.
        for (const practice::Being* being : realm.MapOf(MapId::Field).beings)
            if (being->place && being->place->name == "goblin" && route.size() < 3) route.push_back(being->place->at);
    });
    SetPotions(kPotions);
    server.Put(character, MapId::Field, route.back());
    Pass(1s);
}

void AssistantRoad::TearDown() { ExpectNoComplaints(); }

// --- The window ------------------------------------------------------------------------------------------------------

void AssistantRoad::SetUpFighting() {
    hand.Switch("combat.enabled");
    hand.ChooseSkill("attack", SkillId::ThrownAxe);
    hand.Type("combat.sweep_radius", "300");
    for (const Point point : route) {
        // The button takes no coordinates, so the character is put on each point first. The 0.3 s
        // come to 5 frames of 55 ms, time for the client to learn of the new place.
        server.Put(character, MapId::Field, point);
        Pass(0.3s);
        hand.Press("route.add_point");
    }
    hand.Switch("movement.route.enabled");
}

void AssistantRoad::SetUpTownTrips() {
    hand.Switch("recovery.life.enabled");
    hand.Type("recovery.life.amount", "0");
    hand.Type("recovery.life.percent", "99");
    hand.Type("recovery.life.delay_ms", "1000");
    hand.Switch("recovery.portal.no_hp.enabled");

    hand.Switch("logistics.enabled");
    hand.Switch("logistics.buy_hp.enabled");
    hand.Type("logistics.buy_hp_count", std::to_string(kPotions));
    hand.Choose("medicine.hp", "Thuốc trị thương");
    hand.Switch("logistics.driver.enabled");
}

void AssistantRoad::Start() {
    hand.Press("ui.start_stop");
    // The window may have gone with the first press, so this is pressed only while its content can
    // be found.
    if (stage.find(AutoTag::Content)) hand.Press("ui.save_close");
    EXPECT_TRUE(KAutoPlayCore::getInstance().IsRunning()) << KAutoPlayCore::getInstance().GetProgressText();
}

// --- Time ------------------------------------------------------------------------------------------------------------

void AssistantRoad::Pass(engine::Seconds time) { stage.step(kFrame, static_cast<int>(std::lround(time / kFrame))); }

// Tests the condition before the first frame, so one that already holds costs no time, and once
// more after the last. With 60 s it gives up after 1091 frames, at 60.005 s.
testing::AssertionResult AssistantRoad::Until(const std::function<bool()>& condition, engine::Seconds longest) {
    for (engine::Seconds time{}; !condition(); time += kFrame) {
        if (time >= longest) {
            SavePicture("assistant-stuck");
            const Books books = ReadBooks();
            return testing::AssertionFailure()
                   << "not in " << longest.count() << " s; it is at " << testing::PrintToString(books.at) << " of map "
                   << books.map << ": \"" << KAutoPlayCore::getInstance().GetProgressText() << '"';
        }
        stage.step(kFrame);
    }
    return testing::AssertionSuccess();
}

// --- The server ------------------------------------------------------------------------------------------------------

static bool IsOf(const practice::OwnedItem& item, ItemKind kind) {
    return ItemKind{item.goods.genre, item.goods.detail, item.goods.particular} == kind;
}

// For goods that do not stack, amount is no count: WeaponDurability() reads the state of the
// weapon from it. So a stack of 3 potions adds 3, but a thing that cannot stack adds 1 whatever
// its amount.
int AssistantRoad::Books::Count(ItemKind kind, ItemPlace place) const {
    int pieces = 0;
    for (const practice::OwnedItem& item : bag.Items())
        if (item.spot.place == place && IsOf(item, kind)) pieces += item.goods.largestStack ? item.amount : 1;
    return pieces;
}

int AssistantRoad::Books::WeaponDurability() const {
    return bag.At({ItemPlace::Worn, static_cast<int>(practice::BodyPart::Weapon)})->amount;
}

// A copy of the moment; what changes on the server later needs a new call.
AssistantRoad::Books AssistantRoad::ReadBooks() {
    std::optional<Books> books;
    server.Do(character, [&](Realm&, practice::Player& player) {
        books = {player.map->Id(), player.at, player.IsAlive(), {player.level, player.experience}, player.bag};
        books->life = {player.life, player.mostLife};
        books->mana = {player.mana, player.mostMana};
    });
    return *books;
}

void AssistantRoad::SetPotions(int count) {
    server.Do(character, [&](Realm&, practice::Player& player) {
        const auto isPotion = [](const auto& item) { return IsOf(item, ItemId::LifePotion); };
        // Sets the first stack found, so the character must still have a potion. What SetAmount()
        // returns is sent to the player, so that the client's bag follows.
        player.Send(player.bag.SetAmount(std::ranges::find_if(player.bag.Items(), isPotion)->id, count));
    });
}

practice::Goods AssistantRoad::GoodsOf(ItemKind kind) {
    practice::Goods goods;
    server.Do([&](Realm& realm) { goods = realm.items.Plain(kind).goods; });
    return goods;
}

// Returns the id by which Lies() asks whether the thing is still there.
uint32_t AssistantRoad::Drop(const practice::Goods& goods, Point near) {
    uint32_t id = 0;
    server.Do(
        [&](Realm& realm) { id = DropItem(realm, realm.MapOf(MapId::Field), near, goods, AmountOfNew(realm, goods)); });
    return id;
}

bool AssistantRoad::Lies(uint32_t thing) {
    bool lies = false;
    server.Do([&](Realm& realm) { lies = realm.FindThing(thing); });
    return lies;
}
