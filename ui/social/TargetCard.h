#pragma once

#include "engine/node/Node.h"
#include "ui/common/Captions.h"

#include <string_view>

class KNpc;

/// The head of the action menu: a player's portrait, name, level, life and mana.
class TargetCard : public engine::Node {
public:
    static TargetCard* create(std::string_view name, int series, int sex);
    bool init(std::string_view name, int series, int sex);

    void updateNpcInfo(const KNpc&);
    engine::Rect getHeaderTouchRect() const;  ///< on the screen; a little more than one sees

private:
    void AddPortrait(int series, int sex);
    engine::Node* AddBar(std::string_view name, engine::Vec2 corner, engine::Color);  ///< answers its fill

    CaptionTable m_captions;
    engine::Node *m_life = nullptr, *m_mana = nullptr;
};
