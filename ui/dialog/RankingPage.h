#pragma once

#include "engine/node/Node.h"

#include <cstdint>
#include <string>

class RankingStore;
class RowList;
struct KRankMessage;

/// The server's rankings: their names on the left, and on the right the rows of the chosen one. It follows the store while it
/// is shown.
class RankingPage : public engine::Node {
public:
    static RankingPage* create(RankingStore& store);  ///< which must outlive its updates and touches
    bool init(RankingStore& store);

    void update(engine::Seconds) override;

    /// Lists an entry of the store's index. By itself the page lists no headings; a tap on one unfolds or folds its entries.
    void AddIndexRow(size_t entry);

private:
    void ConstructIndexView();
    void ConstructRankView();
    void selectedMainListItemEvent(int row);
    void Unfold(int row);
    void removeitems();

    RankingStore* m_store = nullptr;
    RowList *m_indexList = nullptr, *m_rankList = nullptr;  ///< its children. A row's `number` is its entry
    uint32_t m_rankRevision = 0;                            ///< of the list from which missing levels are taken
};

/// A row's value in the unit of its ranking: a level, money, points, or any other word.
std::string RankValueText(const KRankMessage& row, std::string_view unit);
