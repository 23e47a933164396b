#pragma once

#include "assistant/intent/KAutoIntentExecutor.h"
#include "tests/assistant/snapshot/SnapshotRig.h"

using enum KAutoActionResult;
using Type = AutoIntentType;
using Endings = std::vector<std::pair<Type, KAutoActionResult>>;

inline void PrintTo(KAutoActionResult result, std::ostream* out) { *out << "result " << static_cast<int>(result); }
inline void PrintTo(Type type, std::ostream* out) { *out << "type " << static_cast<int>(type); }

/// The test is the script.
struct IntentRig : SnapshotRig {
    /// A tick up to where the script would run. The game stands still.
    const KAutoSnapshot& Look(uint32_t laterMs = 1000) {
        Build(laterMs);
        for (const KAutoEvent& event : snapshot.events)
            if (event.type == AutoEventType::ActionResult && event.value4 != static_cast<int>(AutoActionPhase::Started))
                m_endings.emplace_back(Type(event.value1), KAutoActionResult(event.value2));
            else
                heard.insert(event.type);
        KAutoIntentExecutor::PopulateMedicinePrices(settings.Support, snapshot);
        executor.ObserveSnapshot(snapshot);
        return snapshot;
    }

    /// Answers the last snapshot.
    KAutoActionResult Reply(KAutoIntent intent) {
        intent.snapshot_seq = snapshot.snapshot_seq;
        intent.session_epoch = snapshot.session_epoch;
        intent.map_epoch = snapshot.map_epoch;
        m_endings.clear();
        return executor.Execute(intent, snapshot).result;
    }
    /// The same for a new one.
    KAutoActionResult Do(const KAutoIntent& intent, uint32_t laterMs = 1000) {
        Look(laterMs);
        return Reply(intent);
    }

    /// What the script hears of ends of actions, when a tick has seen the game and the next one tells of it.
    Endings Ended(uint32_t laterMs = 250) {
        Look(laterMs);
        Look(0);
        return std::exchange(m_endings, {});
    }

    /// Game and assistant run side by side until the channel is free.
    Endings PlayOut(PendingChannel channel) {
        for (int tick = 0; tick < 400 && executor.IsPending(channel); tick++) {
            Play(1);
            Look(56);
        }
        return Ended(0);
    }

    size_t Sent(practice::MessageKind request) const { return Wire(request.id).size(); }

    KAutoIntentExecutor executor{settings, builder};
    std::set<AutoEventType> heard;

private:
    Endings m_endings;
};

inline Endings Only(Type type, KAutoActionResult result) { return {{type, result}}; }
