#pragma once

// The sounds by which the interface answers the player. Their files are named in "\Settings\SoundList.txt"; other numbers than
// these may be named there too.

/// 0 to 7, section "Ui".
enum class UI_SOUND_INDEX_UI {
    ButtonClick = 2,
    SlotAssign = 3,  ///< a skill or an item was put on a button
    UseMedicine = 7,
};

/// 0 to 15, section "Game".
enum class UI_SOUND_INDEX_GAME {
    LevelUp = 9,
    UseQuickItem = 13,
};
