#pragma once

#include "core/wager/OttMessages.h"

#include <chrono>
#include <map>

namespace ZqOtt {

using Time = std::chrono::steady_clock::time_point;
using Stakes = std::map<uint32_t, OfferItem>;  ///< by the server's ids

/// The client's mirror of a wager. The phase is the server's; what it says is taken only when it fits what is known. One request
/// is under way at a time.
struct Model {
    uint64_t epoch = 0;    ///< rises with each reset
    uint64_t changes = 0;  ///< rises with whatever a window could show
    uint32_t ownId = 0;    ///< of the character to which it belongs; 0: none

    State state;
    Stakes ownItems, partnerItems;
    OttStatus status = OttStatus::Ok;  ///< of the last state that was taken or that answered a request

    int32_t seq = 0;  ///< the last number used
    Request lastRequest;
    Time pendingDeadline;
    bool synced = false;    ///< a poll was answered: the server knows the game
    bool pending = false;   ///< the last request is under way
    bool awaiting = false;  ///< nobody knows what became of it: only polls and resyncs may be sent
    bool conflict = false;  ///< offered items have contradicted each other

    void Reset(uint32_t ownId);

    /// The message of a request, which is pending from now on. `arg` is the target, item, sign or amount. Nothing when the action
    /// is not allowed now.
    std::optional<RequestBytes> Build(uint32_t action, uint32_t arg, Time now);
    void AwaitConfirmation();

    bool Receive(const State&);
    bool Receive(const OfferItem&);

    bool IsBusy() const { return pending || awaiting; }
    bool HasAllStakes() const;  ///< as many as the state announced, and no conflict
    bool Editable() const;      ///< the own side may change its stakes and its hand
    /// The end of the last game, which has crossed a new invitation and is not its answer.
    bool IsLateEnd(const State&) const;

private:
    bool Allows(uint32_t action, uint32_t arg) const;
    void Settle() { pending = awaiting = false; }
    void ForgetStakes();
};

}  // namespace ZqOtt
