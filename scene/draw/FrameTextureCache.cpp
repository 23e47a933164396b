#include "scene/draw/FrameTextureCache.h"

#include "scene/draw/ImageStore.h"

#include <utility>

FrameTextureCache g_FrameTextures;

SprFrameTexture FrameTextureCache::Find(SpriteName name, int frame, PackName form) {
    if (name.empty() || frame < 0) return {};
    Entry& entry = Use({name, frame, form});
    if (entry.IsSearchDue()) {
        entry.info = {};
        entry.Found(_getinidata.findinidata_one(name.text(), frame, &entry.info, form));
        if (entry.texture) m_loads++;
    }
    return {entry.texture, entry.info};
}

engine::Texture* FrameTextureCache::FindPicture(SpriteName name) {
    constexpr int kNoFrame = -1;
    if (!name.IsPicture()) return nullptr;
    Entry& entry = Use({name, kNoFrame, PackName::Any});
    if (entry.IsSearchDue()) entry.Found(_getinidata.getpicPath(name.text()));
    return entry.texture;
}

bool FrameTextureCache::PrepareByHalves(SpriteName name, int frame) {
    Entry& entry = Use({name, frame, PackName::Any});
    if (entry.texture) return false;
    if (std::exchange(entry.isUnpacked, true)) return Find(name, frame).texture != nullptr;
    if (const auto image = m_ImageStore.GetImage(name.text())) image->Frame(frame);
    return true;
}

FrameTextureCache::Entry& FrameTextureCache::Use(const Key& key) {
    auto found = m_frames.find(key);
    if (found == m_frames.end()) {
        if (m_frames.size() >= kMostFrames) DropOne();
        found = m_frames.try_emplace(key).first;
    }
    found->second.lastUse = ++m_uses;
    return found->second;
}

/// The stalest of a few, so that a miss takes a bounded time. The few are others each time: the table's first entries are
/// its newest, and would push each other out while the old ones stayed for ever.
void FrameTextureCache::DropOne() {
    constexpr int kSample = 64;
    const std::pair<const Key, Entry>* stalest = nullptr;
    for (int seen = 0; seen < kSample;) {
        m_nextBucket = (m_nextBucket + 1) % m_frames.bucket_count();
        for (auto each = m_frames.begin(m_nextBucket); each != m_frames.end(m_nextBucket); ++each, seen++)
            if (!stalest || each->second.lastUse < stalest->second.lastUse) stalest = &*each;
    }
    const auto& [key, entry] = *stalest;
    const bool isUnheld = entry.texture && entry.texture->references() == 1;  // else a window would decode it again
    const bool isBackdrop = key.frame < 0;                                    // goes with its map
    if (isUnheld && !isBackdrop) engine::textures().remove({entry.info.name_id, key.frame});
    m_frames.erase(Key(key));
}

void FrameTextureCache::Entry::Found(engine::Texture* found) {
    texture = found;
    isUnpacked = false;  // what is let go has to be unpacked again
    if (found) pause = {};
}
