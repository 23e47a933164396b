#pragma once

#include "engine/node/Sprite.h"

class LegacyBitmapLabel;

/// The thin bar along the foot of the chat bar that shows how far the next level is, and its percentage.
class ExpBar {
public:
    void AddTo(engine::Node& chatBar);  ///< nothing without its picture
    void Show(int experience, int nextLevel);

private:
    // The chat bar holds them.
    engine::Sprite* m_bar = nullptr;
    LegacyBitmapLabel* m_label = nullptr;
    float m_fullScale = 1;
    int m_shown = -1;  ///< hundredths of a percent
};
