#pragma once

#include "core/world/Place.h"

#include <algorithm>
#include <cstdint>
#include <tuple>
#include <vector>

class KNpc;

// What the scans of the snapshot builder share.

KNpc* OwnCharacter();  ///< null until the server has named it
int CurrentMapId();    ///< 0 without a map

/// Another character that is on the map and can be dealt with: it is not dead, and keeps no stall.
bool IsCandidate(const KNpc&);
uint32_t StableIdOf(int npc);  ///< of any number; 0: nobody
int LifeMaxOf(const KNpc&);
int ManaMaxOf(const KNpc&);

constexpr int64_t Squared(int64_t pixels) { return pixels * pixels; }
constexpr uint32_t Saturated(int64_t distanceSq) { return uint32_t(std::min<int64_t>(distanceSq, UINT32_MAX)); }

/// Of the assistant's clock, which may wrap.
constexpr bool TimeBefore(uint32_t a, uint32_t b) { return static_cast<int32_t>(a - b) < 0; }

struct SnapshotEpochs {
    uint32_t world = 0, session = 0, map = 0;
    uint32_t sequence = 0;  ///< of the last snapshot
};

/// When something was last looked at.
struct RefreshTime {
    uint32_t last = 0;  ///< 0: never

    /// True: it is time to look again, which counts as done from now on.
    bool TakeTurn(uint32_t now, uint32_t period) {
        if (last != 0 && now - last < period) return false;
        last = now;
        return true;
    }
};

/// An entry of a snapshot, and where in its pool the thing is.
template <class Record>
struct Cached {
    Record record;
    int index = 0;
};

/// Before the first entry that it precedes. What then lies beyond the capacity falls off.
template <class Entry, class Order>
void InsertInOrder(std::vector<Entry>& list, size_t capacity, const Entry& entry, Order precedes) {
    const size_t at = std::ranges::find_if(list, [&](const Entry& old) { return precedes(entry, old); }) - list.begin();
    if (at >= capacity) return;
    if (list.size() == capacity) list.pop_back();
    list.insert(list.begin() + at, entry);
}

template <class Record>
bool IsNearerThenLowerId(const Cached<Record>& a, const Cached<Record>& b) {
    return std::tie(a.record.distance_sq, a.record.stable_id) < std::tie(b.record.distance_sq, b.record.stable_id);
}
