#pragma once

#include <atomic>
#include <string>

// Values of the whole process that the update scene fixes for every later one, and flags by which the scenes know where the
// player stands. Main thread, but for the keep-running flag.

/// Keep running: while it is off, scenes end the application or leave the game.
inline std::atomic<bool> nisgetinfo = false;

inline std::string m_SDcardDirPathNoLine;                          ///< engine::storage() without its last "/"
inline std::string language_mobile = "string_vn.xml";              ///< dictionary of interface texts
inline std::string _language_FontPath = "fonts/VNCOUR_TCVN3.ttf";  ///< of labels that take TCVN3
inline const std::string kTypingFont = "fonts/VNCOUR.TTF";         ///< of edit boxes: typed text is UTF-8
inline float _FontSize = 16;

inline int curMobileVer = 40;    ///< the client's version, compared with the version file
inline int _ui_store_model = 0;  ///< item windows: 0 grid, 1 list
inline int _mapRefModel = 1;     ///< 1: a cell of the map says only whether it is taken; else by how many

inline bool nIsGaldInit = false;        ///< the game core was started; once in a process
inline bool m_bIsPlayerInGame = false;  ///< the player has entered the world; outlives a lost connection
inline int nNativePlaceId = -1;         ///< home town of the character to be created; -1: none chosen
inline std::string g_selectedServerIp;  ///< host of the connected server
