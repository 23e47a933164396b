#pragma once

#include "core/player/PlayerAttribute.h"

#include <string_view>

class GameWindow;
class RoleFigures;
namespace engine {
class Node;
}

/// Spends the sheet's unspent points: a touch on one of the four attributes, or on the plus beside it, asks how many. The figures
/// change when the server has answered.
class AttributePoints {
public:
    explicit AttributePoints(GameWindow& sheet) : m_sheet(sheet) {}

    void AddTo(engine::Node& controls, const RoleFigures&);
    void SetUnspent(int points) { m_unspent = points; }

private:
    void AddPointCallBack(PlayerAttribute, std::string_view promptKey);
    void DoAddPointCallback(PlayerAttribute, int points) const;

    GameWindow& m_sheet;
    int m_unspent = 0;
};
