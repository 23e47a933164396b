#pragma once

#include "ui/item/KuiItemdescVN.h"

namespace engine {
class MenuItem;
}

enum class OttTooltipAction { None, Stake, Withdraw };

/// The tooltip of an item in a wager, with at most one button. It closes as soon as the table is no longer the one that it was
/// opened for.
class OttNativeItemTooltip : public KuiItemdescVN {
public:
    /// `itemId` is the one by which the wager knows the item. Without an action it is a stake of the opponent.
    static OttNativeItemTooltip* createForOtt(const KUiItemdObject&, OnClose, ItemTooltipMode, uint32_t itemId,
                                              OttTooltipAction);
    bool init(KUiItemdObject, OnClose, ItemTooltipMode, uint32_t itemId, OttTooltipAction);

    void setLayerPos(engine::Vec2 position) override;
    void update(engine::Seconds) override;

private:
    /// What must stay as it was.
    struct Turn {
        uint64_t epoch = 0;
        uint32_t session = 0, revision = 0;
        uint32_t idInPool = 0;
        bool operator==(const Turn&) const = default;
    };

    void AddButton();
    Turn PresentTurn() const;
    bool IsStillValid() const;
    bool CanAct() const;

    uint32_t m_itemId = 0;
    OttTooltipAction m_action = OttTooltipAction::None;
    Turn m_turn;
    engine::Menu* m_buttonMenu = nullptr;
    engine::MenuItem* m_button = nullptr;
    bool m_hasActed = false;
};
