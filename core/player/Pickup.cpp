/*
 * Walks the own character to a thing on the ground and picks it up, with one static record for
 * manual and automatic requests. Each frame compares the record with the live pools and sends a
 * step every few frames until the object is within reach. The tick then takes a manual pickup
 * itself, while an automatic one stops the character and stays pending until it is committed. The
 * pending functions answer 0 as soon as the record no longer fits, even before the next tick
 * clears it.
 */
#include "core/player/Pickup.h"

#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"

namespace {

/// Pool slots are used again, so the ids tell whether object, character and map are still those of the start.
struct Pickup {
    int object = 0;  ///< 0: none is pending
    uint32_t objectId = 0, ownId = 0;
    int mapId = KSubWorld::kNoMap;
    int framesLeft = 0;
    int pause = 0;  ///< frames until the next step
    bool automatic = false;
    bool moved = false;
};

}  // namespace

static Pickup l_pickup;
static const FreshAtStart l_fresh(l_pickup);

// --- What may be picked up -------------------------------------------------------------------------------------------------

static bool CanPickUp(const KNpc* npc) {
    // A character without a server id or a place, or with no life left, picks up nothing.
    return npc && npc->m_dwServerId && npc->IsPlaced() && npc->m_nCurLife > 0 && IsFreeToGo(*npc);
}

static bool IsLoot(int object) {
    return IsObjectIndex(object) && Object_[object].m_dwId && Object_[object].m_Place.IsPlaced() &&
           Object_[object].IsLoot();
}

// The own character must exist; the callers have asked CanPickUp before.
static bool IsInReach(int object) {
    return DistanceSquare(Object_[object].GetMpsPos(), OwnNpc()->GetMpsPos()) <= kPickupReachSquared;
}

bool ZqManualPickupObjectValid(int object, int id) {
    return CanPickUp(OwnNpc()) && IsLoot(object) && (id == 0 || Object_[object].m_dwId == static_cast<uint32_t>(id));
}

// The assistant leaves alone what is kept for somebody else.
static bool IsEligible(int object, int id) {
    // The 0 that matches any object for a manual pickup is refused here, so the assistant must
    // name what it saw.
    if (id <= 0 || !ZqManualPickupObjectValid(object, id)) return false;
    // Owner 0 means that the object is free to all. A manual pickup does not look at the owner.
    const uint32_t owner = Object_[object].m_dwOwnerId;
    return owner == 0 || owner == OwnNpc()->m_dwServerId;
}

bool ZqAutoPickupObjectInRange(int object, int id) { return IsEligible(object, id) && IsInReach(object); }

// --- What is pending -------------------------------------------------------------------------------------------------------

static bool IsSameWalker() {
    // The server id catches a pool slot that now holds another character, and the map id a change
    // of map.
    return CanPickUp(OwnNpc()) && OwnNpc()->m_dwServerId == l_pickup.ownId && SubWorld.m_nMapId == l_pickup.mapId;
}

static bool IsStillThere() {
    return IsLoot(l_pickup.object) && Object_[l_pickup.object].m_dwId == l_pickup.objectId && IsSameWalker();
}

int ZqPendingManualPickupObject() { return !l_pickup.automatic && IsStillThere() ? l_pickup.object : 0; }

bool ZqManualPickupActive() { return ZqPendingManualPickupObject() != 0; }

// A walk to a person suspends an automatic pickup: this then answers 0, and the next tick gives
// the pickup up.
int ZqPendingAutoPickupObject() {
    const bool pending = l_pickup.automatic && IsStillThere() && IsEligible(l_pickup.object, l_pickup.objectId) &&
                         !ZqPersonInteractionPending();
    return pending ? l_pickup.object : 0;
}

// --- Starting and ending ---------------------------------------------------------------------------------------------------

static void Start(int object, bool automatic) {
    if (IsInReach(object))
        EndErrand();  // picked up in passing
    else
        ZqClearLocalInteraction(OwnNpcIndex(), "pickup");
    // Written after the clearing above, which is declared to end a pickup as well.
    l_pickup = {.object = object,
                .objectId = Object_[object].m_dwId,
                .ownId = OwnNpc()->m_dwServerId,
                .mapId = SubWorld.m_nMapId,
                .framesLeft = kLongestWalkFrames,
                .automatic = automatic};
    // The first step is made at once. A manual pickup within reach is therefore already done, and
    // the record empty, when this returns.
    ZqTickManualPickup();
}

bool ZqBeginManualPickupObject(int object, int id) {
    if (!ZqManualPickupObjectValid(object, id)) return false;
    ZqCancelPersonInteraction();
    Start(object, false);
    return true;
}

bool ZqBeginAutoPickupObject(int object, int id) {
    if (!IsEligible(object, id)) return false;
    // The player's own pickup goes before the assistant's.
    if (ZqManualPickupActive() || (l_pickup.object && ZqPersonInteractionPending())) return false;
    // Asking again for the same object keeps its frames running and does not start the walk anew.
    if (ZqPendingAutoPickupObject() == object) return true;

    ZqCancelAutoPickup(true);
    Start(object, true);
    // Asked again because the first tick may already have given up.
    return ZqPendingAutoPickupObject() == object;
}

void ZqCancelManualPickup() { l_pickup = {}; }

void ZqCancelAutoPickup(bool stopMoving) {
    // A manual pickup is left alone here.
    if (!l_pickup.automatic) return;
    KPlayer& player = ClientPlayer();
    const bool walksElsewhere = g_pAssistant->IsWalking() || player.m_bFindPath || ZqPersonInteractionPending();
    // Stops only a walk that the pickup itself has begun. When the assistant, the path follower or
    // a walk to a person steers the character, a stop would break off that walk.
    if (stopMoving && l_pickup.moved && IsSameWalker() && !walksElsewhere) StopInPlace(true);
    l_pickup = {};
}

static void PickUpNow(int object) {
    // Cleared before the request is sent, so the object is no longer pending while the player
    // handles it.
    l_pickup = {};
    if (Object_[object].m_Kind == ObjKind::Money)
        ClientPlayer().PickUpMoney(object, OwnNpcIndex());
    else
        ClientPlayer().PickUpItem(object, OwnNpcIndex());
}

bool ZqAutoPickupReady(int object, int id) {
    if (object <= 0 || ZqPendingAutoPickupObject() != object || !ZqAutoPickupObjectInRange(object, id)) return false;
    if (l_pickup.moved) StopInPlace(true);
    // The stop is sent once, however often the assistant or the tick asks while the object waits.
    l_pickup.moved = false;
    return true;
}

bool ZqCommitAutoPickupObject(int object, int id) {
    if (!ZqAutoPickupReady(object, id)) return false;
    PickUpNow(object);
    return true;
}

// --- The logic frame -------------------------------------------------------------------------------------------------------

static void GiveUp() {
    if (l_pickup.automatic) return ZqCancelAutoPickup(true);
    l_pickup = {};
    ZqClearLocalInteraction(OwnNpcIndex(), "pickup");
}

void ZqTickManualPickup() {
    if (!l_pickup.object) return;
    // Each kind has its own test of whether it still holds; 0 from either ends the pickup.
    const int object = l_pickup.automatic ? ZqPendingAutoPickupObject() : ZqPendingManualPickupObject();
    if (!object || --l_pickup.framesLeft <= 0) return GiveUp();

    // This answers false for a manual pickup. An automatic one within reach ends here on each
    // frame, but its frames still run out if nobody commits it.
    if (ZqAutoPickupReady(object, l_pickup.objectId)) return;  // it is for the assistant to commit
    // A pause of 5 is counted down to 0, so steps lie 5 frames apart. A manual pickup looks at its
    // reach only on those frames.
    if (l_pickup.pause > 0 && --l_pickup.pause > 0) return;
    if (IsInReach(object)) return PickUpNow(object);

    GoTo(Object_[object].GetMpsPos(), ClientPlayer().m_bRun);
    l_pickup.pause = KPlayer::kMovePause;
    l_pickup.moved = true;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int ZqFindManualPickupObject(int character) {
    const KNpc* const npc = FindNpc(character);
    if (!CanPickUp(npc)) return 0;

    int nearest = 0;
    // The search starts with the square of the sight radius, so whatever lies beyond it is never
    // nearest. The 64-bit product cannot overflow.
    int64_t least = int64_t{npc->m_nBaseVisionRadius} * npc->m_nBaseVisionRadius;
    for (int object = 1; object < kMaxObject; object++) {
        if (!IsLoot(object)) continue;
        const int64_t distance = DistanceSquare(Object_[object].GetMpsPos(), npc->GetMpsPos());
        // An object exactly on the rim still counts, and of two equally near the one with the
        // higher index wins.
        if (distance > least) continue;
        nearest = object;
        least = distance;
    }
    return nearest;
}

bool ZqBeginManualPickup() { return ZqBeginManualPickupObject(ZqFindManualPickupObject(OwnNpcIndex()), 0); }
