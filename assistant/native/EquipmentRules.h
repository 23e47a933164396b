#pragma once

#include <cstdint>

// Which equipment of the bag the player's loot settings keep and which is junk; storing, selling and repairing by that.

class KItem;
struct PCAutoPickSettings;
struct RUAutoLootSettings;

enum class EquipmentVerdict {
    Undecided,    ///< the rules cannot tell: it is neither stored nor sold
    Untouchable,  ///< no equipment, or too precious for the assistant to handle
    Keep,
    Junk,
};

EquipmentVerdict ClassifyEquipment(const KItem&, const PCAutoPickSettings&, const RUAutoLootSettings&);
/// Junk that is not sold: an attribute rule holds for it, or cannot be tested.
bool IsProtectedByBlueLootRules(const KItem&, const PCAutoPickSettings&, const RUAutoLootSettings&);

bool HasEquipmentToStore(const PCAutoPickSettings&, const RUAutoLootSettings&);
bool MoveOneEquipmentToStorage(const PCAutoPickSettings&, const RUAutoLootSettings&);  ///< true: the move was sent

bool HasEquipmentToSell(const PCAutoPickSettings&, const RUAutoLootSettings&);
/// The junk with the next lower id than the `last`, or else with the highest; 0: there is none. So new loot comes before what is
/// in the bag because no shop takes it.
int NextJunk(const PCAutoPickSettings&, const RUAutoLootSettings&, uint32_t last);
/// Sends the sale of one piece of junk after the other, round and round: a shop may refuse one without a word. `sold` becomes its
/// index.
bool SellOneBlueItem(const PCAutoPickSettings&, const RUAutoLootSettings&, int* sold = nullptr);

bool HasDamagedEquipmentBelow(int percent);  ///< a worn piece has at most so much of its durability, and not all
int NextRepairPrice();                       ///< of the piece that the next one repairs; 0: there is none
/// In an open shop, sends the repair of the first worn piece that needs one. `item` becomes its index, also when the money is
/// short and the answer is false.
bool RepairOneDamagedEquipment(int* item = nullptr);
