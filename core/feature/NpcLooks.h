#pragma once

#include "core/feature/ZqExtensionFeatures.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <map>
#include <optional>
#include <span>

/// Titles and looks that the server has told of player characters, kept for ten seconds until the character is there; and
/// whether the own mask and mantle are shown.
class NpcLooks {
public:
    using Visual = ZqExtensionFeatures::Visual;

    bool ReceiveTitle(std::span<const uint8_t> message);
    bool ReceiveLook(std::span<const uint8_t> message);
    void Step();  ///< gives what waits to the characters that have come
    void ForgetOwn() { m_own = {}; }

    static bool Wears(Visual);
    bool IsHidden(Visual) const;
    bool IsPending(Visual) const;
    bool RequestHidden(Visual, bool hide);

private:
    using Time = std::chrono::steady_clock::time_point;

    struct Look {
        int mask = -1, mantle = -1;  // below 0: hidden
        std::array<int, 4> appearance{};
    };
    template <class Value>
    struct Waiting {
        Value value;
        Time until;
    };
    struct OwnVisual {
        uint32_t itemId = 0;         // last seen in the slot
        std::optional<bool> hidden;  // the server's last word on that item
        Time pendingUntil;
    };

    template <class Value>
    static void Keep(std::map<uint32_t, Waiting<Value>>& waiting, uint32_t npcId, const Value& value);
    void WatchSlot(Visual);
    void Apply(int npc, const Look&);
    OwnVisual& Own(Visual visual) { return m_own[static_cast<int>(visual)]; }
    const OwnVisual& Own(Visual visual) const { return m_own[static_cast<int>(visual)]; }

    std::map<uint32_t, Waiting<uint8_t>> m_titles;  // by server id, like the looks
    std::map<uint32_t, Waiting<Look>> m_looks;
    std::array<OwnVisual, 2> m_own;
};
