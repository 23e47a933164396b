#include "tests/sample/BothSides.h"

#include "core/item/KItem.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "net/GamePump.h"
#include "net/bridge/ItemPlace.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"

#include <gtest/gtest.h>
#include <sstream>

using practice::Being;
using practice::Point;
using practice::PracticeServer;
using practice::Realm;
using sample::ItemKind;

KNpc* Known(uint32_t id) { return FindNpc(NpcSet.SearchID(id)); }

ItemListSlot InBag(ItemKind kind) {
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items()) {
        const KItem& item = Item[slot.item];
        if (slot.pos.place == pos_equiproom && item.m_Genre == ItemGenre{kind.genre} &&
            item.m_DetailType == kind.detail && item.m_ParticularType == kind.particular)
            return slot;
    }
    ADD_FAILURE() << "no such item in the bag";
    return {};
}

void Use(ItemKind kind) {
    const ItemListSlot slot = InBag(kind);
    ClientPlayer().ApplyUseItem(slot.item, slot.pos);
}

std::vector<const KObj*> Loot() {
    std::vector<const KObj*> loot;
    for (const KObj& object : Object_)
        if (object.m_dwId) loot.push_back(&object);
    return loot;
}

uint32_t IdOf(PracticeServer& server, const std::string& character, std::string_view place) {
    uint32_t id = 0;
    server.Do(character, [&](Realm&, practice::Player& player) {
        for (const Being* being : player.map->beings)
            if (!id && being->place && being->place->name == place) id = being->id;
    });
    return id;
}

Point FreePointNearby(PracticeServer& server, const std::string& character, int distance) {
    constexpr int kFigureWidth = 100, kFigureHeight = 130;  // as far as a tap reaches, and a little more
    Point found;
    server.Do(character, [&](Realm&, practice::Player& player) {
        const auto isBefore = [&](const Being* other) {
            const Point off{other->at.x - found.x, other->at.y - found.y};
            return other != &player && std::abs(off.x) < kFigureWidth && off.y > -10 && off.y < kFigureHeight;
        };
        for (const Point way : {Point{-1, 0}, Point{1, 0}, Point{0, 1}, Point{0, -1}}) {
            const auto after = [&](int pixels) { return player.at + Point{way.x * pixels, way.y * pixels}; };
            int reach = 0;
            while (reach <= distance + 16 && player.map->IsFree(after(reach))) reach++;
            found = after(distance);
            if (reach > distance + 16 && std::ranges::none_of(player.map->beings, isBefore)) return;
        }
        ADD_FAILURE() << "no way of " << distance;
    });
    return found;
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
    for (const ItemListSlot& slot : list.Items())
        if (slot.item && !player.bag.Find(Item[slot.item].m_ID))
            out << "item " << Item[slot.item].m_ID << " at place " << slot.pos.place << " is a ghost\n";
    if (list.GetItemCount() != std::ssize(player.bag.Items())) out << list.GetItemCount() << " items\n";
    if (list.GetEquipmentMoney() != player.bag.money.carried) out << list.GetEquipmentMoney() << " money\n";
    const int stored = list.Room(room_repository).Money();
    if (stored != player.bag.money.stored) out << stored << " stored money\n";
    if (list.GetEquipmentXu() != player.bag.money.coins) out << list.GetEquipmentXu() << " coins\n";
}

static void CompareSight(Realm& realm, const practice::Player& player, std::ostream& out) {
    for (const Being* being : player.map->beings) {
        const bool mayBeForgotten = being->kind == practice::BeingKind::ShowCreature;  // nothing more is said of it
        if (Sees(player, *being) && !NpcSet.SearchID(being->id) && !mayBeForgotten)
            out << being->name << " is not known\n";
    }
    for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) {
        const Being* const being = realm.Find(Npc[index].m_dwServerId);
        const bool isDead = Npc[index].IsDead() || Npc[index].m_nCurLife == 0;  // beyond its regions nobody falls
        if (being ? !Sees(player, *being) : !isDead) out << Npc[index].m_szName << " is a ghost\n";
    }
    for (const practice::Thing* thing : player.map->things)
        if (Sees(player, *thing) && !ObjSet.FindID(thing->id)) out << "thing " << thing->id << " is not known\n";
    for (const KObj& object : Object_)
        if (object.m_dwId && !realm.FindThing(object.m_dwId)) out << "thing " << object.m_dwId << " is a ghost\n";
}

std::string Differences(PracticeServer& server, const std::string& character) {
    PumpGameMessages();
    std::ostringstream out;
    server.Do(character, [&](Realm& realm, practice::Player& player) {
        const KNpc& own = *OwnNpc();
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
