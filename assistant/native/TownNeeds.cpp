#include "assistant/native/TownNeeds.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/Session.h"
#include "assistant/native/ShopGoods.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace native {

using enum AutoItemKind;

static constexpr AutoItemKind kMedicines[] = {Life, Mana, Antidote};

static bool IsLow(int now, int most, int limit) { return limit < most && now <= limit; }

uint32_t ReasonsForTown(const AutoSettings& settings) {
    using namespace LogisticReason;
    const PCAutoRecoverySettings& wish = settings.Recovery;
    const RUAutoTrainSettings& train = settings.RU.Train;
    const KNpc* const own = OwnCharacter();
    if (!own) return 0;
    const int life = own->m_nCurLife, mana = own->m_nCurMana, money = CarriedMoney(), map = CurrentMapId();

    uint32_t reasons = 0;
    if (wish.PortalNoLifeMedicine && !FindAutoItem(Life)) reasons |= NoLifeMedicine;
    if (wish.PortalNoManaMedicine && !FindAutoItem(Mana)) reasons |= NoManaMedicine;
    if (wish.PortalInventoryCondition && IsEquipmentRoomFull()) reasons |= BagFull;
    if (wish.PortalDamagedEquipment && HasDamagedEquipmentBelow(int(std::min(wish.PortalDurabilityPercent, 100u))))
        reasons |= DamagedEquipment;
    if (train.TownPortalNoMoney && money <= 0) reasons |= NoMoney;
    if (wish.PortalLifeLess && life >= 1 && IsLow(life, LifeMaxOf(*own), wish.PortalLifeValue)) reasons |= LowLife;
    if (wish.PortalManaLess && wish.PortalManaValue >= 1 && mana >= 0 &&
        IsLow(mana, ManaMaxOf(*own), wish.PortalManaValue))
        reasons |= LowMana;
    if (wish.PortalHighMoney && wish.PortalMoneyValue >= 1 && money >= wish.PortalMoneyValue) reasons |= HighMoney;
    if (train.ReturnWrongMap && train.MapId >= 1 && map >= 1 && map != train.MapId) reasons |= WrongMap;
    return reasons;
}

// --- Supplies --------------------------------------------------------------------------------------------------------

/// 0: it is not bought.
static int WantedCount(AutoItemKind kind, const PCAutoSupportSettings& wish) {
    const auto count = [](bool buys, int wanted) { return buys ? std::max(wanted, 0) : 0; };
    switch (kind) {
        case Life: return count(wish.BuyHP, wish.BuyHPCount);
        case Mana: return count(wish.BuyMP, wish.BuyMPCount);
        case Antidote: return count(wish.BuyAntidote, wish.BuyAntidoteCount);
        case TownPortal: return count(wish.BuyPortal, wish.BuyPortalCount);
        default: return 0;
    }
}

static std::string_view WantedName(AutoItemKind kind, const PCAutoSupportSettings& wish) {
    return kind == Life ? wish.BuyHPName : kind == Mana ? wish.BuyMPName : std::string_view();
}

bool IsShortOf(AutoItemKind kind, const PCAutoSupportSettings& wish) {
    const int wanted = WantedCount(kind, wish);
    const std::string_view name = WantedName(kind, wish);
    return wanted >= 1 && (name.empty() ? CountInventoryAutoItem(kind) : CountInventoryAutoItemByName(name)) < wanted;
}

bool BuyMissing(AutoItemKind kind, const PCAutoSupportSettings& wish) {
    const std::string_view name = WantedName(kind, wish);
    return name.empty() ? BuyMissingAutoItemFromCurrentShop(kind, WantedCount(kind, wish))
                        : BuyMissingNamedAutoItemFromCurrentShop(kind, name, WantedCount(kind, wish));
}

int PriceOfMissing(AutoItemKind kind, const PCAutoSupportSettings& wish) {
    const std::string_view name = WantedName(kind, wish);
    if (!name.empty()) {
        const auto goods = FindGoodsByName(name, kind);
        return goods ? goods->item->m_Price : 0;
    }
    const auto offers = OpenShopGoods(kind);
    return offers.empty() ? 0 : offers.front().item->m_Price;
}

bool IsShortOfMedicine(const PCAutoSupportSettings& wish) {
    return std::ranges::any_of(kMedicines, [&](AutoItemKind kind) { return IsShortOf(kind, wish); });
}

bool BuyMissingMedicine(const PCAutoSupportSettings& wish) {
    return std::ranges::any_of(kMedicines, [&](AutoItemKind kind) { return BuyMissing(kind, wish); });
}

// --- Money -----------------------------------------------------------------------------------------------------------

int CarriedMoney() { return ClientPlayer().m_ItemList.GetEquipmentMoney(); }
int StoredMoney() { return ClientPlayer().m_ItemList.Room(room_repository).Money(); }

static int LimitOf(bool isOn, int tenThousands) { return isOn ? MoneyOfTenThousands(tenThousands) : 0; }

MoneyLimits::MoneyLimits(const PCAutoSupportSettings& wish)
    : withdrawUpTo(LimitOf(wish.WithdrawMoney, wish.WithdrawMoneyValue)),
      keepAtMost(LimitOf(wish.KeepMoney, wish.KeepMoneyValue)) {}

std::optional<OperationKind::ExchangeMoney> MoneyLimits::DueExchange() const {
    const int carried = std::max(CarriedMoney(), 0);
    if (Contradict()) return {};
    if (keepAtMost >= 1 && carried > keepAtMost) return {{.toStorage = true, .amount = carried - keepAtMost}};
    const int lacking = std::min(StoredMoney(), withdrawUpTo - carried);
    if (lacking >= 1) return {{.toStorage = false, .amount = lacking}};
    return {};
}

}  // namespace native
