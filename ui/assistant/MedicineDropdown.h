#pragma once

#include "engine/node/Node.h"
#include "ui/assistant/MedicineGoods.h"

#include <functional>

/// Opens the list of the shops' life or mana medicines beside its control, on the window's content; while that one is open it
/// only closes it.
void ToggleMedicineDropdown(engine::Node& content, const engine::Node& source, const PCAutoSupportSettings&,
                            AutoItemKind, const std::function<void(const ZqRuAutoMedicineEntry&)>& onChoice);
