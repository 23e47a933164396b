// Nothing calls these yet.

#pragma once

#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"
#include "ui/item/KUiItemdObject.h"

class KuiBtnControl;

/// What the two older bags have beside their items: the frame, the money, four buttons, and the column that acts on the
/// chosen item.
class OlderBagControls {
public:
    explicit OlderBagControls(GameWindow& bag) : m_bag(bag) {}

    bool InitWindow(OnClose onClose);  ///< false without the frame
    /// Without one of their pictures there is no button at all.
    void AddControls(std::function<void(engine::Node& button)> arrange);
    void ShowMoney();  ///< in each frame

    void Choose(std::optional<KUiItemdObject>);
    void Forget(int item);
    void HidePanel();
    /// Where it lies now. Without one the player is told.
    std::optional<KUiObjAtContRegion> ChosenOrRefuse() const;
    /// Asks the core to move the chosen item, unless the button was pressed a moment ago. False: it was not asked.
    bool MoveChosen(engine::Node& button, ItemRoom);

private:
    GameWindow& m_bag;
    CaptionTable m_captions;
    KuiBtnControl* m_buttonPanel = nullptr;  ///< a child of the frame
};

/// The piece that the player wears where this one would go; 0: none, or it is no equipment.
int WornInPlaceOf(int item);
