#include "engine/Alert.h"
#include "startup/Scenes.h"

// Scenes that are still to be built. Whoever builds one deletes its line here, and the last one this file.

static engine::Scene* ToCome() {
    engine::alert("Màn hình này chưa có trong phiên bản này.");
    return nullptr;
}

engine::Scene* FrontScene() { return ToCome(); }
