#pragma once

#include "core/player/KPlayerPK.h"
#include "core/player/PlayerAttribute.h"
#include "core/records/DialogRecords.h"
#include "core/records/ObjRecords.h"
#include "core/send/Foundry.h"
#include "core/send/StallPrices.h"

#include <cstdint>
#include <string>

/// What windows may ask for with `KCoreShell::OperationRequest`. The core checks what it can and tells the player why it
/// refuses; the outcome comes later, from the server. A request answers true, refused or not, unless it says otherwise.
namespace OperationKind {

// --- The own character ---

enum class Motion {
    ToggleRun = 1,
    ToggleSit = 2,
    ToggleRide = 4,
    // These only tell the player when something is not open to them.
    CheckExpansion1 = 8,
    CheckExpansion2 = 9,
    CheckExpansion3 = 10,
    CheckPartnerBag = 11,
    CheckItemMall = 13,  ///< false where one may fight
};
struct MotionState {
    static constexpr int kNumber = 6;
    Motion motion;
};
bool Perform(MotionState);

/// 0: the partner bag is not open.
struct PartnerBagGrid {
    static constexpr int kNumber = 6;
};
int Perform(PartnerBagGrid);

struct Revive {
    static constexpr int kNumber = 7;
};
bool Perform(Revive);

struct AddSkillPoint {
    static constexpr int kNumber = 14;
    int skill;
};
bool Perform(AddSkillPoint);

struct AddAttributePoint {
    static constexpr int kNumber = 15;
    PlayerAttribute attribute;
    int points;  ///< 1..250
};
bool Perform(AddAttributePoint);

/// Walks there when it lies on the present map.
struct GotoMapPosition {
    static constexpr int kNumber = 65;
    int mapId;
    int x, y;  ///< cells
};
bool Perform(GotoMapPosition);

/// The character stays in the world, in the server's care.
struct GoOffline {
    static constexpr int kNumber = 66;
};
bool Perform(GoOffline);

// The core has nothing to do for these two.
struct AreaTravel {
    static constexpr int kNumber = 96;
};
inline bool Perform(AreaTravel) { return true; }

struct ProgressBarFinished {
    static constexpr int kNumber = 110;
};
inline bool Perform(ProgressBarFinished) { return true; }

// --- Other players ---

struct FriendAdd {
    static constexpr int kNumber = 40;
    std::string name;
};
bool Perform(const FriendAdd&);

struct FriendReply {
    static constexpr int kNumber = 35;
    std::string name;
    bool accept;
};
bool Perform(const FriendReply&);

struct FriendDelete {
    static constexpr int kNumber = 36;
    std::string name;  ///< as the server told it
};
bool Perform(const FriendDelete&);

struct BlacklistAdd {
    static constexpr int kNumber = 122;
    std::string name, list;
};
bool Perform(const BlacklistAdd&);

struct SetPkMode {
    static constexpr int kNumber = 43;
    PKState mode;
};
bool Perform(SetPkMode);

struct DeclareEnmity {
    static constexpr int kNumber = 44;
    int npcIndex;
};
bool Perform(DeclareEnmity);

struct ViewEquipment {
    static constexpr int kNumber = 49;
    int npcIndex;
};
bool Perform(ViewEquipment);

struct QueryLadder {
    static constexpr int kNumber = 52;
    uint32_t ladder;
};
bool Perform(QueryLadder);

// --- Trade ---

/// Offers to trade, with this text over the head, or takes the offer back. A trade that still runs it cancels.
struct TradeToggleOpen {
    static constexpr int kNumber = 18;
    std::string text;
};
bool Perform(const TradeToggleOpen&);

struct ReplyTradeInvite {
    static constexpr int kNumber = 16;
    uint32_t askerId;
    bool accept;
};
bool Perform(ReplyTradeInvite);

struct TradeSetMoney {
    static constexpr int kNumber = 17;
    int amount;
};
bool Perform(TradeSetMoney);

struct TradeLock {
    static constexpr int kNumber = 19;
    bool lock;
};
bool Perform(TradeLock);

/// Once both sides are locked: agrees, or withdraws the agreement.
struct TradeConfirm {
    static constexpr int kNumber = 20;
};
bool Perform(TradeConfirm);

struct TradeCancel {
    static constexpr int kNumber = 21;
};
bool Perform(TradeCancel);

// --- Items and money ---

/// Moves as much of the amount as there is.
struct ExchangeMoney {
    static constexpr int kNumber = 5;
    bool toStorage;
    int amount;
};
bool Perform(ExchangeMoney);

struct UseItem {
    static constexpr int kNumber = 10;
    KUiObjAtRegion item;
    ItemContainerKind container;
};
bool Perform(const UseItem&);

/// False unless the split has started.
struct SplitItemStack {
    static constexpr int kNumber = 53;
    int item;
    int amount;
};
bool Perform(SplitItemStack);

/// Moves it to the first free place of a room.
struct AutoMoveItem {
    static constexpr int kNumber = 104;
    KUiObjAtContRegion item;
    ItemRoom room;
};
bool Perform(const AutoMoveItem&);

/// Shows it in the give box (room_give) or in the foundry (room_tonequip), while it keeps its place in the bag, locked.
struct LockItem {
    static constexpr int kNumber = 121;
    KUiObjAtContRegion item;
    ItemRoom room;
};
bool Perform(const LockItem&);

// --- Shops ---

/// False when the bag has no room.
struct ShopBuy {
    static constexpr int kNumber = 22;
    int goods;  ///< the id of a row of the open shop
    int count = 1;
};
bool Perform(ShopBuy);

/// False for what may not be sold.
struct ShopSell {
    static constexpr int kNumber = 24;
    int item;
};
bool Perform(ShopSell);

/// False unless the request is sent.
struct RepairItem {
    static constexpr int kNumber = 25;
    int item;
};
bool Perform(RepairItem);

struct OpenMarketPage {
    static constexpr int kNumber = 118;
    int category;
    int shop;
};
bool Perform(OpenMarketPage);

// --- Stalls ---

/// False for no item, and when the marketplace refuses.
struct StallSetPrice {
    static constexpr int kNumber = 60;
    int item;
    int price;  ///< 0: not for sale
    StallPriceCurrency currency = StallPriceCurrency::Money;
};
bool Perform(StallSetPrice);

/// Opens or closes the own stall. False when refused, and for closing.
struct StallStart {
    static constexpr int kNumber = 61;
    bool open;
    std::string name;
};
bool Perform(const StallStart&);

struct ClosePlayerStall {
    static constexpr int kNumber = 63;
    bool secondList = false;  ///< only the stall's second list, which is always empty: nothing happens
};
bool Perform(ClosePlayerStall);

/// From the stall that is being viewed. False without room or money, and when the marketplace refuses.
struct StallBuy {
    static constexpr int kNumber = 64;
    KUiObjAtRegion goods;
};
bool Perform(const StallBuy&);

// --- Foundry and forge ---

/// The foundry's operations. False when the request is not sent.
struct CompoundMode1to3 {
    static constexpr int kNumber = 55;
    FoundrySlots items;
    int mode;
};
bool Perform(const CompoundMode1to3&);

template <int kMode>
struct CompoundMode {
    static constexpr int kNumber = 52 + kMode;
    FoundrySlots items;
};
using CompoundMode4 = CompoundMode<4>;
using CompoundMode5 = CompoundMode<5>;
using CompoundMode6 = CompoundMode<6>;
using CompoundMode7 = CompoundMode<7>;
template <int kMode>
bool Perform(const CompoundMode<kMode>& request) {
    return SendClientCmdComp(request.items, kMode, 0);
}

/// Whether the player has room, money and fragments to forge this. Nothing is sent.
struct ForgeItem {
    static constexpr int kNumber = 111;
    int kind;  ///< counted from 0
    int level;
};
bool Perform(ForgeItem);

/// Whether it can be dismantled. Nothing is sent.
struct DismantleItem {
    static constexpr int kNumber = 111;
    int item;
};
bool Perform(DismantleItem);

// --- Answers to scripts ---

struct TalkDialogAdvance {
    static constexpr int kNumber = 8;
};
bool Perform(TalkDialogAdvance);

struct SelectMenuOption {
    static constexpr int kNumber = 9;
    int answer;  ///< counted from 0
};
bool Perform(SelectMenuOption);

struct AnswerNumberInput {
    static constexpr int kNumber = 76;
    int64_t number;
    int answer = 0;
};
bool Perform(AnswerNumberInput);

struct AnswerStringInput {
    static constexpr int kNumber = 77;
    std::string text;
    int answer = 0;
};
bool Perform(const AnswerStringInput&);

struct AskNumberReply {
    static constexpr int kNumber = 78;
    int number;
};
bool Perform(AskNumberReply);

struct AskStringReply {
    static constexpr int kNumber = 79;
    std::string text;
};
bool Perform(const AskStringReply&);

/// Cancels the give dialog.
struct GiveMode0 {
    static constexpr int kNumber = 69;
};
bool Perform(GiveMode0);

/// Hands the items in. The server hears the same in all three modes.
struct GiveMode1 {
    static constexpr int kNumber = 67;
    PLAYER_GIVEUI give;
};
bool Perform(const GiveMode1&);

struct GiveMode2 {
    static constexpr int kNumber = 68;
    PLAYER_GIVEUI give;
};
bool Perform(const GiveMode2&);

struct GiveMode3 {
    static constexpr int kNumber = 86;
    PLAYER_GIVEUI give;
};
bool Perform(const GiveMode3&);

// --- Automatic play ---

/// Those without a name are only stored.
enum class AutoOption {
    Word3 = 3,
    Word4 = 4,
    Word5 = 5,
    Word6 = 6,
    Pair7 = 7,  ///< also ends the recording of a route
    MovementMode = 9,
    Party = 10,
    AcceptApplicants = 11,
    AcceptInvitations = 12,
    Byte14 = 14,
    Word17 = 17,
    Word20 = 20,
    Switch = 28,
    Word31 = 31,
};
struct SetAutoOption {
    static constexpr int kNumber = 81;
    AutoOption option;
    int value;
    int level = 0;  ///< 0..6, with Word4 and Word5
};
bool Perform(SetAutoOption);

/// Switched on, it at once uses the listed buff items whose effect has run out.
struct AutoBuffItems {
    static constexpr int kNumber = 81;
    bool on;
};
bool Perform(AutoBuffItems);

struct ResetAiState {
    static constexpr int kNumber = 84;
};
bool Perform(ResetAiState);

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

/// How many expansions of the storage box are open.
struct OpenExpansionCount {
    static constexpr int kNumber = 6;
};
int Perform(OpenExpansionCount);

struct ClearGauge {
    static constexpr int kNumber = 65;
};
bool Perform(ClearGauge);

/// Walks up to it first.
struct OpenPlayerStall {
    static constexpr int kNumber = 62;
    int npcIndex;
};
bool Perform(OpenPlayerStall);

enum class Potion { Life = 0, Mana = 1 };
/// Drinks the first that the bag or the quick-use bar holds.
struct AutoUseConsumable {
    static constexpr int kNumber = 81;
    Potion potion;
};
bool Perform(AutoUseConsumable);

/// With `use`, where one may fight: uses a town portal and notes the trip. Else, and without one, ends the trip.
struct AutoTownReturn {
    static constexpr int kNumber = 81;
    int trip;
    bool use;
};
bool Perform(AutoTownReturn);

/// Saves the character's route and notes whether one is being recorded.
struct AutoRecordRoute {
    static constexpr int kNumber = 81;
    bool record;
};
bool Perform(AutoRecordRoute);

/// One of the skills that the character keeps casting on itself.
struct SetAutoSkill {
    static constexpr int kNumber = 81;
    int slot;  ///< 1..4
    bool on;
};
bool Perform(SetAutoSkill);

/// Where one may fight: takes the saved skill for the left button. False when none is saved or it is there already.
struct AutoRestoreLeftSkill {
    static constexpr int kNumber = 81;
};
bool Perform(AutoRestoreLeftSkill);

/// With `follow`, in a party that follows its captain: takes the captain's target, and sits when the captain does.
struct AutoFollowCaptain {
    static constexpr int kNumber = 81;
    int value;  ///< only stored
    bool follow;
};
bool Perform(AutoFollowCaptain);

}  // namespace OperationKind
