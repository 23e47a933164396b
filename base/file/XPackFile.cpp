/*
 * Reads elements out of one archive file. Open checks the header and loads the index, sorted by
 * id; XFindElemFile turns an id into a reference, and the reading methods take that back to its
 * entry. ExtractRead unpacks what DirectRead fetches. Element and frame sizes are checked before
 * memory is asked for. Index and size stay fixed after Open, and each read carries its own offset,
 * so callers share no file position.
 */
#include "base/file/XPackFile.h"

#include "engine/app/Alert.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <ucl/ucl.h>
#include <unistd.h>
#include <utility>

namespace {

/// A damaged size must not ask for memory. Even of nothing but zeros the packer makes more than a thousandth.
bool MayUnpackTo(uint64_t stored, uint64_t size) {
    // 100 stored bytes may claim up to 100 * 2048 + 1048576 = 1253376 bytes, if kLargestElement
    // allows that many.
    constexpr uint64_t kHighestRatio = 2048, kAlwaysBelieved = 1 << 20;
    return size <= std::min<uint64_t>(kLargestElement, stored * kHighestRatio + kAlwaysBelieved);
}

bool Unpack(uint8_t method, std::span<const uint8_t> packed, std::span<uint8_t> out) {
    // ReadElemFile passes the whole method, GetSprFrame only its low four bits, so either form of
    // a number can arrive. Any other value is taken as nrv2b.
    auto decompress = &ucl_nrv2b_decompress_safe_8;
    if (method == 0x03 || method == 0x30) decompress = &ucl_nrv2d_decompress_safe_8;
    if (method == 0x04 || method == 0x40) decompress = &ucl_nrv2e_decompress_safe_8;

    constexpr size_t kWriteBehind =
        16;  // a damaged stream makes the decompressor write past the room that it is told of
    const auto roomy = std::make_unique_for_overwrite<uint8_t[]>(out.size() + kWriteBehind);
    // Goes in as the room and comes out as the bytes written. A stream that yields fewer than
    // expected counts as damaged, and `out` stays untouched.
    auto length = static_cast<ucl_uint>(out.size());
    const int result = decompress(packed.data(), static_cast<ucl_uint>(packed.size()), roomy.get(), &length, nullptr);
    if (result != UCL_E_OK || length != out.size()) return false;
    std::copy_n(roomy.get(), out.size(), out.data());
    return true;
}

}  // namespace

std::shared_ptr<const XPackFile> XPackFile::Open(const std::string& path, int packNumber) {
    // O_NONBLOCK keeps a named pipe at this path from blocking the call; ReadIndex then refuses
    // whatever is not a regular file.
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0) return nullptr;
    std::shared_ptr<XPackFile> pack(new XPackFile(file));
    pack->m_packNumber = packNumber;
    return pack->ReadIndex() ? pack : nullptr;
}

XPackFile::~XPackFile() {
    // The cache knows the archive by its address, which a later one may get again, so its bytes
    // must go.
    m_cache->Drop(this);
    close(m_file);
}

bool XPackFile::ReadIndex() {
    struct stat info;
    if (fstat(m_file, &info) != 0 || !S_ISREG(info.st_mode)) return false;
    // DirectRead refuses whatever lies past m_size, so this comes before the first read.
    m_size = static_cast<uint64_t>(info.st_size);

    XPackFileHeader header;
    if (!DirectRead({reinterpret_cast<uint8_t*>(&header), sizeof(header)}, 0)) return false;
    if (header.signature != kPackSignature || header.count == 0) return false;
    if (header.index < sizeof(header) || header.index >= m_size) return false;
    // Dividing avoids a product that could overflow, and the check bounds the resize below by the
    // file's size. The line before keeps the subtraction from wrapping.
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
    // Id 0 is not found even if the index has it. `ref` changes only on success, and then starts
    // at position 0.
    if (id == 0 || entry == m_index.end() || entry->id != id) return false;
    const bool isSplit = entry->Method() & kSplitSprite;  // then its frames tell what is stored
    if (!MayUnpackTo(isSplit ? m_size : std::min<uint64_t>(entry->StoredSize(), m_size), entry->size)) return false;
    ref = {.id = id,
           .packNumber = m_packNumber,
           .element = static_cast<int>(entry - m_index.begin()),
           .size = entry->size,
           .archive = shared_from_this()};
    return true;
}

const XPackIndexEntry* XPackFile::EntryOf(const XPackElemFileRef& ref) const {
    // A reference to another archive, or one that found nothing, gives null: its element number
    // means nothing in this index.
    return ref.archive.get() == this ? &m_index[static_cast<size_t>(ref.element)] : nullptr;
}

size_t XPackFile::XElemFileRead(XPackElemFileRef& ref, void* out, size_t count) const {
    const auto* entry = EntryOf(ref);
    if (!entry || ref.position >= entry->size) return 0;
    // With size 100 and position 90, a request for 20 copies 10; the next returns 0, as a failed
    // read does too.
    count = std::min<size_t>(count, entry->size - ref.position);
    const std::span wanted(static_cast<uint8_t*>(out), count);
    if (!m_cache->Copy(this, ref.element, ref.position, wanted) && !ReadAnew(*entry, ref, wanted)) return 0;
    ref.position += static_cast<uint32_t>(count);
    return count;
}

bool XPackFile::ReadAnew(const XPackIndexEntry& entry, const XPackElemFileRef& ref, std::span<uint8_t> wanted) const {
    if (wanted.size() == entry.size) return ReadElemFile(entry, wanted);  // no more pieces to come
    // A piece needs the whole element unpacked, so the cache gets it for the pieces that follow.
    engine::Bytes bytes(entry.size);
    if (!ReadElemFile(entry, bytes)) return false;
    std::memcpy(wanted.data(), bytes.data() + ref.position, wanted.size());
    m_cache->Add(this, ref.element, std::move(bytes));
    return true;
}

std::optional<KSprFile> XPackFile::GetSprHeader(const XPackElemFileRef& ref) const {
    const auto* entry = EntryOf(ref);
    if (!entry) return {};
    if (!(entry->Method() & kSplitSprite)) {
        engine::Bytes bytes(entry->size);
        return ReadElemFile(*entry, bytes) ? KSprFile::FromBytes(std::move(bytes)) : std::nullopt;
    }
    SPRHEAD head;
    // The fixed part tells how long the head is; the second read starts again at the same offset
    // and takes all of it.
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
    // Frames lie one behind the other, so the stored sizes before this one add up: with 100, 50
    // and 70, frame 2 starts 150 bytes after the head. `place` begins as zeros, so the first round
    // adds nothing.
    for (int i = 0; i <= frame; i++) {
        offset += static_cast<uint32_t>(place.stored);
        std::memcpy(&place, sprite.FrameTable().data() + i * sizeof(place), sizeof(place));
        if (place.stored < 0) return {};
    }
    // A negative unpacked size marks a frame stored as it is: -300 means 300 bytes with method 0.
    // The wider type leaves abs room for the lowest 32-bit value.
    const auto size = static_cast<uint64_t>(std::abs(int64_t{place.unpacked}));
    const uint8_t method = place.unpacked < 0 ? 0 : entry->Method() & 0x0F;
    const uint64_t stored = place.unpacked < 0 ? size : static_cast<uint64_t>(place.stored);
    // Decided before the allocation. A frame of 0 bytes can pass, but ends in the message below,
    // since empty stands for failure.
    const bool isThere = offset + stored <= m_size && MayUnpackTo(stored, size) && (method != 0 || stored == size);
    engine::Bytes bytes(isThere ? size : 0);
    const bool read = isThere && ExtractRead(bytes, method, offset, stored);
    if (read && !bytes.empty()) return bytes;
    engine::alert("GetSprFrame--filed", "ExtractRead");
    return {};
}

bool XPackFile::ReadElemFile(const XPackIndexEntry& entry, std::span<uint8_t> out) const {
    return ExtractRead(out, entry.Method(), entry.offset, entry.StoredSize());
}

bool XPackFile::ExtractRead(std::span<uint8_t> out, uint8_t method, uint64_t offset, size_t stored) const {
    if (method == 0) return out.size() == stored && DirectRead(out, offset);
    if (offset + stored > m_size) return false;  // a damaged size must not ask for memory
    constexpr size_t kReadBehind = 8;  // the decompressor notices the end only after it has looked a little further
    engine::Bytes buffer(stored + kReadBehind);
    const auto packed = std::span(buffer).first(stored);
    return DirectRead(packed, offset) && Unpack(method, packed, out);
}

bool XPackFile::DirectRead(std::span<uint8_t> out, uint64_t offset) const {
    if (offset + out.size() > m_size) return false;
    while (!out.empty()) {
        // pread may deliver less than asked, so the loop goes on with the rest; 0 means that the
        // file ended early.
        const auto count = pread(m_file, out.data(), out.size(), static_cast<off_t>(offset));
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        out = out.subspan(static_cast<size_t>(count));
        offset += static_cast<uint64_t>(count);
    }
    return true;
}
