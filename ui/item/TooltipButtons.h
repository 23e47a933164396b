#pragma once

#include "ui/item/KUiItemdObject.h"

#include <functional>
#include <string_view>
#include <vector>

class ItemActions;

struct TooltipButton {
    std::string_view caption;                        ///< UTF-8; also the name of its node
    std::function<bool(const ItemActions&)> action;  ///< true: the tooltip closes
};

/// What can be done with an item of the pool, by where it lies and which windows are open. From top to bottom.
std::vector<TooltipButton> TooltipButtonsFor(const KUiItemdObject&);
