#include "tests/sample/PlayRig.h"

#include "base/ClientState.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/ports/ServerPort.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "net/bridge/ItemPlace.h"
#include "sample/server/game/Sight.h"

#include <sstream>

using practice::Being;
using practice::Realm;

Play::Play() {
    rig.Plug<ServerPort>(g_pServer);  // the one that leads to the network client
    lockstep.Exchange();
}

Play::~Play() {
    EXPECT_EQ(server.TakeNotes().failedChecks, (std::map<std::string, int>{}));
    LeaveServers();
}

void Play::ConnectTo(uint16_t port, std::span<const uint8_t, 16> pass) {
    g_pClient->CloseGameSessionOnly();
    m_bIsGameSevConnecting = g_pClient->ConnectToGameSvr(std::to_array<uint8_t>({127, 0, 0, 1}), port, pass);
    ASSERT_TRUE(m_bIsGameSevConnecting);
}

void Play::Connect(int sex) {
    const auto ticket = server.Admit(kName, sex);
    ConnectTo(ticket.port, ticket.pass);
    Step(3);
    ASSERT_TRUE(OwnNpc());
}

void Play::EnterCalm(int map, std::string_view place) {
    server.Calm();
    server.Admit(kName);
    server.Put(kName, map, server.PlaceOf(map, place));
    Connect();
}

void Play::Step(int frames) {
    for (int frame = 0; frame < frames; frame++) {
        PumpGameMessages([this](std::span<const uint8_t> order) {
            practice::Passes::Pass pass;
            std::ranges::copy(order.subspan(1, pass.size()), pass.begin());
            ConnectTo(switchedTo.emplace_back(practice::Get<uint16_t>(order, 21)), pass);
        });
        rig.Step();
        lockstep.Exchange();
    }
}

testing::AssertionResult Play::Until(const std::function<bool()>& condition, int seconds) {
    for (int frame = 0; frame < seconds * kSecond && !condition(); frame++) Step();
    return condition() ? testing::AssertionSuccess() : testing::AssertionFailure() << "not in " << seconds << " s";
}

KNpc* Play::Known(uint32_t id) { return FindNpc(NpcSet.SearchID(id)); }

uint32_t Play::IdOf(std::string_view place) {
    uint32_t id = 0;
    server.Do(kName, [&](Realm&, practice::Player& player) {
        for (const Being* being : player.map->beings)
            if (!id && being->place && being->place->name == place) id = being->id;
    });
    return id;
}

practice::Point Play::FreePointNearby(int distance) {
    const Point here = PointOf(Own());
    for (const Point way : {Point{-1, 0}, Point{1, 0}, Point{0, 1}, Point{0, -1}}) {
        int reach = 0;
        while (reach <= distance + 16 && ground.map->IsFree(here + Point{way.x * reach, way.y * reach})) reach++;
        if (reach > distance + 16) return here + Point{way.x * distance, way.y * distance};
    }
    ADD_FAILURE() << "no way of " << distance;
    return here;
}

void Play::RunTo(Point goal) {
    Own().SendSerCommand(NPCCMD::Run, goal.x, goal.y);
    SendClientCmdRun(goal.x, goal.y);
}

// --- Comparing ------------------------------------------------------------------------------------------------------

static void CompareItems(const practice::Player& player, std::ostream& out) {
    const KItemList& list = ClientPlayer().m_ItemList;
    for (const practice::OwnedItem& item : player.bag.Items()) {
        const ItemListSlot& slot = list.Slot(list.SearchItemsIdx(item.id));
        const practice::Spot spot{static_cast<practice::ItemPlace>(ItemPlaceToServer(slot.pos.place)), slot.pos.x,
                                  slot.pos.y};
        if (!slot.item || Item[slot.item].m_Name.empty())
            out << "item " << item.id << " is missing\n";
        else if (spot != item.spot && item.spot.place != practice::ItemPlace::Hand)
            out << "item " << item.id << " lies elsewhere\n";
        else if (item.goods.largestStack && Item[slot.item].m_StackCount != item.amount)
            out << "item " << item.id << " counts " << Item[slot.item].m_StackCount << "\n";
    }
    if (list.GetItemCount() != std::ssize(player.bag.Items())) out << list.GetItemCount() << " items\n";
    if (list.GetEquipmentMoney() != player.bag.money.carried) out << list.GetEquipmentMoney() << " money\n";
}

static void CompareSight(Realm& realm, const practice::Player& player, std::ostream& out) {
    for (const Being* being : player.map->beings)
        if (Sees(player, *being) && !NpcSet.SearchID(being->id)) out << being->name << " is not known\n";
    for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) {
        const Being* const being = realm.Find(Npc[index].m_dwServerId);
        if (being ? !Sees(player, *being) : !Npc[index].IsDead()) out << Npc[index].m_szName << " is a ghost\n";
    }
    for (const practice::Thing* thing : player.map->things)
        if (Sees(player, *thing) && !ObjSet.FindID(thing->id)) out << "thing " << thing->id << " is not known\n";
    for (const KObj& object : Object_)
        if (object.m_dwId && !realm.FindThing(object.m_dwId)) out << "thing " << object.m_dwId << " is a ghost\n";
}

/// What the server has said in its last step is still to be read, so this is for moments at which nothing changes.
std::string Play::Differences() {
    PumpGameMessages();
    std::ostringstream out;
    server.Do(kName, [&](Realm& realm, practice::Player& player) {
        const KNpc& own = Own();
        const auto compare = [&](const char* what, int client, int books) {
            if (client != books) out << what << " is " << client << ", not " << books << "\n";
        };
        compare("map", SubWorld.m_nMapId, player.map->Id());
        compare("id", own.m_dwServerId, player.id);
        compare("level", own.m_nLevel, player.level);
        compare("life", own.m_nCurLife, player.life);
        compare("most life", own.m_nCurLifeMax, player.mostLife);
        compare("most mana", own.m_nCurManaMax, player.mostMana);
        compare("riding", own.m_bRideHorse, player.rides);
        compare("fight stance", own.m_cFightMode, player.map->HasFightStance());
        if (!own.IsPlaced() || !IsWithin(PointOf(own), player.at, practice::kCell)) {
            compare("x", PointOf(own).x, player.at.x);
            compare("y", PointOf(own).y, player.at.y);
        }
        CompareItems(player, out);
        CompareSight(realm, player, out);
    });
    return out.str();
}
