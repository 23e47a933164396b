#pragma once

#include "core/records/ObjRecords.h"

#include <string_view>

// How the item list tells the windows of a change. Windows run before these return and may read the list, so each is
// called when the list is whole again.

/// An item at a place as the windows want it. Item 0 gives an object of no kind.
KUiObjAtContRegion ItemRecordAt(int item, const ItemPos&);
KUiObjAtContRegion ItemRecordAt(int item, const ItemPos&, int flag);

void NoticeCell(const KUiObjAtContRegion&, bool present);
void NoticeHand(const KUiObjAtContRegion&, bool present);
/// As NoticeCell, but the partner's offer has a change of its own.
void NoticePlace(ITEM_POSITION, const KUiObjAtContRegion&, bool present);

void ShowHelpBox(std::string_view key);  ///< with that text of the core's table
