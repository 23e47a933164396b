#pragma once

#include "assistant/core/AutoSettings.h"
#include "assistant/intent/KAutoIntent.h"
#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/world/Place.h"

#include <array>
#include <optional>

class KAutoSnapshotBuilder;

/// Another of these, and nothing that was begun before can end well.
struct ActionContext {
    uint32_t session = 0, world = 0, map = 0;

    static ActionContext Of(const KAutoSnapshot& s) { return {s.session_epoch, s.world_epoch, s.map_epoch}; }
    bool operator==(const ActionContext&) const = default;
};

/// By what the pieces of a purchase are known in the bag.
struct AutoBuyGoodsRecord {
    int genre = 0, detail = 0, particular = 0, level = 0, series = 0;
    std::string name;  ///< folded; empty: any
};

/// An action that has been sent and waits to see its effect.
struct PendingAction {
    KAutoIntent intent;     ///< with the destination, kind and amount that were really used
    uint32_t stableId = 0;  ///< of its target, or the own
    int index = 0;          ///< of the target in its pool
    uint32_t deadlineMs = 0;

    /// The effect is a difference from these.
    struct Start {
        AutoSnapshotSelf self;
        AutoSnapshotInventory inventory;
        AutoSnapshotTeam team;
        AutoSnapshotUi ui;
        uint32_t positionRevision = 0;
        int pieces = 0;      ///< of the item that is used
        int durability = 0;  ///< of the item that is repaired
    } start;

    struct Movement {
        MapPoint lastProgress;
        int64_t bestDistance = 0;  ///< along the longer axis
        uint32_t autoWalkToken = 0;
        int autoWalkProgress = 0;  ///< cells that were left
    } movement;

    struct Pickup {
        bool awaitingDispatch = false;  ///< the character is on its way; nothing has been asked of the server yet
        int ruleMode = 0;               ///< this and the rules: as they were when it was asked
        std::vector<RUAutoBlueLootRule> rules;
    } pickup;

    struct Purchase {
        uint32_t buySequence = 0;
        AutoBuyGoodsRecord goods;
        int64_t buyBaseline = 0, buyBestCount = 0;  ///< pieces in the bag before, and the most seen since
    } purchase;
};

struct ActionTiming {
    uint32_t deadlineMs;  ///< until it has timed out
    uint32_t settleMs;    ///< until its channel takes another, however soon it ends
};

/// The actions under way, one in each channel. Each end is told to the script and lets go of what the action held in the game.
class PendingActions {
public:
    explicit PendingActions(KAutoSnapshotBuilder& builder) : m_builder(builder) {}

    PendingAction* Find(PendingChannel);  ///< null: the channel is free
    bool IsSettling(PendingChannel, uint32_t now) const;

    PendingAction& BeginPending(PendingChannel, const KAutoIntent&, const KAutoSnapshot&, uint32_t stableId, int index,
                                ActionTiming);
    void CloseUntil(PendingChannel channel, uint32_t time) { At(channel).notBeforeMs = time; }

    // Nothing happens in a free channel.
    void FinishPending(PendingChannel, uint32_t now, KAutoActionResult);
    void ReleaseMovement(uint32_t now);  ///< for another action; the channel is open at once

    /// These also open all channels, and forget what was thrown away.
    void CancelAllPending(uint32_t now);
    void Reset();  ///< without events

    void QueueResultEvent(uint32_t now, const KAutoIntent&, uint32_t stableId, KAutoActionResult, AutoActionPhase);

private:
    struct Channel {
        std::optional<PendingAction> action;
        uint32_t notBeforeMs = 0;  ///< 0: open
    };

    Channel& At(PendingChannel channel) { return m_channels[static_cast<size_t>(channel)]; }
    void Free(PendingChannel, KAutoActionResult);

    KAutoSnapshotBuilder& m_builder;
    std::array<Channel, static_cast<size_t>(PendingChannel::Count)> m_channels;
};

inline constexpr auto kPendingChannels = [] {
    std::array<PendingChannel, static_cast<size_t>(PendingChannel::Count)> channels;
    for (size_t i = 0; i < channels.size(); i++) channels[i] = static_cast<PendingChannel>(i);
    return channels;
}();
