#pragma once

#include "core/records/TongRecords.h"

#include <functional>

class GameWindow;

namespace engine {
class MenuItem;
}

/// The function buttons of the guild window, row by row.
enum class TongFunction {
    // clang-format off
    HandOver, Kick,      Appoint,    MenTitle,     WomenTitle, OwnTitle,
    Camp,     CreateMap, DeclareWar, Delegate,     Dismiss,    Deposit,
    Withdraw, Leave,     Rights,     Announcement, Sort,       OnlineFilter,
    // clang-format on
};
inline constexpr int kTongFunctions = 18;

/// All that decides which of them the player may press.
struct TongStanding {
    TongFigure figure = TongFigure::None;  ///< the player's, in the own guild
    TongRightFlags rights;
    bool ownGuildShown = true;
    const KTongMemberItem* selected = nullptr;
};

bool MayPress(TongFunction, const TongStanding&);

class TongButtons {
public:
    /// Without those that have no picture, and those that nobody may ever press.
    void AddTo(GameWindow&, const std::function<void(TongFunction)>& onPress);
    void EnableFor(const TongStanding&);

private:
    std::array<engine::MenuItem*, kTongFunctions> m_buttons{};
};
