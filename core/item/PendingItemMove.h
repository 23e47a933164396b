#pragma once

#include "core/item/ItemPos.h"

#include <chrono>
#include <cstdint>

/// What the transactions behind ClientItemMove.h share: the one move request that may be on its way, and how it tells
/// each of them of the server's answers.
namespace ItemMove {

using namespace std::chrono_literals;
inline constexpr auto kPatience = 8s;       ///< with a silent server
inline constexpr auto kReportWait = 250ms;  ///< a placement that is acknowledged counts as done after this

class Deadline {
public:
    void Start(std::chrono::milliseconds wait = kPatience);
    bool IsDue() const;  ///< never while it is not started

private:
    std::chrono::steady_clock::time_point m_time = decltype(m_time)::max();
};

/// How far the server has answered one step of a transaction.
struct Answers {
    bool acknowledged = false;
    bool synchronised = false;  ///< the list shows the step's outcome

    bool AreComplete() const { return acknowledged && synchronised; }
};

// --- The client player's items ---------------------------------------------------------------------------------------

uint32_t ClientItemIdAt(const ItemPos&);  ///< 0: no item
uint32_t HandId();
bool IsIdle();                        ///< no transaction is pending, and the operation lock is free
bool IsExchangeDue(const ItemPos&);   ///< on the server something else may lie there by now
bool IsTradingOrBuying();             ///< the bag is about to change for other reasons
void LockFor(const ItemPos& source);  ///< takes the operation lock, unless the move starts in the own offer
/// The end of a transaction: frees the lock and shows the text, if there is one.
void Finish(const char* text = nullptr);

// --- The pending move ------------------------------------------------------------------------------------------------

enum class ItemMoveKind {
    Plain = 1,
    MergeStep = 2,
    SplitPlacement = 3,
    SplitRecovery = 4,
    HandPlacement = 5,
    DragPickUp = 6,
    DragPutDown = 7,
    EquipmentChange = 9,
};

bool SendMoveMessage(const ItemPos& from, const ItemPos& to);  ///< only the message: nothing waits for its answer
bool SendClientItemMoveMessage(ItemMoveKind, const ItemPos& from, const ItemPos& to);
inline bool SendHandExchange(ItemMoveKind kind, const ItemPos& cell) {
    return SendClientItemMoveMessage(kind, cell, cell);
}

// These touch the pending move only if it is of that kind. It ends once it is both synchronised and acknowledged.
void MarkSynchronised(ItemMoveKind);
void ForgetMove(ItemMoveKind);

/// Lays the held item at the cell ahead of the server's report, which will be skipped if it comes soon.
bool ApplyClientItemMoveAckWithoutSync(const ItemPos& cell, uint32_t itemId);

inline constexpr char kNoAnswerToMove[] = "Di chuyen vat pham khong nhan duoc xac nhan tu may chu.";

// --- The transactions. `Resolve` goes on if the answers allow it; a `Poll` that gives true ends the frame's poll ------

namespace Drag {
bool IsPending();
bool RepeatsPickUp(const ItemPos& from, const ItemPos& to);
void Acknowledged();
void Reported(const ItemPos& cell);
void Resolve();
void Poll();
void Reset();
}  // namespace Drag

namespace Split {
bool IsPending();
bool IsWatching();  ///< for a stack that is late; other transactions may run meanwhile
void Acknowledged();
bool ApplyReport(const ItemPos& cell);
void Reported(const ItemPos& cell);
void ItemChanged(uint32_t itemId);
void Resolve();
void PollPlacement();
bool Poll();
void Reset();
}  // namespace Split

namespace Merge {
bool IsPending();
void Acknowledged();
bool ApplyReport(const ItemPos& cell);
void Reported(const ItemPos& cell);
void ItemChanged(uint32_t itemId);
void Resolve();
bool Poll();
void Reset();
}  // namespace Merge

namespace HandWatch {
bool IsPending();  ///< it places or discards
void Arm();        ///< on the held item, if there is one and it is not being placed
void Acknowledged();
void Reported(const ItemPos& cell);
void ItemChanged(uint32_t itemId);
void Resolve();
void Poll();
bool PollPlacement();
void Reset();
}  // namespace HandWatch

}  // namespace ItemMove
