#pragma once

#include "net/bridge/KMarketplaceWire.h"

#include <utility>

class KItem;

/// Holds a record of the item pool that is there only to be shown, and has no server id. It frees the record when it goes.
class PreviewItem {
public:
    PreviewItem() = default;
    explicit PreviewItem(const KItem&);                     ///< a copy
    explicit PreviewItem(const KStallPriceWire::ViewRow&);  ///< from the client's tables, with the row's price and wear
    explicit PreviewItem(const KMarketplaceWire::ItemData&);  ///< and with the listing's name and attributes
    PreviewItem(PreviewItem&& other) noexcept : m_index(std::exchange(other.m_index, 0)) {}
    PreviewItem& operator=(PreviewItem other) noexcept {
        std::swap(m_index, other.m_index);
        return *this;
    }
    ~PreviewItem();

    int Index() const { return m_index; }  ///< 0: it could not be built
    explicit operator bool() const { return m_index != 0; }

private:
    int m_index = 0;
};
