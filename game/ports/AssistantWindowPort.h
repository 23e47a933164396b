#pragma once

#include "game/ports/Window.h"

/// The settings of automatic play.
struct AutoPlayWindow {
    static constexpr auto kTag = WorldWindowTag::AutoPlay;
    virtual ~AutoPlayWindow() = default;

    virtual void syncAutoStateFromCore() {}
    virtual void commitAutoDraftToCore(bool /*save*/) {}
    virtual void _removeDelegate(bool /*takesTouches*/) {}
};

struct AssistantWindows {
    Maker<OnClose> settings;  ///< an AutoPlayWindow
};
inline AssistantWindows g_AssistantWindows;
