#pragma once

#include "base/file/PackFormat.h"
#include "engine/io/Files.h"

#include <string_view>
#include <vector>

/// Builds a pack archive that XPackFile reads.
class PackWriter {
public:
    /// False when the element is too large to be packed this way.
    bool Add(std::string_view gamePath, std::string_view bytes, PackMethod method = PackMethod::Nrv2b);

    /// Packs each frame by itself, so that a large sprite need not be read whole. False: no sprite, or too large.
    bool AddSplitSprite(std::string_view gamePath, std::string_view sprite, PackMethod method = PackMethod::Nrv2b);

    void AddAll(const PackWriter& other);  ///< its elements, packed as they are

    engine::Bytes Finish() const;

private:
    bool AddEntry(std::string_view gamePath, size_t size, std::string_view stored, uint8_t method);

    engine::Bytes m_data;
    std::vector<XPackIndexEntry> m_index;
};
