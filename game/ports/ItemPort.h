#pragma once

#include "core/item/ItemEnums.h"
#include "core/records/ObjRecords.h"
#include "game/ports/Window.h"

/// What a bag was opened for.
enum class BagKind { BesideStall = 0, Plain = 1, BesideGive = 4, BesideFoundry = 12 };

/// The bag in any of its forms.
struct BagWindow {
    static constexpr auto kTag = WorldWindowTag::Inventory;
    virtual ~BagWindow() = default;

    virtual void UpdateData() {}  ///< all of it, from the core
    virtual void UpdateItem(const KUiObjAtRegion&, bool /*added*/) {}
    virtual void UpdateHeldItem(const KUiObjAtContRegion&, bool /*held*/) {}
    virtual void UpdateItemStack(int /*item*/, int /*count*/) {}
    virtual void UpdateItemOrDer(const KUiObjAtRegion&, bool /*locked*/) {}  ///< the colour of its cell
    virtual void clearContextItemAction() {}                                 ///< no item is selected any more
};

/// The partner bag in any of its forms.
struct PartnerBagWindow {
    static constexpr auto kTag = WorldWindowTag::PartnerBag;
    virtual ~PartnerBagWindow() = default;

    virtual void PlaceBesideInventory(engine::Node* /*bag, or null*/) {}
    virtual void UpdateExtensionItem(const KUiObjAtRegion&, bool /*added*/) {}
};

struct QuickUseBarWindow {
    static constexpr auto kTag = WorldWindowTag::QuickUseBar;
    static constexpr int kShortcuts = 3;
    virtual ~QuickUseBarWindow() = default;

    /// A cell of the quick-use room; an object of no kind empties it.
    virtual void UpdateImmediaItem(int /*column*/, const KUiObjRef&) {}
    virtual void UpdateShortcut(int /*slot*/) {}  ///< from the player's shortcuts
    virtual void TempUpdataImmediacy() {}         ///< reads and counts all slots again
    virtual void clearItemData() {}
    /// Whether a cell holds an item of this kind.
    virtual bool CheckImmediacyBox(ItemGenre, int /*detail*/, int /*particular*/) const { return false; }

    // --- Touches on the world ---
    virtual bool isTouched() const { return false; }   ///< a finger went down on the bar
    virtual bool isUnlocked() const { return false; }  ///< it may be dragged
    virtual void moveLayer(engine::Vec2 /*to*/, engine::Vec2 /*from*/) {}
    virtual void EndedLayer() {}
};

struct ItemWindows {
    Maker<BagKind, OnClose> bag;  ///< a BagWindow
    Maker<OnClose> partnerBag;    ///< a PartnerBagWindow
    Maker<OnClose> quickUseBar;   ///< a QuickUseBarWindow

    // Nothing calls these yet.
    Maker<BagKind, OnClose> gridBag, listBag;  ///< older forms of the bag, beside the crafting window
    Maker<int /*item*/, OnClose> linkTooltip;  ///< of an item that somebody has linked
};
inline ItemWindows g_ItemWindows;
