#pragma once

#include "ui/item/KuiItemdesc.h"
#include "ui/item/TooltipPlacement.h"

#include <optional>

class ItemActions;
namespace engine {
class Menu;
}

/// The tooltip that windows open: lines in the game's own glyphs, and beside them a button for each thing that can be done with
/// the item. One that is taller than the screen can be dragged up and down.
class KuiItemdescVN : public KuiItemdesc {
public:
    static KuiItemdescVN* create(const KUiItemdObject&, OnClose, ItemTooltipMode, int openerValue = -1);
    static KuiItemdescVN* createForLink(int item, OnClose);  ///< with the item's picture, beside the chat

    void setLayerPos(engine::Vec2 position) override;  ///< its buttons follow

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch& touch) override { touchCancelled(touch); }
    void touchCancelled(const engine::Touch&) override;

protected:
    void addDialogData(const KItem&) override;
    bool BeginDrag(const engine::Touch&);  ///< false: it fits the screen, or the touch lies beside it

private:
    struct Drag {
        int finger;
        float panelY;  ///< when it began
    };

    engine::Size AddLines(const TooltipLines&, engine::Vec2 corner);
    float AddLinkBorders();
    void FinishLinkFrame(engine::Node* picture, float border);
    void Place();
    void AddActionMenu();
    void Act(const std::function<bool(const ItemActions&)>& action);
    bool AskSplitCount();

    engine::Menu* m_menu = nullptr;
    std::optional<TooltipPlacement::DragRange> m_dragRange;
    std::optional<Drag> m_drag;
    bool m_closeRequested = false;
};

/// How a window wants its tooltip.
struct ItemTooltipOptions {
    static constexpr int kNoOpener = -1, kFromBag = 1, kFromFoundryBag = 12;

    ItemTooltipMode mode = ItemTooltipMode::Container;
    int openerValue = kNoOpener;  ///< one of the above; from another player's stall, the seller's id
    int z = 2;
    OnClose onClose{};  ///< when it closes by itself
};

inline constexpr int kItemTooltipTag = 1001, kCompareTooltipTag = 1002;

/// Makes the item's tooltip the window's child under `kItemTooltipTag`, in place of an older one. Null: it could not be made.
KuiItemdescVN* OpenItemTooltip(engine::Node& window, const KUiItemdObject&, ItemTooltipOptions = {});
