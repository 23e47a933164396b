#pragma once

#include "core/ports/MessageBoxMode.h"

#include <string_view>

class KgameWorldVN;

/// Opens the windows of the game scene.
class Openers {
public:
    explicit Openers(KgameWorldVN&) {}

    void ccMessageBox_new(std::string_view /*text*/, std::string_view /*title*/, bool /*replace*/, MessageBoxMode,
                          int /*value1*/ = 0, int /*value2*/ = 0) {}
    void OpenSelNpcDialog(int /*npc*/, int /*argument*/) {}
};
