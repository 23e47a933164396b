/*
 * Finds a sprite by name in a fixed order of sources: the program's own two, the packs, loose
 * files, packaged assets, and last the same name without its final "b". A search that fails is
 * remembered by name, PackName form and pack generation, so the next request ends before
 * searching. A sprite comes back whole in memory or split; the frames of a split one are read
 * later from the archive it refers to.
 */
#include "base/file/SprLoader.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "base/file/XPackFile.h"
#include "engine/app/Alert.h"

#include <mutex>
#include <set>
#include <string>

namespace {

/// Sprites that were found nowhere.
class Misses {
public:
    bool Has(const std::string& key) {
        std::lock_guard lock(m_mutex);
        ForgetOld();
        return m_keys.contains(key);
    }

    /// `generation` is that of the packs which were searched: others may have been opened since.
    void Add(const std::string& key, uint64_t generation) {
        std::lock_guard lock(m_mutex);
        ForgetOld();
        // A search that began before the packs changed proves nothing about the present ones.
        if (generation != m_generation) return;
        // Beyond 4096 keys the set starts afresh, which bounds its memory; forgotten names are
        // merely searched once more.
        if (m_keys.size() > 4096) m_keys.clear();
        m_keys.insert(key);
    }

private:
    // The caller holds m_mutex. A new generation drops every key, since a newly opened pack may
    // hold what was missing.
    void ForgetOld() {
        const auto generation = g_pPakList->Generation();
        if (generation != m_generation) m_keys.clear();
        m_generation = generation;
    }

    std::mutex m_mutex;
    std::set<std::string> m_keys;
    uint64_t m_generation = 0;

    // Nothing calls these yet.
public:
    std::vector<std::string> Names() {
        std::lock_guard lock(m_mutex);
        ForgetOld();
        std::vector<std::string> names;
        // Keys look like "a/b.spr#0". The last '#' is the one SprGetHeader added, even if the name
        // has one itself.
        for (const std::string& key : m_keys) names.push_back(key.substr(0, key.rfind('#')));
        return names;
    }
};

Misses& MissedSprites() {
    static Misses misses;
    return misses;
}

/// Two sprites come with the program, whatever packs and search folders hold. Empty for any other.
engine::Bytes OwnSprite(std::string_view lowerName) {
    constexpr std::string_view kFrame = "ui/stallprice/frame.spr", kChatBox = "ui/spr/main_chat/main_chatbox.spr";
    if (lowerName == "spr/main_chat/main_chatbox.spr") lowerName = kChatBox;
    if (lowerName != kFrame && lowerName != kChatBox) return {};
    return engine::readFile(engine::findIgnoringCase(engine::packagedFolder(), lowerName));
}

std::optional<KSprFile> WholeSprite(engine::Bytes bytes) {
    auto sprite = KSprFile::FromBytes(std::move(bytes));
    return sprite && sprite->Head().colours <= kMostColours ? std::move(sprite) : std::nullopt;
}

std::optional<KSprFile> FindSprite(std::string_view name, PackName form) {
    XPackElemFileRef element;
    // A name that a pack holds is settled here: if its header cannot be read, loose files are not
    // tried.
    if (g_pPakList->pGetFilePath(name, element, form)) return element.archive->GetSprHeader(element);
    if (auto bytes = KPakFile::ReadBytes(name)) return WholeSprite(std::move(*bytes));
    return WholeSprite(engine::readAsset(name));
}

}  // namespace

std::optional<KSprFile> SprGetHeader(std::string_view name, PackName form) {
    if (name.empty() || name.size() > KPakList::kLongestName) return {};
    const auto lower = g_StrLower(g_SlashPath(SkipSeparators(name)));
    if (auto sprite = WholeSprite(OwnSprite(lower))) return sprite;

    // Taken before the search, so that Add can tell whether the packs changed meanwhile.
    const auto packs = g_pPakList->Generation();
    const auto missKey = lower + "#" + std::to_string(static_cast<int>(form));
    if (MissedSprites().Has(missKey)) return {};
    if (auto sprite = FindSprite(name, form)) return sprite;

    // Many pictures that a name with "b" asks for exist only without it.
    if (lower.size() >= 6 && lower.ends_with("b.spr"))
        if (auto sprite = SprGetHeader(std::string(name.substr(0, name.size() - 5)) + ".spr", form)) return sprite;
    // "abb.spr" leads to "ab.spr" and then to "a.spr"; each call whose own search fails adds its
    // own key.
    MissedSprites().Add(missKey, packs);
    return {};
}

engine::Bytes SprGetFrame(const KSprFile& sprite, int frame) {
    if (!sprite.IsSplit()) return {};
    auto bytes = sprite.Source().archive->GetSprFrame(sprite, frame);
    if (bytes.empty()) engine::alert("pFrame IS NULL", "GetSprFrame");
    return bytes;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::vector<std::string> SprMissedNames() { return MissedSprites().Names(); }
