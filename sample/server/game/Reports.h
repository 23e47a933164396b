#pragma once

#include "sample/server/Message.h"
#include "sample/server/game/Being.h"

#include <string_view>

namespace practice {

/// Which of its system lines a client is to show.
enum class NoticeCode : uint16_t {
    Text = 0,
    KickedFromParty = 1,
    PartyDismissed = 2,
    LeftParty = 3,
    JoinedParty = 5,
    CannotPickUp = 8,
    OwnBagFull = 11,
    PartnersBagFull = 12,
    TradeRefusedBy = 13,
    ItemAdded = 15,
    CannotJoinParty = 19,
    GuildRefusedBy = 28,
};

}  // namespace practice

/// The layouts of the messages that more than one subject sends.
namespace practice::Report {

// --- Of any character ---

Message Whole(const Being&);
Message Brief(const Being&, Steps now);  ///< place, life and states; keeps it alive in the client
Message Camp(const Being&);
Message CurrentCamp(const Being&);
Message Gone(uint32_t id);

enum class Act : uint8_t { Stand = 1, Walk = 2, Run = 3, Cast = 5, Sit = 8, Hurt = 9 };
/// `value`: the skill of a cast, the steps of a hurt.
Message Action(const Being&, Act, Point = {}, int value = 0, int skillLevel = 0);
Message Title(const Player&);  ///< without it the client names the first faction over the head
Message Motion(const Being&);  ///< that it stands, sits, or where it goes
Message Speech(const Being&, std::string_view text);

// --- Of a player ---

Message Looks(const Realm&, const Player&);
Message Visuals(const Realm&, const Player&);  ///< its mask and its mantle, unless it hides them
Message SignOf(const Player&);
Message StateGraphics(const Player&);
Message Pools(const Player&);  ///< life, mana, stamina and its place in a party, for itself

// --- Of a thing ---

Message Whole(const Realm&, const Thing&, bool falls = false);
Message ThingGone(uint32_t id);

// --- System lines ---

Message Notice(NoticeCode, std::string_view text = {});
Message Notice(NoticeCode, uint32_t who);
Message ItemAdded(uint32_t item, uint16_t pieces);

}  // namespace practice::Report
