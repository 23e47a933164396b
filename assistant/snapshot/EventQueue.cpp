/*
 * Holds a bounded list of events until Drain takes them, stamping each with a sequence number and
 * the current epochs, and deciding by type which event gives way when the list is full.
 */
#include "assistant/snapshot/EventQueue.h"

#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/Revision.h"

static bool IsAmong(AutoEventType type, std::initializer_list<uint32_t> numbers) {
    return std::ranges::count(numbers, static_cast<uint32_t>(type)) > 0;
}

// By number, for several of these types have no name.
static bool Coalesces(AutoEventType type) { return IsAmong(type, {10, 11, 12, 13, 15, 26}); }
static bool EmptiesQueue(AutoEventType type) { return IsAmong(type, {1, 2, 27, 28}); }
static bool IsProtected(AutoEventType type) { return IsAmong(type, {1, 2, 3, 4, 5, 7, 8, 14, 27, 28}); }

bool EventQueue::Push(KAutoEvent event) {
    constexpr size_t kLongestText = 31;
    if (event.type == AutoEventType::None || event.type > AutoEventType::Last) return false;
    // The number is used up even if the event is refused below.
    event.sequence = Bump(m_sequence);
    event.world_epoch = m_epochs.world;
    event.map_epoch = m_epochs.map;
    event.text.resize(std::min(event.text.size(), kLongestText));

    const auto earlier = std::ranges::find(m_events, event.type, &KAutoEvent::type);
    // The new event takes the slot of the waiting one, so it needs no room and nothing counts as
    // dropped.
    if (Coalesces(event.type) && earlier != m_events.end()) {
        *earlier = std::move(event);
        return true;
    }
    if (EmptiesQueue(event.type)) {
        m_dropped += m_events.size();
        m_events.clear();
    }
    if (!MakeRoomFor(event.type)) return false;
    m_events.push_back(std::move(event));
    return true;
}

bool EventQueue::MakeRoomFor(AutoEventType type) {
    if (m_events.size() < KAutoSnapshot::kMaxEvents) return true;
    // Counts one loss either way: the victim or the refused newcomer.
    m_dropped++;

    auto victim = std::ranges::find_if(m_events, Coalesces, &KAutoEvent::type);
    if (victim == m_events.end()) victim = std::ranges::find_if_not(m_events, IsProtected, &KAutoEvent::type);
    // With 32 protected events waiting, a type 7 pushes out the first, while a type 6 is refused.
    if (victim == m_events.end() && IsProtected(type)) victim = m_events.begin();
    if (victim == m_events.end()) return false;
    m_events.erase(victim);
    return true;
}

void EventQueue::Drain(std::vector<KAutoEvent>& into) {
    // The caller's old buffer comes back in exchange, and its memory serves the next events.
    into.swap(m_events);
    m_events.clear();
}
