#include "base/file/SprLoader.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "base/file/XPackFile.h"
#include "engine/Alert.h"

#include <algorithm>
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

    void Add(const std::string& key) {
        std::lock_guard lock(m_mutex);
        ForgetOld();
        if (m_keys.size() > 4096) m_keys.clear();
        m_keys.insert(key);
    }

private:
    void ForgetOld() {
        const auto generation = g_pPakList->Generation();
        if (generation != m_generation) m_keys.clear();
        m_generation = generation;
    }

    std::mutex m_mutex;
    std::set<std::string> m_keys;
    uint64_t m_generation = 0;
};

Misses& MissedSprites() {
    static Misses misses;
    return misses;
}

/// These come with the program, whatever the packs hold. "" for any other sprite.
std::string_view PackagedSprite(std::string_view lowerName) {
    if (lowerName == "ui/stallprice/frame.spr") return "ui/stallprice/frame.spr";
    if (lowerName == "spr/main_chat/main_chatbox.spr" || lowerName == "ui/spr/main_chat/main_chatbox.spr")
        return "ui/spr/main_chat/main_chatbox.spr";
    return {};
}

std::optional<KSprFile> WholeSprite(engine::Bytes bytes) {
    auto sprite = KSprFile::FromBytes(std::move(bytes));
    return sprite && sprite->Head().colours <= kMostColours ? std::move(sprite) : std::nullopt;
}

std::optional<KSprFile> FindSprite(std::string_view name, PackName form) {
    XPackElemFileRef element;
    if (g_pPakList->pGetFilePath(name, element, form)) return element.archive->GetSprHeader(element);
    if (auto bytes = KPakFile::ReadBytes(name)) return WholeSprite(std::move(*bytes));
    return WholeSprite(engine::readAsset(name));
}

}  // namespace

std::optional<KSprFile> SprGetHeader(std::string_view name, PackName form) {
    if (name.empty() || name.size() > KPakList::kLongestName) return {};
    const auto lower = g_StrLower(g_SlashPath(name.substr(std::min(name.find_first_not_of("\\/"), name.size()))));
    if (const auto packaged = PackagedSprite(lower); !packaged.empty())
        if (auto sprite = WholeSprite(engine::readAsset(packaged))) return sprite;

    const auto missKey = lower + "#" + std::to_string(static_cast<int>(form));
    if (MissedSprites().Has(missKey)) return {};
    if (auto sprite = FindSprite(name, form)) return sprite;

    // Many pictures that a name with "b" asks for exist only without it.
    if (lower.size() >= 6 && lower.ends_with("b.spr"))
        if (auto sprite = SprGetHeader(std::string(name.substr(0, name.size() - 5)) + ".spr", form)) return sprite;
    MissedSprites().Add(missKey);
    return {};
}

engine::Bytes SprGetFrame(const KSprFile& sprite, int frame) {
    if (!sprite.IsSplit()) return {};
    auto bytes = sprite.Source().archive->GetSprFrame(sprite, frame);
    if (bytes.empty()) engine::alert("pFrame IS NULL", "GetSprFrame");
    return bytes;
}
