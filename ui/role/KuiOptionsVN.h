#pragma once

#include "base/DisplaySettings.h"
#include "ui/common/GameWindow.h"

#include <vector>

namespace engine {
class Texture;
class ToggleItem;
}  // namespace engine

/// The settings, in the game and before it: brightness, volumes, zoom, what is drawn, and the frame rate. Each change acts and is
/// stored at once.
class KuiOptionsVN : public GameWindow {
public:
    static KuiOptionsVN* create(OnClose onClose);
    bool init(OnClose onClose);

    struct Layout;

private:
    void addDialogData();
    void AddSliders(engine::Texture* thumb);
    void AddSwitches();
    void AddFrameRates();
    void AddCloseArea();
    float RowY(float y) const;

    void valueChanged(float DisplaySettings::*setting, float value);
    void optionCheckBoxCallback(bool DisplaySettings::*setting, bool value);
    void fpsOptionCallback(int rate);
    void ApplyFrameRate();
    void ApplyZoom() const;

    const Layout* m_layout = nullptr;
    DisplaySettings m_settings;
    std::vector<engine::ToggleItem*> m_frameRates;  ///< the menu holds them

    // Nothing calls these yet.
    // The system menu offers the same.
public:
    void btnLogoutBackFunc();  ///< leaves the game
    void btnUyThacBackFunc();  ///< leaves the character to the server, and the game a second later
};
