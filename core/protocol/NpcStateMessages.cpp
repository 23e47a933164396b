// Messages that change one thing about a character that the client knows.

#include "core/npc/NpcPlace.h"
#include "core/player/PersonInteraction.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

bool SyncStateEffect(PacketReader in) {
    const uint32_t id = in.at(3).u32();
    const int skill = in.i32(), level = in.i32(), time = in.i32(), mode = in.i32();
    // Checked before anything is changed. The fixed part ends at offset 23: the id at 3, then four
    // numbers of four bytes.
    if (!in.ok()) return false;
    std::array<KMagicAttrib, KStateNode::kMaxAttribs> room;
    // Takes as many whole records as are left, at most kMaxAttribs. An incomplete one at the end
    // is ignored.
    const auto attribs = std::span(room).first(std::min(in.left() / sizeof(KMagicAttrib), room.size()));
    for (KMagicAttrib& attrib : attribs) attrib = in.record<KMagicAttrib>();

    // Id 0 stands for the own character too.
    KNpc* const npc = id == 0 || IsOwnId(id) ? OwnNpc() : NpcOf(id);
    if (!npc) return true;
    // Both must hold for the state to be cleared. A time of 0 that comes with attributes is still
    // set as an effect.
    if (time == 0 && attribs.empty()) {
        npc->ClearOneSkillState(skill);
        return true;
    }
    npc->SetStateSkillEffect(skill, level, attribs, time, mode);
    // The |= keeps the marks of states that other skills have set.
    for (KStateNode& state : npc->m_StateSkills) state.announced |= state.skillId == skill;
    npc->DropEqualSpeedOverrides();
    return true;
}

bool PlayerRevive(PacketReader in) {
    constexpr uint8_t kLastKindElsewhere = 1;
    KNpc* const npc = NpcOf(in.u32());
    if (!npc) return true;
    // Has to come before Remove, while the index still stands for this character.
    ZqClearLocalInteraction(npc->m_nPoolIndex, "server-revive");
    // The kind is read only for others, as the own character is revived whatever it says. For
    // others, 0 and 1 remove the character and 2 or more revives it.
    if (npc->IsPlayer() || in.u8() > kLastKindElsewhere)
        npc->ProcNetCommand(NPCCMD::Revive);
    else
        NpcSet.Remove(npc->m_nPoolIndex);  // the server describes it again when it comes into view
    return true;
}

bool RequestNpcFail(PacketReader in) {
    // With the request gone, the next short description of this id may ask the server again; see
    // RequestNpc in the synchronisation messages.
    NpcSet.RemoveNpcRequest(in.u32());
    return true;
}

bool NpcSleepSync(PacketReader in) {
    // The flag stands before the id here, so it must be read before the lookup.
    const bool sleeps = in.u8() != 0;
    KNpc* const npc = NpcOf(in.u32());
    if (!npc) return true;
    npc->SetSleepState(sleeps);
    npc->MarkSynced();
    return true;
}

bool s2cTitleName(PacketReader in) {
    KNpc* const npc = NpcOf(in.u32());
    if (!npc) return true;
    // A negative title counts as none: -5 is stored as 0, and the second title is then cleared as
    // well.
    npc->m_nTitleId = std::max(in.i32(), 0);
    if (npc->m_nTitleId == 0) npc->m_nTitleId2 = 0;
    return true;
}

bool NetCommandHorseSync(PacketReader in) {
    KNpc* const npc = NpcOf(in.u32());
    if (!npc) return true;
    npc->m_bRideHorse = in.i32() != 0;
    ShowRiding(*npc);
    npc->MarkSynced();
    return true;
}

bool s2cnpcsetpos(PacketReader in) {
    KNpc* const npc = NpcOf(in.u32());
    const MapPoint point{in.i32(), in.i32()};
    if (!npc) return true;
    // The own character's place comes from LoadPlace, while others are only looked up with
    // Place::At. An own point without a place leaves it where it was; another character goes to
    // PlaceNpc all the same and is given no command if it ends up off the map.
    const Place place = npc->IsPlayer() ? LoadPlace(point) : Place::At(point);
    if (npc->IsPlayer() && !place.IsPlaced()) return true;  // no map has that point
    PlaceNpc(npc->m_nPoolIndex, place, true);
    if (!npc->IsPlaced()) return true;
    npc->SendSerCommand(NPCCMD::Stand);
    npc->MarkSynced();
    return true;
}

}  // namespace

Rows NpcStateRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::Npcsetpos, s2cnpcsetpos},
        {ServerMessageId::SyncStateEffect, SyncStateEffect},
        {ServerMessageId::PlayerRevive, PlayerRevive},
        {ServerMessageId::RequestNpcFail, RequestNpcFail},
        {ServerMessageId::NpcSleepSync, NpcSleepSync},
        {ServerMessageId::TitleName, s2cTitleName},
        {ServerMessageId::NetCommandHorseSync, NetCommandHorseSync},
        {ServerMessageId::NpcGoldChange, Ignore},
    };
    return kRows;
}

}  // namespace KProtocolProcess
