// Nothing calls these yet.

#include "ui/assistant/unopened/TownTrip.h"

#include "assistant/ScreenPort.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "core/send/Senders.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KSubWorld.h"
#include "ui/assistant/unopened/Loot.h"
#include "ui/assistant/unopened/Recovery.h"

#include <algorithm>
#include <utility>

namespace earlier {

using enum ServicePoint;

static constexpr int kAtPlace = 1, kAnswered = 2;

static const ItemListSlot* FirstAt(ITEM_POSITION place, const auto& holds) {
    for (const ItemListSlot& slot : OwnItems().Items())
        if (slot.pos.place == place && holds(Item[slot.item])) return &slot;
    return nullptr;
}

void TownTrip::VLMap() {
    if (!OwnNpc() || !InTown()) return;
    OwnNpc()->m_nAttackTarget = 0;
    if (m_state.Chose("XaPhu", "ReturnCity1")) return;
    if (std::exchange(g_WalkState.m_nLastSceneId, SubWorld.m_nMapId) != SubWorld.m_nMapId) Plan();
    if (m_errands.empty()) return;

    const Errand errand = m_errands.front();
    if (m_stage == 0 && errand.place != None && g_ScenePlaceVN.RunningToPos(errand.place)) return;
    m_stage = std::max(m_stage, kAtPlace);
    if (!(this->*errand.step)()) return;
    m_errands.pop_front();
    m_stage = 0;
}

void TownTrip::Plan() {
    const auto wants = [this](auto... keys) { return (m_state.IsOn(keys) || ...); };
    m_stage = 0;
    m_errands.clear();
    if (wants("SaleItems")) m_errands.push_back({None, &TownTrip::SellItems});
    m_errands.push_back({Repository, &TownTrip::GetSaveItems});
    if (wants("RepairItems", "BuyItems")) m_errands.push_back({Groceries, &TownTrip::GetGroceries});
    if (wants("AmountBlood", "AmountMana", "AmountAntidote")) m_errands.push_back({Pharmacy, &TownTrip::GetPharmacy});
    if (wants("ReciveFuja") && g_ScenePlaceVN.IsCity()) m_errands.push_back({Reputation, &TownTrip::GetReputation});
    if (m_state.Number("SaveMoney") > 0) m_errands.push_back({Repository, &TownTrip::GetSaveMoney});
    m_errands.push_back({None, &TownTrip::FindDriver});
}

/// Speaks to who stands at the place until a question comes. True: that has been answered.
bool TownTrip::Answers(int option) {
    if (!g_pScreen->CheckOpenUI(ServiceWindow::NpcDialog)) {
        if (m_stage == kAtPlace) g_ScenePlaceVN.ClickToNpc(m_errands.front().place);
        return false;
    }
    g_pScreen->CloseOpenUI(ServiceWindow::NpcDialog);
    g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{option});
    m_stage++;
    return true;
}

// --- The errands -----------------------------------------------------------------------------------------------------

bool TownTrip::SellItems() {
    const ItemListSlot* const slot = FirstAt(pos_equiproom, [this](const KItem& item) {
        return IsInList(m_state.lists.m_SellList, item.m_Name) ||
               (!item.IsPurple() && item.GetEquipmentKind() != EquipmentKind::Horse &&
                KeepTheItem(m_state, item, true) == KeepReason::None);
    });
    if (slot) SendClientCmdSell(Item[slot->item].m_ID, 1);
    return !slot;
}

bool TownTrip::GetSaveItems() {
    if (const int amount = MoneyOfTenThousands(m_state.Number("GetMoney")))
        g_pCoreShell->OperationRequest(OperationKind::ExchangeMoney{.toStorage = false, .amount = amount});
    const ItemListSlot* const slot = FirstAt(pos_equiproom, [](const KItem& item) { return item.IsEquipment(); });
    if (slot) ClientPlayer().ApplyAutoMoveItem(slot->item, slot->pos, room_repository);
    return !slot;
}

bool TownTrip::GetSaveMoney() {
    if (const int above = OwnItems().GetEquipmentMoney() - MoneyOfTenThousands(m_state.Number("SaveMoney")); above > 0)
        g_pCoreShell->OperationRequest(OperationKind::ExchangeMoney{.toStorage = true, .amount = above});
    return true;
}

bool TownTrip::GetGroceries() {
    if (m_stage == kAtPlace) Answers(0);
    if (m_stage == kAtPlace || !g_pScreen->CheckOpenUI(ServiceWindow::NpcShop)) return false;
    const ItemListSlot* const worn = FirstAt(pos_equip, [](const KItem& item) {
        return item.m_Durability != KItem::kIndestructible && item.m_Durability < item.GetMaxDurability() &&
               item.GetRepairPrice() <= OwnItems().GetEquipmentMoney();
    });
    if (worn && m_state.IsOn("RepairItems")) {
        SendClientCmdRepair(Item[worn->item].m_ID);
        return false;
    }
    if (m_state.IsOn("BuyItems") && !HasTownPortal()) SendClientCmdBuy(OpenShopId(), 0, 1);
    g_pScreen->CloseOpenUI(ServiceWindow::NpcShop);
    return true;
}

/// A stage for each kind of potion.
bool TownTrip::GetPharmacy() {
    constexpr std::string_view kNames[] = {"KindBlood", "KindMana", "KindAntidote"};
    if (m_stage == kAtPlace) Answers(0);
    if (m_stage == kAtPlace || !g_pScreen->CheckOpenUI(ServiceWindow::NpcShop)) return false;
    while (m_stage - kAnswered < std::ssize(kNames)) {
        const int potion = m_stage++ - kAnswered, needed = NeedNum(m_state, Potion(potion));
        if (needed > 0 && BuyNamedItemFromCurrentShop(m_state.Text(kNames[potion]), needed)) return false;
    }
    g_pScreen->CloseOpenUI(ServiceWindow::NpcShop);
    return true;
}

bool TownTrip::GetReputation() {
    Answers(m_stage);
    return m_stage > kAnswered;
}

bool TownTrip::FindDriver() {
    g_ScenePlaceVN.NearestDriver();
    m_errands.push_back({g_ScenePlaceVN.DriverPoint(), &TownTrip::GetDriver});
    return true;
}

bool TownTrip::GetDriver() {
    const auto chose = [this](std::string_view option) { return m_state.Chose("XaPhu", option); };
    if (m_stage == kAtPlace) return Answers(chose("ReturnCity2") ? 2 : 0) && chose("ReturnCity2");
    return Answers(chose("ReturnCity3") ? 0 : chose("ReturnCity4") ? 1 : 2);
}

}  // namespace earlier
