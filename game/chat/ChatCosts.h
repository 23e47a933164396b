#pragma once

/// What the player has, as far as a chat line can cost it.
struct ChatMeans {
    int money = 10, level = 10, mana = 100, maxMana = 100;

    static ChatMeans OfPlayer();  ///< the values above while there is no core
};

/// What a line on a channel costs. The server takes it; the client only checks and tells.
struct ChatCost {
    enum class Lack { Nothing, Money, Level, Mana };

    Lack lack = Lack::Nothing;
    int money = 0, level = 0, mana = 0;  ///< the level only when it is what lacks

    bool operator==(const ChatCost&) const = default;
};

ChatCost IsHasCost(int costKind, const ChatMeans&);
