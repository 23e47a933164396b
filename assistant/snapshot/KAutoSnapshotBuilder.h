#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/item/ItemSlots.h"

#include <memory>
#include <optional>

struct AutoSettings;

enum class AutoTokenKind : uint8_t { Enemy = 1, GroundObject, Player, FollowTarget, NpcTarget, InventoryItem, Npc };

/// What a token names.
struct AutoTokenTarget {
    int index = 0;          ///< in its pool
    uint32_t stableId = 0;  ///< an item's uid
    ITEM_POSITION place{};  ///< this and the cell: of an item
    int x = 0, y = 0;
};

/// Turns the game into one snapshot for each tick of a script, and keeps what outlasts a tick: the epochs, the results of scans
/// that run less often, the events that wait to be told, and what the tokens of the last snapshot name.
class KAutoSnapshotBuilder {
public:
    KAutoSnapshotBuilder();
    ~KAutoSnapshotBuilder();

    void Reset(uint32_t worldEpoch);  ///< forgets everything

    /// Where the character stands becomes the point to fight around. False: it is in a town, or nowhere.
    bool CaptureOrigin();
    void ClearOrigin();

    bool QueueEvent(KAutoEvent);  ///< for the next snapshot; false: of no known type, or the queue has no room for it

    /// Answers `world.ready`.
    bool Build(uint32_t now, uint32_t configRevision, const AutoSettings&, const KAutoRouteSamplingHint&,
               KAutoSnapshot&);

    // --- Of the last snapshot ---
    uint32_t SnapshotSeq() const;
    uint32_t WorldEpoch() const;
    uint32_t TeamEpoch() const;

    // Nothing unless the token was issued by the last build, and what it named is still there.
    std::optional<AutoTokenTarget> ResolveToken(uint32_t token, uint32_t snapshotSeq, AutoTokenKind) const;
    std::optional<AutoTokenTarget> ResolveNpcToken(uint32_t token, uint32_t snapshotSeq) const;  ///< any character
    std::optional<AutoTokenTarget> ResolvePlayerToken(uint32_t token, uint32_t snapshotSeq) const;
    std::optional<AutoTokenTarget> ResolveObjectToken(uint32_t token, uint32_t snapshotSeq) const;
    std::optional<AutoTokenTarget> ResolveInventoryItemToken(uint32_t token, uint32_t snapshotSeq) const;

    // --- An invitation to a party, for the script to answer within 15 seconds ---
    struct Invitation {
        int inviteId = 0;
        AutoTokenTarget inviter;
    };
    std::optional<Invitation> ResolveTeamInvite(uint32_t token, uint32_t snapshotSeq, uint32_t teamEpoch,
                                                uint32_t now) const;

private:
    struct Subjects;
    std::unique_ptr<Subjects> m_subjects;

    // Nothing calls these yet.
public:
    void SetWorldEpoch(uint32_t worldEpoch);  ///< resets, if it is another
    bool QueueTeamInvite(int inviteId, std::string_view inviterName, uint32_t now);
    bool ConsumeTeamInvite(int inviteId, uint32_t inviterStableId);
};
