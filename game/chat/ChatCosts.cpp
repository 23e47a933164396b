/*
 * Reads what the player has and checks it against a small price table, in which the kind of cost
 * is the row.
 */
#include "game/chat/ChatCosts.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"

#include <algorithm>

ChatMeans ChatMeans::OfPlayer() {
    if (!g_pCoreShell) return {};
    const auto status = g_pCoreShell->GetGameData(GameDataKind::PlayerStatus{});
    const auto attributes = g_pCoreShell->GetGameData(GameDataKind::PlayerAttributes{});
    return {attributes.money, attributes.level, std::max(status.mana, 0), std::max(status.maxMana, 0)};
}

ChatCost IsHasCost(int costKind, const ChatMeans& means) {
    using enum ChatCost::Lack;
    constexpr struct {
        int money, level, tenthsOfMana;
    } kPrices[] = {{0, 0, 0}, {10, 0, 0}, {0, 10, 5}, {0, 0, 1}, {0, 20, 8}};
    // Row 0 and kinds outside the table are free.
    if (costKind < 1 || costKind >= std::ssize(kPrices)) return {};

    const auto& price = kPrices[costKind];
    if (price.money > 0) return {.lack = means.money < price.money ? Money : Nothing, .money = price.money};
    if (means.level < price.level) return {.lack = Level, .level = price.level};
    // Widened to 64 bits so that the product cannot overflow, and rounded down: kind 2 with a
    // maxMana of 105 takes 105 * 5 / 10 = 52.
    const int mana = int(int64_t{means.maxMana} * price.tenthsOfMana / 10);
    return {.lack = means.mana < mana ? Mana : Nothing, .mana = mana};
}
