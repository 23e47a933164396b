#pragma once

#include <cstdint>
#include <memory>

class XPackFile;

/// An element found in a pack. It keeps its archive open, so it stays readable when the pack list is opened again.
struct XPackElemFileRef {
    uint32_t id = 0;
    int packNumber = -1;  ///< place of the archive in the pack list, -1: not found
    int element = -1;     ///< place in the archive's index
    uint32_t size = 0;    ///< unpacked, in bytes
    uint32_t position = 0;
    std::shared_ptr<const XPackFile> archive;
};
