#pragma once

// The walk to an item or to money on the ground. One pickup runs at a time: a manual one, which the player starts and which
// ends with the request, or an automatic one, which waits within reach until the assistant commits it. `object` is an index
// of the object pool, `id` the server's id of what the caller saw there.

inline constexpr int kPickupReachSquared = 3968;  ///< less than 63 map pixels

bool ZqBeginManualPickupObject(int object, int id);
bool ZqManualPickupObjectValid(int object, int id);  ///< id 0 matches any
int ZqPendingManualPickupObject();
bool ZqManualPickupActive();
void ZqCancelManualPickup();  ///< of either kind; the character walks on

bool ZqBeginAutoPickupObject(int object, int id);  ///< true: that object is the pending one now
int ZqPendingAutoPickupObject();
bool ZqAutoPickupObjectInRange(int object, int id);
bool ZqAutoPickupReady(int object, int id);  ///< pending and within reach; the character then stops
bool ZqCommitAutoPickupObject(int object, int id);
void ZqCancelAutoPickup(bool stopMoving);

void ZqTickManualPickup();  ///< one logic frame of either kind

// Nothing calls these yet.

bool ZqBeginManualPickup();                   ///< of the nearest object
int ZqFindManualPickupObject(int character);  ///< the nearest within sight; 0: none
