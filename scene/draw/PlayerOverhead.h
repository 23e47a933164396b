#pragma once

#include "scene/draw/OverheadNode.h"

#include <cstdint>
#include <optional>
#include <string>

class KuiShowSprite;
class SpriteName;

/// What only players carry over their names, from below: guild, title, faction and level, rank, badges, stall sign, and the own
/// character's fight marker.
class PlayerOverhead {
public:
    static constexpr engine::Color kStallColor{255, 255, 0};  ///< of the sign's text and of its keeper's name

    explicit PlayerOverhead(OverheadNode& node) : m_node(node) {}

    /// The name, of that size, stands at `head`. Answers how high all of it reaches.
    float Refresh(const KNpc& npc, float head, engine::Size name, OverheadPictures& pictures);

private:
    // What the lines are made from.
    struct TitleFacts {
        int serverTitle, first, second, rank;
        uint32_t revision;
        bool shown;
        bool operator==(const TitleFacts&) const = default;
    };
    struct LevelFacts {
        int level, rebirths, titleValue, faction;
        bool operator==(const LevelFacts&) const = default;
    };
    struct RankFacts {
        int told;
        uint32_t listRevision;
        bool operator==(const RankFacts&) const = default;
    };
    static std::string OverheadTitleText(const TitleFacts& facts);

    void WriteLines(const KNpc& npc);
    void StackLabelAbove(OverheadTag tag);
    void StackBadges(const KNpc& npc, OverheadPictures& pictures);
    void StackShowSpriteAbove(KuiShowSprite* sprite);
    engine::Vec2 RoomForBadge(engine::Size size);
    void ShowFortune(const KNpc& npc, float head);
    void ShowActionIcon(const KNpc& npc, engine::Vec2 left);
    void ShowStallSign(const KNpc& npc);
    void ShowFightMarker();

    // Each keeps a child for as long as it is wanted, and answers it.
    KuiShowSprite* KeepAnimation(OverheadTag tag, bool wanted, std::string_view sprite, bool byCentre = false);
    engine::Sprite* KeepPicture(OverheadTag tag, engine::Texture* picture, int z = 1);

    OverheadNode& m_node;
    float m_top = 0, m_halfWidth = 0;  ///< of what was stacked so far

    std::string m_guildLine;
    std::optional<std::string> m_stallText;
    std::optional<TitleFacts> m_title;
    std::optional<LevelFacts> m_level;
    std::optional<RankFacts> m_rank;
};
