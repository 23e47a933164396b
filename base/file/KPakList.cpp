/*
 * Searches the open pack archives for game files. A path becomes a lower-case key with "\" in
 * front, the key a 32-bit id, and the archives are asked for that id in list order until one has
 * it and fills the reference that ElemFileRead reads from. Searches share the lock; Open builds
 * its new list without it, and Replace takes it alone just for the swap.
 */
#include "base/file/KPakList.h"

#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "base/file/XPackFile.h"
#include "base/text/Literals.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>
#include <mutex>
#include <utility>

static KPakList s_pakList;
KPakList* const g_pPakList = &s_pakList;

namespace {

/// Elements are named by the id of this form, "\settings\goods.txt".
std::string LookupKey(std::string_view name) { return "\\" + g_GetPackPath(name); }

// A name that cannot be converted is looked for as written.

std::string AsGbk(const std::string& key) {
    auto converted = Gbk(key);
    return converted.empty() ? key : converted;
}

std::string AsUtf8(const std::string& key) {
    auto converted = ServerTextNormalize::ConvertGbkToUtf8(key);
    return converted.empty() ? key : converted;
}

}  // namespace

int KPakList::Open(std::string_view listFile) {
    KIniFile list;
    list.Load(listFile);
    std::vector<Pack> packs;
    // Without a "Path" the loop opens nothing, and Replace still empties the list, as Close does.
    const auto* folder = list.GetValue("Package", "Path");
    for (int i = 0; folder && i < kMostPacks; i++) {
        const std::string name(TrimCopy(list.GetString("Package", std::to_string(i))));
        // A gap does not end the list: with "0" and "5" given, both are tried.
        if (name.empty()) continue;
        const auto path = g_GetDiskPath(std::string(TrimCopy(*folder)) + "/" + name);
        // The number handed over is the place among the opened archives, not the listed one: if
        // "0" fails to open, "1" gets number 0.
        if (auto archive = XPackFile::Open(path, static_cast<int>(packs.size())))
            packs.push_back({name, std::move(archive)});
    }
    const auto count = static_cast<int>(packs.size());
    Replace(std::move(packs));
    return count;
}

void KPakList::Close() { Replace({}); }

void KPakList::Replace(std::vector<Pack> packs) {
    std::unique_lock lock(m_lock);
    m_packs.swap(packs);
    // Raised while the lock is still held, so whoever sees the new number and then searches finds
    // the new archives.
    ++m_generation;
    lock.unlock();  // the old archives go without making readers wait
}

bool KPakList::pFindElemFileA(uint32_t id, XPackElemFileRef& ref) const {
    std::shared_lock lock(m_lock);
    return std::ranges::any_of(m_packs, [&](const Pack& pack) { return pack.archive->XFindElemFile(id, ref); });
}

bool KPakList::pGetFilePath(std::string_view name, XPackElemFileRef& ref, PackName form) const {
    // Cleared first, so that a name refused below does not leave the caller with the element of an
    // earlier search.
    ref = {};
    if (name.empty() || name.size() > kLongestName) return false;
    const auto key = LookupKey(name);
    const auto find = [&](const std::string& text) { return pFindElemFileA(g_FileName2Id(text), ref); };

    // Plain ASCII has the same bytes in GBK and UTF-8, so a single search is enough.
    if (ZqTextEncoding::IsPlainAscii(key) || form == PackName::AsWritten) return find(key);
    if (form == PackName::Gbk) return find(AsGbk(key));
    if (form == PackName::Utf8) return find(AsUtf8(key));
    // Each spelling goes through the whole list before the next is tried: a late archive with the
    // name as written wins over an early one with its GBK form.
    return find(key) || find(AsGbk(key)) || find(AsUtf8(key));
}

size_t KPakList::ElemFileRead(XPackElemFileRef& ref, void* out, size_t count) {
    return ref.archive ? ref.archive->XElemFileRead(ref, out, count) : 0;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

/// Archives are told apart by their file names alone, in any letter case.
static std::string ArchiveName(std::string_view path) { return g_StrLower(g_ExtractFileName(path)); }

bool KPakList::pGetFilePathInPak(std::string_view packName, std::string_view name, XPackElemFileRef& ref) const {
    ref = {};
    std::shared_lock lock(m_lock);
    const auto pack =
        std::ranges::find(m_packs, ArchiveName(packName), [](const Pack& p) { return ArchiveName(p.name); });
    return pack != m_packs.end() && pack->archive->XFindElemFile(g_FileName2Id(LookupKey(name)), ref);
}
