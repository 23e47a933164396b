#include "base/common/Formatter.h"
#include "core/item/ClientItemMove.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/ServerFeedback.h"
#include "engine/io/Log.h"
#include "net/MessageSizes.h"
#include "net/PayloadReader.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cassert>

namespace KProtocolProcess {

using Handlers = std::array<Handler, 256>;  // by id

static Handlers CollectHandlers() {
    Handlers handlers{};
    for (const Rows rows :
         {EnterWorldRows(), OwnValueRows(), NpcSyncRows(), PlayerLookRows(), NpcCommandRows(), NpcStateRows(),
          ObjectRows(), ItemRows(), FoundryRows(), ScriptRows(), TeamRows(), TradeRows(), PlayerNoticeRows(),
          ShowMsgRows(), RankingRows(), ChatRows(), FriendRows(), TongRows()}) {
        for (const auto& [id, handler] : rows) {
            Handler& slot = handlers[static_cast<uint8_t>(id)];
            assert(!slot && "two subjects claim one message");
            slot = handler;
        }
    }
    return handlers;
}

/// By the table of sizes, or by the message's own word.
static size_t LengthOf(std::span<const uint8_t> message) {
    constexpr size_t kHead = 3;
    const int size = GetProtocolSize(message[0]);
    if (size >= 0) return size > 0 ? size : message.size();
    return std::max<size_t>(PacketReader(message).skip(1).u16() + 1, kHead);
}

/// Once for each id: a server that has a layout wrong has it wrong many times a second.
static void ReportShort(uint8_t id) {
    static std::bitset<256> s_reported;
    if (!s_reported[id]) engine::log(engine::LogLevel::Warning, "protocol", t_sprintf("message %d is too short", id));
    s_reported[id] = true;
}

void ProcessNetMsg(std::span<const uint8_t> message) {
    static const Handlers kHandlers = CollectHandlers();
    if (IsWager(message)) return g_pMarket->ReceiveWager(message);
    const Handler handler = message.empty() ? nullptr : kHandlers[message[0]];
    if (!handler) return;

    // Any word of the server frees the items: not every request has an answer of its own. Moves do, and wait for it.
    KItemList& items = ClientPlayer().m_ItemList;
    if (items.IsLockOperation() && !HasPendingClientItemMoveTransaction()) items.UnlockOperation();
    ZqAutoServerFeedback::Receive();

    const size_t length = LengthOf(message);
    if (length > message.size() || !handler(PacketReader(message.first(length)).skip(1))) ReportShort(message[0]);
}

}  // namespace KProtocolProcess
