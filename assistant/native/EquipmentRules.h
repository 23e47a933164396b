#pragma once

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
/// Sends the sale of the first junk; `sold` becomes its index.
bool SellOneBlueItem(const PCAutoPickSettings&, const RUAutoLootSettings&, int* sold = nullptr);

bool HasDamagedEquipmentBelow(int percent);  ///< a worn piece has at most so much of its durability, and not all
int NextRepairPrice();                       ///< of the piece that the next one repairs; 0: there is none
/// In an open shop, sends the repair of the first worn piece that needs one. `item` becomes its index, also when the money is
/// short and the answer is false.
bool RepairOneDamagedEquipment(int* item = nullptr);
