#pragma once

#include "assistant/snapshot/KAutoEvent.h"
#include "assistant/snapshot/Scan.h"

/// The events that wait for the next snapshot. Of some types only the newest counts; when it is full the least important go.
class EventQueue {
public:
    explicit EventQueue(const SnapshotEpochs& epochs) : m_epochs(epochs) {}

    bool Push(KAutoEvent);  ///< false: of no known type, or all that wait matter more
    void Drain(std::vector<KAutoEvent>& into);
    uint32_t DroppedCount() const { return m_dropped; }

private:
    bool MakeRoomFor(AutoEventType);

    const SnapshotEpochs& m_epochs;
    std::vector<KAutoEvent> m_events;
    uint32_t m_sequence = 0, m_dropped = 0;
};
