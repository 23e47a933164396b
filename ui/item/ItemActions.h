#pragma once

#include "ui/item/KUiItemdObject.h"

#include <functional>
#include <string_view>

class KItem;
struct ItemListSlot;
namespace engine {
class Node;
}

bool IsStorageLocked();  ///< it has a code that was not yet typed: meanwhile nothing is thrown away, sold or handed over
bool MayBeThrownAway(int item);                              ///< it is neither bound nor locked, and does not expire
bool MergeStacks(const ItemPos& from, const ItemPos& onto);  ///< false: it cannot begin now, and the player is told
void UnlockInBag(int item);  ///< one that lay in the give box: in the core, and in the bag's window

/// What the buttons of an item's tooltip do. Each answers whether the tooltip closes; most refusals tell why. The item may
/// have moved or gone since it was shown: it is looked up anew, and never mistaken for one that took its place in the pool.
class ItemActions {
public:
    struct Tooltip {
        KUiItemdObject object;
        int openerValue = -1;
        engine::Node* opener = nullptr;
        std::function<bool()> askSplitCount{};  ///< false: the input could not be made
    };
    explicit ItemActions(Tooltip tooltip) : m_tooltip(std::move(tooltip)) {}

    bool IsGone() const;
    KUiObjAtContRegion Located() const;  ///< where it lies now

    // --- In the bag ---
    bool chuanCallBackFunc() const;  ///< use, or put on
    bool lianCallBackFunc() const;   ///< link in the chat
    bool diuCallBackFunc() const;    ///< throw away
    bool chaiCallBackFunc() const;   ///< ask how many to split off
    bool splitCountCallBackFunc(std::string_view typed) const;
    bool GopCallBackFunc() const;           ///< merge onto another stack
    bool kuaiCallBackFunc(int slot) const;  ///< pin to the quick-use bar
    bool ThaoCallBackFunc() const;          ///< take off

    // --- Shops and stalls ---
    bool maiCallBackFunc() const;  ///< sell
    bool BuyPlayerCallBackFunc() const;

    // --- Into another container, and back ---
    bool GetCallBackFunc() const;    ///< into the bag
    bool kuoExCallBackFunc() const;  ///< into the storage box
    bool transferToPartnerBagCallback() const;
    bool ThemTradeCallBackFunc() const;
    bool ThaoTradeCallBackFunc() const;
    bool ThemDaTauCallBackFunc() const;  ///< the give box
    bool ThaoDaTauCallBackFunc() const;
    bool FoundryPutInCallBackFunc() const;
    bool FoundryTakeOutCallBackFunc() const;

private:
    int index() const { return m_tooltip.object.obj.id; }
    const KItem& item() const;
    const ItemListSlot* OwnSlot() const;  ///< null: it is not the player's
    bool MoveTo(ItemRoom) const;
    bool MoveInTrade(ItemRoom) const;
    const ItemListSlot* MergeTarget(const ItemListSlot& own) const;

    Tooltip m_tooltip;

    // Nothing calls these yet.
public:
    bool xiuCallBackFunc() const;  ///< repair
};
