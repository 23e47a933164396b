// Nothing calls these yet.

#pragma once

#include "engine/node/Layer.h"
#include "ui/item/KUiItemdObject.h"

#include <optional>

/// The column of buttons beside an older bag, which act on the chosen item. Which there are depends on the window that was open
/// when it was made. They act when a finger goes down.
class KuiBtnControl : public engine::ColorLayer {
public:
    /// The tags of the buttons.
    enum class Action {
        None,
        Split,
        Use,
        Repair,
        Throw,
        Sell,
        Advertise,
        Store,
        Dismantle,
        Store1,
        Store2,
        Store3,
        Give,
        Compound,
        Craft
    };

    static KuiBtnControl* create(engine::Rect place);
    bool init(engine::Rect place);

    void UpItemData(std::optional<KUiItemdObject> item) { m_item = item; }
    /// The chosen item where it lies now. Without one, or when it has left the bag, the player is told, and the answer is none.
    std::optional<KUiObjAtContRegion> ChosenOrRefuse() const;
    void Forget(int item);  ///< if that is the chosen one

private:
    void touchBtnEvent_baofu(engine::Node& button);
    void Act(Action, engine::Node& button, const KUiObjAtContRegion& item);
    void ThrowAway(engine::Node& button, int item);
    void MoveToStorage(engine::Node& button, const KUiObjAtContRegion& item, ItemRoom);
    void PutInto(Action, engine::Node& button, const KUiObjAtContRegion& item);

    std::optional<KUiItemdObject> m_item;
};
