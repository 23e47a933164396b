#pragma once

#include "assistant/core/AutoSettings.h"

class KIniFile;

// The assistant's settings as the keys of a file.

/// What is missing has its default, what is out of range is brought into it.
AutoSettings ReadAutoSettings(const KIniFile& ini);

/// Keys that it does not know stay, and so do those of entries beyond the end of a list.
void WriteAutoSettings(KIniFile& ini, AutoSettings settings);
