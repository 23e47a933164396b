#pragma once

#include "ui/common/GameWindow.h"

/// A window over a dimmed screen, which keeps every touch from what lies behind it.
class ModalWindow : public GameWindow {
protected:
    /// The picture is stretched to `size`. The whole shrinks where the screen, less `margins`, is smaller.
    bool InitModal(engine::Sprite* picture, engine::Size size, float margins, engine::Color dim, OnClose);
};
