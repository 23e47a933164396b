/*
 * Builds one snapshot per call from the state of the game and answers later questions about the
 * tokens in it. What has to last between builds sits in one Subjects object: epochs, waiting
 * events, scan results, the origin and the identity last seen. Build reads the character first,
 * compares it with that memory, lets the scans refresh themselves, and then Publish copies the
 * results out. The order matters: a changed character or map clears old results before the scans
 * run, and events must be queued before Publish drains them. Reset throws the whole memory away.
 */
#include "assistant/snapshot/KAutoSnapshotBuilder.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "assistant/snapshot/CharacterScan.h"
#include "assistant/snapshot/EventQueue.h"
#include "assistant/snapshot/GroundScan.h"
#include "assistant/snapshot/InventoryScan.h"
#include "assistant/snapshot/SelfScan.h"
#include "assistant/snapshot/SkillScan.h"
#include "assistant/snapshot/TeamWatch.h"
#include "assistant/snapshot/Tokens.h"
#include "assistant/snapshot/WindowWatch.h"
#include "core/npc/KNpc.h"

// Members are built in the order they are declared, so `epochs` has to stay above `events` and
// `team`, which are made from it, and `events` above `team`.
struct KAutoSnapshotBuilder::Subjects {
    // The map epoch starts at 1 unless the world is 0: 7 gives world 7, session 7 and map 1.
    explicit Subjects(uint32_t worldEpoch)
        : epochs{.world = worldEpoch, .session = worldEpoch, .map = worldEpoch != 0} {}

    void WatchIdentity(const AutoSnapshotSelf&, uint32_t now);
    void WatchState(const AutoSnapshotSelf&, uint32_t now);
    void ForgetSurroundings();
    void Publish(KAutoSnapshot&, const AutoSettings&);

    SnapshotEpochs epochs;
    EventQueue events{epochs};
    Tokens tokens;

    CharacterScan characters;
    GroundScan ground;
    SkillScan skills;
    InventoryScan inventory;
    TeamWatch team{epochs, events};
    WindowWatch windows;

    struct Origin {
        MapPoint point;
        int map = 0;  ///< 0: there is none
    } origin;

    // As the last snapshot had them.
    uint32_t ownId = 0, targetId = 0;
    int map = 0;
    std::optional<bool> alive;
};

KAutoSnapshotBuilder::KAutoSnapshotBuilder() { Reset(0); }
KAutoSnapshotBuilder::~KAutoSnapshotBuilder() = default;

void KAutoSnapshotBuilder::Reset(uint32_t worldEpoch) { m_subjects = std::make_unique<Subjects>(worldEpoch); }

bool KAutoSnapshotBuilder::CaptureOrigin() {
    const KNpc* const own = OwnCharacter();
    // A refusal here leaves the earlier origin as it was. Without a map, the point is stored with
    // map 0, which counts as no origin.
    if (!own || !own->IsPlaced() || g_ScenePlaceVN.IsCity()) return false;
    m_subjects->origin = {own->GetMpsPos(), CurrentMapId()};
    return CurrentMapId() > 0;
}

void KAutoSnapshotBuilder::ClearOrigin() { m_subjects->origin = {}; }

bool KAutoSnapshotBuilder::QueueEvent(KAutoEvent event) { return m_subjects->events.Push(std::move(event)); }

// --- Building --------------------------------------------------------------------------------------------------------

static bool IsInForce(const KAutoRouteSamplingHint& hint, const AutoSnapshotSelf& self, uint32_t mapEpoch) {
    // A hint holds only for the character, map and map epoch it was made for, and only while the
    // character is farther away than the reach: with a reach of 100, a distance of 101 gives 10201
    // > 10000 and holds, while 100 does not.
    return hint.reach > 0 && self.alive && hint.stable_id == self.stable_id && hint.map_id == self.map_id &&
           hint.map_epoch == mapEpoch && DistanceSquare({self.x, self.y}, {hint.x, hint.y}) > Squared(hint.reach);
}

bool KAutoSnapshotBuilder::Build(uint32_t now, uint32_t configRevision, const AutoSettings& settings,
                                 const KAutoRouteSamplingHint& hint, KAutoSnapshot& snapshot) {
    Subjects& its = *m_subjects;
    Bump(its.epochs.sequence);
    snapshot.now_ms = now;
    snapshot.config_revision = configRevision;
    its.team.ExpireInvite(now);

    ReadSelfAndWorld(snapshot);
    // When the world is not ready, `self` is blank. Watching it would store id 0, and a change of
    // map across the gap would then pass for a first sight, without an event.
    if (snapshot.world.ready) {
        its.WatchIdentity(snapshot.self, now);
        its.WatchState(snapshot.self, now);
    }
    // Checked after the identity, since a change there moves the map epoch and so ends a hint from
    // before it.
    its.characters.SetHint(IsInForce(hint, snapshot.self, its.epochs.map) ? hint : KAutoRouteSamplingHint{});
    if ((settings.RU.Train.Enable || settings.Fight.FightVicinity) && !its.origin.map) CaptureOrigin();

    its.inventory.Update(now, settings, its.events);
    if (const KNpc* const own = OwnCharacter()) {
        its.characters.Update(now, settings, *own, its.team.Inviter());
        its.ground.Update(now, settings, *own);
        its.skills.Update(now, configRevision, settings, *own);
    } else {
        its.ForgetSurroundings();
    }
    its.team.Update(snapshot);
    its.windows.Update(snapshot, its.events);

    its.Publish(snapshot, settings);
    return snapshot.world.ready;
}

// The first sight of a character only stores its id and map. After that, a new id on the same map
// counts as reborn, which starts a new session and drops the origin; a new map keeps both, even if
// the id changed too. From id 5 to 9 on map 3, the event carries the values 3, 3, 5 and 1; with id
// 5 going from map 3 to 4, it carries 3, 4, 5 and 0.
void KAutoSnapshotBuilder::Subjects::WatchIdentity(const AutoSnapshotSelf& self, uint32_t now) {
    const uint32_t oldId = std::exchange(ownId, self.stable_id);
    const int oldMap = std::exchange(map, self.map_id);
    if (!oldId || (oldId == ownId && oldMap == map)) return;

    const bool isReborn = oldMap == map;
    if (isReborn) {
        Bump(epochs.session);
        origin = {};
    }
    Bump(epochs.map);
    ForgetSurroundings();
    inventory = {};
    // Cleared so that WatchState, which runs next, takes the new state and target as its starting
    // point and reports no change against the old ones.
    alive.reset();
    targetId = 0;
    events.Push({.timestamp_ms = now,
                 .type = AutoEventType::MapChanged,
                 .stable_id = ownId,
                 .value1 = oldMap,
                 .value2 = map,
                 .value3 = static_cast<int>(oldId),
                 .value4 = isReborn});
}

void KAutoSnapshotBuilder::Subjects::WatchState(const AutoSnapshotSelf& self, uint32_t now) {
    using enum AutoEventType;
    // An empty optional equals neither true nor false, so only a real switch is told: true before
    // and false now gives SelfDied.
    if (std::exchange(alive, self.alive) == !self.alive)
        events.Push({.timestamp_ms = now, .type = self.alive ? SelfRevived : SelfDied, .stable_id = ownId});

    const uint32_t oldTarget = std::exchange(targetId, self.current_target_stable_id);
    // Taking a first target is silent. Going from 12 to 0 is told, with 12 as the id and 0 as
    // `value1`.
    if (oldTarget && oldTarget != targetId)
        events.Push(
            {.timestamp_ms = now, .type = TargetChanged, .stable_id = oldTarget, .value1 = static_cast<int>(targetId)});
}

void KAutoSnapshotBuilder::Subjects::ForgetSurroundings() {
    characters.Clear();
    ground = {};
    skills = {};
}

// Must run after the lists are filled. Threats alone also set the enemies bit, and the inventory
// bit follows what that scan says of itself, not whether its list has entries.
static uint32_t SectionsOf(const KAutoSnapshot& snapshot, bool hasInventory) {
    using enum KAutoSnapshot::Section;
    uint32_t sections = kAlways;
    if (hasInventory) sections |= kInventory;
    if (!snapshot.enemies.empty() || !snapshot.threats.empty()) sections |= kEnemies;
    if (!snapshot.pickups.empty()) sections |= kPickups;
    if (!snapshot.players.empty()) sections |= kPlayers;
    if (!snapshot.skills.empty()) sections |= kSkills;
    if (!snapshot.npcs.empty()) sections |= kNpcs;
    return sections;
}

// Tokens begin a new round before the scans publish with them. `movement` is replaced as a whole,
// so ReadMotion has to come after that, or what it fills in would be lost.
void KAutoSnapshotBuilder::Subjects::Publish(KAutoSnapshot& snapshot, const AutoSettings& settings) {
    tokens.Begin(epochs);
    characters.Publish(snapshot, tokens);
    ground.Publish(snapshot, tokens);
    inventory.Publish(snapshot, tokens);
    skills.Publish(snapshot);
    events.Drain(snapshot.events);

    // A sample time of 0, or one later than now, as after the clock wraps, gives age 0; a sample
    // from 4800 seen at 5000 gives 200.
    const uint32_t scanned = snapshot.enemy_sample_ms;
    snapshot.movement = {
        .origin_x = origin.point.x,
        .origin_y = origin.point.y,
        .origin_map_id = origin.map,
        .route_count = static_cast<int>(std::min(settings.RU.Train.Route.size(), AutoLimits::kRoutePoints)),
        .route_map_id = settings.RU.Train.MapId,
        .has_origin = origin.map > 0,
        .target_count_in_range = static_cast<int>(snapshot.enemies.size()),
        .target_scan_radius = EnemyScanRadius(settings),
        .target_scan_age_ms = scanned > 0 && scanned <= snapshot.now_ms ? snapshot.now_ms - scanned : 0};
    ReadMotion(snapshot);
    ReadServices(snapshot);

    snapshot.api_version = KAutoSnapshot::kApiVersion;
    snapshot.snapshot_seq = epochs.sequence;
    snapshot.session_epoch = epochs.session;
    snapshot.world_epoch = epochs.world;
    snapshot.map_epoch = epochs.map;
    snapshot.section_mask = SectionsOf(snapshot, inventory.IsMaintained());
    snapshot.dropped_event_count = events.DroppedCount();
}

// --- Of the last snapshot --------------------------------------------------------------------------------------------

uint32_t KAutoSnapshotBuilder::SnapshotSeq() const { return m_subjects->epochs.sequence; }
uint32_t KAutoSnapshotBuilder::WorldEpoch() const { return m_subjects->epochs.world; }
uint32_t KAutoSnapshotBuilder::TeamEpoch() const { return m_subjects->team.Epoch(); }

using Target = std::optional<AutoTokenTarget>;

Target KAutoSnapshotBuilder::ResolveToken(uint32_t token, uint32_t snapshotSeq, AutoTokenKind kind) const {
    return m_subjects->tokens.Resolve(token, snapshotSeq, kind);
}

Target KAutoSnapshotBuilder::ResolveNpcToken(uint32_t token, uint32_t snapshotSeq) const {
    // The kind is taken from the token itself, so one call serves enemies, players and other
    // characters; objects on the ground and items in the bag are turned down first.
    const AutoTokenKind kind = Tokens::KindOf(token);
    if (kind == AutoTokenKind::GroundObject || kind == AutoTokenKind::InventoryItem) return {};
    return ResolveToken(token, snapshotSeq, kind);
}

Target KAutoSnapshotBuilder::ResolvePlayerToken(uint32_t token, uint32_t snapshotSeq) const {
    return ResolveToken(token, snapshotSeq, AutoTokenKind::Player);
}

Target KAutoSnapshotBuilder::ResolveObjectToken(uint32_t token, uint32_t snapshotSeq) const {
    return ResolveToken(token, snapshotSeq, AutoTokenKind::GroundObject);
}

Target KAutoSnapshotBuilder::ResolveInventoryItemToken(uint32_t token, uint32_t snapshotSeq) const {
    return ResolveToken(token, snapshotSeq, AutoTokenKind::InventoryItem);
}

// --- Invitations -----------------------------------------------------------------------------------------------------

std::optional<KAutoSnapshotBuilder::Invitation> KAutoSnapshotBuilder::ResolveTeamInvite(uint32_t token,
                                                                                        uint32_t snapshotSeq,
                                                                                        uint32_t teamEpoch,
                                                                                        uint32_t now) const {
    // The token must lead to a player of the last snapshot before the invitation is looked up by
    // that player, the team epoch and the time. If either step fails, the answer is empty.
    const Target player = ResolvePlayerToken(token, snapshotSeq);
    const auto inviteId = player ? m_subjects->team.InviteOf(*player, teamEpoch, now) : std::nullopt;
    if (!inviteId) return {};
    return Invitation{*inviteId, *player};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KAutoSnapshotBuilder::SetWorldEpoch(uint32_t worldEpoch) {
    if (worldEpoch != WorldEpoch()) Reset(worldEpoch);
}

bool KAutoSnapshotBuilder::QueueTeamInvite(int inviteId, std::string_view inviterName, uint32_t now) {
    if (!m_subjects->team.QueueInvite(inviteId, inviterName, now)) return false;
    m_subjects->characters.MakePlayersDue();  // the script needs a token for the inviter
    return true;
}

bool KAutoSnapshotBuilder::ConsumeTeamInvite(int inviteId, uint32_t inviterStableId) {
    return m_subjects->team.ConsumeInvite(inviteId, inviterStableId);
}
