#include "ui/assistant/MedicineGoods.h"

#include "assistant/MatchName.h"
#include "assistant/ScreenPort.h"
#include "assistant/native/ShopGoods.h"
#include "core/item/KBuySell.h"
#include "ui/assistant/DisplayName.h"

#include <algorithm>

using Entry = ZqRuAutoMedicineEntry;

static auto& StoredId(auto& support, AutoItemKind kind) {
    return kind == AutoItemKind::Life ? support.BuyHPGoodsId : support.BuyMPGoodsId;
}
static auto& StoredName(auto& support, AutoItemKind kind) {
    return kind == AutoItemKind::Life ? support.BuyHPName : support.BuyMPName;
}

std::vector<Entry> MedicinesOfShops(int firstShop, int shops, AutoItemKind kind) {
    std::vector<Entry> entries;
    for (int shop = firstShop; shop < firstShop + shops; shop++) {
        for (int column = 0; column < BuySell.GetShopColumns(); column++) {
            const int goods = BuySell.GetItemIndex(shop, column);
            const KItem* const item = BuySell.GetItemidx(goods);
            if (!item || item->m_Genre != ItemGenre::Medicine) continue;
            if (kind != AutoItemKind::None && !IsAutoItemOfKind(*item, kind)) continue;
            if (std::ranges::find(entries, goods + 1, &Entry::Id) != entries.end()) continue;
            const std::string name = ZqRuAutoNormalizeDisplayName(item->m_Name);
            if (!name.empty()) entries.push_back({goods + 1, name, NormalizeMatchName(name)});
        }
    }
    return entries;
}

std::vector<Entry> ZqRuAutoCollectMedicineGoods(AutoItemKind kind) {
    const int open = g_pScreen->IsShopWindowOpen() && !IsOpenShopDynamic() ? OpenShopId() : -1;
    const bool isOne = open >= 0 && open < BuySell.GetShopCount();
    std::vector<Entry> entries =
        isOne ? MedicinesOfShops(open, 1, kind) : MedicinesOfShops(0, BuySell.GetShopCount(), kind);
    entries.insert(entries.begin(), Entry{});
    return entries;
}

int ZqRuAutoFindMedicineEntry(std::span<const Entry> entries, const PCAutoSupportSettings& support, AutoItemKind kind) {
    const std::string key = NormalizeMatchName(ZqRuAutoNormalizeDisplayName(StoredName(support, kind)));
    int namesake = 0, namesakes = 0;
    for (int row = 1; row < std::ssize(entries); row++) {
        if (entries[row].Id == StoredId(support, kind) && (key.empty() || entries[row].Key == key)) return row;
        if (key.empty() || entries[row].Key != key) continue;
        namesake = row;
        namesakes++;
    }
    return namesakes == 1 ? namesake : 0;
}

void ZqRuAutoApplyMedicineEntry(PCAutoSupportSettings& support, AutoItemKind kind, const Entry& entry) {
    StoredId(support, kind) = entry.Id;
    StoredName(support, kind) = CutSettingText(entry.Name, AutoLimits::kGoodsName);
}

void ZqRuAutoRematchMedicine(PCAutoSupportSettings& support, AutoItemKind kind) {
    if (StoredName(support, kind).empty()) return;
    const std::vector<Entry> entries = ZqRuAutoCollectMedicineGoods(kind);
    if (const int row = ZqRuAutoFindMedicineEntry(entries, support, kind))
        ZqRuAutoApplyMedicineEntry(support, kind, entries[row]);
}

std::string ChosenMedicineName(const PCAutoSupportSettings& support, AutoItemKind kind) {
    const std::vector<Entry> entries = ZqRuAutoCollectMedicineGoods(kind);
    const int row = ZqRuAutoFindMedicineEntry(entries, support, kind);
    return row > 0 ? entries[row].Name : ZqRuAutoNormalizeDisplayName(StoredName(support, kind));
}
