#pragma once

#include "assistant/intent/KAutoIntent.h"

#include <memory>
#include <optional>

class KAutoSnapshotBuilder;
struct AutoSettings;
struct KAutoSnapshot;
struct PCAutoSupportSettings;

/// The only way from a script to the game. It checks each intent against the snapshot and against the game as it is now, carries
/// it out by the commands that a player has, waits for its effect, and tells every outcome as an event of a later snapshot.
class KAutoIntentExecutor {
public:
    /// Both outlive it. The builder resolves its tokens and takes its events.
    KAutoIntentExecutor(const AutoSettings&, KAutoSnapshotBuilder&);
    ~KAutoIntentExecutor();

    // --- A tick, in this order; the script runs between the last two ---
    static void PopulateMedicinePrices(const PCAutoSupportSettings&, KAutoSnapshot&);
    void ObserveSnapshot(const KAutoSnapshot&);  ///< ends the actions that have succeeded, failed or run out of time
    AutoExecuteOutcome Execute(const KAutoIntent&, const KAutoSnapshot&);

    // --- Between ticks; `now` is the assistant's clock ---
    void Reset();  ///< gives up all that is under way, without events
    void OnWorldLeave(uint32_t now);
    void CancelDisabledPurchases(uint32_t now);  ///< after the settings have changed

private:
    struct State;
    std::unique_ptr<State> m_state;

    // Nothing calls these yet.
public:
    static std::optional<PendingChannel> ChannelForIntent(AutoIntentType);
    bool IsPending(PendingChannel) const;
};
