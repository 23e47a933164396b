#pragma once

// Take nodes out of the world's containers. Without a world view they do nothing.

/// Ground pictures, captions of loot, overhead nodes and floating numbers. What is still there is made again when it is drawn.
void FreeAllSprite();

// Nothing calls these yet.
// The mark of a state from a character's node among the states.
void removeMenuByIdx(int npc, int state);
void removespriteByIdx(int npc, int state);
