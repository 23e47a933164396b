#include "base/file/XPackFile.h"

#include "engine/Alert.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <ucl/ucl.h>
#include <unistd.h>
#include <utility>

namespace {

bool Unpack(uint8_t method, std::span<const uint8_t> packed, std::span<uint8_t> out) {
    auto decompress = &ucl_nrv2b_decompress_safe_8;
    if (method == 0x03 || method == 0x30) decompress = &ucl_nrv2d_decompress_safe_8;
    if (method == 0x04 || method == 0x40) decompress = &ucl_nrv2e_decompress_safe_8;
    auto length = static_cast<ucl_uint>(out.size());
    return decompress(packed.data(), static_cast<ucl_uint>(packed.size()), out.data(), &length, nullptr) == UCL_E_OK &&
           length == out.size();
}

}  // namespace

std::shared_ptr<const XPackFile> XPackFile::Open(const std::string& path, int packNumber) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0) return nullptr;
    std::shared_ptr<XPackFile> pack(new XPackFile(file));
    pack->m_packNumber = packNumber;
    return pack->ReadIndex() ? pack : nullptr;
}

XPackFile::~XPackFile() {
    m_cache->Drop(this);
    close(m_file);
}

bool XPackFile::ReadIndex() {
    struct stat info;
    if (fstat(m_file, &info) != 0 || !S_ISREG(info.st_mode)) return false;
    m_size = static_cast<uint64_t>(info.st_size);

    XPackFileHeader header;
    if (!DirectRead({reinterpret_cast<uint8_t*>(&header), sizeof(header)}, 0)) return false;
    if (header.signature != kPackSignature || header.count == 0) return false;
    if (header.index < sizeof(header) || header.index >= m_size) return false;
    if ((m_size - header.index) / sizeof(XPackIndexEntry) < header.count) return false;
    if (header.sorted != 0 && (header.sorted < sizeof(header) || header.sorted >= m_size)) return false;

    m_index.resize(header.count);
    const std::span bytes(reinterpret_cast<uint8_t*>(m_index.data()), m_index.size() * sizeof(XPackIndexEntry));
    if (!DirectRead(bytes, header.index)) return false;
    if (!std::ranges::is_sorted(m_index, {}, &XPackIndexEntry::id))
        std::ranges::sort(m_index, {}, &XPackIndexEntry::id);
    return true;
}

bool XPackFile::XFindElemFile(uint32_t id, XPackElemFileRef& ref) const {
    const auto entry = std::ranges::lower_bound(m_index, id, {}, &XPackIndexEntry::id);
    if (id == 0 || entry == m_index.end() || entry->id != id || entry->size > kLargestElement) return false;
    ref = {.id = id,
           .packNumber = m_packNumber,
           .element = static_cast<int>(entry - m_index.begin()),
           .size = entry->size,
           .archive = shared_from_this()};
    return true;
}

const XPackIndexEntry* XPackFile::EntryOf(const XPackElemFileRef& ref) const {
    return ref.archive.get() == this ? &m_index[static_cast<size_t>(ref.element)] : nullptr;
}

size_t XPackFile::XElemFileRead(XPackElemFileRef& ref, void* out, size_t count) const {
    const auto* entry = EntryOf(ref);
    if (!entry || ref.position >= entry->size) return 0;
    count = std::min<size_t>(count, entry->size - ref.position);
    if (!m_cache->Copy(this, ref.element, ref.position, {static_cast<uint8_t*>(out), count})) {
        auto bytes = ReadElemFile(*entry);
        if (!bytes) return 0;
        std::memcpy(out, bytes->data() + ref.position, count);
        m_cache->Add(this, ref.element, std::move(*bytes));
    }
    ref.position += static_cast<uint32_t>(count);
    return count;
}

std::optional<KSprFile> XPackFile::GetSprHeader(const XPackElemFileRef& ref) const {
    const auto* entry = EntryOf(ref);
    if (!entry) return {};
    if (!(entry->Method() & kSplitSprite)) {
        auto bytes = ReadElemFile(*entry);
        return bytes ? KSprFile::FromBytes(std::move(*bytes)) : std::nullopt;
    }
    SPRHEAD head;
    if (!DirectRead({reinterpret_cast<uint8_t*>(&head), sizeof(head)}, entry->offset)) return {};
    if (head.signature != kSprSignature) return {};
    engine::Bytes bytes(KSprFile::HeadSize(head));
    if (!DirectRead(bytes, entry->offset)) return {};
    return KSprFile::Split(std::move(bytes), ref);
}

engine::Bytes XPackFile::GetSprFrame(const KSprFile& sprite, int frame) const {
    const auto* entry = EntryOf(sprite.Source());
    if (!entry || frame < 0 || frame >= sprite.Head().frames) return {};

    uint64_t offset = entry->offset + KSprFile::HeadSize(sprite.Head());
    SplitFrame place{};
    for (int i = 0; i <= frame; i++) {
        offset += static_cast<uint32_t>(place.stored);
        std::memcpy(&place, sprite.FrameTable().data() + i * sizeof(place), sizeof(place));
        if (place.stored < 0) return {};
    }
    auto bytes = place.unpacked < 0 ? ExtractRead(-int64_t{place.unpacked}, 0, offset, -int64_t{place.unpacked})
                                    : ExtractRead(place.unpacked, entry->Method() & 0x0F, offset, place.stored);
    if (bytes) return std::move(*bytes);
    engine::alert("GetSprFrame--filed", "ExtractRead");
    return {};
}

std::optional<engine::Bytes> XPackFile::ReadElemFile(const XPackIndexEntry& entry) const {
    return ExtractRead(entry.size, entry.Method(), entry.offset, entry.StoredSize());
}

std::optional<engine::Bytes> XPackFile::ExtractRead(uint64_t size, uint8_t method, uint64_t offset,
                                                    uint64_t stored) const {
    if (size > kLargestElement || offset + stored > m_size) return {};
    if (method == 0 && size != stored) return {};
    engine::Bytes bytes(stored);
    if (!DirectRead(bytes, offset)) return {};
    if (method == 0) return bytes;
    engine::Bytes unpacked(size);
    if (!Unpack(method, bytes, unpacked)) return {};
    return unpacked;
}

bool XPackFile::DirectRead(std::span<uint8_t> out, uint64_t offset) const {
    if (offset + out.size() > m_size) return false;
    while (!out.empty()) {
        const auto count = pread(m_file, out.data(), out.size(), static_cast<off_t>(offset));
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        out = out.subspan(static_cast<size_t>(count));
        offset += static_cast<uint64_t>(count);
    }
    return true;
}
