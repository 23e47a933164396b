#pragma once

#include "core/records/ObjRecords.h"
#include "core/records/PlayerRecords.h"

#include <optional>
#include <vector>

namespace CoreDataChangedId {

/// Figures, camp, faction or guild of the player.
struct PlayerDataRefresh {
    static constexpr int kNumber = 2;
};

/// Life, mana, stamina, speeds or resistances were set by the server.
struct PlayerAttributeRefresh {
    static constexpr int kNumber = 3;
};

/// For the party window. Nothing: the player is in no party.
struct TeamChanged {
    static constexpr int kNumber = 12;
    std::optional<KUiPlayerTeam> team;
};

/// The same for the list of members beside the picture.
struct TeamInfo {
    static constexpr int kNumber = 13;
    std::optional<KUiPlayerTeam> team;
};

struct TradeOpen {
    static constexpr int kNumber = 15;
    KUiPlayerItem partner;
};

/// An item has entered or left the partner's offer; or the partner's money, as an object of that kind.
struct TradeTargetItem {
    static constexpr int kNumber = 16;
    KUiObjAtContRegion object;
    bool added = false;
};

/// The player's menu state, a lock or a confirmation.
struct TradeOperation {
    static constexpr int kNumber = 17;
};

struct TradeEnd {
    static constexpr int kNumber = 18;
};

// Nothing calls these yet.

struct ImmediateSkill {
    static constexpr int kNumber = 4;
    KUiObjRef skill;
    int position = -1;  ///< of no button
};

/// The captains nearby whose parties take applications.
struct OpenCaptains {
    static constexpr int kNumber = 14;
    std::vector<KUiPlayerItem> captains;
};

/// What the mouse pointer should look like over what lies under it.
struct PointerShape {
    static constexpr int kNumber = 34;
    enum Shape { kNormal = 0, kFight = 1, kTalk = 2, kPickUp = 3, kUse = 8 } shape = kNormal;
};

}  // namespace CoreDataChangedId
