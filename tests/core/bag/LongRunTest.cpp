// Nothing is lost or doubled: a player and a world act at random, and the server answers in all its ways.

#include "tests/core/bag/BagTest.h"

#include <map>
#include <random>

using practice::OwnedItem;

// One random generator, seeded by the test's parameter, chooses the acts of player and world and
// the server's manners, so a failing seed can be run again. PlayerActs works on what the client
// shows, WorldActs on the server's bag, and Overhear looks at each request before the server
// serves it.
struct LongRun : BagTest, testing::WithParamInterface<unsigned> {
    std::mt19937 random{GetParam()};
    std::set<uint32_t> discarded;     // at the player's wish
    std::map<uint8_t, int> requests;  // by the server's number
    int drops = 0;                    // of the hand watch

    // The limit must not be 0. Callers check for an empty choice first.
    int Below(size_t limit) { return static_cast<int>(random() % limit); }
    bool OneIn(int times) { return Below(times) == 0; }

    std::pair<Goods, int> AnyGoods() {
        // Life potions stand in twice, so that merges find like stacks more often.
        static constexpr Goods kGoods[] = {
            Stack(kLifePotion, 50),
            Stack(kLifePotion, 50),
            Stack(kManaPotion, 50),
            Stack(kElixir, 0),
            kOneLetter,
            kOneRing,
            kOneSword,
            Wearable(kDart, 1, 1, {EquipPart::Weapon}),
            Wearable(kArmor, 2, 3, {EquipPart::Body}),
            Wearable(kHelm, 2, 2, {EquipPart::Head}),
        };
        return {kGoods[Below(std::size(kGoods))], 1 + Below(40)};
    }

    /// As the player sees it, which may be out of date.
    ItemListSlot AnyItem(auto wanted) {
        std::vector<ItemListSlot> slots;
        for (const ItemListSlot& slot : list.Items())
            if (slot.pos.place != pos_trade1 && wanted(slot)) slots.push_back(slot);
        // With no match the slot is empty, with item 0. Most callers pass it on, so requests about
        // nothing are tried too.
        return slots.empty() ? ItemListSlot{} : slots[Below(slots.size())];
    }
    ItemListSlot AnyItem() {
        return AnyItem([](const ItemListSlot&) { return true; });
    }

    void Drag() {
        static constexpr ItemRoom kRooms[] = {room_equiproom, room_equiproom, room_equiproom, room_repository,
                                              room_exbox2,    room_immediacy, room_trade};
        const ItemListSlot slot = AnyItem();
        // room_trade is also among the ordinary rooms, so it is tried when no trade is on as well.
        const ItemRoom room = player.CheckTrading() && OneIn(2) ? room_trade : kRooms[Below(std::size(kRooms))];
        const KInventory& grid = list.Room(room);
        // A third of the drags name a random cell, which may be taken or too close to the edge;
        // the others leave the cell to the client.
        if (OneIn(3))
            SendClientCmdMoveItemDrag(slot.pos,
                                      {KItemList::PlaceForRoom(room), Below(grid.Width()), Below(grid.Height())});
        else
            player.ApplyAutoMoveItem(slot.item, slot.pos, room);
    }

    void Split() {
        const int stack = AnyItem([](const ItemListSlot& slot) { return Item[slot.item].m_StackCount > 1; }).item;
        // Below is reached only with a real stack of at least 2. Of 5 it splits off 1 to 4, never
        // the whole.
        if (const auto cell = list.SearchPosition(1, 1); stack && cell)
            SendClientCmdSplitToInventory(stack, 1 + Below(Item[stack].m_StackCount - 1), *cell);
    }

    void Merge() {
        const ItemListSlot from = AnyItem([](const ItemListSlot& slot) { return Item[slot.item].m_Stackable; });
        const ItemListSlot onto = AnyItem([&](const ItemListSlot& slot) {
            return slot.item != from.item && slot.pos.place == from.pos.place &&
                   Item[slot.item].m_Name == Item[from.item].m_Name;
        });
        SendClientCmdMoveItemClickChain(from.pos, onto.pos);
    }

    void Use(bool equipment) {
        // A use names a cell, and its count is predicted: nothing sets that right if it misses or is ignored.
        if (!equipment && HasPendingClientItemMoveTransaction()) return;
        if (!equipment) server.manners.ignores = false;
        const ItemListSlot slot =
            AnyItem([&](const ItemListSlot& s) { return Item[s.item].IsEquipment() == equipment; });
        player.ApplyUseItem(slot.item, slot.pos);
    }

    void Discard() {
        const uint32_t id = Item[AnyItem().item].m_ID;
        // The id is noted before the call, because the request may go out at once and Overhear
        // would count it as a drop by the watch. If the call is refused, only a new note is taken
        // back; an older one may belong to a discard still under way.
        const bool isNew = discarded.insert(id).second;
        if (!player.AutoAwayItem(id) && isNew) discarded.erase(id);
    }

    void MoveMoney() {
        // The client moves its money without waiting for the server, so an ignored request would
        // leave a lasting difference.
        server.manners.ignores = false;
        if (player.CheckTrading() && OneIn(2))
            player.TradeMoveMoney(Below(300));
        else if (OneIn(2))
            list.ExchangeMoney(room_equiproom, room_repository, Below(500));
        else
            list.ExchangeMoney(room_repository, room_equiproom, Below(500));
    }

    void PlayerActs() {
        // Of 12 numbers, 0 to 8 are named and the remaining three are drags.
        switch (Below(12)) {
            case 0:
            case 1: return Split();
            case 2:
            case 3: return Merge();
            case 4: return Use(true);
            case 5: return Use(false);
            case 6:
                return void(list.AutoChangeItem(AnyItem([](auto& slot) { return slot.pos.place == pos_equip; }).item));
            case 7: return Discard();
            case 8: return MoveMoney();
            default: return Drag();
        }
    }

    void WorldActs(bool isGenerous) {
        const auto [goods, amount] = AnyGoods();
        const auto& items = server.bag.Items();
        if (OneIn(6)) {
            if (!server.bag.isTrading) return OneIn(2) ? server.StartTrade() : void();
            return OneIn(2) ? server.PartnerOffers(goods, amount) : server.EndTrade(OneIn(2), OneIn(3));
        }
        // In generous phases one in ten of these acts takes an item away, otherwise one in two.
        // The bag thus fills up and empties again in turn.
        if (OneIn(isGenerous ? 10 : 2) && !items.empty())
            return server.Say(server.bag.Take(items[Below(items.size())].id));
        server.Say(server.bag.Give(goods, amount));
    }

    /// A placement is neither refused nor left without its report: the client takes the bare acknowledgement for done.
    void ChangeManners() {
        server.manners = {.delay = std::chrono::milliseconds(OneIn(12) ? Below(3000) : Below(150)),
                          .acknowledgesFirst = OneIn(2),
                          .gap = std::chrono::milliseconds(Below(150)),
                          .ignores = OneIn(40),
                          .refusesMoves = OneIn(40),
                          .refusesPlacements = false,
                          .exchangesStacks = OneIn(5)};
    }

    void Overhear(const CoreRig::Bytes& request) {
        requests[request[0]]++;
        const KItem& held = Item[list.Hand()];
        // The hand still holds the item, since the server has not yet served the request. A throw
        // that the player did not ask for must come from the hand watch, which may drop something
        // only when the bag has no room for it.
        if (request[0] != practice::GameRequest::ThrowAwayItem.id || discarded.contains(held.m_ID)) return;
        drops++;
        EXPECT_FALSE(list.SearchPosition(held.m_Width, held.m_Height)) << "dropped although the bag has room";
    }
};

TEST_P(LongRun, NothingIsLostOrDoubled) {
    // Nothing reads the recordings here, and 6000 actions would pile them up.
    rig.recording = false;
    // The former handler is copied into the lambda before it is replaced, so requests are
    // overheard first and then served as usual.
    rig.onWire = [this, serve = rig.onWire](const CoreRig::Bytes& request) { Overhear(request), serve(request); };
    server.SetMoney(5000, 1000);

    for (int action = 1; action <= 6000; action++) {
        // The phase changes every 500 actions: up to 499 the world takes often, from 500 to 999 it
        // is generous.
        if (OneIn(3)) WorldActs(action / 500 % 2);
        ChangeManners();
        PlayerActs();
        // Changed again after the act, so that a transaction's later requests meet other manners
        // than its first one.
        ChangeManners();
        server.Run(std::chrono::milliseconds(50 + Below(600)));
        // The client must be consistent in itself after each action, even with requests under way.
        // It is compared with the server only after a settle, in about one action of ten, because
        // until then the two may rightly differ.
        ASSERT_EQ(InconsistenciesOfItemList(), "") << "action " << action;
        if (!OneIn(10)) continue;
        server.manners.ignores = server.manners.refusesMoves = false;
        server.Settle();
        ASSERT_EQ(server.Differences(), "") << "action " << action;
    }

    using namespace practice::GameRequest;
    // Guards against a run that passes because little was sent. MoveMoney is qualified because the
    // fixture's method of that name would be found first.
    for (const auto& kind :
         {MoveItem, BreakItem, UseItem, ThrowAwayItem, practice::GameRequest::MoveMoney, TradeMoveMoney})
        EXPECT_GT(requests[kind.id], 10) << int{kind.id};
    EXPECT_GT(drops, 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, LongRun, testing::Values(1, 2, 3));
