// The server describes, moves and removes the player's items, counts the money and opens shops.

#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/item/ItemNotices.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemSet.h"
#include "core/item/ZqFoundryItem.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"
#include "core/ports/AssistantPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/send/ShopBuy.h"
#include "core/send/StallPrices.h"

namespace KProtocolProcess {

static ItemPos ReadPos(PacketReader& in) { return {ITEM_POSITION{in.u8()}, in.u8(), in.u8()}; }

static void UnlockUnlessMoving() {
    if (!HasPendingClientItemMoveTransaction()) OwnItems().UnlockOperation();
}

static void WornPieceChanged() {
    ClientPlayer().UpdataCurData();
    CoreDataChanged(CoreDataChangedId::PlayerDataRefresh{});
}

// --- The description of an item -------------------------------------------------------------------------------------

namespace {
struct ITEM_SYNC {
    bool isNew;  // else it refreshes the item with this id
    uint32_t id;
    GenerationKind kind;
    ItemRecipe recipe;
    ItemPos pos;
    int durability;  // of a stack: its count
    int stallPrice, stackKey;
    uint16_t wireWord1;
    uint32_t wireWord2;
    std::array<bool, 3> wireFlags;
    std::optional<int> largestStack;
    int width, height;
};
}  // namespace

static ITEM_SYNC ReadItemSync(PacketReader& in) {
    constexpr int kMostDurability = 4999;
    ITEM_SYNC sync{};
    sync.isNew = in.at(1).i32() != 0;
    sync.stallPrice = in.at(13).i32();
    sync.id = in.u32();
    sync.kind = GenerationKind{in.u8()};
    sync.recipe.genre = ItemGenre{in.u8()};
    sync.recipe.detail = in.i32();
    sync.recipe.particular = in.i32();
    sync.recipe.series = in.u8();
    sync.recipe.level = in.u8();
    sync.pos = ReadPos(in);
    sync.recipe.luck = in.at(84).i32();
    sync.recipe.magicLevels = in.record<MagicLevels>();
    sync.recipe.version = in.at(152).u16();
    const int durability = in.i32();
    sync.durability = durability >= 1 && durability <= kMostDurability ? durability : 1;
    sync.recipe.seed = in.u32();
    sync.recipe.stack = in.at(163).i32();
    sync.stackKey = in.i32();
    sync.wireWord1 = in.u16();
    sync.wireWord2 = in.at(175).u32();
    for (bool& flag : sync.wireFlags) flag = in.i32() != 0;
    const int largestStack = in.i32();
    sync.width = in.at(199).i32();
    sync.height = in.i32();
    if (in.at(211).text(4) == "DMQZ") sync.largestStack = largestStack;
    return sync;
}

static void StoreWear(KItem& item, const ITEM_SYNC& sync) {
    item.m_StackCount = item.m_Stackable ? sync.durability : 1;
    if (item.m_Stackable || item.m_Durability != KItem::kIndestructible) item.m_Durability = sync.durability;
    if (sync.largestStack)
        item.m_MaxDurabilityOverride = item.m_Stackable && *sync.largestStack > 0 ? *sync.largestStack : -1;
}

static void StoreServerWords(KItem& item, const ITEM_SYNC& sync) {
    item.m_ID = sync.id;
    item.m_Usable = sync.recipe.genre == ItemGenre::Equipment || sync.kind != GenerationKind::Gold;
    item.m_Maker = KItem::kSystemMaker;
    item.m_Series = sync.recipe.series;
    item.m_Level = sync.recipe.level;
    item.m_StallPrice = sync.stallPrice;
    RestoreStallPrice(item);
    item.m_StackKey = sync.stackKey;
    item.m_WireWord1 = sync.wireWord1;
    item.m_WireWord2 = sync.wireWord2;
    const bool hasFlags = sync.wireWord1 >= kFirstLockMark;
    item.m_WireFlags = {hasFlags && sync.wireFlags[0], hasFlags && sync.wireFlags[1]};
    item.m_WireFlag3 = hasFlags && sync.wireFlags[2];
}

static void StoreGeneration(KItem& item, const ITEM_SYNC& sync) {
    const ItemRecipe& recipe = sync.recipe;
    const bool needsRebuild = !item.IsPurple() || item.m_RandSeed != recipe.seed ||
                              item.m_TableVersion != recipe.version || item.m_MagicLevels != recipe.magicLevels;
    item.m_Luck = recipe.luck;
    item.m_TableVersion = recipe.version;
    item.m_RandSeed = recipe.seed;
    item.m_MagicLevels = *recipe.magicLevels;
    if (recipe.genre != ItemGenre::Equipment || sync.kind != GenerationKind::Purple) return;
    item.m_Point = PurpleGrade(item.m_MagicLevels);
    if (!sync.isNew && needsRebuild) ZqFoundryItem::RebuildPurpleMagic(item);
}

/// The server numbers the parts differently, so a piece goes by its kind. Only a ring needs the message.
static int WornPart(const KItem& piece, int sent) {
    if (piece.m_Name.empty()) return sent;  // the tables lack it
    const EquipPart part = KItemList::GetEquipPlace(piece.m_DetailType);
    if (part == EquipPart::Ring1 && (sent == 8 || sent == 9)) return static_cast<int>(EquipPart::Ring2);
    return static_cast<int>(part == EquipPart::None ? EquipPart::Weapon : part);
}

/// False: the list has no place for it.
static bool AddToList(int index, const ITEM_SYNC& sync) {
    ItemPos pos = sync.pos;
    if (pos.place == pos_equip && sync.recipe.genre == ItemGenre::Equipment) pos.x = WornPart(Item[index], pos.x);
    if (OwnItems().Add(index, pos)) {
        g_pAssistant->ZqAutoObservePickupItemAdded(sync.id, pos.place, pos.x, pos.y);
        if (pos.place == pos_equip) WornPieceChanged();
        return true;
    }
    if (pos.place != pos_equiproom || !OwnItems().Add(index, {pos_hand})) return false;
    NoticeHand(ItemRecordAt(index, {pos_hand}), true);
    NotifyClientHandItemAdded(sync.id);
    return true;
}

/// The item's index; 0 when it is unknown, or could not be made or placed.
static int TakeItem(const ITEM_SYNC& sync) {
    const int index = sync.isNew ? ItemSet.AddServerItem(sync.kind, sync.recipe) : ItemSet.SearchID(sync.id);
    if (!IsItemIndex(index)) return 0;
    StoreWear(Item[index], sync);
    StoreServerWords(Item[index], sync);
    StoreGeneration(Item[index], sync);
    if (sync.width > 0 && sync.height > 0) OwnItems().RaiseSize(index, sync.width, sync.height);

    if (!sync.isNew) {
        OwnItems().NotifyItemChanged(index, true);
    } else if (!AddToList(index, sync)) {
        ItemSet.Remove(index);
        return 0;
    }
    return index;
}

static bool s2cSyncItem(PacketReader in) {
    const ITEM_SYNC sync = ReadItemSync(in);
    const int index = TakeItem(sync);
    NotifyClientItemMoveAuthoritativeChange(sync.id);
    SendClientCmdMoveItemFlushPendingHandPlacement(sync.pos.place, index, sync.id);
    UnlockUnlessMoving();
    SendClientCmdBuyFlushPending(in.whole());
    return true;
}

static bool s2cSyncMagic(PacketReader in) {
    const uint32_t id = in.u32();
    const auto levels = in.record<MagicLevels>();
    const auto attribs = in.at(69).record<MagicAttribs>();  // two more follow, for which an item has no slots
    const int index = id ? ItemSet.SearchID(id) : 0;
    if (!IsItemIndex(index)) return true;

    KItem& item = Item[index];
    item.m_MagicLevels = levels;
    if (item.IsPurple()) item.m_Point = PurpleGrade(levels);
    item.SetAttrib_MA(attribs);
    if (OwnItems().Slot(OwnItems().FindSame(index)).pos.place == pos_equip && ClientPlayer().HasCharacter())
        WornPieceChanged();
    if (item.IsPurple()) OwnItems().NotifyItemChanged(index, true);
    return true;
}

// --- Removals, moves, money, shops ----------------------------------------------------------------------------------

static bool s2cRemoveItem(PacketReader in) {
    const uint32_t id = in.u32();
    OwnItems().Remove(OwnItems().SearchID(id));
    NotifyClientItemMoveAuthoritativeChange(id);
    UnlockUnlessMoving();
    return true;
}

static bool s2cMoveItem(PacketReader in) {
    const ItemPos from = ReadPos(in), to = ReadPos(in);
    if (SendClientCmdMoveItemShouldSkipServerSync(from, to)) return true;
    if (!SendClientCmdMoveItemApplyPendingServerSync(from, to)) {
        if (from.place == to.place)
            OwnItems().ExchangeItem(from, to);
        else
            OwnItems().CompleteMoveItemAfterServerAck(from, to);
    }
    SendClientCmdMoveItemFlushPending(from, to);
    return true;
}

static bool s2cItemAutoMove(PacketReader in) {
    const ItemPos from = ReadPos(in), to = ReadPos(in);
    OwnItems().AutoMoveItem(from, to);
    return true;
}

static bool s2cSyncMoney(PacketReader in) {
    if (!ClientPlayer().s2cSyncMoney(in)) return false;
    g_pAssistant->ZqAutoNotifyMoneySync();
    return true;
}

static bool OpenSaleBox(PacketReader in) {
    BuySell.OpenSale(in.record<BuySellInfo>());
    return true;
}

Rows ItemRows() {
    using Id = ServerMessageId;
    static constexpr Row kRows[] = {
        {Id::SyncItem, s2cSyncItem},         {Id::SyncMagic, s2cSyncMagic}, {Id::RemoveItem, s2cRemoveItem},
        {Id::SyncMoney, s2cSyncMoney},       {Id::MoveItem, s2cMoveItem},   {Id::OpenSaleBox, OpenSaleBox},
        {Id::ItemAutoMove, s2cItemAutoMove},
    };
    return kRows;
}

}  // namespace KProtocolProcess
