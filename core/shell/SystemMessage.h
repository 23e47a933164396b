#pragma once

#include "base/text/EncodedText.h"
#include "core/ports/MessageBoxMode.h"
#include "core/records/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The two ways in which the core speaks to the player. Neither does anything while nobody listens.

enum class SystemMessageType : uint8_t { Normal = 0, Notice = 1, Player = 2, Team = 3, Friend = 4, Tong = 6 };

/// What the game scene is to do with a message, beyond showing it.
enum class SystemMessageSubKind : uint8_t {
    None = 0,
    Line = 1,
    Script = 2,
    Death = 3,     ///< asks whether to revive
    OwnDeath = 4,  ///< the own character lies dead
    TeamInvitation = 7,
    TeamApplication = 8,
    TeamLine = 9,
    FriendLine = 10,
    FriendRequest = 11,
    TradeRequest = 12,
    TongApplication = 17,  ///< the player's `id` is the one to answer to
};

struct KSystemMessage {
    EncodedText text;
    SystemMessageType type = SystemMessageType::Normal;
    SystemMessageSubKind subKind = SystemMessageSubKind::None;
};

namespace CoreDataChangedId {
struct SystemMessage {
    static constexpr int kNumber = 32;
    KSystemMessage message;
    std::optional<KUiPlayerItem> player;  ///< who asks, when the message wants an answer
    bool floats = false;                  ///< rises over the own character, as gained experience does
};
}  // namespace CoreDataChangedId

/// The markup is cut to 259 bytes and encoded.
KSystemMessage MakeSystemMessage(std::string_view markup, SystemMessageType type = SystemMessageType::Normal,
                                 SystemMessageSubKind subKind = SystemMessageSubKind::None);

/// Makes the message and raises it.
void ShowSystemMessage(std::string_view markup, SystemMessageType type = SystemMessageType::Normal,
                       SystemMessageSubKind subKind = SystemMessageSubKind::None,
                       std::optional<KUiPlayerItem> player = {});

/// A box over the game scene, beside one that is open unless it is to `replace` that. The values are those of the mode.
void ccMessageBox_new(std::string_view text, std::string_view title = {}, bool replace = false,
                      MessageBoxMode mode = MessageBoxMode::Modal, int value1 = 0, int value2 = 0);
