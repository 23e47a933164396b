#pragma once

#include "core/npc/NpcEnums.h"
#include "engine/node/Node.h"
#include "scene/draw/OverheadPictures.h"

#include <optional>
#include <string>
#include <string_view>

class KNpc;
class LegacyBitmapLabel;
class PlayerOverhead;
namespace engine {
class Sprite;
}

/// The children of an overhead node.
enum class OverheadTag {
    Name = 0,
    LifeFill = 1,
    LifeGround = 2,
    GuildLine = 4,
    SeriesBadge = 6,
    FightMarker = 7,
    StallName = 8,
    Fortune = 9,
    Honour = 10,
    Title = 11,
    Totem = 12,
    Bubble = 13,
    StallLeft = 14,
    StallRight = 15,
    StallShadow = 16,
    ActionIcon = 17,
    SeriesIcon = 18,
    GameMaster = 19,
    LevelLine = 736001,
    RankLine = 736002,
};

/// All that stands over one character, whose feet are its origin. It remembers what its texts were made from, so a refresh in
/// which nothing has changed converts and allocates nothing.
class OverheadNode : public engine::Node {
public:
    OverheadNode();
    ~OverheadNode() override;

    void Refresh(const KNpc& npc, NPCKIND kind, OverheadPictures& pictures);
    float LinesTop() const { return m_linesTop; }  ///< of what stands over a player's name

    template <class T = engine::Node>
    T* Part(OverheadTag tag) const {
        return static_cast<T*>(child(static_cast<int>(tag)));
    }
    void Put(engine::Node* part, OverheadTag tag, int z = 1) { add(part, z, static_cast<int>(tag)); }
    void Drop(OverheadTag tag) { removeChild(static_cast<int>(tag)); }

    /// Makes or changes a label. An empty text removes it and gives null.
    LegacyBitmapLabel* SetOverheadLabel(OverheadTag tag, std::string_view tcvn3, engine::Color color, int z = 1);

private:
    bool MakeLifeBar(OverheadPictures& pictures);
    void ShowName(const KNpc& npc);
    engine::Color MonsterColor(const KNpc& npc);
    void ShowMonster(const KNpc& npc, NPCKIND kind, float head, OverheadPictures& pictures);
    float ShowPlayer(const KNpc& npc, float head, OverheadPictures& pictures);
    void ShowLifeBar(float ratio, float y, engine::Texture* fill, engine::Texture* ground);
    void ShowBubble(const KNpc& npc, float y);

    // Its children. The name is null while it is empty.
    LegacyBitmapLabel* m_name = nullptr;
    engine::Sprite *m_fill = nullptr, *m_ground = nullptr, *m_badge = nullptr;

    float m_linesTop = 0;
    std::string m_rawName;
    std::optional<NPCKIND> m_namedKind;
    std::string_view m_namedState;  ///< the key of the state behind the name
    std::optional<int> m_templateRow;
    int m_auraSkill = 0;  ///< of that row

    std::unique_ptr<PlayerOverhead> m_player;
};
