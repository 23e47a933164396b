/*
 * Gives the tooltip tests their common steps: Make creates an item record with an id, Shown wraps
 * its index as the object a window would pass, and Open puts up the tooltip and runs frames before
 * it is looked at or tapped. Each run of the close callback adds to closings.
 */
#pragma once

#include "core/item/KItemSet.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/item/KuiItemdescVN.h"

/// Tooltips of items that only the client knows of, unless a test has the server `Give` them.
struct TooltipTest : ItemWindowTest {
    using In = ItemContainerKind;
    using Mode = ItemTooltipMode;

    TooltipTest() {
        AddPicture(rig.folder, "ui/interaction/button_a_0.png", 60, 40);
        AddPicture(rig.folder, "ui/spr/border_tooltip.png", 100, 6);
    }

    int Make(const ItemRecipe& recipe, GenerationKind kind = {}) {
        const int item = ItemSet.AddServerItem(kind, recipe);
        ItemSet.SetID(item);
        return item;
    }
    static KUiItemdObject Shown(int item, In container = In::Bag, Vec2 at = {600, 200}) {
        // The id is copied here, so the object keeps the old one when the record goes to another
        // item.
        return {{{{UiObjKind::Item, item}, 0, 0, 1, 1}, container}, Item[item].m_ID, {at, {35, 35}}};
    }
    KuiItemdescVN& Open(const KUiItemdObject& object, Mode mode = Mode::Bag, int openerValue = 1) {
        KuiItemdescVN& tooltip = *OpenItemTooltip(world, object, {mode, openerValue, 100, [this] { closings++; }});
        rig.Frames();
        return tooltip;
    }
    bool IsOpen() const { return stage.find("tooltip"); }
    engine::Rect Panel() const { return stage.find("tooltip")->worldBounds(); }

    int closings = 0;
};
