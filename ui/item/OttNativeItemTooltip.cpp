/*
 * Shows a wager item with a button that stakes it or takes it back. On opening it records a
 * snapshot of the table and of the item, and each update compares the present state with it. The
 * button is enabled by the same check with further conditions, and the tooltip closes once the
 * request is sent or the snapshot no longer fits.
 */
#include "ui/item/OttNativeItemTooltip.h"

#include "core/item/KItem.h"
#include "core/wager/OttBag.h"
#include "core/wager/ZqOtt.h"
#include "widgets/ZqActionButton.h"

using namespace engine;
using enum OttTooltipAction;

OttNativeItemTooltip* OttNativeItemTooltip::createForOtt(const KUiItemdObject& object, OnClose onClose,
                                                         ItemTooltipMode mode, uint32_t itemId,
                                                         OttTooltipAction action) {
    return make<OttNativeItemTooltip>(object, std::move(onClose), mode, itemId, action);
}

bool OttNativeItemTooltip::init(KUiItemdObject object, OnClose onClose, ItemTooltipMode mode, uint32_t itemId,
                                OttTooltipAction action) {
    object.container = ItemContainerKind::None;  // what lies nowhere gets none of the usual buttons
    if (!IsItemIndex(object.obj.id) ||
        !KuiItemdescVN::init(object, std::move(onClose), mode, ItemTooltipOptions::kFromBag))
        return false;
    m_itemId = itemId;
    m_action = action;
    // Taken before AddButton, because CanAct compares against it; with an empty turn the button
    // would start disabled.
    m_turn = PresentTurn();
    if (action != None) AddButton();
    setUpdating(true);
    return true;
}

void OttNativeItemTooltip::AddButton() {
    const std::string_view caption = m_action == Stake ? "Đặt vào" : "Tháo ra";
    m_button = ZqActionButton::CreateUtf8(caption, [this](MenuItem&) {
        // Checked again at the press, since the table can change after the last update. If Send
        // fails the tooltip stays open, and the player can press again.
        if (CanAct()) m_hasActed = ZqOtt::Send(m_action == Stake ? ZqOtt::AddItem : ZqOtt::RemoveItem, m_itemId);
    });
    if (!m_button) return;
    m_button->setName(caption);
    m_button->setEnabled(CanAct());
    add(m_buttonMenu = Menu::create({m_button}), 3);
    ZqActionButton::DockTooltipMenu(m_buttonMenu, &panel());
}

void OttNativeItemTooltip::setLayerPos(Vec2 position) {
    KuiItemdescVN::setLayerPos(position);
    // The menu is not part of the panel, so it has to be docked again after each move.
    ZqActionButton::DockTooltipMenu(m_buttonMenu, &panel());
}

OttNativeItemTooltip::Turn OttNativeItemTooltip::PresentTurn() const {
    const ZqOtt::Model& model = ZqOtt::Current();
    // The item's own id is included because its index in the pool may come to hold another item.
    return {model.epoch, model.state.session, model.state.revision, Item[object().obj.id].m_ID};
}

bool OttNativeItemTooltip::IsStillValid() const {
    if (!ZqOtt::Visible() || PresentTurn() != m_turn) return false;
    // The wager's id must still lead to this very pool entry. A withdrawal looks among the own
    // stakes instead, and a tooltip without an action among the partner's.
    if (m_action == Stake) return ZqOtt::InventoryItemById(m_itemId) == &Item[object().obj.id];
    return (m_action == Withdraw ? ZqOtt::Current().ownItems : ZqOtt::Current().partnerItems).contains(m_itemId);
}

bool OttNativeItemTooltip::CanAct() const {
    const ZqOtt::Model& model = ZqOtt::Current();
    // An item that is already staked stays valid to look at but cannot be staked twice.
    return IsStillValid() && model.Editable() && !(m_action == Stake && model.ownItems.contains(m_itemId));
}

void OttNativeItemTooltip::update(Seconds) {
    if (m_button) m_button->setEnabled(CanAct());
    if (m_hasActed || !IsStillValid()) Close();
}
