#pragma once

#include <cstdint>

// The steps of a pickup, as the network and the message handlers report them.
void ZqAutoObservePickupGround(int slot, uint32_t objectId, bool marked);
void ZqAutoObservePickupRequest(uint32_t objectId, int place, int x, int y);
void ZqAutoObservePickupReceipt(uint32_t itemUid, int result);  ///< 1: success
void ZqAutoObservePickupItemAdded(uint32_t itemUid, int place, int x, int y);
void ZqAutoObservePickupRemoval(uint32_t objectId);
