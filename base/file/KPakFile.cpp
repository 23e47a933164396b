#include "base/file/KPakFile.h"

#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <utility>

namespace {

/// These two are kept up to date in the packs: an old loose copy must not hide them.
bool ComesFromPacksFirst(std::string_view name) {
    static constexpr std::array<std::string_view, 6> kNames = {"\\settings\\partner\\partner_bag.ini",
                                                               "settings/partner/partner_bag.ini",
                                                               "/settings/partner/partner_bag.ini",
                                                               "\\ui\\ui3\\SkillState.ini",
                                                               "ui/ui3/SkillState.ini",
                                                               "/ui/ui3/SkillState.ini"};
    return std::ranges::find(kNames, name) != kNames.end();
}

bool IsPackagedSetting(const std::string& slashed) {
    static constexpr std::array<std::string_view, 3> kShopTables = {
        "/settings/buysell.txt", "/settings/goods.txt", "/settings/shop/type.txt"};  // prices come with the packs only
    const auto lower = g_StrLower(slashed);
    const auto isIn = [&](std::string_view table) { return lower.find(table) != lower.npos; };
    return slashed.find("/settings/") != slashed.npos && std::ranges::none_of(kShopTables, isIn);
}

bool IsPackagedInterface(const std::string& slashed) {
    static constexpr std::array<std::string_view, 5> kNames = {"/ui/ui3/uiplayerfunvn.ini", "/ui/ui3/world_rank.ini",
                                                               "/ui/ui3/uifoundryitem_legacy.ini",
                                                               "/ui/ui3/skillstate.ini", "/ui/spr/option.spr"};
    return std::ranges::find(kNames, g_StrLower(slashed)) != kNames.end();
}

std::string Latin1AsUtf8(std::string_view bytes) {
    std::string text;
    for (const char c : bytes) ZqTextEncoding::AppendUtf8(text, static_cast<uint8_t>(c));
    return text;
}

template <class Buffer>
std::optional<Buffer> ReadAll(KPakFile& file) {
    Buffer buffer(static_cast<size_t>(file.Size()), 0);
    if (file.Read(buffer.data(), buffer.size()) != buffer.size()) return {};
    return buffer;
}

}  // namespace

std::optional<std::string> KPakFile::ReadText(std::string_view name, PackName form) {
    std::optional<std::string> text;
    TakeText(name, form, [&](std::string read) {
        text = std::move(read);
        return true;
    });
    return text;
}

std::optional<std::string> KPakFile::ReadShippedText(std::string_view name, PackName form) {
    KPakFile file;
    return file.OpenShipped(name, form) ? ReadAll<std::string>(file) : std::nullopt;
}

std::optional<engine::Bytes> KPakFile::ReadBytes(std::string_view name, PackName form) {
    KPakFile file;
    return file.Open(name, form) ? ReadAll<engine::Bytes>(file) : std::nullopt;
}

bool KPakFile::TakeText(std::string_view name, PackName form, const std::function<bool(std::string)>& take,
                        int64_t longestLoose) {
    const auto isTaken = [&](KPakFile& file) {
        auto text = ReadAll<std::string>(file);
        return text && take(std::move(*text));
    };
    KPakFile file;
    if (!file.Open(name, form)) return false;
    const bool isLoose = file.m_loose.Tell() >= 0;
    if ((!isLoose || file.Size() <= longestLoose) && isTaken(file)) return true;
    file.Close();
    return isLoose && file.OpenShipped(name, form) && isTaken(file);
}

bool KPakFile::Open(std::string_view name, PackName form) {
    Close();
    if (name.empty() || name.size() > KPakList::kLongestName) return false;
    if (ComesFromPacksFirst(name) && g_pPakList->pGetFilePath(name, m_element, form)) return true;
    return m_loose.Open(name) || OpenShipped(name, form);
}

bool KPakFile::OpenShipped(std::string_view name, PackName form) {
    return OpenPackaged(name) || g_pPakList->pGetFilePath(name, m_element, form);
}

bool KPakFile::OpenPackaged(std::string_view name) {
    const auto slashed = "/" + g_SlashPath(SkipSeparators(name));  // however the name was written
    const bool setting = IsPackagedSetting(slashed);
    if (!setting && !IsPackagedInterface(slashed)) return false;
    if (setting && !ZqTextEncoding::IsPlainAscii(slashed)) {
        // Packaged names are UTF-8; those of Chinese settings were made from GBK, byte by byte or as characters.
        m_packaged = engine::readAsset(Latin1AsUtf8(slashed));
        if (m_packaged.empty()) m_packaged = engine::readAsset(ServerTextNormalize::ConvertGbkToUtf8(slashed));
    }
    if (m_packaged.empty()) m_packaged = engine::readAsset(slashed);
    return !m_packaged.empty();
}

size_t KPakFile::Read(void* out, size_t count) {
    if (IsFileInPak()) return KPakList::ElemFileRead(m_element, out, count);
    if (m_packaged.empty()) return m_loose.Read(out, count);
    count = std::min(count, m_packaged.size() - m_position);
    std::memcpy(out, m_packaged.data() + m_position, count);
    m_position += count;
    return count;
}

int64_t KPakFile::Seek(int64_t offset, int origin) {
    if (!IsFileInPak() && m_packaged.empty()) return m_loose.Seek(offset, origin);
    const auto from = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? Tell() : Size();
    const auto position = std::clamp<int64_t>(from + offset, 0, Size());
    if (IsFileInPak())
        m_element.position = static_cast<uint32_t>(position);
    else
        m_position = static_cast<size_t>(position);
    return position;
}

int64_t KPakFile::Tell() const {
    if (IsFileInPak()) return m_element.position;
    return m_packaged.empty() ? m_loose.Tell() : static_cast<int64_t>(m_position);
}

int64_t KPakFile::Size() const {
    if (IsFileInPak()) return m_element.size;
    return m_packaged.empty() ? m_loose.Size() : static_cast<int64_t>(m_packaged.size());
}
