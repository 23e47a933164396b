#pragma once

#include "base/text/EncodedText.h"

#include <cstdint>
#include <string>

/// Whose words introduce a line.
enum class MessageHead : uint8_t { System, Team, Friend };

/// A line for the player.
struct KSystemMessage {
    EncodedText text;
    MessageHead head = MessageHead::System;
};

/// What somebody else wants a yes or no to.
enum class QuestionKind : uint8_t { TeamInvitation, TeamApplication, Friendship, Trade, TongApplication };

// In the numbering of events all of these are 32.
namespace CoreDataChangedId {

struct SystemMessage {
    static constexpr int kNumber = 32;
    KSystemMessage message;
};

/// Rises over the own character.
struct GainMessage {
    static constexpr int kNumber = 32;
    EncodedText text;
};

struct Question {
    static constexpr int kNumber = 32;
    QuestionKind kind{};
    EncodedText text;
    std::string asker;   ///< as on the wire
    uint32_t value = 0;  ///< the number that the answer must give
};

/// The own character lies dead.
struct OwnDeath {
    static constexpr int kNumber = 32;
};

}  // namespace CoreDataChangedId
