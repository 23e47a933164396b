#pragma once

#include "core/Pools.h"
#include "core/npc/NpcEnums.h"
#include "core/world/Place.h"
#include "engine/node/Types.h"

#include <array>
#include <cstdint>
#include <vector>

class KMissle;
class KNpc;

/// The world moves 18 times a second, the screen more often. This keeps where view, characters and missiles were after the
/// last two logic frames, and says how far from its present place each is to be shown in between. Offsets are points, y up;
/// whatever it does not know is shown as it is.
class RepresentFrame {
public:
    // --- The logic clock ---
    void CaptureMobileRenderTick();             ///< after each logic frame
    void SetMobileRenderPhase(float fraction);  ///< how much of a logic frame has passed since
    void ResetMobileRenderInterpolation();

    // --- A slot is taken or freed ---
    void InvalidateMobileNpcRenderState(int npc);
    void InvalidateMobileMissileRenderState(int missle);

    // --- Drawing. For no character (0 or -1) the answer is that of the ground ---
    engine::Vec2 GetMobilePresentationScreenOffset(int npc) const;
    engine::Vec2 GetMobileMissilePresentationScreenOffset(int missle) const;
    /// Where a point that moves with the character is shown: in the world root, without the visible origin.
    engine::Vec2 GetMobilePresentationScreenPosition(int npc, MapPoint point, int height = 0) const;

    /// `spriteAction` is the action of the character's picture, of which `frame` of `frames` is due.
    float GetMobileNpcPresentationFrame(int npc, int spriteAction, int frames, int frame) const;
    float GetMobileMissilePresentationLife(int missle, int life) const;
    double GetMobilePresentationLogicTime(uint32_t worldFrame) const;

private:
    /// The last two places of something, in its own pixels, y down.
    struct Track {
        engine::Vec2 previous, current;

        bool Reaches(engine::Vec2 place, engine::Vec2 longestStep) const;
        void MoveTo(engine::Vec2 place, bool smoothly);
        engine::Vec2 Lag(float phase) const { return (previous - current) * (1 - phase); }
    };
    /// Frames are blended only while all of this stays the same.
    struct Motion {
        NpcAction action{};
        NpcActionState state{};
        int dir = 0, stage = 0, spriteAction = 0, frames = 0;
        bool operator==(const Motion&) const = default;
    };
    struct NpcCapture {
        bool valid = false;
        uint32_t id = 0;
        Track track;
        Motion motion;
        int frame = 0;
        bool steppedOn = false;  ///< from the frame before, in the same motion
    };
    struct MissleCapture {
        uint32_t view = 0;  ///< valid while this is `m_view`
        uint32_t bornFrame = 0;
        int previousLife = 0, life = 0;
        Track track;
    };

    static Motion MotionOf(const KNpc& npc, int spriteAction, int frames);
    void ForgetThings();
    void CaptureNpc(int index);
    void CaptureMissle(int index);
    const NpcCapture* FindNpcCapture(int index) const;
    const MissleCapture* FindMissleCapture(int index) const;
    bool ShowsCapturedMap() const;
    engine::Vec2 Offset(const Track* thing) const;

    bool m_captured = false;
    int m_worldMap = -1, m_placeMap = -1;
    float m_phase = 0;  ///< 0..1
    Track m_origin;     ///< of the view
    std::array<NpcCapture, kMaxNpc> m_npcs;
    std::vector<MissleCapture> m_missles = std::vector<MissleCapture>(kMaxMissle);
    uint32_t m_view = 1;  ///< counts the jumps of the view: so all missiles are forgotten at once
};
