// Nothing calls these yet.

#pragma once

#include "ui/assistant/unopened/EarlierState.h"

namespace earlier {

enum class Potion { Life, Mana, Antidote };

int NeedNum(const State&, Potion);  ///< how many the player wants to carry and has not
bool HasTownPortal();               ///< in the bag
bool UseTDP(State&);                ///< a town portal, unless the last one is cooling down. False: none was used

/// Keeps the character alive: potions, portals when something runs out, buffs and auras.
class Recovery {
public:
    explicit Recovery(State& state) : m_state(state) {}

    void VLRecover();

private:
    bool UseSpecialItem();
    void Drink(Potion, int& cooldown, int count = 1);
    void DrinkForLife(const KNpc& own);
    void CheckInventory();
    void DoNgaMiBuff(const KNpc& own) const;
    void DoSkillBuff(const KNpc& own) const;
    bool RenewsBuff(const KNpc& own) const;

    State& m_state;
    int m_lifeCooldown = 0, m_manaCooldown = 0, m_antidoteCooldown = 0, m_specialCountdown = 0;  ///< ticks
    EveryNth m_checksInventory{301, 300};
};

}  // namespace earlier
