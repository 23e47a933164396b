#pragma once

#include "engine/node/Node.h"

#include <array>

// The three pages of the activity window whose buttons are hidden. `panel` is the size of its frame.

class CaptionLabel;
namespace engine {
class Button;
}

/// Rewards for the time in the world. It follows the core while it is shown.
class OnlineRewardPage : public engine::Node {
public:
    static OnlineRewardPage* create(engine::Size panel);  ///< null without its background
    bool init(engine::Size panel);

    void update(engine::Seconds) override;

private:
    void AddAwards(float top);
    void touchAwardBtnEvent(int award);

    int m_onlineMinutes = 0;

    // Its children; the pictures and the awards may be missing.
    CaptionLabel* m_timeLabel = nullptr;
    engine::Node* m_progressBar = nullptr;
    std::array<engine::Button*, 4> m_awardButtons{};
};

engine::Node* MakeRecommendedMapsPage(engine::Size panel);  ///< where to hunt, by level
engine::Node* MakeEventPage();                              ///< what takes place when

engine::Node* AddPageBackground(engine::Node& page);  ///< of all but the first page; null without its picture
