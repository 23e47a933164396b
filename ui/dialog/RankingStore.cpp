#include "ui/dialog/RankingStore.h"

#include "base/common/Formatter.h"
#include "base/file/KFile.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/Clock.h"
#include "engine/io/Files.h"
#include "ui/common/ListFile.h"

#include <algorithm>
#include <bit>
#include <filesystem>

using std::to_string;

namespace {

constexpr std::string_view kListFile = "\\ui\\ui3\\world_rank.ini";
constexpr size_t kLongestName = 127, kLongestUnit = 15;
constexpr int kUsualCount = 10;

// The section "Index" has a "Count" and three keys for each entry; a section for each ladder has a "Count" and its rows, in
// hexadecimal. Both count from 1.
constexpr char kTempFile[] = "index_and_rank_datatmp.ini";
using RowBytes = std::array<uint8_t, sizeof(KRankMessage)>;

constexpr uint16_t kTopTenLadder = 10270;  // it is always listed
struct Ladder {
    uint16_t id;
    std::string_view name, unit;
};
// clang-format off
constexpr Ladder DefaultRankLadders[] = {
    {kTopTenLadder, "Thap dai cao thu"},
    {1, "Cao thu", "Cap"}, {2, "Tai phu", "Luong"}, {3, "Sat thu"}, {4, "Uy danh"}, {5, "Phuc duyen"},
    {10, "Bang hoi cap"}, {11, "Bang hoi thanh vien"}, {12, "Bang hoi hieu suat"},
    {10250, "Lien dau tuan truoc"}, {10251, "Lien dau hien tai"},
    {14, "Thieu Lam", "Cap"}, {15, "Thien Vuong", "Cap"}, {16, "Duong Mon", "Cap"}, {17, "Ngu Doc", "Cap"},
    {18, "Nga My", "Cap"}, {19, "Thuy Yen", "Cap"}, {20, "Cai Bang", "Cap"}, {21, "Thien Nhan", "Cap"},
    {22, "Vo Dang", "Cap"}, {23, "Con Lon", "Cap"},
};
// clang-format on

KRankIndex OwnEntry(int id) { return {.appended = 1, .sortFlag = 1, .id = static_cast<uint16_t>(id)}; }

/// As many of the items as a list that has `count` already has room for.
template <class Item>
std::span<const Item> UpToTheEnd(std::span<const Item> items, size_t count) {
    return items.first(std::min(items.size(), kLongestList - std::min<size_t>(count, kLongestList)));
}

}  // namespace

/// Each item is written under the number that follows the section's count. The file only grows, so an answer costs the same
/// however many came before: its section may stand there already, and reads as one with it.
template <class Item>
void RankingStore::AppendToTempFile(const std::string& section, std::span<const Item> items, const auto& write) {
    if (!m_stored.contains(section) && m_stored.size() > kLongestList) return;  // one is the index
    int& count = m_stored[section];
    items = UpToTheEnd(items, count);
    KIniFile added;
    added.WriteInteger(section, "Count", count + static_cast<int>(items.size()));
    for (const Item& item : items) write(added, ++count, item);

    const std::string text = added.Text();
    KFile file;
    if (!items.empty() && file.Append(kTempFile)) file.Write(text.data(), text.size());
}

void RankingStore::DeleteTempFile() {
    std::error_code ignored;
    std::filesystem::remove(engine::storage() + kTempFile, ignored);
}

// --- The index -------------------------------------------------------------------------------------------------------

void RankingStore::ArrangeDefaultData() {
    LoadListFile();
    std::vector<KRankIndex> listed, builtIn;
    for (int i = 0; i < ListCount(m_worldRankIni, "Main", "List"); i++)
        listed.push_back(OwnEntry(m_worldRankIni.GetInteger(to_string(i), "ID", -1)));
    for (const Ladder& ladder : DefaultRankLadders)
        if (listed.empty() || (ladder.id == kTopTenLadder && !std::ranges::count(listed, ladder.id, &KRankIndex::id)))
            builtIn.push_back(OwnEntry(ladder.id));

    AddIndex(listed, false);
    AddIndex(builtIn, true);
    m_currentIndex = 0;
}

void RankingStore::LoadListFile() {
    m_worldRankIni.Load(kListFile);
    m_sections.clear();
    for (int i = 0; i < ListCount(m_worldRankIni, "Main", "List"); i++)
        if (const int id = m_worldRankIni.GetInteger(to_string(i), "ID", -1); id >= 0)
            m_sections.try_emplace(static_cast<uint16_t>(id), to_string(i));
}

void RankingStore::NewIndexArrive(std::span<const KRankIndex> entries) {
    entries = UpToTheEnd(entries, m_rankIndexes.size());
    if (!entries.empty()) AddIndex(entries, true);
}

/// Without `byId` the entries are those of the list file, in its order.
void RankingStore::AddIndex(std::span<const KRankIndex> entries, bool byId) {
    if (!m_worldRankIni.IsSectionExist("Main")) LoadListFile();
    for (int position = 0; const KRankIndex& entry : entries) {
        const std::string section = byId ? SectionOf(entry.id) : to_string(position);
        const int count = ListCount(m_worldRankIni, section, "Count");
        KRankIndexNode node{.rankIndex = entry,
                            .name = m_worldRankIni.GetString(section, "Name").substr(0, kLongestName),
                            .unit = m_worldRankIni.GetString(section, "Unit").substr(0, kLongestUnit),
                            .count = count < 1 ? kUsualCount : count,
                            .position = position++};
        const auto ladder = std::ranges::find(DefaultRankLadders, entry.id, &Ladder::id);
        if (ladder != std::end(DefaultRankLadders) && node.name.empty()) node.name = ladder->name;
        if (ladder != std::end(DefaultRankLadders) && node.unit.empty()) node.unit = ladder->unit;
        if (const int id = m_worldRankIni.GetInteger(section, "ID", -1); id >= 0) node.rankIndex.id = id;
        m_rankIndexes.push_back(std::move(node));
    }
    m_indexDirty = true;
    AppendToTempFile("Index", entries, [](KIniFile& file, int number, const KRankIndex& entry) {
        file.WriteInteger("Index", FormatText("%d_ID", number), entry.id);
        file.WriteInteger("Index", FormatText("%d_Appened", number), entry.appended);
        file.WriteInteger("Index", FormatText("%d_SortFlag", number), entry.sortFlag);
    });
}

/// A ladder that is not listed may have a section under its id.
std::string RankingStore::SectionOf(uint16_t id) const {
    const auto listed = m_sections.find(id);
    return listed == m_sections.end() ? to_string(id) : listed->second;
}

// --- The rows --------------------------------------------------------------------------------------------------------

void RankingStore::Choose(size_t entry) {
    m_currentIndex = entry;
    UpdateRankData();
}

void RankingStore::UpdateRankData() {
    constexpr std::chrono::seconds kPatience{3};
    if (!Current() || !Current()->IsRanking()) return;
    const uint16_t ladder = Current()->rankIndex.id;
    m_rankRows.clear();
    m_rankDirty = true;
    if (LoadRankIni(ladder) || !g_pCoreShell) return;

    const auto now = engine::clock().steady();
    if (const auto asked = m_asked.find(ladder); asked != m_asked.end() && now - asked->second < kPatience) return;
    m_asked[ladder] = now;
    g_pCoreShell->OperationRequest(OperationKind::QueryLadder{ladder});
}

bool RankingStore::LoadRankIni(int ladder) {
    KIniFile file;
    file.Load(kTempFile);
    std::vector<KRankMessage> rows;
    for (int number = 1; number <= ListCount(file, to_string(ladder), "Count"); number++) {
        RowBytes bytes{};
        file.GetStruct(to_string(ladder), to_string(number), bytes);
        rows.push_back(std::bit_cast<KRankMessage>(bytes));
    }
    AddRank(ladder, rows);
    return !rows.empty();
}

void RankingStore::NewRankArrive(int ladder, std::span<const KRankMessage> rows) {
    m_asked.erase(ladder);
    AddRank(ladder, rows);
    AppendToTempFile(to_string(ladder), rows, [&](KIniFile& file, int number, const KRankMessage& row) {
        file.WriteStruct(to_string(ladder), to_string(number), std::bit_cast<RowBytes>(row));
    });
}

/// What was asked for twice may also come twice.
void RankingStore::AddRank(int ladder, std::span<const KRankMessage> rows) {
    if (!Current() || Current()->rankIndex.id != ladder) return;
    for (const KRankMessage& row : rows) {
        const auto isSame = [&](const KRankMessage& other) {
            return other.value == row.value && other.name == row.name.view();
        };
        if (row.name.view().empty() || m_rankRows.size() >= kLongestList) continue;
        if (std::ranges::any_of(m_rankRows, isSame)) continue;
        m_rankRows.push_back(row);
        m_rankDirty = true;
    }
}
