#pragma once

#include "assistant/ItemKinds.h"
#include "assistant/core/AutoSettings.h"

#include <span>
#include <string>
#include <vector>

// Which of the shops' medicines the assistant buys. The same medicine may have several numbers among the goods, so its name is
// the lasting choice. A kind is `Life` or `Mana`.

struct ZqRuAutoMedicineEntry {
    int Id = 0;        ///< its row of the goods table, from 1; 0: no choice
    std::string Name;  ///< as it is shown
    std::string Key;   ///< folded, to compare
};

/// Each once, of so many shops. Of any kind unless one is given.
std::vector<ZqRuAutoMedicineEntry> MedicinesOfShops(int firstShop, int shops, AutoItemKind = AutoItemKind::None);

/// "No choice", then the goods of the shop whose window is open, or else of all.
std::vector<ZqRuAutoMedicineEntry> ZqRuAutoCollectMedicineGoods(AutoItemKind);

/// The row of the stored choice: by number and name, or else by a name that only one has; 0 without any.
int ZqRuAutoFindMedicineEntry(std::span<const ZqRuAutoMedicineEntry>, const PCAutoSupportSettings&, AutoItemKind);
void ZqRuAutoApplyMedicineEntry(PCAutoSupportSettings&, AutoItemKind, const ZqRuAutoMedicineEntry&);
void ZqRuAutoRematchMedicine(PCAutoSupportSettings&, AutoItemKind);  ///< the number follows the name

std::string ChosenMedicineName(const PCAutoSupportSettings&, AutoItemKind);  ///< to show; empty: none
