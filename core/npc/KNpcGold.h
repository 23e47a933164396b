#pragma once

#include "core/npc/NpcValues.h"

#include <array>

/// What each golden type does to a monster.
class KNpcGoldTemplate {
public:
    struct Entry {
        int exp = 0, life = 0, lifeReplenish = 0, attackRating = 0, defence = 0, minDamage = 0,
            maxDamage = 0;                                                              ///< factors
        int treasure = 0, walkSpeed = 0, runSpeed = 0, attackSpeed = 0, castSpeed = 0;  ///< are added
        ElementValues resist{}, resistMax{};                                            ///< replace the monster's
    };

    bool Init();  ///< false: the table is missing

    int GetCount() const { return m_nCount; }
    const Entry& operator[](int type) const { return m_Entries.at(type); }  ///< all 0 for a type above the count

private:
    std::array<Entry, 30> m_Entries{};  // by type; the first is not used
    int m_nCount = 0;
};
extern KNpcGoldTemplate g_NpcGoldTemplate;

/// The golden variant of one character: a tougher, richer and faster form of the same monster.
class KNpcGold {
public:
    void Init(int npc);

    /// Applies a type 1..16 to the current values in place of the last one. Any other ends the variant and undoes nothing.
    void SetGoldCurrentType(int type);
    int GetGoldType() const { return m_bApplied ? m_nGoldType : 0; }
    void RecoverBackData();  ///< undoes the applied type
    void ClientClearState() { m_bApplied = false; }

private:
    int m_nNpcIndex = 0;
    bool m_bApplied = false;
    int m_nGoldType = 0;
};
