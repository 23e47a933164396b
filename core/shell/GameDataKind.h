#pragma once

#include "core/item/ItemEnums.h"
#include "core/player/KPlayerPK.h"
#include "core/records/BattleRecords.h"
#include "core/records/DialogRecords.h"
#include "core/records/ItemListRecords.h"
#include "core/records/PlayerRecords.h"
#include "core/records/RoleRecords.h"
#include "core/records/SkillRecords.h"

#include <cstdint>
#include <optional>
#include <vector>

/// What windows may ask with `KCoreShell::GetGameData`, each with its answer. Nothing is cached, and only those that say so
/// change anything.
namespace GameDataKind {

// --- Characters ---

struct NpcBaseInfo {
    static constexpr int kNumber = 5;
    uint32_t id = 0;  ///< the server's; 0: the own character
};
KUiRoleBaseData Answer(NpcBaseInfo);

/// Not in view, or in no region.
struct NpcGone {
    static constexpr int kNumber = 12;
    uint32_t id = 0;  ///< the server's; 0: the own character
};
bool Answer(NpcGone);

struct AroundPlayersForTeamInvite {
    static constexpr int kNumber = 30;
};
std::vector<KUiPlayerItem> Answer(AroundPlayersForTeamInvite);

// --- The player ---

/// Cheap enough for every frame.
struct PlayerStatus {
    static constexpr int kNumber = 6;
};
KUiRoleStatusData Answer(PlayerStatus);

struct PlayerAttributes {
    static constexpr int kNumber = 8;
};
KUiRoleAttributeData Answer(PlayerAttributes);

enum class Currency { Bag = 0, Coins = 1, Fortune = 2, Repute = 3, ShopPoints = 5 };
struct Money {
    static constexpr int kNumber = 10;
    Currency currency = Currency::Bag;
};
int Answer(Money);

/// The coins, in spite of its name: the stored money comes with StorageBoxItems.
struct StorageMoney {
    static constexpr int kNumber = 11;
};
int Answer(StorageMoney);

enum class TradeFlag { Offering = 0, OwnLock = 1, OwnDecision = 2, PartnerLock = 3 };
struct TradeState {
    static constexpr int kNumber = 21;
    TradeFlag flag;
};
bool Answer(TradeState);

struct OwnTeamInfo {
    static constexpr int kNumber = 32;
};
KUiLeadership Answer(OwnTeamInfo);

struct NormalPkState {
    static constexpr int kNumber = 39;
};
PKState Answer(NormalPkState);

// --- Skills ---

struct RemainingSkillPoints {
    static constexpr int kNumber = 24;
};
int Answer(RemainingSkillPoints);

struct SkillList {
    static constexpr int kNumber = 25;
};
std::vector<KUiSkillData> Answer(SkillList);

struct LeftSkillList {
    static constexpr int kNumber = 27;
};
std::vector<KUiSkillData> Answer(LeftSkillList);

struct RightSkillList {
    static constexpr int kNumber = 28;
};
std::vector<KUiSkillData> Answer(RightSkillList);

// --- Items ---

struct QuickSlotItems {
    static constexpr int kNumber = 9;
};
KUiQuickSlotSet Answer(QuickSlotItems);

/// The bag, in the order of the item list.
struct InventoryItems {
    static constexpr int kNumber = 14;
};
std::vector<KUiObjAtRegion> Answer(InventoryItems);

/// How many items of the bag have a stall price.
struct PricedItemCount {
    static constexpr int kNumber = 14;
};
int Answer(PricedItemCount);

struct StorageBoxItems {
    static constexpr int kNumber = 15;
};
KUiStoredItems Answer(StorageBoxItems);

/// The first expansion of the storage box.
struct StorageBox2Items {
    static constexpr int kNumber = 44;
};
KUiStoredItems Answer(StorageBox2Items);

struct StorageBox3Items {
    static constexpr int kNumber = 45;
};
KUiStoredItems Answer(StorageBox3Items);

struct StorageBox4Items {
    static constexpr int kNumber = 46;
};
KUiStoredItems Answer(StorageBox4Items);

/// The partner bag.
struct ExtraBagItems {
    static constexpr int kNumber = 47;
};
KUiStoredItems Answer(ExtraBagItems);

struct EquippedItems {
    static constexpr int kNumber = 16;
};
KUiEquipment Answer(EquippedItems);

struct ViewedPlayerEquipment {
    static constexpr int kNumber = 50;
};
KUiEquipment Answer(ViewedPlayerEquipment);

/// True for equipment that the player may not wear; false for all else.
struct ItemCannotEquip {
    static constexpr int kNumber = 33;
    KUiObjRef object;  ///< an item, or goods of the current shop
};
bool Answer(ItemCannotEquip);

struct ViewedStallItems {
    static constexpr int kNumber = 52;
};
std::vector<KUiStallRow> Answer(ViewedStallItems);

// --- Quests and activities ---

/// Runs the quest log's script for one quest: its texts come as changes.
struct TaskDetails {
    static constexpr int kNumber = 71;
    int taskId;
};
void Answer(TaskDetails);

struct ActivityTimeText {
    static constexpr int kNumber = 75;
};
KUiActivityTimeInfo Answer(ActivityTimeText);

/// Keeps a value with the player.
struct SetActivityValue {
    static constexpr int kNumber = 76;
    ActivityValue which;
    int value;
};
void Answer(SetActivityValue);

struct GameTimeSeconds {
    static constexpr int kNumber = 78;
};
int Answer(GameTimeSeconds);

/// While a battle runs it first brings all rows up to date.
struct BattleLadder {
    static constexpr int kNumber = 91;
};
TMissionLadderSelfInfo Answer(BattleLadder);

struct BattleLadderRow {
    static constexpr int kNumber = 92;
    int row;  ///< 0..9; any other is not in use
};
TMissionLadderInfo Answer(BattleLadderRow);

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

struct AroundPlayers {
    static constexpr int kNumber = 29;
};
std::vector<KUiPlayerItem> Answer(AroundPlayers);

/// 0: not learned.
struct SkillLevel {
    static constexpr int kNumber = 85;
    int skill;
};
int Answer(SkillLevel);

/// ItemCannotEquip for one part.
struct ItemCannotEquipAt {
    static constexpr int kNumber = 33;
    int item;
    EquipPart part;
};
bool Answer(ItemCannotEquipAt);

/// How many of its kind the bag holds.
struct SameItemCount {
    static constexpr int kNumber = 51;
    int item;
};
int Answer(SameItemCount);

struct CopyRecord64 {
    static constexpr int kNumber = 64;
};
inline KUiMeridianLevels Answer(CopyRecord64) { return {}; }

struct MeridianInfo {
    static constexpr int kNumber = 65;
    int meridian;  ///< 1..8
};
std::optional<KUiMeridianData> Answer(MeridianInfo);

/// Its 16 points; none for another meridian.
struct MeridianPointText {
    static constexpr int kNumber = 66;
    int meridian;  ///< 0..7
};
std::vector<KUiMeridianPointText> Answer(MeridianPointText);

/// Runs the quest log's script for the list of quests: its 20 rows, none when the script answers 0.
struct TaskWindowData {
    static constexpr int kNumber = 71;
};
std::vector<KUiTaskWindowRow> Answer(TaskWindowData);

/// Runs the script that empties a room of the item list.
struct RoomReset {
    static constexpr int kNumber = 71;
    int room;
};
void Answer(RoomReset);

}  // namespace GameDataKind
