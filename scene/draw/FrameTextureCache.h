#pragma once

#include "engine/draw/Texture.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/draw/SearchPause.h"
#include "scene/draw/SpriteName.h"

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <unordered_map>

/// One frame of a sprite, ready to be drawn.
struct SprFrameTexture {
    engine::Texture* texture = nullptr;  ///< null: missing or damaged
    SPRFRAMSINFO info;
};

/// Remembers the frames that were asked for, so that drawing one again is a single look-up. The textures are the engine's; one
/// that it has let go is decoded anew. What was not found is looked for once a second.
class FrameTextureCache {
public:
    static constexpr size_t kMostFrames = 8192;

    SprFrameTexture Find(SpriteName name, int frame, PackName form = PackName::Any);
    engine::Texture* FindPicture(SpriteName name);  ///< a ".jpg" or ".png"

    /// Does one half of what the first `Find` of a frame has to do: the unpacking, or else the texture. False: nothing was left.
    bool PrepareByHalves(SpriteName name, int frame);

    size_t Count() const { return m_frames.size(); }
    uint32_t Loads() const { return m_loads; }  ///< frames that it did not know and has found; wraps
    void Clear() { m_frames.clear(); }

private:
    struct Key {
        SpriteName name;
        int frame;
        PackName form;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const noexcept {
            return size_t{key.name.id()} * 1021 + static_cast<size_t>(key.frame);
        }
    };
    struct Entry {
        engine::Weak<engine::Texture> texture;
        SPRFRAMSINFO info;
        uint64_t lastUse = 0;
        SearchPause pause;  ///< while it is missing
        bool isUnpacked = false;

        bool IsSearchDue() { return !texture && pause.IsOver(); }
        void Found(engine::Texture* found);
    };
    Entry& Use(const Key& key);
    void DropOne();

    std::unordered_map<Key, Entry, KeyHash> m_frames;
    uint64_t m_uses = 0;
    size_t m_nextBucket = 0;  ///< where the search for a stale entry goes on
    uint32_t m_loads = 0;
};

extern FrameTextureCache g_FrameTextures;

// Nothing calls these yet.
inline SprFrameTexture FindSprFrameTexture(std::string_view name, int frame, PackName form = PackName::Any) {
    return g_FrameTextures.Find(SpriteName(name), frame, form);
}
