#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// All that the player can set for the assistant. Distances are map pixels. Texts are kept as they were typed or read, UTF-8
// or TCVN3. The keys and ranges stand in SettingsKeys.cpp.

/// The longest texts in bytes, and the longest lists.
namespace AutoLimits {
inline constexpr size_t kPlayerName = 31, kName = 63, kGoodsName = 255;
inline constexpr size_t kFilters = 20, kRoutePoints = 20, kBlueLootRules = 20, kNames = 16;
inline constexpr int kLeastGraceSeconds = 3, kMostGraceSeconds = 120;
}  // namespace AutoLimits

/// At most so many bytes of a text. UTF-8 is cut at a whole letter: with half of one it would be taken for TCVN3.
std::string_view CutSettingText(std::string_view text, size_t longest);

int MoneyOfTenThousands(int count);  ///< as the settings count it; never below 0, and it stops at the largest int

/// Medicine, and when to go to town.
struct PCAutoRecoverySettings {
    static constexpr int kHealingSkill = 93;

    bool LifeAuto = false, ManaAuto = false;
    int LifeAmount = 3000, ManaAmount = 3000;  ///< drinks down from this; less than 1, or a full pool: by percent
    int LifePercent = 80, ManaPercent = 80;
    int LifeDelayMs = 3000, ManaDelayMs = 3000;  ///< after a medicine; less than 1 stands for 3000

    bool PortalLifeLess = false, PortalManaLess = false;
    int PortalLifeValue = 0, PortalManaValue = 0;
    bool PortalNoLifeMedicine = false, PortalNoManaMedicine = false;
    bool PortalHighMoney = false;
    int PortalMoneyValue = 0;
    bool PortalDamagedEquipment = false;
    uint32_t PortalDurabilityPercent = 10;
    bool PortalInventoryCondition = false;  ///< with a full bag
    int PortalRoomSelection = 0;

    bool AntiPoison = false;
    bool EnchaseExp = false;  ///< uses items that raise experience
    bool RepairEquipment = false;
    bool EatBloodWhenFull = false;  ///< drinks to make room in the bag
    bool EmeiBuffer = false;        ///< a healer heals itself below the percentage
    int EmeiLifePercent = 0;

    // Only stored and shown.
    bool OpenMedicine = false, KeepMoneyMirror = false, ReportPk = false, ChatEnabled = false;
    int ChatChannel = 0;  ///< below 2 nearby, 2 world, 3 city

    bool operator==(const PCAutoRecoverySettings&) const = default;
};

/// An attribute for which an item is kept.
struct PCAutoMagicFilter {
    int Index = 0;
    std::string Name;  ///< never empty
    int Value = 0;     ///< the least

    bool operator==(const PCAutoMagicFilter&) const = default;
};

struct PCAutoPickSettings {
    enum Type { kEverything, kItemsAndMoney, kEquipment, kJewelry };

    bool PickAll = false;
    int PickAllType = kItemsAndMoney;
    bool PickFilter = false, PickBlueOnly = false, PickJewelry = true;
    bool RunToPick = false;
    std::vector<PCAutoMagicFilter> FilterMagic;
    bool PickPrice = false, PickLevel = false;
    int PriceValue = 10000, LevelValue = 1;  ///< the least

    bool HeedsBlueLootRules() const { return PickAllType >= kItemsAndMoney && PickAllType <= kJewelry; }
    bool operator==(const PCAutoPickSettings&) const = default;
};

struct PCAutoFightSettings {
    int DefenseMode = 0, BossMode = 0;
    int FightMode = 0;  ///< above 0: it fights
    int SupportSkill0 = 0, SupportSkill1 = 0, SupportSkill2 = 0;
    int AuraSkill0 = 0, AuraSkill1 = 0;
    int ManaSmallSkill0 = 0, ManaSmallSkill1 = 0;
    int RightHandSkill0 = 0, RightHandSkill1 = 0;  ///< to attack with
    int FightRadius = 1024;
    bool FightVicinity = false;  ///< around a fixed point; not together with a route
    int FightVicinityValue = 75;

    int EffectiveRadius() const;  ///< a `FightRadius` below 1 stands for the default
    bool operator==(const PCAutoFightSettings&) const = default;
};

/// Not stored.
struct PCAutoMoveSettings {
    bool MoveFollowEnabled = false;
    int MoveFollowRadius = 100;

    bool operator==(const PCAutoMoveSettings&) const = default;
};

/// Trips to town.
struct PCAutoSupportSettings {
    bool LogisticTrain = false;  ///< it makes them
    bool SellItem = false;       ///< the blue ones
    bool MoveItem = false;       ///< into the storage

    bool BuyHP = false, BuyMP = false, BuyAntidote = false, BuyPortal = false;
    int BuyHPCount = 10, BuyMPCount = 10, BuyAntidoteCount = 10, BuyPortalCount = 10;
    int BuyHPGoodsId = 0, BuyMPGoodsId = 0;
    std::string BuyHPName, BuyMPName;

    bool WithdrawMoney = false, KeepMoney = false;
    int WithdrawMoneyValue = 0, KeepMoneyValue = 0;  ///< in ten thousands

    bool UseTravelTalisman = false, ReturnOldPlace = false, GoDriver = false, GoMap = false;
    int DriverIndex = 0, MapIndex = 0;
    bool DaTauTask = false;

    // Not stored.
    bool BackToTown = false;
    int BackToTownSeconds = 30;
    int SelectedMap = 0;

    bool operator==(const PCAutoSupportSettings&) const = default;
};

/// Not stored.
struct PCAutoOtherSettings {
    bool HideNpc = false, HidePlayer = false, HideAnimation = false;

    bool operator==(const PCAutoOtherSettings&) const = default;
};

struct RUAutoRoutePoint {
    int X = 0, Y = 0;
    int Map = 0;  ///< 0: the route's

    bool operator==(const RUAutoRoutePoint&) const = default;
};

/// Training along a route.
struct RUAutoTrainSettings {
    bool Enable = false;
    bool AttackOnRoute = true, AttackWhileMoving = true;
    bool ReturnWrongMap = false;  ///< takes a portal when it finds itself on another map
    bool CircularRoute = true;    ///< off: it stays at the last point
    bool RideHorseOnMove = true;
    bool WanderAroundRoute = false;
    bool TownPortalNoMoney = false;
    bool AutoRevive = false;
    bool ProcessKiller = false;
    int MapId = 0;
    std::vector<RUAutoRoutePoint> Route;

    bool HasValidRoute() const;  ///< there are points, and all lie on one map
    bool operator==(const RUAutoTrainSettings&) const = default;
};

struct RUAutoCombatSettings {
    enum Priority { kLowestLife, kNearest, kFarthest };

    int TargetPriority = kLowestLife;
    bool AvoidBoss = false, AvoidPlayers = false, SkipCounterSeries = false;
    int NoDamageGraceSeconds = 6;                        ///< until a target that takes no damage is dropped
    bool StopWhenDead = true, LieStillWhenDead = false;  ///< one at most of these and `AutoRevive`
    bool DismountBeforeFight = false, KiteWhileFighting = false;
    bool ApproachEnabled = true, SweepEnabled = true;
    int ApproachRadius = 512, SweepRadius = 550;
    bool ChangePkMode = false;
    int PkMode = 1;
    bool TownPortalOnPk = false;
    int PkTownPortalMode = 0;

    bool operator==(const RUAutoCombatSettings&) const = default;
};

struct RUAutoBlueLootRule {
    enum Order { kLess = -1, kEqual, kGreater };

    int AttributeId = 0;
    int Comparison = kEqual;  ///< how the item's value must stand to this one
    int Value = 0;

    bool IsWellFormed() const { return AttributeId >= 1 && Comparison >= kLess && Comparison <= kGreater; }
    bool IsMetBy(int attributeId, int value) const {
        return attributeId == AttributeId && (value > Value) - (value < Value) == Comparison;
    }
    bool operator==(const RUAutoBlueLootRule&) const = default;
};

struct RUAutoLootSettings {
    bool BlueLootEnabled = false;
    std::vector<RUAutoBlueLootRule> BlueLootRules;

    bool LimitPickRange = true;
    int PickRange = 512;
    bool PickTrash = false;   ///< all the rest too
    bool PickInTown = false;  ///< also where nobody fights
    bool SortInventory = false, SortStorage = false;
    bool PickQuestByName = false, SkipByName = false;
    std::vector<std::string> Names, SkipNames;  ///< parts of names

    bool AdvancedFilter = false;  ///< the following apply
    bool SkipPurple = true, KeepPurple = false;
    bool KeepByLevel = false, KeepBySeries = false;
    int KeepLevelMin = 0, KeepLevelMax = 9, KeepSeriesMin = 0, KeepSeriesMax = 0;
    bool KeepByMagic = false;  ///< by `PCAutoPickSettings::FilterMagic`

    int EffectivePickRange() const;  ///< 2048 without the limit; a `PickRange` below 1 stands for the default
    bool operator==(const RUAutoLootSettings&) const = default;
};

/// Following, buffs and parties.
struct RUAutoSupportSettings {
    bool FollowPlayer = false;
    std::string FollowName;
    int FollowRadius = 100;

    bool AutoBuff = false, SelfCastBuff = false, EmeiBuff = false;  ///< with any of them it casts the buffs in turn
    std::array<int, 8> BuffSkills{};
    int BuffCooldown = 8000;  ///< milliseconds between two rounds

    bool AutoParty = false;
    bool CreateParty = false, InviteNearby = false, AcceptPartyInvite = false, RejectPartyInvite = false;
    bool AcceptPartyByName = false;
    std::vector<std::string> PartyNames;

    bool operator==(const RUAutoSupportSettings&) const = default;
};

/// Clicking a person and working through the answers.
struct RUAutoNpcSettings {
    bool Enable = false;
    std::string NpcName;  ///< a part of it
    int ClickRepeat = 3, ClickSpeedMs = 300;
    bool ClickMenu = false;
    std::array<int, 8> Menus{};  ///< the answer to choose at each level
    int MenuCount = 0;
    bool UseNpcItem = false, SubmitNpcItem = false, BuyNpcItem = false;
    std::string NpcItemName;
    int BuyCount = 0;

    bool operator==(const RUAutoNpcSettings&) const = default;
};

struct RUAutoSettings {
    RUAutoTrainSettings Train;
    RUAutoCombatSettings Combat;
    RUAutoLootSettings Loot;
    RUAutoSupportSettings Support;
    RUAutoNpcSettings Npc;

    bool operator==(const RUAutoSettings&) const = default;
};

/// The seven records, which always travel together.
struct AutoSettings {
    PCAutoRecoverySettings Recovery;
    PCAutoPickSettings Pick;
    PCAutoFightSettings Fight;
    PCAutoMoveSettings Move;
    PCAutoSupportSettings Support;
    PCAutoOtherSettings Other;
    RUAutoSettings RU;

    bool operator==(const AutoSettings&) const = default;
};
