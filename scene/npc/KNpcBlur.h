#pragma once

#include "scene/draw/RepresentUnits.h"
#include "scene/npc/NpcTables.h"

#include <array>
#include <span>
#include <vector>

/// The ghost trail of a character: fading copies of its body. Each stands in the place as a thing of its own, so it is drawn
/// in order with houses and other characters.
class KNpcBlur {
public:
    static constexpr int kSlots = 7;

    void ChangeAlpha();                              ///< once each time that its character is drawn
    bool NowGetBlur() const { return m_tick == 0; }  ///< a new copy is due
    /// Takes the place of the oldest copy. Images beyond the number of parts are left out.
    void TakeCopy(int npc, MapPoint point, std::span<const KRUImage> images);

    void Draw(int slot) const;
    void Remove();  ///< all copies leave the place

private:
    struct Copy {
        int npc = 0;       ///< 0: it is not in the place
        size_t shown = 0;  ///< so many of the images; none once it has faded
        std::array<KRUImage, kParts> images;
    };

    std::vector<Copy> m_copies;  ///< none before the first
    bool m_active = false;       ///< some copy is in the place
    int m_next = 0;
    int m_tick = 0;  ///< steps since the last fading
};
