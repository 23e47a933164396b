#pragma once

#include "core/records/ObjRecords.h"
#include "game/ports/Window.h"

#include <cstdint>

struct StoreBoxWindow {
    static constexpr auto kTag = WorldWindowTag::StoreBox;
    virtual ~StoreBoxWindow() = default;

    virtual void UpdateItem(const KUiObjAtRegion* /*null: all*/, bool /*added*/) {}
    virtual void UpdateExItem(const KUiObjAtRegion&, bool /*added*/, ItemContainerKind /*expansion*/) {}
    virtual ItemRoom GetCurRoom() const { return room_repository; }  ///< of the page that shows
    virtual bool storePageAvailable() const { return true; }         ///< false: that page is not unlocked
};

/// The foundry; under the tag WenGamgItem the crafting window. With `tell` the player hears why an item is refused.
struct FoundryWindow {
    static constexpr auto kTag = WorldWindowTag::Compound;
    virtual ~FoundryWindow() = default;

    virtual bool getPadCondition(int /*item*/, bool /*tell*/) { return false; }  ///< whether it takes the item
    virtual int getPadTargetSlot(int /*item*/, bool /*tell*/) { return -1; }     ///< where; -1: nowhere
    virtual void UpdateCurComItem(const KUiObjAtRegion&, bool /*added*/) {}
    virtual void removeSelectedFoundryItem() {}  ///< the one whose tooltip is open goes back to the bag
    virtual void ForceClearFoundryItems() {}     ///< all that it holds goes back to the bag
    /// False: the scene is to show the result.
    virtual bool OnFoundryResult(int /*type*/, uint32_t /*value*/, int /*code*/) { return false; }
};

struct StorageWindows {
    Maker<OnClose> storeBox;  ///< a StoreBoxWindow
    Maker<OnClose> foundry;   ///< a FoundryWindow

    // Nothing calls these yet.
    Maker<OnClose> gridPartnerBag, listPartnerBag;  ///< the older PartnerBagWindows
    Maker<OnClose> crafting;                        ///< a FoundryWindow
    Maker<int /*kind*/, OnClose> forging;
};
inline StorageWindows g_StorageWindows;
