#pragma once

#include "core/world/Place.h"

class KNpc;

// Who moves the own character, and where to. It has one errand at a time: it goes to a person or to loot, after a target, along
// a path, or where the player sends it. Whoever begins one ends the one before.

/// False while it is dead or confused, in a trade or at its stall: none of its walks goes on then.
bool IsFreeToGo(const KNpc& own);

/// Whether it goes to somebody, to loot, after a target or along a path, and not just where the player sends it.
bool IsOnErrand(const KNpc& own);

/// Ends the walks to people, to loot and along paths. Its locked targets stay, for the tap that locks one also walks there.
void EndWalks();

/// Ends whatever it is about: the targets and the selection, too. A cast that was asked for still begins, and it goes on to
/// where it was last sent, unless another order follows.
void EndErrand();

// --- Orders --------------------------------------------------------------------------------------------------------------

// The server is told of an order at once, but of one goal in KPlayer::kMovePause logic frames. In the middle of a blow the
// character cannot obey, and a server may not heed it, so the order is given once more afterwards. Only the last one waits,
// unless the character gets another command.

void GoTo(MapPoint goal, bool run);       ///< it sets out at once, or when its blow is done
void AskToMove(MapPoint goal, bool run);  ///< it moves when the server answers
void SitOrStand(bool sit);                ///< at once, or when its blow is done
void CallOffOrder();                      ///< that waits for the end of a blow: who attacks means it no more
void StepOrders();                        ///< in each logic frame

bool HasSettled();  ///< for a second it has stood or sat, and the server has caught up

/// Whether the character walks and runs as the server says. Just after it sat down, and while a cast waits to begin, the
/// server still answers an older request to move. Where it puts the character is another matter.
bool HeedsMoves();

void TellStop();  ///< at once. There is no request to stop: the server is asked for a run to where the character is

/// Stops a character that is moving or about to. With `force` the server is told in any case.
void StopInPlace(bool force);
