#pragma once

#include "engine/draw/ImageFile.h"
#include "tests/base/GameFolder.h"

/// A packaged picture of one colour.
inline void AddPicture(GameFolder& folder, const std::string& name, int width, int height, engine::Color color = {}) {
    engine::Image image{width, height, {}};
    for (int i = 0; i < width * height; i++) image.rgba.insert(image.rgba.end(), {color.r, color.g, color.b, color.a});
    folder.AddPackaged(name, engine::asText(engine::writePng(image)));
}
