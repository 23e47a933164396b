#pragma once

// What the player has chosen not to see, in the settings window.

inline bool nIsHideNpc = false;
inline bool nIsHidePlayer = false;      ///< all but the own character
inline bool nIsHideMis = false;         ///< missiles of other characters
inline bool nIsShowSamePlayer = false;  ///< every player wears the one uniform look

inline int _ShowMoDel = 0;  ///< 1: figures are drawn tall, and can be touched higher up
