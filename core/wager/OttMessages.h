#pragma once

#include "net/bridge/Check146.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

// What the server says of the wager game: rock, paper and scissors between two players, for items and money.

namespace ZqOtt {

enum class OttPhase : uint32_t { Idle, Inviting, Invited, Playing, Finished, Cancelled };
enum class OttResult : uint32_t { None, Win, Lose, Draw, Void };
enum class OttStatus : uint32_t {
    Ok,
    InvalidRequest,
    Disabled,
    Busy,
    CannotInvite,
    Synchronising,
    Locked,
    InvalidItem,
    InvalidAmount,
    NoRoom,
    Expired,
    TradeFailed,
};

inline constexpr int kColumns = 8, kRows = 4;  ///< of each side of the table
inline constexpr uint32_t kSigns = 3;          ///< a hand is 1 to 3; 0: none yet

struct State {
    struct Side {
        uint32_t id = 0;
        int32_t stake = 0;    ///< money
        uint32_t choice = 0;  ///< the partner's is told only with the result
        bool locked = false;
        uint32_t itemCount = 0;  ///< so many `OfferItem`s follow
    };

    uint32_t ack = 0;  ///< the last request that the server has handled
    uint32_t session = 0, revision = 0;
    OttPhase phase = OttPhase::Idle;
    OttStatus status = OttStatus::Ok;
    Side own, partner;
    int32_t balance = 0;  ///< own money that is not staked
    OttResult result = OttResult::None;
    std::string partnerName;  ///< TCVN3
    bool takesMoney = false;  ///< the server accepts exact stakes of money

    bool IsRunning() const { return phase >= OttPhase::Inviting && phase <= OttPhase::Playing; }
    bool IsOver() const { return phase >= OttPhase::Finished; }
};

/// An item on the table.
struct OfferItem {
    struct Attribute {
        int32_t type = -1;  ///< -1: none
        int32_t value1 = 0, value2 = 0, value3 = 0;
        bool operator==(const Attribute&) const = default;
    };

#pragma pack(push, 1)
    /// From which the client builds the item again; as it lies in the message.
    struct Record {
        uint32_t id = 0;
        uint8_t itemClass = 0;  ///< the genre in the low four bits, above it the kind of generation
        uint16_t detail = 0, particular = 0;
        uint8_t series = 0, level = 0, luck = 0;
        int32_t magicLevels[6]{};
        uint16_t version = 0;
        uint32_t seed = 0;
        uint8_t enhanceLevel = 0, unused = 0;
        uint32_t expiry = 0;
        uint8_t unread[24]{};
        uint32_t width = 0, height = 0;  ///< cells
        uint32_t unreadWord = 0;
        uint32_t durability = 0, maxDurability = 0;  ///< of a stack its count and the largest

        bool operator==(const Record&) const = default;
    };
#pragma pack(pop)
    static_assert(sizeof(Record) == 92);

    uint32_t session = 0, revision = 0;
    bool isPartners = false;
    uint32_t id = 0;
    int x = 0, y = 0, width = 0, height = 0;
    Record record;
    std::string name;                      ///< TCVN3
    std::array<Attribute, 15> attributes;  ///< seven base, six magic and two dark ones

    bool operator==(const OfferItem&) const = default;
};

// Nothing for a message that breaks any rule of its layout.
std::optional<State> DecodeState(std::span<const uint8_t> message);
std::optional<OfferItem> DecodeItem(std::span<const uint8_t> message);

using RequestBytes = std::array<uint8_t, 204>;
std::optional<RequestBytes> Encode(const Request&);  ///< nothing unless its fields fit its action

}  // namespace ZqOtt
