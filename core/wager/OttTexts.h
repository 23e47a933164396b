#pragma once

#include "core/wager/OttModel.h"

#include <string>

// What the player reads of a wager; TCVN3.

namespace ZqOtt {

std::string ErrorText(OttStatus);
std::string CancelledText();
std::string StatusText(const Model&, bool isPresented);  ///< `isPresented`: the window shows all stakes

}  // namespace ZqOtt
