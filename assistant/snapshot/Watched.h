#pragma once

#include "core/Revision.h"

#include <optional>
#include <utility>

/// A state of the game whose changes are counted as epochs, so that an intent can say which of them it means.
template <class State>
class Watched {
public:
    /// The state before, if this is another. The first that is seen begins an epoch, but is no change.
    std::optional<State> Observe(const State& state) {
        if (m_state == state) return {};
        Bump(m_epoch);
        return std::exchange(m_state, state);
    }
    uint32_t Epoch() const { return m_epoch; }

private:
    std::optional<State> m_state;
    uint32_t m_epoch = 0;
};
