#pragma once

#include "assistant/snapshot/KAutoSnapshotBuilder.h"
#include "assistant/snapshot/Scan.h"

/// What the tokens of the last snapshot name. A token is 16 bits that differ from one snapshot to the next, a byte for its
/// kind, and a byte for the entry's place in its list, from 1.
class Tokens {
public:
    void Begin(const SnapshotEpochs&);  ///< of a new snapshot: all earlier tokens are void
    uint32_t RegisterToken(AutoTokenKind, size_t position, const AutoTokenTarget&);

    /// Copies a scan's list into the snapshot's, each entry with its token.
    template <class Record>
    void Publish(AutoTokenKind kind, const std::vector<Cached<Record>>& cache, std::vector<Record>& list) {
        list.resize(cache.size());  // not cleared, so that its names keep their memory
        for (size_t at = 0; at < cache.size(); at++) {
            list[at] = cache[at].record;
            list[at].token = RegisterToken(kind, at, {cache[at].index, list[at].stable_id});
        }
    }

    static AutoTokenKind KindOf(uint32_t token) { return static_cast<AutoTokenKind>(token >> 8 & 0xFF); }
    std::optional<AutoTokenTarget> Resolve(uint32_t token, uint32_t snapshotSeq, AutoTokenKind) const;

private:
    struct AutoTokenEntry {
        uint32_t token;
        AutoTokenTarget target;
    };

    uint32_t m_sequence = 0, m_mark = 0;
    std::vector<AutoTokenEntry> m_entries;
};
