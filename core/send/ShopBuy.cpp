#include "core/send/ShopBuy.h"

#include "core/FreshAtStart.h"
#include "core/Revision.h"
#include "core/item/KBuySell.h"
#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"
#include "core/ports/ServerPort.h"
#include "core/send/ClientMessage.h"
#include "engine/app/Clock.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <optional>

using namespace std::chrono_literals;

namespace {

constexpr auto kPatience = 8s;

/// By which a piece is known when it arrives.
struct GoodsKind {
    int genre, detail;
    std::optional<int> particular{}, level{};  ///< none: whatever the server likes

    bool operator==(const GoodsKind&) const = default;
};

/// A gold piece comes with its table row for a detail type, and a town portal has no level in the tables.
GoodsKind KindOf(const KItem& goods) {
    const int genre = static_cast<int>(goods.m_Genre);
    if (goods.IsGold()) return {genre, goods.IsPlatina() ? goods.m_GoldId : goods.m_GoldId - 1};
    if (goods.m_Genre == ItemGenre::TownPortal) return {genre, goods.m_DetailType, goods.m_ParticularType};
    return {genre, goods.m_DetailType, goods.m_ParticularType, goods.m_Level};
}

/// A purchase of several pieces.
struct Batch {
    int shop, goods;
    GoodsKind kind;
    ShopBuyTarget target;  ///< of the piece that was asked for last
    int remaining;         ///< behind that one
    bool waiting = false;  ///< for that one
    engine::Clock::Steady deadline{};
};

struct ClientShopBuyState {
    std::optional<Batch> batch;
    uint32_t sequence = 0;
    uint32_t stoppedForSpace = 0;  ///< the sequence number of the purchase that filled the bag
};

ClientShopBuyState l_buy;
const FreshAtStart l_fresh(l_buy);

const KItem* FindGoods(int shop, int position) {
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    const auto tab = static_cast<size_t>(open.selectedTab);
    if (tab < BuySellInfo::kTabs && open.flags[tab] != 0) return BuySell.GetItemDataByidx(position);
    return BuySell.GetItemidx(BuySell.GetItemIndex(shop, position));
}

void AskForOne(int shop, int goods, const ShopBuyTarget& target) {
    ClientMessage(ClientMessageId::Buy).i32(shop).u8(goods).u8(1).u8(target.place).u8(target.x).u8(target.y).Send();
    OwnItems().LockOperation();
    if (!l_buy.batch) return;
    l_buy.batch->waiting = true;
    l_buy.batch->deadline = engine::clock().steady() + kPatience;
}

/// It lies where it was asked for, or the server has added it to a stack, and then names no new item.
bool BringsPiece(PacketReader in, const Batch& batch) {
    const int genre = in.at(22).u8(), detail = in.i32(), particular = in.i32(), level = in.at(32).u8();
    const GoodsKind& kind = batch.kind;
    const bool isOfKind = genre == kind.genre && detail == kind.detail &&
                          particular == kind.particular.value_or(particular) && level == kind.level.value_or(level);
    const bool atTarget = in.u8() == batch.target.place && in.u8() == batch.target.x && in.u8() == batch.target.y;
    const bool stacked = in.at(1).u32() == 0 && in.at(162).u8() != 0;
    return in.ok() && isOfKind && (atTarget || stacked);
}

/// False: the bag is full.
bool FindNextCell(ShopBuyTarget& target) {
    if (target.width < 1 || target.height < 1) return true;
    const auto free = OwnItems().SearchPosition(target.width, target.height);
    if (!free || free->place != pos_equiproom) return false;
    target.place = pos_equiproom;
    target.x = free->x;
    target.y = free->y;
    return true;
}

}  // namespace

bool SendClientCmdBuyAtChecked(int shop, int goods, int count, ShopBuyTarget target) {
    PollClientShopBuyState();
    if (l_buy.batch || OwnItems().IsLockOperation() || !g_pServer->Exists()) return false;
    if (count > 1) {
        const KItem* const item = FindGoods(shop, goods);
        if (!item) return false;
        if (target.width < 1 || target.height < 1) {
            target.width = item->m_Width;
            target.height = item->m_Height;
        }
        l_buy.batch = {shop, goods, KindOf(*item), target, std::min(count, ShopOffer::kMostPieces) - 1};
    }
    Bump(l_buy.sequence);
    l_buy.stoppedForSpace = 0;
    AskForOne(shop, goods, target);
    return true;
}

void SendClientCmdBuyFlushPending(std::span<const uint8_t> itemSync) {
    PollClientShopBuyState();
    if (!l_buy.batch) return;
    Batch& batch = *l_buy.batch;
    if (!BringsPiece(PacketReader(itemSync), batch)) {
        if (batch.waiting) OwnItems().LockOperation();  // the message has freed it
        return;
    }
    batch.waiting = false;
    const KItem* const next = FindGoods(batch.shop, batch.goods);  // the server may list others there by now
    if (batch.remaining <= 0 || !g_pServer->Exists() || !next || KindOf(*next) != batch.kind)
        return l_buy.batch.reset();
    if (OwnItems().IsLockOperation()) return;
    if (!FindNextCell(batch.target)) {
        l_buy.stoppedForSpace = l_buy.sequence;
        return l_buy.batch.reset();
    }
    batch.remaining--;
    AskForOne(batch.shop, batch.goods, batch.target);
}

void PollClientShopBuyState() {
    if (l_buy.batch && engine::clock().steady() >= l_buy.batch->deadline) ResetClientShopBuyState();
}

void ResetClientShopBuyState() {
    if (l_buy.batch && l_buy.batch->waiting) OwnItems().UnlockOperation();
    l_buy = {.sequence = l_buy.sequence};
}

bool IsClientShopBuyPending() { return l_buy.batch.has_value(); }
uint32_t GetClientShopBuySequence() { return l_buy.sequence; }
bool DidClientShopBuyStopForNoSpace(uint32_t sequence) { return sequence != 0 && sequence == l_buy.stoppedForSpace; }
