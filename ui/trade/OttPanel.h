#pragma once

#include "ui/trade/OttCanvas.h"

inline constexpr engine::Size kOttPanelSize{224, 376};

/// The table of the wager as the model has it: both sides' stakes and hands, the status and the buttons. Tells the wager's client
/// whether all stakes could be shown.
void DrawOttPanel(OttCanvas&, engine::Vec2 corner);
