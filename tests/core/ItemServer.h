#pragma once

#include "sample/server/game/Bag.h"
#include "tests/core/CoreRig.h"

#include <chrono>
#include <deque>
#include <string>

/// The far end of a rig's connection, for items: it keeps its own books, answers the client's requests in the server's
/// numbering as time passes, trades, and misbehaves when told to.
///
///     ItemServer server(rig);
///     const uint32_t potion = server.Give(goods, 10, {ItemPlace::Bag, 0, 0});
///     SendClientCmdMoveItemDrag({pos_equiproom, 0, 0}, {pos_equiproom, 3, 3});
///     server.Settle();
///     EXPECT_EQ(server.Differences(), "");
class ItemServer {
public:
    using Duration = std::chrono::milliseconds;
    static constexpr uint32_t kPartnerId = 10002;

    explicit ItemServer(CoreRig&);
    ~ItemServer();

    practice::Bag bag{5001};

    /// How a request is treated that the client sends from now on.
    struct Manners {
        Duration delay{0};  ///< on its way to the server, and again on the way back
        bool acknowledgesFirst = false;
        Duration gap{0};  ///< between the acknowledgement and the report of a hand exchange
        bool ignores = false;
        bool refusesMoves = false;      ///< with the bare acknowledgement
        bool refusesPlacements = true;  ///< off: not those that lay the held item on free cells of the bag
        bool holdsBackReport = false, holdsBackAcknowledgement = false;
        bool exchangesStacks = false;  ///< in place of merging them
    } manners;

    // --- The world acts. The client hears of it, behind all that was said before, when time passes ---

    void Say(const practice::Bag::Messages&, Duration delay = {});
    /// These two are heard at once. `Give` answers the item's id.
    uint32_t Give(const practice::Goods&, int amount, practice::Spot);
    void SetMoney(int carried, int stored);

    void StartTrade();
    void PartnerOffers(const practice::Goods&, int amount);
    /// With `stateFirst` the client's menu state leaves the trade before the decision comes.
    void EndTrade(bool succeeds, bool stateFirst = false);

    // --- Time passes ---

    void Run(Duration);
    /// Until nothing is on its way and the client has had nothing pending for longer than its hand watch waits.
    void Settle();

    /// Between the client's list and the books, and InconsistenciesOfItemList; a line each.
    std::string Differences() const;

private:
    using Time = std::chrono::steady_clock::time_point;
    struct Request {
        Time due;
        CoreRig::Bytes bytes;
        Manners manners;
    };
    struct Answer {
        Time due;
        practice::Message message;
    };

    void Frame();
    void Serve(const Request&);
    bool IsRefused(const Request&) const;
    void CompleteTrade();
    practice::Bag::Messages UndoTrade();

    CoreRig& m_rig;
    std::deque<Request> m_requests;
    std::deque<Answer> m_answers;
    std::vector<practice::OwnedItem> m_beforeTrade;
    practice::Bag m_partner;  // only its offer
};

/// Empty when each item of the client player has one slot, a pool record and exactly its cells, and the pool holds
/// nothing else.
std::string InconsistenciesOfItemList();
