// Entering a map: the server names the map, then the player, tells all it has, and says when it is done. And the pings.

#include "core/FreshAtStart.h"
#include "core/bridge/PendingState.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/NoticeChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/player/KPlayer.h"
#include "core/ports/PlacePort.h"
#include "core/ports/SoundPort.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/ServerFeedback.h"
#include "core/send/ClientMessage.h"
#include "core/send/Senders.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Clock.h"

#include <unistd.h>
#include <utility>

namespace KProtocolProcess {
namespace {

/// The wall clock as messages carry it.
uint32_t WallMilliseconds() {
    return static_cast<uint32_t>(engine::clock().wall().time_since_epoch() / std::chrono::milliseconds(1));
}

bool l_hasNamedMap = false;
const FreshAtStart l_ofServer(EndOf::Server, l_hasNamedMap);

/// After a cut the world stays on the screen, but the server that answers may have given its numbers to others.
void ForgetWhomTheLastServerKnew() {
    NpcSet.LeaveServer();
    for (KObj& object : Object_)
        if (object.m_dwId) object.Remove(false);
}

bool SyncWorld(PacketReader in) {
    const int mapId = in.i32(), regionId = in.i32(), weather = in.u8();
    const uint32_t frame = in.u32();

    if (!std::exchange(l_hasNamedMap, true)) ForgetWhomTheLastServerKnew();
    if (KNpc* const own = OwnNpc()) own->SendSerCommand(NPCCMD::Stand);
    if (mapId != SubWorld.m_nMapId || SubWorld.FindRegion(regionId) == kNoRegion || !g_pPlace->IsPainting()) {
        for (int index = 1; index < kMaxNpc; index++) ReviveDeadPlayerCharacter(index);
        SubWorld.LoadMapC(mapId, regionId, false);
    }
    if (KNpc* const own = OwnNpc()) own->m_SkillList.MoveClock(SubWorld.m_dwFrame, frame);
    SubWorld.m_dwFrame = frame;
    SubWorld.m_nWeather = weather;
    return true;
}

bool SyncCurPlayer(PacketReader in) {
    if (!ClientPlayer().SyncCurPlayer(in.at(0))) return false;
    ZqApplyLinuxPendingTaskValues();
    return true;
}

bool SyncEnd(PacketReader) {
    constexpr uint32_t kConnectionValues = 20000;
    constexpr int kArrivalEffect = 3;
    if (ClientMessage(ClientMessageId::SyncEndReply)
            .u32(WallMilliseconds() % kConnectionValues + 1)
            .u32(getpid())
            .Send())
        SendClientApplySyncFile(1, 0);

    ClientPlayer().SetDefaultImmedSkill();
    CoreDataChanged(CoreDataChangedId::WorldEntered{});
    NotifyClientInventorySyncComplete();
    if (KNpc* const own = OwnNpc()) {
        g_pPlace->StartPainting();
        own->SetInstantSpr(kArrivalEffect);
        g_pSound->StartMusic(SubWorld.m_nMapId, SubWorld.m_dwFrame, own->m_cFightMode);
    }
    ClientPlayer().m_PK.Init();
    return true;
}

bool s2cPing(PacketReader in) {
    ClientMessage(ClientMessageId::PingReply).u32(in.u32()).u32(WallMilliseconds()).Send();
    return true;
}

bool ServerReplyClientPing(PacketReader in) {
    const uint32_t sentAt = in.u32(), roundTrip = WallMilliseconds() - sentAt;
    ZqAutoServerFeedback::Ping(roundTrip);
    g_SubWorldSet.m_dwLatency = roundTrip / 2;
    return true;
}

}  // namespace

Rows EnterWorldRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncWorld, SyncWorld},   {ServerMessageId::SyncCurPlayer, SyncCurPlayer},
        {ServerMessageId::SyncEnd, SyncEnd},       {ServerMessageId::Ping, s2cPing},
        {ServerMessageId::PingSecondary, s2cPing}, {ServerMessageId::ServerReplyClientPing, ServerReplyClientPing},
    };
    return kRows;
}

}  // namespace KProtocolProcess
