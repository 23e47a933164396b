// The assistant plays for hours, and much befalls it. Nothing may grow meanwhile.

#include "assistant/core/KAutoPlayCore.h"
#include "core/item/KItemSet.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "engine/app/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/sound/Sound.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/AssistantRoad.h"
#include "tests/flow/strain/Length.h"

#include <GLES2/gl2.h>
#include <filesystem>
#include <fstream>
#include <iostream>

using namespace sample;
using practice::Realm;

namespace {

using Counts = std::map<std::string, long>;

/// What the server saw of the play.
struct Deeds {
    int kills = 0, pickups = 0, trips = 0, purchases = 0;
};

std::chrono::duration<double> Now() { return engine::clock().steady().time_since_epoch(); }

long EntriesOf(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }

long ResidentKiB() {
    long size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * sysconf(_SC_PAGESIZE) / 1024;
}

/// By asking the graphics library, so whoever holds them.
long TexturesAlive() {
    GLuint fresh = 0;
    glGenTextures(1, &fresh);
    glDeleteTextures(1, &fresh);
    long alive = 0;
    for (GLuint name = 1; name < std::max(fresh, 100'000u); name++) alive += glIsTexture(name);
    return alive;
}

/// They fill up to their limit, and a line holds more nodes and pictures or fewer.
void EmptyChatLists(engine::Node& branch) {
    auto* const list = dynamic_cast<engine::ListView*>(&branch);
    if (list && list->count() && list->row(0)->child("chat text")) {
        EXPECT_LE(list->count(), 1000);
        list->clear();
    }
    for (engine::Node* child : branch.children()) EmptyChatLists(*child);
}

/// Of all that is not merely kept for the next time.
Counts CountHoldings() {
    EmptyChatLists(*g_GameWorld);
    engine::Object::emptyBin();
    engine::textures().dropUnused();
    engine::Object::emptyBin();
    return {
        {"characters", NpcSet.GetCount()},         {"items", ItemSet.GetCount()},        {"things", ObjSet.GetCount()},
        {"missiles", MissleSet.GetCount()},        {"objects", engine::Object::alive()}, {"textures", TexturesAlive()},
        {"threads", EntriesOf("/proc/self/task")}, {"files", EntriesOf("/proc/self/fd")}};
}

class Hours : public AssistantRoad {
protected:
    void SetUp() override;
    void PlayAnHour(bool leaves);
    void Rest();
    void Resume();

    Deeds deeds;

private:
    void Play(engine::Seconds time);
    testing::AssertionResult PlaysUntil(const std::function<bool()>& condition);
    void Watch();
    void AwaitField();
    void SwitchAssistant(bool on);
    void Tidy();

    std::optional<Books> m_last;
};

void Hours::SetUp() {
    AssistantRoad::SetUp();
    hand.Open();
    SetUpFighting();
    SetUpTownTrips();
    hand.Switch("combat.auto_revive");
    for (const char* key : {"loot.enabled", "loot.run_to_pick", "loot.skip_name.enabled"}) hand.Switch(key);
    hand.Type("loot.skip_name_input", "Thuốc");  // it would never have to buy any
    hand.Press("loot.add_skip_name");
    for (const char* key : {"recovery.repair.enabled", "recovery.portal.bag_full.enabled", "logistics.sell_blue",
                            "logistics.buy_portal.enabled"})
        hand.Switch(key);
    hand.Type("logistics.buy_portal_count", "3");
    Start();
}

// --- Playing ---------------------------------------------------------------------------------------------------------

/// Four frames of two logic frames each, which is as many as the client catches up with.
void Hours::Watch() {
    stage.step(110ms, 4);
    Books now = ReadBooks();
    if (m_last) {
        const practice::Bag &bag = now.bag, &before = m_last->bag;
        const bool gained = bag.money.carried > before.money.carried || bag.Items().size() > before.Items().size();
        deeds.kills += now.progress > m_last->progress;
        deeds.pickups += gained && now.map == MapId::Field && m_last->map == MapId::Field;
        deeds.purchases += now.map == MapId::Village && now.Count(ItemId::LifePotion) == kPotions &&
                           m_last->Count(ItemId::LifePotion) < kPotions;
        deeds.trips += now.map == MapId::Field && m_last->map == MapId::Village;
    }
    m_last = std::move(now);
}

void Hours::Play(engine::Seconds time) {
    for (const auto end = Now() + time; Now() < end;) Watch();
}

testing::AssertionResult Hours::PlaysUntil(const std::function<bool()>& condition) {
    for (const auto end = Now() + 5min; !condition() && Now() < end;) Watch();
    return Until(condition, 0s);
}

void Hours::AwaitField() {
    ASSERT_TRUE(PlaysUntil([&] { return ReadBooks().map == MapId::Field; }));
}

void Hours::SwitchAssistant(bool on) {
    Tap("assistant");
    ASSERT_EQ(KAutoPlayCore::getInstance().IsRunning(), on);
}

void Hours::PlayAnHour(bool leaves) {
    const std::pair<const char*, std::function<void()>> events[] = {
        {"leaving and entering",
         [&] {
             if (!leaves) return;
             AwaitField();  // in town a window may lie over the buttons
             ASSERT_TRUE(LeaveWorld());
             ASSERT_TRUE(EnterAgain());
             Pass(0.5s);
             SwitchAssistant(true);
         }},
        {"a death",
         [&] {
             AwaitField();
             server.Hurt(character, 1'000'000);
             ASSERT_FALSE(ReadBooks().isAlive);
         }},
        {"a cut",
         [&] {
             server.Cut(character);
             ASSERT_TRUE(PlaysUntil([&] { return stage.find("relink"); }));
             ASSERT_TRUE(PlaysUntil([&] { return !stage.find("relink"); }));
             Play(0.5s);
             if (ByScript()) SwitchAssistant(true);  // a script's session ends with the connection; the rules go on
         }},
        {"another map and server",
         [&] {
             AwaitField();
             server.Put(character, MapId::Mine, server.PlaceOf(MapId::Mine, "arrival"));
             Play(BriefOrLong(1s, 60s));
             server.Switch(character, MapId::Field);
         }},
        {"no medicine",
         [&] {
             AwaitField();
             const int trips = deeds.trips;
             while (ReadBooks().Count(ItemId::LifePotion)) SetPotions(0);  // a stack each time
             ASSERT_TRUE(PlaysUntil([&] { return deeds.trips > trips; }));
         }},
    };
    const auto begin = Now();
    server.Calm(false);
    Watch();
    for (int part = 1; const auto& [name, befall] : events) {
        SCOPED_TRACE(name);
        ASSERT_NO_FATAL_FAILURE(befall());
        Play(1s);
        ASSERT_TRUE(PlaysUntil([&, kills = deeds.kills] { return deeds.kills > kills; })) << "it does not fight on";
        Play(begin + BriefOrLong(0h, 1h) * double(part++) / std::size(events) - Now());
    }
}

// --- Taking stock ----------------------------------------------------------------------------------------------------

/// The bag loses the loot that no shop takes, and who strolls about the village goes home.
void Hours::Tidy() {
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        for (const practice::OwnedItem& item : std::vector(own.bag.Items()))
            if (item.spot.place == practice::ItemPlace::Bag) own.Send(own.bag.Take(item.id));
        GiveItem(realm, own, realm.items.Plain(ItemId::LifePotion).goods, kPotions);
        GiveItem(realm, own, realm.items.Plain(ItemId::TownPortal).goods);
        GiveMoney(own, 10'000);  // it drinks at each scratch, and may spend more on trips than it earns
        for (practice::Being* being : std::vector(realm.MapOf(MapId::Village).beings))
            if (being->AsPlayer() && being->place) Travel(realm, *being->AsPlayer(), *being->map, being->place->at);
    });
}

/// Always at the same place, and without leaving the game: that would free what has piled up.
void Hours::Rest() {
    AwaitField();
    if (IsLongStrain()) SavePicture("hours");  // the painter's own memory is then part of each hour's
    SwitchAssistant(false);
    server.Calm();
    Play(2s);
    server.Put(character, MapId::Field, route[0]);  // its last order to run may have come too soon to be sent
    Play(1s);
    EXPECT_EQ(Differences(server, character), "");

    // A map's pictures outlive the next change of map. After one alone, memory would tell how long the last stay here was.
    Tidy();
    server.Put(character, MapId::Mine, server.PlaceOf(MapId::Mine, "arrival"));
    Play(1s);
    server.Put(character, MapId::Village, server.PlaceOf(MapId::Village, "exit") + Point{-200, 200});
    Play(10s);
    engine::recordSounds(true);  // forgets those that the stage has noted
}

void Hours::Resume() {
    server.Put(character, MapId::Field, route[0]);
    Pass(0.5s);
    m_last.reset();
    deeds = {};
    SwitchAssistant(true);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(By, Hours, AssistantRoad::Backends(), AssistantRoad::BackendName);

/// The first two hours are one stay in the world, and the last four another. The brief form has one hour of two minutes, and
/// compares its end with its beginning.
TEST_P(Hours, TheAssistantPlaysOnAndNothingGrows) {
    const int hours = BriefOrLong(1, 8), warmAfter = BriefOrLong(0, 2), lastLeaving = 5;
    std::vector<Counts> counts;
    std::vector<long> resident;
    for (int hour = 0; hour <= hours; hour++) {
        SCOPED_TRACE(testing::Message() << "hour " << hour);
        if (hour > 0) {
            ASSERT_NO_FATAL_FAILURE(Resume());
            ASSERT_NO_FATAL_FAILURE(PlayAnHour(BriefOrLong(ByScript(), hour > warmAfter && hour <= lastLeaving)));
            EXPECT_GE(deeds.kills, BriefOrLong(5, 300));
            EXPECT_GE(deeds.pickups, BriefOrLong(1, 200));
            EXPECT_GE(deeds.trips, BriefOrLong(2, 5));
            EXPECT_GE(deeds.purchases, BriefOrLong(1, 3));
        }
        ASSERT_NO_FATAL_FAILURE(Rest());
        resident.push_back(ResidentKiB());
        if (IsLongStrain() && hour > 0)
            std::cout << "hour " << hour << ": " << deeds.kills << " kills, " << deeds.pickups << " pickups, "
                      << deeds.trips << " trips to town, " << deeds.purchases << " purchases of medicine; "
                      << resident.back() / 1024 << " MiB resident" << std::endl;
        if (hour != warmAfter && hour != hours) continue;
        counts.push_back(CountHoldings());
        if (IsLongStrain()) std::cout << "    " << testing::PrintToString(counts.back()) << std::endl;
    }
    if (IsLongStrain()) {
        EXPECT_LE(resident.back(), resident[warmAfter] * 1.05);
    }
    // The pictures of one moment are not quite those of another, and in brief three sheets are still to be made.
    EXPECT_NEAR(counts.back()["textures"], counts.front()["textures"], BriefOrLong(5, 1));
    for (Counts& each : counts) each.erase("textures");
    EXPECT_EQ(counts.back(), counts.front());
}
