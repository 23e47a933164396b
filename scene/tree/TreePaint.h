#pragma once

struct KBuildinObj;
struct KIpotBuildinObj;
struct KRUImage;
struct tagRECT;

KRUImage StillImage(const KBuildinObj& building);

// How the three sorts of buildings are handed to the world view. Each also moves its animation on, seen or not.

void PaintABranchObject(const KIpotBuildinObj& wall, const tagRECT& view);
void PaintABuildinObject(KBuildinObj& building, const tagRECT& view);
void PaintAboveHeadObj_old(KBuildinObj& building, const tagRECT& view);

/// The first call asks the sprite for its frames; with fewer than two the building is still from then on.
void BuildinObjNextFrame(KBuildinObj& building);
