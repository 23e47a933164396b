#pragma once

#include "engine/node/Node.h"

class KIniFile;

/// The layout of the battle report; false without it, and then the defaults hold.
bool LoadBattleLayout(KIniFile& layout);

/// The tinted glass on which the battle report floats. It keeps inside the safe part of the screen, and shrinks to fit there.
class BattlePanel : public engine::Node {
public:
    static BattlePanel* create(const KIniFile& layout);
    bool init(const KIniFile& layout);

    /// When the room has changed, it goes to its middle and the answer is true. Its parent must span the screen.
    bool updateTongKimViewport();
    void MoveBy(engine::Vec2 way);  ///< as far as the room allows

private:
    engine::Rect m_viewportRect;
};
