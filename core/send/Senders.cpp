#include "core/send/Senders.h"

#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/records/DialogRecords.h"
#include "core/send/ClientMessage.h"
#include "core/world/Place.h"
#include "engine/app/Clock.h"

#include <algorithm>
#include <bit>

using namespace std::chrono_literals;
using Id = ClientMessageId;

// --- Moving ------------------------------------------------------------------------------------------------------------------

namespace {

struct Move {
    Id pace{};
    MapPoint target;
    engine::Clock::Steady time;
};

Move l_lastMove;
const FreshAtStart l_fresh(l_lastMove);

void SendMove(Id pace, MapPoint target) {
    constexpr auto kRepeatPause = 80ms;
    const auto now = engine::clock().steady();
    if (pace == l_lastMove.pace && target == l_lastMove.target && now - l_lastMove.time < kRepeatPause) return;
    l_lastMove = {pace, target, now};
    ClientMessage(pace).i32(target.x).i32(target.y).Send();
}

}  // namespace

void SendClientCmdWalk(int x, int y) { SendMove(Id::Walk, {x, y}); }
void SendClientCmdRun(int x, int y) { SendMove(Id::Run, {x, y}); }
void SendClientCmdSit(bool sit) { ClientMessage(Id::Sit).u8(sit).Send(); }
void SendClientCmdRide() { ClientMessage(Id::Ride).Send(); }
void SendClientCmdRevive() { ClientMessage(Id::Revive).Send(); }

// --- The world ---------------------------------------------------------------------------------------------------------------

void SendClientCmdRequestNpc(uint32_t npcId) { ClientMessage(Id::RequestNpc).u32(npcId).Send(); }

void SendObjMouseClick(int objectId, uint32_t regionId) {
    ClientMessage(Id::ObjectClick).u32(regionId).i32(objectId).Send();
}

// --- Items and money ---------------------------------------------------------------------------------------------------------

static void SendSale(Id id, uint32_t itemId, int count) {
    KItemList& items = ClientPlayer().m_ItemList;
    if (items.IsLockOperation()) return;
    ClientMessage(id).u32(itemId).u8(count).Send();
    items.LockOperation();
}

void SendClientCmdSell(uint32_t itemId, int count) { SendSale(Id::Sell, itemId, count); }
void SendClientCmdRepair(uint32_t itemId) { ClientMessage(Id::Repair).u32(itemId).u8(0).Send(); }

void SendClientCmdStoreMoney(MoneyDirection direction, int amount) {
    ClientMessage(Id::StoreMoney).u8(static_cast<uint8_t>(direction)).i32(amount).Send();
}

static engine::Clock::Steady l_goodsDueUntil;
static const FreshAtStart l_ofServer(EndOf::Server, l_goodsDueUntil);

static void ExpectGoods() { l_goodsDueUntil = engine::clock().steady() + 8s; }
bool AreShopGoodsDue() { return engine::clock().steady() < l_goodsDueUntil; }

void SendClientOpenShopTextCommand(std::string_view name) {
    constexpr size_t kLongest = 128;
    name = UpToZero(name);
    const std::string command = "OpenShop " + (name.empty() ? Tcvn3("Tạp Hóa") : std::string(name));
    if (command.size() > kLongest) return;
    ClientMessage(Id::OpenShopText).length().bytes(command).zeros(1).Send();
    ExpectGoods();
}

void SendClientRequestDynamicShopPage(int page) {
    constexpr uint16_t kShopPage = 3;
    const double number = std::max(page, 1);  // the server's script takes it
    ClientMessage(Id::ScriptRequest)
        .length()
        .u16(kShopPage)
        .u16(sizeof(number))
        .i64(std::bit_cast<int64_t>(number))
        .Send();
    ExpectGoods();
}

void SendClientOpenMarket(int fallbackKind, int kind) {
    constexpr auto IsKind = [](int each) { return each >= 0 && each < 12; };
    if (!IsKind(kind)) kind = fallbackKind;
    if (IsKind(kind)) ClientMessage(Id::OpenMarket).u8(kind).zeros(3).Send();
}

// --- Answers to scripts ------------------------------------------------------------------------------------------------------

constexpr uint8_t kTextAnswer = 2, kNumberAnswer = 3;

void SendClientAskNumberLinux(int number) { ClientMessage(Id::AskReply).length().u8(kNumberAnswer).i32(number).Send(); }

void SendClientAskStringLinux(std::string_view text) {
    constexpr size_t kLongest = 240;
    text = UpToZero(text).substr(0, kLongest);
    ClientMessage(Id::AskReply).length().u8(kTextAnswer).u16(text.size() + 1).bytes(text).zeros(1).Send();
}

static void SendGiveRefusal() {
    ClientMessage(Id::PlayerSelectUI)
        .i32(1)
        .i32(0)
        .u32(ClientPlayer().m_dwPlayerId)
        .i32(0)
        .u8(static_cast<uint8_t>(UIInfo::GiveCancel))
        .zeros(32)
        .Send();
}

void SendClientCmdGive(const PLAYER_GIVEUI& give, int count, bool confirmed) {
    constexpr int kColumns = 6, kRows = 4;  // of the give box
    if (!confirmed) return SendGiveRefusal();

    const KItemList& items = ClientPlayer().m_ItemList;
    const size_t offered = std::min<size_t>(std::clamp(count, 0, kColumns * kRows), give.items.size());
    std::vector<std::array<uint8_t, 5>> rows;  // where the item lies, and where it is shown in the box
    for (const auto& [item, x, y] : std::span(give.items).first(offered)) {
        const int slot = IsItemIndex(item) ? items.SearchItemsIdx(Item[item].m_ID) : 0;
        if (slot == 0 || x >= kColumns || y >= kRows) continue;
        const ItemPos& pos = items.Slot(slot).pos;
        rows.push_back(
            {static_cast<uint8_t>(pos.place), static_cast<uint8_t>(pos.x), static_cast<uint8_t>(pos.y), x, y});
    }
    ClientMessage message(Id::OpenProgressBar);
    message.length().i32(give.parameter).i32(rows.size());
    for (const auto& row : rows) message.bytes(row);
    message.Send();
}

// --- The session -------------------------------------------------------------------------------------------------------------

void SendClientCmdQueryLadder(uint32_t ladderId) {
    if (ladderId != 0) ClientMessage(Id::QueryLadder).u32(ladderId).Send();
}

void SendClientApplySyncFile(int a, uint32_t b) { ClientMessage(Id::ApplySyncFile).i32(std::max(a, 0)).u32(b).Send(); }
void SendClientOffline() { ClientMessage(Id::Offline).Send(); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void SendClientCmdJump(int x, int y) { ClientMessage(Id::Jump).i32(x).i32(y).i32(0).Send(); }
void SendClientCmdDirectSell(uint32_t itemId, int count) { SendSale(Id::DirectSell, itemId, count); }
