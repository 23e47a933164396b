#pragma once

#include "engine/test/Stage.h"
#include "scene/draw/ImageStore.h"

#include <string>
#include <vector>

/// The draw calls of the last frame that show one of these sprites, named below "\spr\" and without ".spr", in their order:
/// "tree" for its frame 0, else "tree#3".
inline std::vector<std::string> Drawn(const engine::test::Stage& stage, const std::vector<std::string>& sprites) {
    constexpr int kMostFrames = 16;
    std::vector<std::string> drawn;
    for (const auto& call : stage.counters().drawCalls)
        for (const std::string& sprite : sprites)
            for (int frame = 0; frame < kMostFrames; frame++) {
                const auto* texture =
                    engine::textures().find({KImageStore2::ImageNameToId("\\spr\\" + sprite + ".spr"), frame});
                if (texture && texture->gl() == call.texture)
                    drawn.push_back(frame ? sprite + "#" + std::to_string(frame) : sprite);
            }
    return drawn;
}
