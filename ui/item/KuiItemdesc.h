#pragma once

#include "engine/node/Layer.h"
#include "game/ports/Window.h"
#include "ui/item/ItemTexts.h"
#include "ui/item/KUiItemdObject.h"

/// The item tooltip in its plain form: a translucent panel of labels beside the item's cell. It takes every touch, and the first
/// one closes it. The layer is as large as the screen; "where the tooltip is" means its panel.
class KuiItemdesc : public engine::Layer {
public:
    /// The panel stays empty for an object that names no item. `OnClose` is not called when the opener removes it.
    static KuiItemdesc* create(const KUiItemdObject&, OnClose, ItemTooltipMode, int openerValue = -1);
    bool init(const KUiItemdObject&, OnClose, ItemTooltipMode, int openerValue);

    engine::Size getLayerSize() const { return m_panel->contentSize(); }
    virtual void setLayerPos(engine::Vec2 position) { m_panel->setPosition(position); }
    void setLayerPosY(float y) { setLayerPos({m_panel->position().x, y}); }

    void onEnter() override;
    bool touchBegan(const engine::Touch&) override;

protected:
    static constexpr engine::Size kFirstSize{270, 200};

    virtual void addDialogData(const KItem&);  ///< fills, sizes and places the panel
    float AddMountPicture(const KItem&);       ///< the width that it takes at the panel's left
    void Close();

    engine::Node& panel() const { return *m_panel; }
    const KUiItemdObject& object() const { return m_object; }
    ItemTooltipMode mode() const { return m_mode; }
    int openerValue() const { return m_openerValue; }

private:
    float AddStallPrice(const TooltipLine&, float y);

    KUiItemdObject m_object;
    ItemTooltipMode m_mode = ItemTooltipMode::Container;
    int m_openerValue = -1;
    OnClose m_onClose;
    engine::Node* m_panel = nullptr;
    float m_leftEdge = 0;

    // Nothing calls these yet.
public:
    float leftEdge() const { return m_leftEdge; }  ///< where it would begin left of the cell; may be off the screen
    void setLayerPosX(float x) { setLayerPos({x, m_panel->position().y}); }
};
