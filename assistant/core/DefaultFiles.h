#pragma once

#include <string>
#include <string_view>

// The files of the settings window's earlier pages: a file of settings for each character, and lists of names for all.

std::string AutoLegacySettingsPath(std::string_view characterName);  ///< TCVN3

/// Copies the packaged default of each that is missing. A default that is missing itself gives an empty file.
void InitAuto(std::string_view settingsPath);

bool isFileExist(std::string_view path, bool create);  ///< with `create` a missing one is made, empty
