#pragma once

#include "core/item/ItemPos.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class KObj;

// The attributes of loot are known only once it is in the bag. So the assistant follows a pickup through the server's messages
// to the item that it becomes, and remembers what it has thrown away again.

// --- The steps of a pickup, as the network and the message handlers report them ---
void ZqAutoObservePickupGround(int slot, uint32_t objectId, bool marked);
void ZqAutoObservePickupRequest(uint32_t objectId, int place, int x, int y);
void ZqAutoObservePickupReceipt(uint32_t itemUid, int result);  ///< 1: success
void ZqAutoObservePickupItemAdded(uint32_t itemUid, int place, int x, int y);
void ZqAutoObservePickupRemoval(uint32_t objectId);

/// By what a thing on the ground is known again when it comes back under another id.
struct LootLook {
    int dataWord = 0;
    int width = 0, height = 0;
    std::string name;  ///< as `NameOf` gives it

    static LootLook Of(const KObj&);
    static std::string NameOf(std::string_view gameName);
    bool operator==(const LootLook&) const = default;
};

struct AutoPickupObservation {
    /// The last one that went out, whoever asked for it.
    struct Request {
        uint32_t counter = 0;
        uint32_t objectId = 0;
        ItemPos cell;
        std::optional<std::chrono::steady_clock::time_point> time;
    } request;

    struct Followed {
        uint32_t request = 0;  ///< the counter of its request
        uint32_t objectId = 0;
        LootLook look;
        std::vector<uint32_t> ownedBefore;  ///< uids
        uint32_t receiptItem = 0, addedItem = 0;
        bool removalSeen = false;
        bool failed = false;  ///< the reports do not fit together, so nobody can tell which item it became
    };
    std::optional<Followed> followed;
};
extern AutoPickupObservation g_PickupObservation;

/// The last 48 things that were thrown away, each for two minutes of the assistant's clock.
class AutoDiscardedLoot {
public:
    void Record(uint32_t objectId, LootLook, uint32_t now);
    bool Contains(const KObj&, uint32_t now) const;

private:
    struct Entry {
        uint32_t objectId = 0, expiry = 0;
        LootLook look;
    };
    std::array<Entry, 48> m_ring;
    size_t m_next = 0;
};
extern AutoDiscardedLoot g_DiscardedLoot;

/// Of the object in a slot of the pool: none, `kInspectable`, or that and `kDiscarded` of AutoSnapshotPickup.
uint32_t ZqAutoAttributePickupGroundFlags(int slot, uint32_t now);
