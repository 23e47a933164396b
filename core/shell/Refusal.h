#pragma once

#include "base/text/Literals.h"
#include "core/Texts.h"
#include "core/shell/SystemMessage.h"

#include <string_view>

// How requests tell the player why they do nothing. The first two take one of `Texts`.

inline void ShowNotice(std::string_view utf8) { ShowSystemMessage(Tcvn3(utf8)); }
inline void ShowNoticeBox(std::string_view utf8) { ccMessageBox_new(Tcvn3(utf8), Tcvn3(Texts::kNoticeTitle)); }
inline void ShowWarningBox(std::string_view text) { ccMessageBox_new(text, "Canh bao"); }
