/*
 * Hands out tokens for the entries of a snapshot and later turns them back into targets. Begin has
 * to run before the registrations, since it sets the mark that they share and drops the earlier
 * entries. Resolve wants the same sequence and kind, and a target that is still there.
 */
#include "assistant/snapshot/Tokens.h"

#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KObj.h"

void Tokens::Begin(const SnapshotEpochs& epochs) {
    m_sequence = epochs.sequence;
    m_mark = (epochs.sequence * 0x9E3779B1u ^ epochs.world * 0x85EBCA77u) & 0xFFFF0000;
    m_entries.clear();
}

uint32_t Tokens::RegisterToken(AutoTokenKind kind, size_t position, const AutoTokenTarget& target) {
    // Kind 2 at position 4 gives 0x0205 in the low 16 bits; the mark leaves these clear.
    const uint32_t token = m_mark | static_cast<uint32_t>(kind) << 8 | static_cast<uint8_t>(position + 1);
    m_entries.push_back({token, target});
    return token;
}

// Pool records are used again, and a scan may be up to a second old.
static bool IsStillThere(AutoTokenKind kind, const AutoTokenTarget& target) {
    if (kind == AutoTokenKind::GroundObject) return Object_[target.index].m_dwId == target.stableId;
    if (kind != AutoTokenKind::InventoryItem) return Npc[target.index].m_dwServerId == target.stableId;

    const KItemList& items = ClientPlayer().m_ItemList;
    const int slot = items.FindSame(target.index);
    // An item that was moved to another place no longer matches, even if it is still carried.
    return slot && Item[target.index].m_ID == target.stableId &&
           items.Slot(slot).pos == ItemPos{target.place, target.x, target.y};
}

std::optional<AutoTokenTarget> Tokens::Resolve(uint32_t token, uint32_t snapshotSeq, AutoTokenKind kind) const {
    if (snapshotSeq != m_sequence || KindOf(token) != kind) return {};
    const auto entry = std::ranges::find(m_entries, token, &AutoTokenEntry::token);
    if (entry == m_entries.end() || !IsStillThere(kind, entry->target)) return {};
    return entry->target;
}
