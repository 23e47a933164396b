#pragma once

#include "base/data/KIniFile.h"
#include "core/records/RankRecords.h"

#include <chrono>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

/// An entry of the list of rankings.
struct KRankIndexNode {
    static constexpr uint16_t kEmpty = 0, kHeading = 0xFFFF, kFirstOfGuilds = 10, kLastOfGuilds = 12;

    KRankIndex rankIndex;
    std::string name, unit;
    int count = 0;     ///< of a heading: the entries after it that are its own
    int position = 0;  ///< in the batch with which it came

    bool IsHeading() const { return rankIndex.id == kHeading; }
    bool IsRanking() const { return rankIndex.id != kEmpty && !IsHeading(); }
    bool RanksGuilds() const { return rankIndex.id >= kFirstOfGuilds && rankIndex.id <= kLastOfGuilds; }
};

/// Which rankings there are, and the rows of the one that is shown. What the server sends is also kept in a file, so that a
/// ranking that has come is not asked for again while the window is open. It keeps at most 1,000 rankings, and 1,000 rows of
/// each.
class RankingStore {
public:
    RankingStore() { DeleteTempFile(); }
    static void DeleteTempFile();

    /// The entries of "world_rank.ini", or without any the built-in ones. The first becomes the current one.
    void ArrangeDefaultData();
    void NewIndexArrive(std::span<const KRankIndex> entries);
    void NewRankArrive(int ladder, std::span<const KRankMessage> rows);

    /// Makes an entry of the index the current one and takes its rows from the file, or else asks the server for them.
    void Choose(size_t entry);
    void UpdateRankData();  ///< the same for the current one, if that is a ranking

    const std::vector<KRankIndexNode>& Index() const { return m_rankIndexes; }  ///< it only grows
    const KRankIndexNode* Current() const { return m_currentIndex ? &m_rankIndexes[*m_currentIndex] : nullptr; }
    const std::vector<KRankMessage>& Rows() const { return m_rankRows; }

    bool m_indexDirty = false, m_rankDirty = false;  ///< for who shows them to clear

private:
    void LoadListFile();
    void AddIndex(std::span<const KRankIndex> entries, bool byId);
    std::string SectionOf(uint16_t id) const;
    void AddRank(int ladder, std::span<const KRankMessage> rows);
    bool LoadRankIni(int ladder);
    template <class Item>
    void AppendToTempFile(const std::string& section, std::span<const Item> items, const auto& write);

    KIniFile m_worldRankIni;
    std::unordered_map<uint16_t, std::string> m_sections;  ///< of its listed rankings, by their ids
    std::unordered_map<std::string, int> m_stored;         ///< the items of each section of the temporary file
    std::vector<KRankIndexNode> m_rankIndexes;
    std::optional<size_t> m_currentIndex;
    std::vector<KRankMessage> m_rankRows;
    std::map<int, std::chrono::steady_clock::time_point> m_asked;  ///< when, until there is an answer
};
