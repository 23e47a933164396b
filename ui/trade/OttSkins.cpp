/*
 * Finds the wager's pictures by name and frame and keeps them as engine textures. A lookup first
 * drops everything if the packs have changed, then asks the texture cache, then the set of known
 * failures, and only then loads. Loading tries the packs before the packaged file, and a frame
 * counts only if its sprite has the shape listed here. Whether all is ready is worked out through
 * the same lookup, so that question also fills the cache.
 */
#include "ui/trade/OttSkins.h"

#include "base/file/KPakList.h"
#include "base/file/XPackFile.h"
#include "core/wager/ZqOtt.h"
#include "engine/draw/Texture.h"
#include "ui/trade/SprCodec.h"

#include <algorithm>
#include <set>

namespace ZqOtt {

namespace {

using SprCodec::Rgba;

// Width, height and number of frames must match the sprite exactly, or the decoder refuses it. A
// picture with other measures needs its row changed too.
constexpr struct SkinRow {
    std::string_view name;
    SprCodec::Shape shape;
} kSkins[] = {
    {"window", {300, 566, 1}},     {"slot", {24, 24, 1}},         {"lock", {96, 22, 1}},
    {"cancel", {96, 22, 1}},       {"input", {256, 22, 4}},       {"keo", {65, 65, 3}},
    {"bua", {65, 65, 3}},          {"bao", {65, 65, 3}},          {"keo_selected", {65, 65, 1}},
    {"bua_selected", {65, 65, 1}}, {"bao_selected", {65, 65, 1}}, {"keo_lose", {65, 65, 1}},
    {"bua_lose", {65, 65, 1}},     {"bao_lose", {65, 65, 1}},
};

/// The textures themselves lie in the engine's cache.
struct Findings {
    uint64_t generation = 0;  ///< of the packs
    std::set<std::string> failed;
    std::string error;
    std::optional<bool> areReady;
} l_findings;

// Loading, lookup and removal must agree on this key, for instance "ott/bua:2".
std::string KeyOf(const SkinRow& skin, int frame) { return FormatText("ott/%s:%d", skin.name, frame); }

void FollowPacks() {
    if (l_findings.generation == g_pPakList->Generation()) return;
    ClearSkins();
    // Stored after the clearing, which resets all findings; the other way round the number would
    // be lost and the next lookup would clear again.
    l_findings.generation = g_pPakList->Generation();
}

std::optional<Rgba> ReadSkinFrameFromPack(const XPackElemFileRef& element, int frame, SprCodec::Shape shape) {
    // A bound on the stored size, tested before the header is fetched. For "slot" it is 1 * (24 *
    // 24 * 3 + 16) + 800 = 2544 bytes.
    const uint32_t largest = shape.frames * (shape.width * shape.height * 3 + 16) + 800;
    if (element.size < sizeof(SPRHEAD) || element.size > largest) return {};
    const auto sprite = element.archive->GetSprHeader(element);
    return sprite ? SprCodec::DecodeExpected(*sprite, frame, shape) : std::nullopt;
}

std::optional<Rgba> ReadPackagedFrame(const std::string& path, int frame, SprCodec::Shape shape) {
    const auto sprite = KSprFile::FromBytes(engine::readAsset(path));
    return sprite ? SprCodec::DecodeExpected(*sprite, frame, shape) : std::nullopt;
}

engine::Texture* Load(const SkinRow& skin, int frame) {
    const std::string path = FormatText("spr/ui3/ott/%s.spr", skin.name);
    XPackElemFileRef element;
    const bool isPacked = g_pPakList->pGetFilePath(FormatText("\\spr\\ui3\\ott\\%s.spr", skin.name), element);
    // A pack's sprite that is refused is treated like one that is absent: the packaged file gets
    // its turn, and an error is recorded only if that fails too.
    auto pixels = isPacked ? ReadSkinFrameFromPack(element, frame, skin.shape) : std::nullopt;
    const char* const source = pixels ? "pak" : "bundle";
    if (!pixels && isPacked)
        Trace("skin invalid_pak name=%s frame=%u size=%d; trying bundle", skin.name, frame, element.size);
    if (!pixels) pixels = ReadPackagedFrame(path, frame, skin.shape);
    if (!pixels) {
        l_findings.error = FormatText("OTT resource: %s frame %d", path, frame);
        Trace("skin error %s (pak_present=%d)", l_findings.error, int(isPacked));
        return nullptr;
    }

    const auto [width, height, frames] = skin.shape;
    engine::Texture* const texture =
        engine::textures().addPixels(KeyOf(skin, frame), *pixels, width, height, engine::Alpha::Premultiplied);
    if (!texture) {
        l_findings.error = FormatText("OTT texture: %s frame %d", path, frame);
        Trace("skin texture_creation_failed %s", l_findings.error);
        return nullptr;
    }
    texture->setSmooth(false);
    Trace("skin source=%s generation=%llu name=%s frame=%u canvas=%ux%u", source, l_findings.generation, skin.name,
          frame, width, height);
    return texture;
}

bool HasAllFrames(const SkinRow& skin) {
    for (int frame = 0; frame < skin.shape.frames; frame++)
        if (!Skin(skin.name, frame)) return false;
    return true;
}

}  // namespace

engine::Texture* Skin(std::string_view name, int frame) {
    const SkinRow* const skin = std::ranges::find(kSkins, name, &SkinRow::name);
    if (skin == std::end(kSkins)) return nullptr;
    FollowPacks();
    const std::string key = KeyOf(*skin, frame);
    if (engine::Texture* const known = engine::textures().find(key)) return known;
    // Without this a damaged picture would be read and decoded again at each lookup. A frame
    // number beyond the row's count ends here too, after one refusal.
    if (l_findings.failed.contains(key)) return nullptr;
    engine::Texture* const texture = Load(*skin, frame);
    if (!texture) l_findings.failed.insert(key);
    return texture;
}

bool SkinsReady() {
    FollowPacks();
    // Stops at the first row with a missing frame, so later rows may still be unloaded. Both
    // answers are remembered until the findings are cleared.
    if (!l_findings.areReady) l_findings.areReady = std::ranges::all_of(kSkins, HasAllFrames);
    return *l_findings.areReady;
}

const std::string& SkinError() { return l_findings.error; }

void ClearSkins() {
    for (const SkinRow& skin : kSkins)
        for (int frame = 0; frame < skin.shape.frames; frame++) engine::textures().remove(KeyOf(skin, frame));
    l_findings = {};
}

}  // namespace ZqOtt
