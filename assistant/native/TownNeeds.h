#pragma once

#include "assistant/ItemKinds.h"
#include "core/shell/OperationKind.h"

#include <cstdint>
#include <optional>

struct AutoSettings;
struct PCAutoSupportSettings;

// Why the character should go to town, and what it is to get there.
namespace native {

namespace LogisticReason {
enum Bits : uint32_t {
    NoLifeMedicine = 1,
    NoManaMedicine = 2,
    BagFull = 4,
    DamagedEquipment = 8,
    NoMoney = 16,
    LowLife = 32,
    LowMana = 64,
    HighMoney = 128,
    WrongMap = 256,
};
}

/// Those that hold now and that the player has switched on. Life or mana that could never rise above its limit is none.
uint32_t ReasonsForTown(const AutoSettings&);
inline constexpr int kAnyWear = 99;  ///< percent

/// Fewer pieces are at hand than the player wants bought. For life and mana: of the medicine that the player names, if any.
bool IsShortOf(AutoItemKind, const PCAutoSupportSettings&);
bool BuyMissing(AutoItemKind, const PCAutoSupportSettings&);     ///< in the open shop; true: a purchase was sent
int PriceOfMissing(AutoItemKind, const PCAutoSupportSettings&);  ///< of a piece, in the open shop; 0: it has none
bool IsShortOfMedicine(const PCAutoSupportSettings&);
bool BuyMissingMedicine(const PCAutoSupportSettings&);  ///< one kind: life before mana before antidotes

int CarriedMoney();
int StoredMoney();

/// The player's two limits for carried money; 0: none.
struct MoneyLimits {
    explicit MoneyLimits(const PCAutoSupportSettings&);
    int withdrawUpTo, keepAtMost;

    bool Contradict() const { return keepAtMost >= 1 && keepAtMost < withdrawUpTo; }
    std::optional<OperationKind::ExchangeMoney> DueExchange() const;  ///< none while they contradict each other
};

}  // namespace native
