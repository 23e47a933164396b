#pragma once

#include "scene/npc/CSortTable.h"
#include "scene/npc/NpcTables.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

class KTabFile;

/// One kind of figure, such as "MainMan" or a monster: the sprite of each part for each action and style, the order of the
/// parts, shadows and sounds. An ordinary kind has one sprite an action; the others are composed of what they wear.
class KNpcResNode {
public:
    /// False when the kind is unknown or its main tables are missing. What else is missing is not drawn.
    bool Init(std::string_view kind, const CActionName& playerActions, const CActionName& npcActions);

    const std::string& Name() const { return m_name; }

    /// The action that shows a character's doing, with that weapon and mount; -1: none.
    int GetActNo(int doing, int weaponStyle, bool riding) const;

    // Without a name when there is none.
    const SpriteEntry& GetSprite(int part, int action, int style, int layer) const;
    const SpriteEntry& GetShadow(int action) const;
    std::string_view GetActionSoundName(int action) const;

    const PartOrder* GetnSort(int action, int direction, int frame) const;  ///< null: the kind has no order

    /// A file below a folder, as a game path. Each "..\" at its head leaves a folder.
    static std::string ComposePathAndName(std::string_view folder, std::string_view file);
    static std::string GetShadowName(std::string_view sprite);

private:
    /// Rows of equal length.
    template <class Cell>
    struct Grid {
        int columns = 0;
        std::vector<Cell> cells;

        const Cell* Find(int column, int row) const {
            if (column < 0 || column >= columns || row < 0) return nullptr;
            const size_t place = static_cast<size_t>(row) * columns + column;
            return place < cells.size() ? &cells[place] : nullptr;
        }
    };
    using CRESINFO = Grid<SpriteEntry>;  ///< a column an action, a row a style
    using CEquipStyleTable = Grid<int>;  ///< actions: a column a doing, a row a weapon
    struct KindRow;

    bool ReadOrdinary(const CActionName& actions);
    bool ReadComposed(const KindRow& kind, const CActionName& actions);
    void ReadPart(int part, const std::string& spriteTable, int actions);
    CRESINFO ReadLayer(const std::string& spriteTable, const std::string& infoTable, int actions) const;
    static CEquipStyleTable ReadWeaponActions(const std::string& file, const CActionName& actions);
    void ReadShadows(int actions);
    void ReadSounds(const CActionName& actions);

    std::string m_name, m_folder;
    bool m_ordinary = true;
    bool m_man = false, m_lady = false;  ///< its name holds "MainMan", "MainLady"
    std::array<bool, kParts> m_exists{};
    std::array<std::array<CRESINFO, kParts>, kPartLayers> m_sprites;
    CEquipStyleTable m_onFoot, m_riding;
    CSortTable m_order;
    std::vector<SpriteEntry> m_shadows;  ///< by action
    std::vector<std::string> m_sounds;   ///< the same

    // Nothing calls these yet.
public:
    bool CheckPartExist(int part) const { return IsPart(part) && m_exists[part]; }
};
