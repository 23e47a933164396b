#pragma once

#include "tests/base/GameFolder.h"

#include <string>

/// Small tables and sprites for both kinds of players and for "goblin", "elder", "crow" and "dog". Every sprite has 8
/// directions of 2 frames, and stands on its feet.
///
///     \spr\<kind>\body.spr      20 x 60, white, in all actions; its shadow is bodyb.spr
///     \spr\hero\shadow.spr      40 x 6, grey
///     \spr\hero\head<n>.spr     10 x 80, red        styles n = 0 and 1
///     \spr\hero\body<n>.spr     20 x 60, green      shoot<n>.spr in action 10
///     \spr\hero\weapon1.spr     30 x 30, blue       before the body, but behind it in direction 4; makes action 9 action 10
///     \spr\hero\horse<n>.spr    50 x 20, yellow     only in action 14, the one action of riders
///
/// State graphics \spr\state<id>.spr, of 4 frames: 1 to 7 over the head, 8 on the body and behind it in frames 0 and 1, 9 under
/// the feet. The signs of the menu states are \spr\sign<state>.spr, instant effect 1 is \spr\flash.spr.
void AddFigureFiles(GameFolder& folder);

/// One of those tables, in place of the one there is. Name and text are UTF-8 here and GBK there.
void AddFigureTable(GameFolder& folder, const std::string& name, const std::string& text);
