#pragma once

#include <cstdint>
#include <string>

// What a script asks for, and what it hears back. Scripts know all of these by their numbers.

enum class AutoIntentType : uint32_t {
    None = 0,
    StopSession = 1,
    Revive = 2,
    UseMedicine = 3,
    SetPkMode = 4,
    SetRide = 5,
    MoveTo = 6,
    AttackTarget = 7,
    CastSelfSkill = 8,
    PickUp = 9,
    CreateTeam = 10,
    InviteToTeam = 11,
    ReplyTeamInvite = 12,
    TeamFlag = 13,
    TalkToNpc = 14,
    SelectDialogOption = 15,
    BuyGoods = 16,
    BuyNamedItem = 17,
    SellItem = 18,
    RepairEquipment = 19,
    StoreItem = 20,
    DepositMoney = 21,
    WithdrawMoney = 22,
    UnsafeAction = 23,  ///< always refused
    UseInventoryItem = 24,
    TakeFromStorage = 25,
    CloseShop = 26,
    UseNpcItem = 27,
    ApproachTarget = 28,
    Last = ApproachTarget,
};

/// The reason codes that change what an intent does. Any other is only carried through to its result.
namespace AutoReason {
inline constexpr uint32_t kExperienceItem = 205;
inline constexpr uint32_t kNoMoneyForMedicine = 207;  ///< of StopSession: the player is told so in a box
inline constexpr uint32_t kRouteStep = 302;           ///< this to 305: in a straight line
inline constexpr uint32_t kRouteSearch = 306;         ///< a step of the route whose way is searched
inline constexpr uint32_t kStopRoute = 307;           ///< stops a step of the route, if the character is at the point
inline constexpr uint32_t kStopRouteOrChase = 308;    ///< and any of 501 to 504
inline constexpr uint32_t kInspectLoot = 402;  ///< what is picked up is thrown away unless an attribute rule holds
inline constexpr uint32_t kChase = 501;
inline constexpr uint32_t kChaseStraight = 502;
inline constexpr uint32_t kRetreat = 503;   ///< in a straight line, letting go of the target
inline constexpr uint32_t kLongWalk = 504;  ///< a supervised walk, as from the map
inline constexpr uint32_t kFirstToLoot = 800, kLastToLoot = 899;
}  // namespace AutoReason

struct KAutoIntent {
    AutoIntentType type = AutoIntentType::None;
    uint32_t snapshot_seq = 0, session_epoch = 0, map_epoch = 0;  ///< of the snapshot that it answers
    uint32_t context_epoch = 0;  ///< of the team, shop, storage box or dialog that it speaks of
    uint32_t reason_code = 0;
    uint32_t target_token = 0;
    int skill_id = 0;
    int item_kind = 0;  ///< AutoItemKind, 1 to 4
    int goods_id = 0;   ///< from 1; 0: by name only
    int map_id = 0, x = 0, y = 0;
    int amount = 0;  ///< pieces or money; the range of ApproachTarget
    int option_index = 0;
    int desired_state = 0;  ///< PK mode, riding, or the answer to an invitation
    std::string item_name;  ///< at most 255 bytes
};

enum class KAutoActionResult : uint32_t {
    Succeeded = 0,  ///< done, or begun
    AlreadySatisfied = 1,
    Stale = 2,  ///< it speaks of a snapshot, an epoch or a character that is no more
    NotReady = 3,
    Busy = 4,  ///< something else is under way
    RetryLater = 5,
    InvalidRequest = 6,
    TargetNotFound = 7,
    TargetNotAllowed = 8,
    CharacterDead = 9,
    OutOfRange = 10,
    SkillUnavailable = 11,
    ItemUnavailable = 12,
    InventoryBlocked = 13,
    WrongInterfaceState = 14,
    NotEnoughMoney = 15,
    CommandRefused = 16,
    TimedOut = 17,
    Cancelled = 18,
    DisabledBySettings = 19,
    Superseded = 20,
};

enum class AutoActionPhase : uint32_t { Started = 1, Completed = 2, Failed = 3 };

struct AutoExecuteOutcome {
    KAutoActionResult result = KAutoActionResult::Succeeded;
    bool stopSession = false;
};

/// An action that waits for the game to show its effect does so in a channel, which holds one at a time.
enum class PendingChannel {
    Revive,
    ItemUse,
    CharacterState,
    Movement,
    Skill,
    Approach,
    Pickup,
    Team,
    Shop,
    StorageItems,
    StorageMoney,
    NpcTalk,
    Dialog,
    Count,
};
