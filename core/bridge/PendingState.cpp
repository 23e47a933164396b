/*
 * Applies what the server says of characters to Npc and the own player, and holds back in
 * l_pending what has no character yet. Speeds wait by npc id, the own attributes and resistances
 * as one newest record apiece, task values by task id. A direct call tries first and stores on
 * failure; its Pending counterpart takes the stored record down the same path. Task values have no
 * direct call: they are queued, then written together.
 */
#include "core/bridge/PendingState.h"

#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace {

struct WaitingSpeeds {
    uint32_t npcId;
    ZqLinuxPlayerSpeeds speeds;
};
struct TaskValue {
    uint32_t id, value;
};

struct Pending {
    std::vector<WaitingSpeeds> speeds;  // oldest first, like the task values
    std::vector<TaskValue> tasks;
    std::optional<ZqLinuxCurrentAttributes> attributes;
    std::optional<ZqLinuxResistRecord> resist;
};

}  // namespace

static Pending l_pending;
static const FreshAtStart l_fresh(EndOf::Server, l_pending);

// --- Speeds ------------------------------------------------------------------------------------------------------------

static void ApplySpeeds(KNpc& npc, const ZqLinuxPlayerSpeeds& speeds) {
    // A zero walk or run speed leaves the current one, but attack and cast are overwritten even by
    // 0.
    if (speeds.walk) npc.m_nCurWalkSpeed = speeds.walk;
    if (speeds.run) npc.m_nCurRunSpeed = speeds.run;
    npc.m_shAttackSpeedOverride = speeds.attack;
    npc.m_shCastSpeedOverride = speeds.cast;
    npc.DropEqualSpeedOverrides();
}

void ZqApplyLinuxPlayerSpeeds(uint32_t npcId, const ZqLinuxPlayerSpeeds& speeds) {
    constexpr size_t kMostWaiting = 256;
    // Index 0 from SearchID means that the character is not known yet.
    if (const int npc = NpcSet.SearchID(npcId)) return ApplySpeeds(Npc[npc], speeds);
    if (npcId == 0) return;

    auto& waiting = l_pending.speeds;
    if (const auto found = std::ranges::find(waiting, npcId, &WaitingSpeeds::npcId); found != waiting.end()) {
        // Overwriting in place keeps one entry an id, so a later search finds the newest speeds;
        // the entry keeps its age in the queue.
        found->speeds = speeds;
        return;
    }
    // With 256 ids waiting, a new one pushes out the front entry, the one queued first.
    if (waiting.size() >= kMostWaiting) waiting.erase(waiting.begin());
    waiting.push_back({npcId, speeds});
}

bool ZqApplyLinuxPendingPlayerSpeeds(uint32_t npcId) {
    const int npc = NpcSet.SearchID(npcId);
    const auto found = std::ranges::find(l_pending.speeds, npcId, &WaitingSpeeds::npcId);
    if (!npc || found == l_pending.speeds.end()) return false;
    ApplySpeeds(Npc[npc], found->speeds);
    l_pending.speeds.erase(found);
    return true;
}

// --- The own figures ---------------------------------------------------------------------------------------------------

bool ZqApplyLinuxCurrentAttributes(const ZqLinuxCurrentAttributes& record) {
    KNpc* const own = OwnNpc();
    if (!own) {
        l_pending.attributes = record;
        return false;
    }
    own->m_nCurLifeMax = own->m_nLifeMaxNormal = own->m_nLifeMaxYan = record.maxLife;
    own->m_nCurManaMax = own->m_nManaMaxNormal = own->m_nManaMaxYan = record.maxMana;
    own->m_nCurStaminaMax = record.maxStamina;
    own->m_nCurLife = record.life;
    own->m_nCurMana = record.mana;
    own->m_nCurStamina = record.stamina;
    own->m_nCurWalkSpeed = record.walkSpeed;
    own->m_nCurRunSpeed = record.runSpeed;
    own->m_nCurJumpSpeed = record.jumpSpeed;
    own->MarkSynced();
    // The notices follow the assignments, so that whoever reads the figures on hearing them finds
    // the new ones.
    CoreDataChanged(CoreDataChangedId::PlayerDataRefresh{});
    CoreDataChanged(CoreDataChangedId::PlayerAttributeRefresh{});
    return true;
}

bool ZqApplyLinuxSyncResist(const ZqLinuxResistRecord& record) {
    KNpc* const own = OwnNpc();
    if (!own) {
        l_pending.resist = record;
        return false;
    }
    for (int element = 0; element < kElementCount; element++) {
        // The record holds five values of either sort, so kElementCount must not exceed 5.
        own->m_ResistStack[element] = {record.normal[element], record.yan[element]};
        own->m_nCurResist[element] = own->m_ResistStack[element].Larger();
    }
    own->m_nResistWords = record.rest;
    CoreDataChanged(CoreDataChangedId::PlayerAttributeRefresh{});
    return true;
}

// A record that still cannot be applied is put back by the attempt.
bool ZqApplyLinuxPendingCurrentAttributes() {
    // The slot is emptied before the attempt; clearing it afterwards would lose the record that a
    // failed attempt has just stored again.
    const auto record = std::exchange(l_pending.attributes, std::nullopt);
    return record && ZqApplyLinuxCurrentAttributes(*record);
}

bool ZqApplyLinuxPendingSyncResist() {
    const auto record = std::exchange(l_pending.resist, std::nullopt);
    return record && ZqApplyLinuxSyncResist(*record);
}

// --- Task values -------------------------------------------------------------------------------------------------------

// One entry an id, so the list cannot outgrow their number.
void ZqQueueLinuxPendingTaskValue(uint32_t id, uint32_t value) {
    constexpr uint32_t kLastId = 9999;
    if (id > kLastId) return;
    const auto found = std::ranges::find(l_pending.tasks, id, &TaskValue::id);
    if (found != l_pending.tasks.end())
        found->value = value;
    else
        l_pending.tasks.push_back({id, value});
}

// Fortune and repute are kept twice, as a task value and in their own members, and both must
// change together. The queued value is unsigned and turns signed here: 4294967295 arrives as -1.
static void ApplyTaskValue(KPlayer& player, int id, int value) {
    player.m_Task.SetSaveVal(id, value);
    if (id == TaskId::Fortune) player.m_FuYuan.SetFuYuanValue(value);
    if (id == TaskId::Repute) player.m_Repute.SetReputeValue(value);
}

bool ZqApplyLinuxPendingTaskValues() {
    if (!OwnNpc() || l_pending.tasks.empty()) return false;
    // The exchange empties the queue before the first value is applied, so a value queued
    // meanwhile would start a new list and not disturb this loop.
    for (const auto [id, value] : std::exchange(l_pending.tasks, {})) ApplyTaskValue(ClientPlayer(), id, value);
    return true;
}
