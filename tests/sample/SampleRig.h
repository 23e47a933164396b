#pragma once

#include "base/file/KPakFile.h"
#include "base/file/KSprFile.h"
#include "sample/world/World.h"
#include "tests/Folders.h"
#include "tests/core/CoreRig.h"

#include <filesystem>
#include <optional>

/// The real core, started on nothing but the sample world's packs.
struct SampleRig : CoreRig {
    SampleRig() : CoreRig(OpenTheWorld) {}

    static void OpenTheWorld(GameFolder&) {
        namespace fs = std::filesystem;
        const std::string world = SourceFolder() + "/build/world";
        MakeWorld(world);
        for (const char* rigs : {"settings", "script", "update10"}) fs::remove_all(engine::storage() + rigs);
        fs::copy(world + "/update/data", engine::storage() + "data");
        fs::copy(world + "/update/package.ini", engine::storage());
        g_pPakList->Open("\\package.ini");
    }
};

/// All 0 when the packs have no such sprite.
inline SPRHEAD SpriteHead(std::string_view path) {
    const auto bytes = KPakFile::ReadBytes(path);
    const auto sprite = bytes ? KSprFile::FromBytes(*bytes) : std::nullopt;
    return sprite ? sprite->Head() : SPRHEAD{};
}
