/*
 * Keeps opened sprites by a hash of their names, and within split sprites the frames that were
 * read. `GetImage` first empties the store if the packs changed, then opens what is missing, marks
 * it as used and counts the request. The count now and then starts a balance, which drops what has
 * gone unmarked since the one before.
 */
#include "scene/draw/ImageStore.h"

#include "base/file/SprLoader.h"

#include <utility>

KImageStore2 m_ImageStore;

// --- One sprite ------------------------------------------------------------------------------------------------------

KISImageObj::KISImageObj(KSprFile file)
    : m_file(std::move(file)), m_frames(m_file.IsSplit() ? m_file.Head().frames : 0) {}

std::span<const uint8_t> KISImageObj::Frame(int frame) {
    if (!m_file.IsSplit()) return m_file.Frame(frame);
    if (frame < 0 || frame >= m_file.Head().frames) return {};
    auto& slot = m_frames[static_cast<size_t>(frame)];
    // A frame that came back empty fills its slot as well, so it is not read again until the slot
    // is dropped.
    if (!slot.bytes) slot.bytes = SprGetFrame(m_file, frame);
    slot.used = true;
    return *slot.bytes;
}

// The mark is read and cleared in one go: a frame asked for since the last call survives this one,
// but not the next unless it is asked for again.
void KISImageObj::DropUnusedFrames() {
    for (auto& slot : m_frames)
        if (!std::exchange(slot.used, false)) slot.bytes.reset();
}

// --- The store -------------------------------------------------------------------------------------------------------

// Below so many sprites nothing is let go while a map is open; and while more than kQuietSprites are kept, so many requests lie
// between two balances.
static constexpr size_t kManySprites = 1024, kQuietSprites = 384;
static constexpr int kRequestsBetweenBalances = 384;

uint32_t KImageStore2::ImageNameToId(std::string_view name) {
    if (name.empty()) return 0;
    uint64_t id = 0;
    for (const char c : name) {
        const int byte = c >= 'A' && c <= 'Z' ? c + 32 : static_cast<int8_t>(c);  // from 0x80 on they count negative
        // The remainder is below 2^32, so the product fits 64 bits. "a" and "A" both give 97 *
        // 0xFFFFFFEF, whose low half 0xFFFFF98F becomes 0xEDCBAFF7 after the last step.
        id = (id + static_cast<uint64_t>(byte)) % 0x8000000B * 0xFFFFFFEF;
    }
    return static_cast<uint32_t>(id) ^ 0x12345678;
}

std::shared_ptr<KISImageObj> KImageStore2::GetImage(std::string_view name, PackName form) {
    // Before the look-up, since it may empty the map and leave an iterator dangling.
    ForgetOldPacks();
    const auto id = ImageNameToId(name);
    auto found = m_images.find(id);
    if (found == m_images.end()) {
        auto file = SprGetHeader(name, form);
        // A failure is not remembered: the next request tries to open the sprite again.
        if (!file) return nullptr;
        found = m_images.emplace(id, Entry{std::make_shared<KISImageObj>(std::move(*file))}).first;
    }
    // Marked before the request is counted, or a balance started there could drop this very entry.
    found->second.used = true;
    const auto image = found->second.image;
    CountRequest();
    return image;
}

void KImageStore2::Free() {
    m_images.clear();
    m_requests = 0;
}

void KImageStore2::ForgetOldPacks() {
    const auto packs = g_pPakList->Generation();
    if (std::exchange(m_packs, packs) != packs) Free();
}

void KImageStore2::CountRequest() {
    // Requests count only while more than 384 sprites are kept; the 385th of them starts a
    // balance.
    if (m_images.size() > kQuietSprites && ++m_requests > kRequestsBetweenBalances) CheckBalance();
}

void KImageStore2::CheckBalance() {
    m_requests = 0;
    if (m_images.size() >= kManySprites) DropUnused();
}

void KImageStore2::DropUnused() {
    std::erase_if(m_images, [](const auto& entry) { return !entry.second.used; });
    // The survivors lose their marks and must be asked for again before the next balance.
    for (auto& [id, entry] : m_images) {
        entry.image->DropUnusedFrames();
        entry.used = false;
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KImageStore2::FreeImage(std::string_view name) { m_images.erase(ImageNameToId(name)); }
