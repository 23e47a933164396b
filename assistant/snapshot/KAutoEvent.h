#pragma once

#include <cstdint>
#include <string>

/// Scripts know these by their numbers. The comments give `stable_id`, then the values; what they leave out is 0.
enum class AutoEventType : uint32_t {
    None = 0,
    SessionStarted = 3,
    PauseChanged = 5,       ///< -; paused
    ConfigChanged = 6,      ///< -; the new revision
    SelfDied = 7,           ///< own
    SelfRevived = 8,        ///< own
    MapChanged = 9,         ///< own; old map, new map, old own id, 1 when only the own id has changed
    TargetChanged = 10,     ///< the previous target; the new one, or 0
    MoveArrived = 11,       ///< own; own x, y
    MoveTimedOut = 13,      ///< own; the destination's x, y
    ActionResult = 14,      ///< the action's target; AutoIntentType, KAutoActionResult, reason code, AutoActionPhase
    InventoryChanged = 15,  ///< -; free cells, carried money, lowest durability in percent, life and mana medicines
    PickupObjectGone = 16,  ///< the object; own x, y
    PickupGained = 17,      ///< the object; own x, y
    ShopOpened = 18,        ///< -; shop id, shop kind
    ShopClosed = 19,        ///< the same
    StorageOpened = 20,
    StorageClosed = 21,
    DialogOpened = 22,   ///< -; dialog kind, option count, selection known
    DialogUpdated = 23,  ///< the same
    DialogClosed = 24,   ///< the same
    TeamInvite = 25,     ///< the inviter, whose name is the text
    TeamChanged = 26,    ///< -; in a team, captain, member count, refuses invitations
    Last = 28,           ///< the numbers without a name have no producer, but the queue takes them
};

/// Something that has happened since the last snapshot.
struct KAutoEvent {
    uint32_t sequence = 0, world_epoch = 0, map_epoch = 0;  ///< stamped by the queue
    uint32_t timestamp_ms = 0;
    AutoEventType type = AutoEventType::None;
    uint32_t stable_id = 0;
    int value1 = 0, value2 = 0, value3 = 0, value4 = 0;
    std::string text;  ///< at most 31 bytes
};
