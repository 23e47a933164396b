#pragma once

#include "sample/server/Message.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace practice {

/// Where an item lies, in the server's numbering.
enum class ItemPlace : uint8_t {
    Hand = 1,
    Worn = 2,  ///< x is the part of the body
    Bag = 3,
    Storage = 4,
    Offer = 5,
    PartnerOffer = 6,
    QuickBar = 7,
    Expansion1 = 9,
    Expansion2 = 10,
    Expansion3 = 11,
    PartnerBag = 23,
};

struct Spot {
    ItemPlace place = ItemPlace::Bag;
    int x = 0, y = 0;

    bool operator==(const Spot&) const = default;
};

/// What an item is. The client builds it again from its own tables, by these numbers.
struct Goods {
    uint8_t generation = 0;  ///< 1 gold, 2 purple, 4 platinum
    uint8_t genre = 0;       ///< 0 equipment
    uint16_t detail = 0, particular = 0;
    uint8_t series = 0, level = 1, luck = 0;
    std::array<int32_t, 6> magicLevels{};
    uint16_t version = 4;
    uint32_t seed = 0;
    uint32_t expiry = 0;  ///< seconds since 1970; 0: it lasts

    int width = 1, height = 1;  ///< cells
    int largestStack = 0;       ///< 0: it does not stack
    uint32_t parts = 0;         ///< a bit for each part of the body on which it may be worn

    bool operator==(const Goods&) const = default;
};

struct OwnedItem {
    uint32_t id = 0;
    Goods goods;
    int amount = 1;  ///< of a stack the count, else the durability
    Spot spot;
};

/// The books of one player's items and money. Each change gives the messages that tell the client of it, in their order;
/// each is to go in a payload of its own.
class Bag {
public:
    using Messages = std::vector<Message>;

    explicit Bag(uint32_t firstId = 1) : m_nextId(firstId) {}

    const std::vector<OwnedItem>& Items() const { return m_items; }
    const OwnedItem* Find(uint32_t id) const;
    const OwnedItem* At(Spot) const;  ///< the item whose first cell this is
    bool Fits(const Goods&, Spot, uint32_t leaving = 0) const;
    std::optional<Spot> FreeSpot(const Goods&, ItemPlace = ItemPlace::Bag) const;  ///< column by column

    struct Purses {
        int carried = 0;  ///< with what is offered
        int stored = 0, offered = 0;
        int coins = 0;
    } money;

    // --- What the player asks ---

    /// A move, a split, a discard, a use or a move of money. A refused move is only acknowledged, and a refused move of money
    /// answered with the purses; anything else that is refused or unknown has no answer.
    Messages Answer(std::span<const uint8_t> request);

    bool isTrading = false;    ///< the offer is open, and what is worn stays on
    bool mergesStacks = true;  ///< off: a stack that is dropped on its like is exchanged with it

    // --- What the world does ---

    uint32_t NewId() { return m_nextId++; }
    Messages Give(const Goods&, int amount = 1);  ///< into the bag, else into the hand; nothing when both are full
    Messages Give(const OwnedItem&);              ///< nothing when it does not fit at its spot
    Messages Join(uint32_t id);  ///< its pieces go to the stacks of its like in the same place that have room
    Messages Take(uint32_t id);
    Messages SetAmount(uint32_t id, int amount);  ///< a stack goes with its last piece
    void Put(uint32_t id, Spot);                  ///< without a test or a message: for what the client does by itself

    static Message Describe(const OwnedItem&);
    Message TellMoney() const;
    Message TellCoins() const;

private:
    OwnedItem* Owned(uint32_t id);
    const OwnedItem* Held() const { return At({ItemPlace::Hand}); }

    Messages Move(Spot from, Spot to);
    Messages DropOrExchange(Spot);
    Messages Merge(uint32_t from, uint32_t into);
    bool Exchange(Spot, Messages& reports);
    Messages ChangeEquipment(Spot from, Spot to);
    Messages Split(uint32_t id, int count);
    Messages Use(Spot);
    Messages MoveMoney(bool withdraws, int amount);

    std::vector<OwnedItem> m_items;
    uint32_t m_nextId;
};

}  // namespace practice
