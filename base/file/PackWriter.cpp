/*
 * Collects packed elements and their index entries, and Finish joins them into one archive. Add
 * and AddSplitSprite pack the bytes and pass them to AddEntry, which checks the sizes and records
 * the element. Offsets are those of the finished archive from the start, because the data follows
 * a header of fixed size.
 */
#include "base/file/PackWriter.h"

#include "base/file/KSprFile.h"
#include "base/file/Path.h"

#include <algorithm>
#include <string>
#include <ucl/ucl.h>

namespace {

std::string Pack(std::string_view bytes, PackMethod method) {
    if (method == PackMethod::Stored) return std::string(bytes);
    auto compress = &ucl_nrv2b_99_compress;
    if (method == PackMethod::Nrv2d) compress = &ucl_nrv2d_99_compress;
    if (method == PackMethod::Nrv2e) compress = &ucl_nrv2e_99_compress;
    std::string packed(bytes.size() + bytes.size() / 8 + 256, '\0');  // the worst case that the library names
    auto length = static_cast<ucl_uint>(packed.size());
    const auto source = reinterpret_cast<const ucl_byte*>(bytes.data());
    compress(source, static_cast<ucl_uint>(bytes.size()), reinterpret_cast<ucl_byte*>(packed.data()), &length, nullptr,
             7, nullptr, nullptr);
    // The call has set `length` to the bytes really written; the rest of the buffer is cut off.
    packed.resize(length);
    return packed;
}

template <class Record>
void Append(std::string& out, const Record& record) {
    out.append(reinterpret_cast<const char*>(&record), sizeof(record));
}

}  // namespace

bool PackWriter::Add(std::string_view gamePath, std::string_view bytes, PackMethod method) {
    if (bytes.empty()) method = PackMethod::Stored;
    return AddEntry(gamePath, bytes.size(), Pack(bytes, method), static_cast<uint8_t>(method));
}

bool PackWriter::AddSplitSprite(std::string_view gamePath, std::string_view bytes, PackMethod method) {
    const auto sprite = KSprFile::FromBytes({bytes.begin(), bytes.end()});
    if (!sprite) return false;
    std::string table, frames;
    for (int i = 0; i < sprite->Head().frames; i++) {
        const auto frame = engine::asText(sprite->Frame(i));
        const auto packed = Pack(frame, method);
        // A frame that packing does not make smaller is kept as it is. 100 bytes packed to 60 give
        // the entry {60, 100}; packed to 104 they give {100, -100}.
        const bool raw = packed.size() >= frame.size();
        frames += raw ? frame : packed;
        const auto size = static_cast<int32_t>(frame.size());
        Append(table, raw ? SplitFrame{size, -size} : SplitFrame{static_cast<int32_t>(packed.size()), size});
    }
    // Header and palette only; the new table takes the place of the old one. The cut is right
    // because a SplitFrame is as large as the SPROFFS it replaces.
    const auto head = bytes.substr(0, KSprFile::HeadSize(sprite->Head()) - table.size());
    return AddEntry(gamePath, bytes.size(), std::string(head) + table + frames,
                    kSplitSprite | static_cast<uint8_t>(method));
}

void PackWriter::AddAll(const PackWriter& other) {
    for (XPackIndexEntry entry : other.m_index) {
        // The offset already counts the header, so only the data in front is added: after 100
        // bytes of data, an element at 32 moves to 132.
        entry.offset += static_cast<uint32_t>(m_data.size());
        m_index.push_back(entry);
    }
    m_data.insert(m_data.end(), other.m_data.begin(), other.m_data.end());
}

bool PackWriter::AddEntry(std::string_view gamePath, size_t size, std::string_view stored, uint8_t method) {
    // Tested before anything is changed, so a refused element leaves the writer as it was. A
    // larger stored size would also run into the method byte.
    if (size > kLargestElement || stored.size() > kLargestStored) return false;
    m_index.push_back({.id = g_FileName2Id("\\" + g_GetPackPath(gamePath)),
                       .offset = static_cast<uint32_t>(sizeof(XPackFileHeader) + m_data.size()),
                       .size = static_cast<uint32_t>(size),
                       .stored = static_cast<uint32_t>(stored.size()) | uint32_t{method} << 24});
    m_data.insert(m_data.end(), stored.begin(), stored.end());
    return true;
}

engine::Bytes PackWriter::Finish() const {
    // Sorting a copy leaves the writer unchanged, so more can be added and Finish called again.
    // Entries with the same id stay in the order they were added.
    auto index = m_index;
    std::ranges::stable_sort(index, {}, &XPackIndexEntry::id);
    const auto place = static_cast<uint32_t>(sizeof(XPackFileHeader) + m_data.size());
    // The index offset serves as the mark for a sorted index too; it is at least 32, so never 0.
    const XPackFileHeader header = {
        .signature = kPackSignature, .count = static_cast<uint32_t>(index.size()), .index = place, .sorted = place};
    const auto bytesOf = [](const auto* records, size_t count) {
        return std::span(reinterpret_cast<const uint8_t*>(records), count * sizeof(*records));
    };
    engine::Bytes archive;
    for (const auto part : {bytesOf(&header, 1), std::span(m_data), bytesOf(index.data(), index.size())})
        archive.insert(archive.end(), part.begin(), part.end());
    return archive;
}
