#pragma once

// What the player has chosen in the settings window, as drawing, the characters and the sounds read it. Main thread.

inline bool nIsHideNpc = false;
inline bool nIsHidePlayer = false;  ///< all but the own character
inline bool nIsHideTreeAndBuilding = false;
inline bool nIsShowSamePlayer = false;  ///< every player wears the one uniform look
inline bool nIsShowSameMissle = false;  ///< only the settings window shows it
inline bool nIsShowShadow = true;

inline bool _openSound = true;     ///< the switch for all effects; music has its own
inline float _soundVolume = 0.5f;  ///< of all effects, 0 to 1
inline float _musicVolume = 0.5f;

/// "du50di/Setting.ini": those choices as they are stored on this device.
///
///     DisplaySettings::Read().Apply();
///     DisplaySettings::Store(&DisplaySettings::cameraZoom, 1.5f);
struct DisplaySettings {
    int renderFps = 60;    ///< 60, 90 or 120
    float brightness = 1;  ///< 0 to 2
    float musicVolume = 0.5f, soundVolume = 0.5f;
    float cameraZoom = 1;  ///< as stored: who applies it cuts it to its limits
    bool hideNpcs = false, hidePlayers = false, hideTreesAndBuildings = false;
    bool samePlayers = false, sameSkills = false;
    bool reduceShadows = false;
    bool soundOn = true;

    static DisplaySettings Read();  ///< what the file lacks keeps the value given above
    void Apply() const;             ///< sets the globals

    // Each changes one value of the file and keeps all else that stands there. False: the file is as it was.
    static bool Store(int DisplaySettings::*setting, int value);
    static bool Store(float DisplaySettings::*setting, float value);
    static bool Store(bool DisplaySettings::*setting, bool value);
};
