#pragma once

/// Who plays. The settings file names them by these numbers.
enum class AutoBackend {
    Native = 0,
    ScriptInShadow = 1,  ///< the script is asked and its intents are counted, but the native rules play
    Script = 2,
};
