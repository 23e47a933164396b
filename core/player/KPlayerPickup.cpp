// What the player does to a ground object within reach.

#include "base/text/DamagedTexts.h"
#include "core/Wrapping.h"
#include "core/item/ZqPartnerBag.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/send/ClientMessage.h"
#include "core/send/Senders.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"

using namespace DamagedTexts;

namespace {

struct NoRoomTexts {
    std::string_view givingUp, refusal;
};

/// The walk to loot and the use of any object refuse for the same reasons, each in its own words.
struct Refusals {
    NoRoomTexts bagFull, bothBagsFull;
    std::string_view tooManyAttempts;
};

constexpr Refusals kOfPickup{
    {kPickupLeavesItems, kPickupBagFull}, {kPickupBothLeaveItems, kPickupBothFull}, kPickupTooOften};
constexpr Refusals kOfObject{
    {kObjectLeavesItems, kObjectBagFull}, {kObjectBothLeaveItems, kObjectBothFull}, kObjectTooOften};

}  // namespace

static bool PlaysAutomatically(const KPlayer& player) {
    // HasCharacter must come first, because the character is used right after it.
    return player.HasCharacter() && player.Character()->m_bAutoPlay && g_pAssistant->IsSwitchedOn();
}

// Automatic play passes the object by for ten minutes.
static void Skip(const KPlayer& player, KObj& object) {
    object.m_bProtected = true;
    // The character is used without a test: both callers get here only after PlaysAutomatically
    // has found one.
    object.m_dwOwnerId = player.Character()->m_dwServerId;
    object.m_nProtectFrames = 10 * 60 * kFramesPerSecond;
}

// False: automatic play has asked so often without any money arriving that it gives this object up.
static bool CountAttempt(KPlayer& player, KObj& object, std::string_view refusal) {
    // One counter serves all objects, so attempts on different ones add up.
    int& attempts = player.m_AutoPlay.pickupAttempts;
    const int limit = player.m_AutoPlay.pickupAttemptLimit;
    // Playing by hand is never limited, and it clears what automatic play had counted.
    if (!PlaysAutomatically(player)) {
        attempts = 0;
        return true;
    }
    // With a limit of 5, counts 0 to 5 pass, 6 to 9 pass as they are no multiples, and at 10 the
    // object is given up, after ten requests. A limit below 1 switches this off and also keeps the
    // remainder from dividing by zero.
    if (limit < 1 || attempts <= limit || attempts % limit != 0) {
        attempts = WrapAdd(attempts, 1);
        return true;
    }
    Skip(player, object);
    attempts = 0;
    KItemList::ClientShowMsg(refusal);
    return false;
}

static void RefuseForRoom(KPlayer& player, KObj& object, const NoRoomTexts& texts) {
    constexpr int kFailuresUntilFull = 30;
    if (PlaysAutomatically(player)) {
        Skip(player, object);
        // The thirtieth failure marks the bag as full, restarts the count and shows the first text
        // as well as the refusal below.
        if (++player.m_AutoPlay.roomFailures >= kFailuresUntilFull) {
            player.m_AutoPlay.roomFailures = 0;
            player.m_bBagFull = true;
            KItemList::ClientShowMsg(texts.givingUp);
        }
    }
    KItemList::ClientShowMsg(texts.refusal);
}

// Money takes no cell, so it is sent with the default place.
static void SendPickUp(const KObj& object, const ItemPos& to = {}) {
    ClientMessage(ClientMessageId::PickUp).u32(object.m_dwId).u8(to.place).u8(to.x).u8(to.y).Send();
}

static void RequestItem(KPlayer& player, KObj& object, const Refusals& refusals) {
    const int width = object.m_Item.width, height = object.m_Item.height;
    const bool hasPartnerBag = ZqPartnerBag::OwnLevel() > 0;
    auto place = player.m_ItemList.SearchPosition(width, height);
    // The partner's bag is tried only when the own bag has no room and the partner's level is
    // above zero.
    if (!place && hasPartnerBag) place = player.m_ItemList.SearchItemPosition(width, height, room_partner);

    // Room is checked before the attempt is counted, so a full bag does not use up attempts.
    if (!place) return RefuseForRoom(player, object, hasPartnerBag ? refusals.bothBagsFull : refusals.bagFull);
    if (CountAttempt(player, object, refusals.tooManyAttempts)) SendPickUp(object, *place);
}

static void ForgetObjectTarget(int character) {
    if (KNpc* const npc = FindNpc(character)) npc->m_nObjectTarget = 0;
}

void KPlayer::PickUpItem(int object, int character) {
    if (!IsObjectIndex(object) || CheckTrading()) return;
    // The object has turned out to be of another kind, so the character stops aiming for it. An
    // invalid index or a trade returns earlier and leaves the target alone.
    if (Object_[object].m_Kind != ObjKind::Item) return ForgetObjectTarget(character);
    RequestItem(*this, Object_[object], kOfPickup);
}

void KPlayer::PickUpMoney(int object, int character) {
    if (!IsObjectIndex(object) || CheckTrading()) return;
    if (Object_[object].m_Kind != ObjKind::Money) return ForgetObjectTarget(character);
    SendPickUp(Object_[object]);
    // A request for money made here clears the count by which CountAttempt gives up.
    m_AutoPlay.pickupAttempts = 0;
}

void KPlayer::PickUpObj(int object) {
    if (!IsObjectIndex(object) || CheckTrading()) return;
    KObj& loot = Object_[object];
    if (loot.m_Kind == ObjKind::Item) RequestItem(*this, loot, kOfObject);
    // Unlike PickUpMoney, this way to money goes through the limit on attempts.
    if (loot.m_Kind == ObjKind::Money && CountAttempt(*this, loot, kMoneyTooOften)) SendPickUp(loot);
}

void KPlayer::ObjMouseClick(int object) const {
    if (!IsObjectIndex(object) || CheckTrading()) return;
    const KObj& thing = Object_[object];
    // The message carries the region's id, so an object without a place has no region to look up
    // and is not sent.
    if ((thing.m_Kind == ObjKind::Box || thing.m_Kind == ObjKind::Prop) && thing.m_Place.IsPlaced())
        SendObjMouseClick(thing.m_dwId, SubWorld.m_Region[thing.m_Place.region].Id());
}

void KPlayer::CheckObject(int object) {
    // Cleared before the index is tested, so that even an invalid choice does not stay selected.
    m_nSelectedObject = 0;
    if (!IsObjectIndex(object)) return;
    switch (Object_[object].m_Kind) {
        case ObjKind::Box:
        case ObjKind::Prop: ObjMouseClick(object); break;
        case ObjKind::Item:
        case ObjKind::Money: PickUpObj(object); break;
        case ObjKind::Door:
        // Doors and traps need no request, but the character's target is still dropped below.
        // Kinds that are not listed return and keep it.
        case ObjKind::Trap: break;
        default: return;
    }
    ForgetObjectTarget(m_nNpcIndex);
}
