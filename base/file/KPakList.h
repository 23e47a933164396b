#pragma once

#include "base/file/XPackElemFileRef.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

/// How the bytes of a name are taken when packs are searched: file names in packs are GBK or UTF-8.
enum class PackName {
    Any,   ///< as written, then as GBK, then as UTF-8
    Gbk,   ///< the name is UTF-8, the pack's GBK
    Utf8,  ///< the name is GBK, the pack's UTF-8
    AsWritten,
};

/// The open pack archives in the order of the list file; the first that holds a name wins. Any thread may search and read
/// while the list is opened again.
class KPakList {
public:
    static constexpr int kMostPacks = 128;
    static constexpr size_t kLongestName = 254;  ///< of a game file, in bytes; longer ones are found nowhere

    /// Replaces the open archives by those of the list file: section "Package" with the folder as "Path" and the archives as
    /// "0" to "127". Archives that are missing or damaged are left out. Returns the number opened.
    int Open(std::string_view listFile);
    void Close();

    bool pGetFilePath(std::string_view name, XPackElemFileRef& ref, PackName form = PackName::Any) const;
    bool pFindElemFileA(uint32_t id, XPackElemFileRef& ref) const;

    /// Copies from the reference's position on and moves it; returns the number of bytes copied.
    static size_t ElemFileRead(XPackElemFileRef& ref, void* out, size_t count);

    /// Rises whenever the archives change: compare it to notice that what was derived from them is old.
    uint64_t Generation() const { return m_generation; }

private:
    struct Pack {
        std::string name;  ///< as listed
        std::shared_ptr<const XPackFile> archive;
    };
    void Replace(std::vector<Pack> packs);

    mutable std::shared_mutex m_lock;  ///< guards m_packs
    std::vector<Pack> m_packs;
    std::atomic<uint64_t> m_generation = 1;

    // Nothing calls these yet.
public:
    bool pGetFilePathInPak(std::string_view packName, std::string_view name, XPackElemFileRef& ref) const;
};

extern KPakList* const g_pPakList;
