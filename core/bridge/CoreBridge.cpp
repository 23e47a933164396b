/*
 * Takes the server's messages that the translation leaves to the core, and answers questions about
 * the player's state. TakeMessage looks up the first byte in kHeard, whose handlers change the
 * core and cannot refuse, then in kRewritten, whose functions may write a record for the client or
 * refuse. The handlers read fields by offset and in order, so their reads follow the message's
 * layout. SessionReset clears what belonged to one server before the next.
 */
#include "core/bridge/CoreBridge.h"

#include "core/FreshAtStart.h"
#include "core/bridge/DynamicShop.h"
#include "core/bridge/PendingState.h"
#include "core/bridge/PushedFiles.h"
#include "core/bridge/ServerNotices.h"
#include "core/bridge/StallFrames.h"
#include "core/bridge/TongDisplay.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/feature/BattleRank.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/MarketPort.h"
#include "core/protocol/Characters.h"
#include "core/protocol/ServerFeedback.h"
#include "core/send/Foundry.h"
#include "core/send/ShopBuy.h"
#include "core/world/Titles.h"
#include "net/BridgePort.h"
#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>

// Messages here are in the game server's numbering and layouts. The translation has measured each: it is whole, and one of fixed
// size has that size.
using Message = std::span<const uint8_t>;
using Records = std::vector<uint8_t>;

// --- Items -------------------------------------------------------------------------------------------------------------

static void AcknowledgeItemMove(Message) {
    // Both calls are made before the test: joined directly by ||, the second would be skipped
    // whenever a move waits. The list is unlocked here only if neither waits.
    const bool moveWaits = QueueClientItemMoveAck();
    const bool discardWaits = ZqQueuePendingThrowAwayAfterExchangeAck();
    if (!moveWaits && !discardWaits) ClientPlayer().m_ItemList.UnlockOperation();
}

static void ApplyItemStackCount(Message message) {
    PacketReader in(message);
    const uint32_t itemId = in.skip(1).u32();
    const int count = in.i32();
    int item = ClientPlayer().m_ItemList.SearchID(itemId);
    // An item that is not in the player's list is looked for in the whole pool; an id unknown to
    // both is ignored.
    if (!IsItemIndex(item)) item = ItemSet.SearchID(itemId);
    if (!IsItemIndex(item)) return;

    Item[item].m_StackCount = std::max(count, 0);
    NotifyClientItemMoveAuthoritativeChange(itemId);
    g_pGameWorld->UpdateItemDisplay(item, count);
    g_pGameWorld->UpdateStoreBox();
}

static void SetPurse(Message message) {
    constexpr uint8_t kCoins = 3;
    PacketReader in(message);
    // Only kind 3 changes anything. A message of another kind still counts as taken.
    if (in.skip(1).u8() == kCoins) ClientPlayer().m_ItemList.SetRoomXu(room_equiproom, in.i32());
}

// --- The own character -------------------------------------------------------------------------------------------------

static void QueueTaskValues(Message message) {
    PacketReader in(message);
    in.skip(1);
    // Each pair is an id and a value of 4 bytes each, so one loop serves both the single and the
    // multiple message: 16 bytes behind the first give two pairs.
    while (in.left() >= 8) {
        // Read into a variable first, because the order in which a call's arguments are evaluated
        // is not fixed.
        const uint32_t id = in.u32();
        ZqQueueLinuxPendingTaskValue(id, in.u32());
    }
}

static void QueueCurrentAttributes(Message message) {
    PacketReader in(message);
    in.at(4);
    const auto next = [&] { return std::max(in.i32(), 0); };
    // The braces matter: they evaluate the nine reads from left to right, which parentheses would
    // not promise. Negative figures become 0.
    ZqApplyLinuxCurrentAttributes({next(), next(), next(), next(), next(), next(), next(), next(), next()});
}

static void QueueResistances(Message message) {
    ZqApplyLinuxSyncResist(PacketReader(message).skip(1).record<ZqLinuxResistRecord>());
}

// --- Scripts and guilds ------------------------------------------------------------------------------------------------

static bool TakeTitle(Message message, Records&) {
    constexpr size_t kHead = 16;
    PacketReader in(message);
    const uint8_t kind = in.at(3).u8(), form = in.u8();
    const int32_t title = in.at(8).i32();
    // The stated length is cut to what lies behind the head: a message of 30 bytes yields at most
    // 14 bytes of title, even if it claims 40.
    const size_t length = std::min<size_t>(in.u32(), message.size() - kHead);
    return ZqLinuxNpcIdentity::ReceiveTitle(kind, form, title, in.bytes(length));
}

// A script asks for a text or a number: the client knows that as a script action.
static bool BuildScriptDialogRecord(Message message, Records& out) {
    // The shortest size counts both names: 5 bytes of head, 32 of name, two numbers of 4 and 32 of
    // second name make 77.
    constexpr size_t kShortest = 77, kName = 32, kRecord = 3280, kTextAt = 1224;
    constexpr uint8_t kAsk = 2, kOneNameForm = 10, kTwoNamesForm = 11;
    PacketReader in(message);
    if (message.size() < kShortest || in.at(3).u8() != kAsk) return false;
    const bool oneName = in.u8() != 0;
    std::string text(in.text(kName));
    const int32_t least = in.i32(), most = in.i32();
    // The second name lies behind the two numbers, so it can only be read now. The client gets
    // both in one text, as "first|second".
    if (!oneName) text.append("|").append(in.text(kName));

    RecordWriter record(out, ServerMessageId::SyncScriptAction, kRecord);
    // The upper bound is sent twice. Offset 6 has one byte, so 1000 becomes 255 there, while
    // offset 16 keeps the full number.
    record.length().put(4, oneName ? kOneNameForm : kTwoNamesForm).put<uint8_t>(6, std::clamp(most, 0, 255));
    record.put<uint8_t>(7, 1).put<int32_t>(8, 1).put(12, least).put(16, most);
    record.put<uint32_t>(20, text.size()).text(kTextAt, text);
    return true;
}

static bool PassTongExtensionPacket(Message message, Records& out) {
    static constexpr uint16_t kAnyLength[] = {3, 6, 7, 4097, 4105, 32769, 32771, 32780, 32781, 32782, 32783};
    constexpr uint16_t kShortCode = 17687, kShortLength = 12;
    PacketReader in(message);
    const uint16_t length = in.skip(1).u16(), code = in.u16();
    // The length leaves out the id byte: a length of 12 belongs to a message of 13 bytes. The
    // unsigned 1 keeps the sum from being cut to 16 bits.
    if (!in.ok() || length + 1u != message.size()) return false;
    // The listed codes pass with whatever length they have, kShortCode only with its own.
    if (!std::ranges::count(kAnyLength, code) && (code != kShortCode || length != kShortLength)) return false;
    // Only the id changes; everything behind it is copied as it came.
    RecordWriter(out, ServerMessageId::ExtendTong, message.size()).copy(1, message.subspan(1));
    return true;
}

static bool TakeTongExtensionOrRank(Message message, Records& out) {
    // The guild reading comes first and writes nothing when it refuses, so the rank reading starts
    // with an untouched `out`.
    return PassTongExtensionPacket(message, out) || ZqExtensionFeatures::ReceiveNpcRank(message);
}

// --- Who takes which message -------------------------------------------------------------------------------------------

namespace {

struct Heard {
    GameServerMessageId id;
    void (*hear)(Message);
};
struct Rewritten {
    GameServerMessageId id;
    bool (*rewrite)(Message, Records&);  ///< false: refused
};

}  // namespace

using enum GameServerMessageId;

// Searched before kRewritten: an id entered here never reaches a row there.
static constexpr Heard kHeard[] = {
    {ItemMoveAck, AcknowledgeItemMove},
    {TaskValue, QueueTaskValues},
    {TaskValues, QueueTaskValues},
    {ItemStackCount, ApplyItemStackCount},
    {NpcFeature, [](Message message) { ZqExtensionFeatures::ReceiveNpcFeature(message); }},
    {BattleRank, ReceiveBattleRankPacket},
    {TaskMessage, [](Message message) { ZqExtensionFeatures::ReceiveTaskMessage(message.subspan(1)); }},
    {CurrentAttributes, QueueCurrentAttributes},
    {FilePiece, AccumulateServerFileBundle},
    {FileBundle, ReceiveServerFileBundle},
    {SyncResist, QueueResistances},
    {Purse, SetPurse},
    {ScriptCommand, ApplyDynamicShopItems},
    {NpcCamp, [](Message message) { ZqLinuxNpcIdentity::ReceiveCamp(message); }},
};

// These may become records for the client.
static constexpr Rewritten kRewritten[] = {
    {SyncScriptAction, TakeTitle},
    {ShowMsg, [](Message message, Records& out) { return TranslateShowMessage(message, out), true; }},
    {Extension, [](Message message, Records& out) { return RouteFeaturePacket(message, out), true; }},
    {ScriptDialog, BuildScriptDialogRecord},
    {TongExtensionOrRank, TakeTongExtensionOrRank},
    {TongExtension, PassTongExtensionPacket},
    {TongExtension2, PassTongExtensionPacket},
};

// --- The port ----------------------------------------------------------------------------------------------------------

namespace {

struct CoreBridge : BridgePort {
    void SessionReset() override {
        // Renews only what was registered for EndOf::Server; state that lasts for the character or
        // the run is left alone by this call.
        StartStateAfresh(EndOf::Server);
        ZqAutoServerFeedback::SetContext(0, 0);  // whose state has a lock
        g_pMarket->Reset();
        ResetClientItemMoveState();
        ResetClientShopBuyState();
        g_pGameWorld->ServerLeft();
    }
    void Polled() override { g_pMarket->Tick(); }
    void ShutDown() override { ClearClientFoundrySession(); }

    void PickupSent(uint32_t objectId, uint8_t place, uint8_t x, uint8_t y) override {
        g_pAssistant->ZqAutoObservePickupRequest(objectId, place, x, y);
    }
    void CastSeen(uint32_t npcId, uint32_t skill, bool withoutLevel) override {
        ZqAutoServerFeedback::Cast(npcId, skill, withoutLevel, 0);
    }
    void RememberNpcTongDisplay(uint32_t npcId, uint32_t tongId, std::string_view title) override {
        ::RememberNpcTongDisplay(npcId, tongId, title);
    }
    void RideSwitched(bool rides) override;
    bool TakeMessage(Message message, Records& out) override;

    int32_t ItemDurability(uint32_t itemId) const override {
        const int item = ItemSet.SearchID(itemId);
        // SearchID gives 0 for an unknown id, so such an item reports the same 0 as one that is
        // worn out.
        return item ? Item[item].m_Durability : 0;
    }
    bool Rides() const override { return OwnNpc() && OwnNpc()->m_bRideHorse; }
    // Points to the live record, not to a copy, so later changes of the shop show through it.
    const BuySellInfo* OpenShop() const override { return &ClientPlayer().m_BuyInfo; }
    std::string RoleName() const override { return std::string(OwnName()); }
};

void CoreBridge::RideSwitched(bool rides) {
    KNpc* const own = OwnNpc();
    if (!own) return;
    // Compares with the old state and so must come before the assignment below. Mounting lifts the
    // mask from the horse's slot, dismounting sets it; a repeated message leaves it alone.
    if (own->m_bRideHorse != rides) ClientPlayer().m_ItemList.SetItemMask(own->m_nPoolIndex, EquipPart::Horse, !rides);
    own->m_bRideHorse = rides;
    ClientPlayer().UpdataCurData();
    // Held against the limits as they stand after UpdataCurData: with a maximum of 1000, a life of
    // 1100 drops to 1000 and one of 900 stays.
    own->m_nCurLife = std::min(own->m_nCurLife, own->m_nCurLifeMax);
    own->m_nCurMana = std::min(own->m_nCurMana, own->m_nCurManaMax);
    own->m_nCurStamina = std::min(own->m_nCurStamina, own->m_nCurStaminaMax);
    CoreDataChanged(CoreDataChangedId::PlayerDataRefresh{});
    ShowRiding(*own);
    own->MarkSynced();
}

bool CoreBridge::TakeMessage(Message message, Records& out) {
    // Needs at least one byte; the translation's measuring ensures it.
    const GameServerMessageId id{message[0]};
    if (const auto row = std::ranges::find(kHeard, id, &Heard::id); row != std::end(kHeard)) {
        row->hear(message);
        return true;
    }
    const auto row = std::ranges::find(kRewritten, id, &Rewritten::id);
    // False both for an id in neither table and for a message that its function refused.
    return row != std::end(kRewritten) && row->rewrite(message, out);
}

}  // namespace

void ConnectCoreBridge() {
    // Static, so the pointer stays valid after the return, and a second call sets the same object
    // again.
    static CoreBridge bridge;
    g_pBridge = &bridge;
}
