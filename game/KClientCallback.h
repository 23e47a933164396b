#pragma once

#include "core/changes/CoreChange.h"

#include <functional>

/// The game scene's ear for the core's changes, set while there is such a scene.
inline std::function<void(const CoreChange&)> CoreDataChangedCallback;

/// The core's one listener, from the front scene on. It outlives every game scene.
struct KClientCallback : IClientCallback {
    void CoreDataChanged(const CoreChange& change) override {
        if (CoreDataChangedCallback) CoreDataChangedCallback(change);
    }
};
inline KClientCallback g_ClientCallback;
