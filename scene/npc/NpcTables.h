#pragma once

#include "scene/draw/SpriteName.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// The words that the tables of all figures share. They lie in "\settings\npcres".

std::string NpcTablePath(std::string_view file);

/// A figure has six groups of four parts, each in two layers: the part itself, and an effect over it.
enum class PartGroup { Helm, Armor, Weapon, Horse, Cloak, Wings };
inline constexpr int kPartsPerGroup = 4, kParts = 24, kPartLayers = 2;
inline constexpr int kOrdinaryPart = 5;  ///< the only one of a figure that is not composed

constexpr PartGroup GroupOfPart(int part) { return static_cast<PartGroup>(part / kPartsPerGroup); }
constexpr int FirstPartOf(PartGroup group) { return static_cast<int>(group) * kPartsPerGroup; }
constexpr bool IsPart(int part) { return part >= 0 && part < kParts; }

/// Parts from back to front; what is no part's number stands for none.
using PartOrder = std::array<int, kParts>;

/// A sprite as a table describes it.
struct SpriteEntry {
    SpriteName name;  ///< empty: none
    int frames = 1, directions = 1, interval = 1;
};

/// The names of the actions. An action's number is its place here.
class CActionName {
public:
    static constexpr int kMostActions = 128;

    bool Init(std::string_view file);  ///< false: missing, or without an action

    int GetActionCount() const { return static_cast<int>(m_names.size()); }
    const std::string& GetActionName(int action) const { return m_names[static_cast<size_t>(action)]; }
    int GetActionNo(std::string_view name) const;  ///< -1: none

private:
    std::vector<std::string> m_names;
};

enum class StatePlace { Head, Body, Foot };

/// What shows a state or a title on a character. It loops, whatever the table says.
struct StateGraphic {
    SpriteEntry sprite;
    StatePlace place = StatePlace::Head;
    int firstBehind = 0, endBehind = 0;  ///< in these frames an effect on the body is behind it
};

class CStateMagicTable {
public:
    bool Init();
    const StateGraphic& GetInfo(int id) const;  ///< 1 to 500; any other has no sprite

private:
    std::vector<StateGraphic> m_graphics;
};

/// The signs over a player who looks for a party, trades or sleeps.
class KPlayerMenuStateGraph {
public:
    bool Init();
    SpriteName GetStateSpr(int menuState) const;

private:
    std::array<SpriteName, 5> m_signs;
};
