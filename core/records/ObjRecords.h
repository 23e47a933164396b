#pragma once

#include "core/item/ItemPos.h"

#include <cstdint>

// How the core names an item, goods or a skill to the windows.

/// Says what the id of a KUiObjRef is.
enum class UiObjKind : uint32_t {
    None = 0,
    Money = 1,                ///< an amount
    Item = 5,                 ///< an item index
    ShopGoods = 11,           ///< a goods column, or an item-data index
    StallGoods = 12,          ///< an item index
    ShopItemData = 18,        ///< an item-data index
    SkillEntry = 0x20004,     ///< a skill id
    SkillShortcut = 0x40004,  ///< a skill id
};

struct KUiObjRef {
    UiObjKind kind = UiObjKind::None;
    int id = 0;
    int data = 0;

    bool operator==(const KUiObjRef&) const = default;
};

/// An object and the cells that it covers. Of a worn item, y is its row in the character's window.
struct KUiObjAtRegion {
    KUiObjRef obj{};
    int x = 0, y = 0;
    int width = 0, height = 0;
    int flag = 0;  ///< 1 in the materials room

    bool operator==(const KUiObjAtRegion&) const = default;
};

struct KUiObjAtContRegion : KUiObjAtRegion {
    ItemContainerKind container = ItemContainerKind::None;

    bool operator==(const KUiObjAtContRegion&) const = default;
};
