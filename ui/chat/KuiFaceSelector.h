#pragma once

#include "ui/common/GameWindow.h"

/// The panel of all emoticons. It stays open after a pick, and leaves at a touch beside it.
class KuiFaceSelector : public GameWindow {
public:
    /// Gets the number to be typed as "(:00)": those who read a line count from 1, as the sprites' names do.
    using OnPick = std::function<void(int emoticon)>;

    /// A touch on `button` is left to the opener, who takes the panel away then.
    static KuiFaceSelector* create_(engine::Node& button, OnPick);
    bool init(engine::Node& button, OnPick);

    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(const OnPick&);

    engine::Weak<engine::Node> m_button;
};
