#pragma once

class GameWindow;

/// For each frame of a window that stands beside the bag and claims every touch. Its tooltip's button may reach over the bag, so
/// the window comes to the front for as long as that is open; afterwards, and under a message box, it steps back.
void KeepTooltipInFront(GameWindow&);
