#pragma once

#include "engine/node/Layer.h"
#include "game/windows/WorldWindowTag.h"

/// Covers the game scene, and takes its touches, while there is no world to show. A message box stays above it: that may be the
/// only way out.
class LoadingOverlay : public engine::ColorLayer {
public:
    static constexpr int kZ = 205, kTag = int(WorldWindowTag::MapLoadingOverlay);

    static LoadingOverlay* create();
    bool init();

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override { return true; }
};
