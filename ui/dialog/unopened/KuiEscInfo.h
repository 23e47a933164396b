// Nothing calls these yet.

#pragma once

#include "ui/common/GameWindow.h"

/// The older system menu: leave the game, help, settings, leave the character to the server, back. No touch gets past it.
class KuiEscInfo : public GameWindow {
public:
    static KuiEscInfo* create(OnClose onClose);
    bool init(OnClose onClose);

private:
    enum class Choice { Exit = 1, Help, Options, Hosting, Back };

    void btnCallBackFunc(Choice);
    void SetAside(bool aside);  ///< while the settings are open
};
