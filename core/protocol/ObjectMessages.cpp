// What the server tells of ground objects.

#include "core/ports/AssistantPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/send/ClientMessage.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"

namespace KProtocolProcess {

// Gathers the whole object in locals, so that a message that is too short leaves ObjSet untouched.
static bool SyncObjectAdd(PacketReader in) {
    enum Flag { kSound = 1, kSecondImage = 2, kProtected = 4, kForAssistant = 0x80 };
    NewObject object;
    KCObjItemInfo& info = object.info;
    // Skips the two bytes at offset 1, where a message of variable size tells its length.
    object.state = in.skip(2).u8();
    object.serverId = in.i32();
    object.dataId = in.i32();
    object.point = {in.i32(), in.i32()};
    info.item.money = in.i32();
    info.item.dataWord = in.i32();
    object.direction = in.u8();
    info.item.width = in.u8();
    object.frame = in.u16();
    info.item.height = in.u8();
    info.colorIndex = in.u8();
    info.item.genre = in.i32();
    info.item.detail = in.i32();
    const uint8_t flags = in.u8();
    // The name has no length of its own. It is whatever follows the fixed fields.
    info.name = in.text(in.left());
    if (!in.ok()) return false;
    // Each flag is one bit: a value of 5 means sound and protected, without the second image.
    info.sound = flags & kSound;
    info.secondImage = flags & kSecondImage;
    info.isProtected = flags & kProtected;

    // An object that is already known stays as it is. The message does not update it.
    if (ObjSet.FindID(object.serverId)) return true;
    // The assistant hears only of objects that were really added, which an index above 0 tells.
    if (const int index = ObjSet.ClientAdd(object); index > 0)
        g_pAssistant->ZqAutoObservePickupGround(index, object.serverId, flags & kForAssistant);
    return true;
}

/// Null: it is not known, and the server is asked for it.
static KObj* FindOrRequest(uint32_t id) {
    // Index 0 means that no object has this id.
    if (const int index = ObjSet.FindID(id)) return &Object_[index];
    ClientMessage(ClientMessageId::RequestObject).u32(id).Send();
    return nullptr;
}

static void ReturnToItsRegion(KObj& object) {
    // The object keeps the id of its region, and the index is looked up anew from it. If the
    // region is not found, the object stays unplaced and joins no list.
    object.m_Place.region = SubWorld.FindRegion(object.m_nRegionId);
    if (object.m_Place.IsPlaced()) SubWorld.m_Region[object.m_Place.region].AddObj(object.m_nIndex);
}

static bool SyncObjectState(PacketReader in) {
    const uint8_t state = in.u8();
    const uint32_t id = in.u32();
    KObj* const object = FindOrRequest(id);
    // The state is not kept for an unknown object. The request sent by FindOrRequest has to bring
    // it.
    if (!object) return true;
    // An object that has lost its place is put back into its region before the state is set.
    if (!object->m_Place.IsPlaced()) ReturnToItsRegion(*object);
    object->SetState(state);
    return true;
}

static bool SyncObjectDir(PacketReader in) {
    const uint8_t direction = in.u8();
    const uint32_t id = in.u32();
    // As with the state, the direction for an unknown object is dropped and the object requested.
    if (KObj* const object = FindOrRequest(id)) object->SetDir(direction);
    return true;
}

static bool SyncObjectRemove(PacketReader in) {
    const uint32_t id = in.u32();
    const bool withSound = in.u8();
    // Told before the object is removed, and also when the client does not know it.
    g_pAssistant->ZqAutoObservePickupRemoval(id);
    if (const int index = ObjSet.FindID(id)) Object_[index].Remove(withSound);
    return true;
}

Rows ObjectRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncObjectAdd, SyncObjectAdd},
        {ServerMessageId::SyncObjectState, SyncObjectState},
        {ServerMessageId::SyncObjectDir, SyncObjectDir},
        {ServerMessageId::SyncObjectRemove, SyncObjectRemove},
    };
    return kRows;
}

}  // namespace KProtocolProcess
