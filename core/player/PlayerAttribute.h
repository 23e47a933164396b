#pragma once

/// The four attributes on which the player spends points, numbered as on the wire.
enum class PlayerAttribute { Strength, Dexterity, Vitality, Energy };

struct PlayerAttributes {
    int strength = 0, dexterity = 0, vitality = 0, energy = 0, luck = 0;

    bool operator==(const PlayerAttributes&) const = default;
};

/// A count of unspent points as the server sends it. Some servers count in 16 bits and let it run below zero.
constexpr int UnspentPoints(int sent) {
    constexpr int kMost = 60000;
    const int points = sent > kMost ? static_cast<short>(sent) : sent;
    return points < 0 ? 0 : points;
}
