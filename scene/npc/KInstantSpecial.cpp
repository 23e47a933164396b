/*
 * Finds the sprite of a numbered effect in an array that the first valid request fills from a
 * table.
 */
#include "scene/npc/KInstantSpecial.h"

#include "base/data/KTabFile.h"
#include "base/text/Literals.h"
#include "scene/npc/NpcTables.h"

#include <utility>

std::string_view KInstantSpecial::GetSprName(int effect) {
    if (effect < 0 || effect >= std::ssize(m_sprites)) return {};
    if (!std::exchange(m_loaded, true)) {
        KTabFile table;
        table.Load(NpcTablePath(Gbk("瞬间特效.txt")));
        // Effect 0 is read from row 2, effect 19 from row 21.
        for (size_t i = 0; i < m_sprites.size(); i++) m_sprites[i] = table.GetString(i + 2, 3);
    }
    return m_sprites[static_cast<size_t>(effect)];
}
