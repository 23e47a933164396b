#pragma once

class KgameWorldVN;

/// The chat of the game scene: its bar, its history, and what is sent and arrives.
class ChatPanel {
public:
    explicit ChatPanel(KgameWorldVN&) {}

    void AddBar() {}  ///< after the buttons of the HUD
    void Open() {}    ///< last in the set-up: the input pad, the first channel, the history

    void QueryAllChannel() {}
    void SendQueued() {}  ///< in each frame
};
