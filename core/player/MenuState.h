#pragma once

/// What a player offers to those around, shown as a sign above the character.
enum class MenuState {
    Normal,
    TeamOpen,   ///< the party takes applications
    TradeOpen,  ///< looks for somebody to trade with
    Trading,
    Idle,  ///< has a sign, but no rule of its own
};
