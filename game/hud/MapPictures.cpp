/*
 * Finds the texture of the open map's picture and converts between points of the map and points of
 * that picture. Loading goes through the texture store first and remembers failures by the path's
 * id, so that asking in every frame does not mean loading in every frame. Both conversions use the
 * corner of maxMapRc as their origin, so they hold only for the picture it currently describes.
 */
#include "game/hud/MapPictures.h"

#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "engine/app/App.h"
#include "engine/draw/Texture.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/place/KScenePlaceMapC.h"

#include <algorithm>
#include <map>

using namespace engine;

static constexpr long kFramesBetweenTries = 30;

std::string canonicalMapPath(std::string_view path) { return g_StrLower(std::string(path)); }

/// It is asked for the same path in every frame.
uint32_t mapTextureId(std::string_view path) {
    // Remembers just the last path, which spares lowering and hashing it while it stays the same.
    // The two starting values belong together: the empty path and its id.
    static std::string lastPath;
    static uint32_t lastId = g_FileName2Id("");
    if (path != lastPath) {
        lastPath = path;
        lastId = g_FileName2Id(canonicalMapPath(path));
    }
    return lastId;
}

Texture* ensureMapTexture(std::string_view path, MapPictureKind kind, bool reload) {
    static std::map<uint32_t, long> failedAt;  // the drawn frame, by the picture's id
    if (path.empty()) return nullptr;

    const uint32_t id = mapTextureId(path);
    const TextureKey key = kind == MapPictureKind::File ? TextureKey(path) : TextureKey(id, 0);
    if (reload) textures().remove(key);
    Texture* texture = textures().find(key);
    if (!texture) {
        const long now = app().frameCount();
        const auto failed = failedAt.find(id);
        // A path without a recorded failure counts as having waited long enough. After a failure
        // at frame 100 the answer is null up to 129, and 130 tries again; `reload` does not wait.
        const long waited = failed == failedAt.end() ? kFramesBetweenTries : now - failed->second;
        if (!reload && waited >= 0 && waited < kFramesBetweenTries) return nullptr;
        texture = kind == MapPictureKind::File ? textures().load(path) : _getinidata.getpicPath(path);
        // Noted before the result is known; a success erases it below.
        failedAt[id] = now;
    }
    if (texture) failedAt.erase(id);
    return texture;
}

Vec2 MapPicturePoint(MapPoint point, float pictureHeight) {
    // Subtracts in 64 bits, so that points far off the map do not overflow.
    const auto right = static_cast<float>(int64_t{point.x} - maxMapRc.left * kRegionWidth);
    const auto down = static_cast<float>(int64_t{point.y} - maxMapRc.top * kRegionHeight);
    return {right / KScenePlaceMapC::kPixelWidth, pictureHeight - down / KScenePlaceMapC::kPixelHeight};
}

MapPoint MapPointOfPicture(double right, double down) {
    // Clamped first, since converting a double outside the range of int is undefined.
    const auto whole = [](double pixels) { return static_cast<int>(std::clamp<double>(pixels, INT32_MIN, INT32_MAX)); };
    return {whole(right * KScenePlaceMapC::kPixelWidth + maxMapRc.left * kRegionWidth),
            whole(down * KScenePlaceMapC::kPixelHeight + maxMapRc.top * kRegionHeight)};
}
