#pragma once

#include "ui/common/GameWindow.h"

#include <optional>
#include <vector>

class KuiShowSprite;
namespace engine {
class Widget;
}

/// The guide to the hunting areas: one large picture, which can be dragged without limit, with an arrow on the spot that
/// "caveList.ini" gives for the open map.
class KuiMoveToMap : public GameWindow {
public:
    static KuiMoveToMap* create(OnClose onClose);
    bool init(OnClose onClose);

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;

private:
    bool addDialogData();
    bool AddClose();
    void PlaceArrow();

    // Its children.
    engine::Node* m_viewport = nullptr;
    engine::Sprite* m_picture = nullptr;
    KuiShowSprite* m_arrow = nullptr;
    std::vector<engine::Widget*> m_travelEntries;

    std::optional<int> m_arrowMap;  ///< for which the arrow was placed

    // Nothing calls these yet.
public:
    /// Puts a button on the picture that asks to travel, and is shown while it lies in the viewport.
    void AddTravelEntry(engine::Widget& button);

private:
    void oktouchEvent();
};
