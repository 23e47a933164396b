#pragma once

#include "core/Pools.h"
#include "core/npc/NpcEnums.h"
#include "scene/draw/OverheadPictures.h"

#include <array>
#include <cstdint>
#include <vector>

class OverheadNode;
class WorldView;

/// What stands over the heads of the characters: it keeps one OverheadNode for each, where the character is shown.
class Overheads {
public:
    explicit Overheads(WorldView&);

    // Around the painting of each display frame: the nodes of those who were not drawn in it are hidden.
    void BeginFrame();
    void EndFrame();

    void DrawPrimitives_NpcOther(int npc, NPCKIND kind);  ///< makes the node, moves it and brings all of it up to date
    bool UpdateNpcOtherPositionOnly(int npc);             ///< false: it has no node yet
    void removeShowMssg(int npc);                         ///< the speech bubble
    void Remove(int npc);

    OverheadNode* Find(int npc) const;                                        ///< null: it has none
    bool WasDrawn(int npc) const { return m_slots[npc].drawnIn == m_frame; }  ///< in this frame

private:
    struct Slot {
        engine::Weak<OverheadNode> node;
        uint32_t characterId = 0;
        uint32_t drawnIn = 0;  ///< the number of the frame
    };
    OverheadNode* FindCachedOverheadNode(int npc);
    bool Place(int npc, OverheadNode& node);

    WorldView& m_view;
    OverheadPictures m_pictures;
    std::vector<engine::Ref<engine::Texture>> m_smallLetters;  ///< for when the player zooms out
    std::array<Slot, kMaxNpc> m_slots;
    uint32_t m_frame = 0;
    bool m_native;  ///< off: nothing is hidden, and each frame begins with an empty name batch
};
