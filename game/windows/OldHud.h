// Nothing calls these yet.

#pragma once

#include <span>
#include <string>

class KgameWorldVN;
namespace engine {
class MenuItem;
class Node;
}  // namespace engine

/// What the buttons of an earlier HUD did. None is bound now, and the windows that only they open have no other way in.
namespace OldHud {

void mRunModelCallback(engine::MenuItem& button);                 ///< walks or runs, and shows which
void menuCallback(engine::MenuItem& button, engine::Node& menu);  ///< shows or hides a menu at the right edge
void hideTaskCallback(KgameWorldVN&, engine::MenuItem& button);   ///< shows or hides the quest tracker

void mItemExCallback(KgameWorldVN&);  ///< the older partner bag
/// The chooser of the left skill for a button with tag 1, else that of the right one.
void mianSortSillCallback(KgameWorldVN&, const engine::Node& button);
void qiangItemCallback(KgameWorldVN&);   ///< clears the way for upgrading items, or says what stands in it
void playerSellCallback(KgameWorldVN&);  ///< the own stall

bool isPlayerInPKMode(int npc);
std::string convertListToJsonString(std::span<const std::string> texts);

}  // namespace OldHud
