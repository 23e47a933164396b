#pragma once

#include "base/file/KPakList.h"
#include "base/file/KSprFile.h"
#include "engine/io/Files.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

/// A sprite that was opened. Its frames are asked for alike, whether it was read whole or its pack stores each by itself.
class KISImageObj {
public:
    explicit KISImageObj(KSprFile file);

    const SPRHEAD& Head() const { return m_file.Head(); }
    std::span<const uint8_t> Palette() const { return m_file.Palette(); }  ///< 3 bytes a colour: red, green, blue

    /// The bytes of one frame, its SPRFRAME first; empty when there is no such frame. They stay until the next
    /// `DropUnusedFrames`.
    std::span<const uint8_t> Frame(int frame);

    /// Forgets the frames of a split sprite that nobody asked for since the last call.
    void DropUnusedFrames();

private:
    struct Slot {
        std::optional<engine::Bytes> bytes;  ///< read, perhaps in vain
        bool used = false;
    };

    KSprFile m_file;
    std::vector<Slot> m_frames;  ///< of a split sprite
};

/// Keeps the sprites that were opened, and forgets them when the packs change. Main thread only.
class KImageStore2 {
public:
    /// Letter case does not count; 0 for an empty name. Another id than that by which packs know the file.
    static uint32_t ImageNameToId(std::string_view name);

    /// The sprite, read when it is not there yet; null when it cannot be opened. Whoever holds it keeps it.
    std::shared_ptr<KISImageObj> GetImage(std::string_view name, PackName form = PackName::Any);

    void DropUnused();  ///< forgets the sprites and frames that nobody asked for since the last time
    void Free();
    size_t Count() const { return m_images.size(); }

private:
    struct Entry {
        std::shared_ptr<KISImageObj> image;
        bool used = true;  ///< since the last balance
    };
    void ForgetOldPacks();
    void CountRequest();
    void CheckBalance();

    std::unordered_map<uint32_t, Entry> m_images;  ///< by ImageNameToId
    int m_requests = 0;                            ///< since the last balance, while many sprites are kept
    uint64_t m_packs = 0;                          ///< generation of the pack list that the sprites came from

    // Nothing calls these yet.
public:
    void FreeImage(std::string_view name);
};

extern KImageStore2 m_ImageStore;
