#pragma once

#include "sample/server/game/Being.h"

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

// Every way in which items and money change hands: at a shop or a stall, in a trade, after a wager. A deal is checked whole,
// and carried out whole or not at all.

namespace practice {

enum class Currency { Money, Coins };

/// Where a side is null, it is a shop, which has all and takes all.
struct Deal {
    struct Delivery {
        Player *from, *to;
        OwnedItem item;              ///< as it was shown, wherever it lies. It keeps its id; a shop's gets a new one
        std::optional<Spot> into{};  ///< none: the first free cell of the bag. Only a shop's goods then join stacks
    };
    struct Payment {
        Player *from, *to;  ///< money that lies in an offer cannot be spent
        int amount;
        Currency currency = Currency::Money;
        std::optional<int> quoted{};  ///< what the payer believes it to be
    };
    struct Repair {
        Player* owner;
        uint32_t item;
        int durability;
    };

    std::vector<Delivery> deliveries{};
    std::vector<Payment> payments{};
    std::vector<Repair> repairs{};
};

enum class DealResult { Done, GoodsGone, PriceChanged, PurseShort, PurseFull, NoRoom };

/// All that leaves a bag makes room for what comes. Each client is told what went, what came, and then its purses;
/// `announce` runs before that, once the deal is certain. Of a refusal nobody is told.
DealResult CarryOut(const Deal&, const std::function<void()>& announce = {});
DealResult Check(const Deal&);  ///< what `CarryOut` would answer now

void TellRefusal(const Player&, DealResult);            ///< where the protocol has no code for it
void TellNotice(const Player&, std::string_view utf8);  ///< among the client's system lines
void TellIsAway(const Player&);                         ///< whom he asks or answers

}  // namespace practice
