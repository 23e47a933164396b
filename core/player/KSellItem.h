#pragma once

#include "net/PacketReader.h"

#include <cstdint>
#include <vector>

/// The stall of another player at which the client's player looks. Its items are pool records that it owns.
class KSellItem {
public:
    static constexpr int kMostRows = 60;

    struct Row {
        int item = 0;  ///< pool index
        int x = 0, y = 0;
        int rawPrice = 0;   ///< the message's word, which may carry the price type
        int priceType = 0;  ///< 0 money, 2 xu, 4 knb
    };

    // Asking the server for a stall's goods; the view is emptied first.
    void ApplyViewItem(uint32_t sellerId) { Update(true, sellerId, 0); }
    void UpdateItem(uint32_t sellerId) { Update(false, sellerId, 1); }
    void Update(bool force, uint32_t sellerId, int count);  ///< unless forced, only for a count above 0

    // What the server says
    void ResetViewItems(uint32_t sellerId);  ///< the goods follow
    bool GetData(PacketReader message);      ///< one item, read from the id byte; false: too short
    void ViewTrade(uint32_t sellerId);       ///< the windows show the stall
    void CancelTrade();                      ///< they close it

    /// Empties the view. With `keep` its items stay in the pool until it is emptied again.
    void DeleteAll(bool keep = false);

    uint32_t GetSellId() const { return m_sellerId; }
    int GetCount() const { return static_cast<int>(m_rows.size()); }
    const std::vector<Row>& GetRows() const { return m_rows; }
    int GetRawPriceByClientIdx(int item) const;   ///< 0 for an item that is not in the stall
    int GetPriceTypeByClientIdx(int item) const;  ///< likewise

private:
    const Row* FindRow(int item) const;

    uint32_t m_sellerId = 0;
    std::vector<Row> m_rows;
    std::vector<Row> m_kept;

    // Nothing calls these yet.
public:
    void Check(int count, uint32_t sellerId) { Update(false, sellerId, count); }
    void DeleteItemByClientIdx(int item);
};

extern KSellItem g_cSellItem;
