#pragma once

// Ways of showing the world that the display settings do not store.

inline bool nIsHideMis = false;   ///< missiles of other characters
inline int _ShowMoDel = 0;        ///< 1: figures are drawn tall, and can be touched higher up
inline bool nIsHideName = false;  ///< the names over the heads
inline bool nIsShowTitle = true;  ///< the lines and effects of titles
inline bool _hideBlur = false;    ///< ghost trails
