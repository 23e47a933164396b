#pragma once

#include "scene/draw/RepresentUnits.h"
#include "scene/npc/NpcTables.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

/// The ghost trail of a character: copies of its body that soon fade. Each stands in the place as a thing of its own, so it is
/// drawn in order with houses and other characters, and fades whether or not its character is drawn.
class KNpcBlur {
public:
    static constexpr int kSlots = 7;

    bool NowGetBlur() const { return IsFaded(m_takenAt); }  ///< a new copy is due
    /// Takes the place of the oldest copy. Images beyond the number of parts are left out.
    void TakeCopy(int npc, MapPoint point, std::span<const KRUImage> images);

    void Draw(int slot) const;
    void Remove();  ///< all copies leave the place

private:
    struct Copy {
        int npc = 0;  ///< 0: it is not in the place
        uint32_t takenAt = 0;
        size_t count = 0;  ///< of the images
        std::array<KRUImage, kParts> images;
    };
    static bool IsFaded(uint32_t takenAt);

    std::vector<Copy> m_copies;  ///< none before the first
    int m_next = 0;
    uint32_t m_takenAt = 0;  ///< the last one, in milliseconds of the frame clock
};
