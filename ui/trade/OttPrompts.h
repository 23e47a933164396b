#pragma once

#include "ui/trade/OttCanvas.h"

// What may lie over the wager's table. While one is shown, only its own buttons answer.

inline constexpr float kOttPromptWidth = 428;

void DrawOttCancelPrompt(OttCanvas&);
void DrawOttKeypad(OttCanvas&, int amount);

int OttLargestStake();  ///< of money
