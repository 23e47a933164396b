/*
 * Fills the parts of a snapshot that describe the player's own character, its world, its motion
 * and the service places of the map. ReadSelfAndWorld has to come first in a build, because
 * ReadMotion and ReadServices take the map id from the `self` it writes. It blanks the old values
 * before it tests whether the world is ready, so a snapshot that is not ready carries no character
 * data from the one before.
 */
#include "assistant/snapshot/SelfScan.h"

#include "assistant/ScreenPort.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "assistant/snapshot/Scan.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/ServerPort.h"
#include "core/protocol/ServerFeedback.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/MapCells.h"

// Half of frames times pace, rounded up and at most 1024. A faster run shortens the frames: with
// 15 frames, a base speed of 10 and a run pace of 20, 15 * 10 / 20 gives 7, and 7 * 20 gives a
// stride of 70, if the cell size allows that pace. Values out of range give 0.
static int MovementStride(const KNpc& own) {
    constexpr int kMostFrames = 180, kLongestStride = 1024;
    const int run = own.RunPace();
    // The pace stays below the size of one cell. Without stamina the exhausted pace counts, while
    // the frames further down still follow the run pace.
    const int speed = std::min(kCellSize - 1, own.m_nCurStamina > 0 ? run : own.ExhaustedPace());
    if (own.m_nRunFrames < 1 || own.m_nRunFrames > kMostFrames || own.m_nBaseRunSpeed < 1 || speed < 1) return 0;

    int64_t frames = own.m_nRunFrames;
    if (run >= 1) frames = std::max<int64_t>(frames * own.m_nBaseRunSpeed / run, 1);
    return static_cast<int>(std::min<int64_t>((frames * speed + 1) / 2, kLongestStride));
}

static AutoSnapshotSelf ReadSelf(const KNpc& own) {
    const KPlayer& player = ClientPlayer();
    return {.stable_id = own.m_dwServerId,
            .x = own.GetMpsPos().x,
            .y = own.GetMpsPos().y,
            .map_id = CurrentMapId(),
            .life = own.m_nCurLife,
            .life_max = LifeMaxOf(own),
            .mana = own.m_nCurMana,
            .mana_max = ManaMaxOf(own),
            .poison_time = own.State(NormalState::Poisoned).time,
            .experience_time = KAutoPlayCore::GetExperienceBoostTimeSeconds(),
            .movement_stride = MovementStride(own),
            .doing = static_cast<int>(own.m_nActionState),
            .level = own.m_nLevel,
            .faction = player.m_Faction.GetCurFactionNo(),
            .camp = static_cast<int>(own.m_cCurrentCamp),
            .pk_mode = static_cast<int>(g_pCoreShell->GetGameData(GameDataKind::NormalPkState{})),
            .current_target_stable_id = StableIdOf(player.m_nSelectedNpc),
            .active_aura_id = own.m_nAuraSkill,
            .alive = !own.IsDead(),
            .reviving = own.m_nActionState == NpcActionState::Revive,
            .fight_mode = own.m_cFightMode,
            .riding = own.m_bRideHorse,
            .has_horse = player.m_ItemList.GetEquipment(EquipPart::Horse) != 0};
}

static AutoSnapshotFeedback ReadFeedback(const KNpc& own) {
    // The context names the character and the map, and is set before the read. The target asked
    // about is the one under attack, which need not be the selected one that `self` reports.
    ZqAutoServerFeedback::SetContext(own.m_dwServerId, CurrentMapId());
    const auto sample = ZqAutoServerFeedback::Read(StableIdOf(own.m_nAttackTarget));
    return {.receive_age_ms = sample.receiveAge,
            .round_trip_ms = sample.roundTrip,
            .position_age_ms = sample.positionAge,
            .server_x = sample.serverX,
            .server_y = sample.serverY,
            .position_revision = sample.positionRevision,
            .mismatch_samples = sample.mismatchCount,
            .reject_revision = sample.rejectRevision,
            .reject_skill = sample.rejectSkill,
            .reject_age_ms = sample.rejectAge,
            .target_revision = sample.targetRevision,
            .target_age_ms = sample.targetAge,
            .target_id = sample.targetId,
            .target_accepted_casts = sample.targetAcceptedCasts,
            .target_life_revision = sample.targetLifeRevision,
            .target_life_progress_revision = sample.targetLifeProgressRevision,
            .target_life_age_ms = sample.targetLifeAge};
}

static void ReadStateSkills(const KNpc& own, std::vector<AutoSnapshotStateSkill>& list) {
    // A time of -1 passes as well as positive ones; 0 and other negative times are left out, and
    // so are states beyond the capacity.
    for (const KStateNode& state : own.m_StateSkills)
        if (state.skillId >= 1 && (state.time > 0 || state.time == -1) && list.size() < KAutoSnapshot::kMaxStateSkills)
            list.push_back({state.skillId, state.level, state.time});
}

void ReadSelfAndWorld(KAutoSnapshot& snapshot) {
    AutoSnapshotWorld& world = snapshot.world;
    world = {.scene_active = g_pScreen->Exists(),
             .socket_known = g_pServer->Exists(),
             .socket_alive = g_pServer->IsConnected(),
             .in_city = g_ScenePlaceVN.IsCity()};
    snapshot.self = {};
    snapshot.feedback = {};
    snapshot.state_skills.clear();

    const KNpc* const own = OwnCharacter();
    // The shell is tested here because ReadSelf calls through it.
    if (!world.scene_active || !world.socket_alive || !g_pCoreShell || !own || CurrentMapId() < 1) return;
    world.ready = true;
    world.map_id = CurrentMapId();
    snapshot.self = ReadSelf(*own);
    snapshot.feedback = ReadFeedback(*own);
    ReadStateSkills(*own, snapshot.state_skills);
}

void ReadMotion(KAutoSnapshot& snapshot) {
    AutoSnapshotMovement& movement = snapshot.movement;
    movement.pathfinding = g_ScenePlace.Cells().pathGridReady;
    const KNpc* const own = OwnCharacter();
    movement.moving =
        own && (own->m_nActionState == NpcActionState::Walk || own->m_nActionState == NpcActionState::Run);
    // `moving` already implies a character, so `own` can be used here. A negative coordinate
    // counts as no destination, and the destination fields then stay as they were.
    if (!movement.moving || own->m_nDestX < 0 || own->m_nDestY < 0) return;

    movement.destination_known = true;
    movement.destination_x = own->m_nDestX;
    movement.destination_y = own->m_nDestY;
    movement.destination_map_id = snapshot.self.map_id;
    // A square too large for the field is capped: 5,000,000,000 becomes 4,294,967,295.
    movement.destination_distance_sq = Saturated(DistanceSquare(own->GetMpsPos(), {own->m_nDestX, own->m_nDestY}));
}

void ReadServices(KAutoSnapshot& snapshot) {
    // The index in this table is cast to ServicePoint, so the order of the names must follow that
    // enum.
    static constexpr std::array<std::string_view, KAutoSnapshot::kServices> kRoles{
        "repository", "driver1", "driver2", "driver3",  "driver4",   "groceries", "pharmacy", "reputation",
        "blacksmith", "postman", "yesou",   "horseman", "reserved1", "reserved2", "reserved3"};
    snapshot.services.clear();
    for (int role = 0; role < std::ssize(kRoles); role++) {
        // A role without a place still gets an entry, with its flag false, so the position in the
        // list and the role agree.
        const MapPoint at = g_ScenePlaceVN.Graph().PlaceOf(static_cast<ServicePoint>(role)).value_or(MapPoint{});
        snapshot.services.push_back({role, at.x, at.y, snapshot.self.map_id, at != MapPoint{}, kRoles[role]});
    }
}
