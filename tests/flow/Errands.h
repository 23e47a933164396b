#pragma once

#include "engine/test/Stage.h"
#include "sample/Ids.h"

#include <string>

// For roads whose subject is another: each opens a window by its button of the HUD, taps one entry and then one of the buttons
// that it offers, and closes the window again.

void PressForSkill(engine::test::Stage&, int skill, const std::string& button);  ///< such as "extra.spr"
void PressInBag(engine::test::Stage&, sample::ItemKind, const std::string& button);
void PressOnSheet(engine::test::Stage&, const std::string& box, const std::string& button);  ///< such as "Weapon"
