#pragma once

#include "engine/node/Sprite.h"

#include <cstdint>

/// The ring under the feet of the own character's target. It turns by one picture a logic frame for as long as it is placed.
class TargetMarker {
public:
    static constexpr int kTag = 65;

    void createAttackTargetSprite(engine::Node& worldRoot);  ///< hidden. Without its sprite file it is a still picture

    void setAttackSprVisible(bool visible);
    void setAttackSprPosition(engine::Vec2 position);  ///< in the world root
    void updateAttackTargetSprFrame();
    bool applyAttackTargetSprFrame(int frame);  ///< any number, taken round; false: there is no such picture

private:
    engine::Ref<engine::Sprite> m_sprite;
    int m_frames = 0;  ///< 0: it is the still picture
    int m_frame = 0;
    uint32_t m_changedAt = 0;  ///< a logic frame
};
