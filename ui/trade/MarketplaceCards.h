#pragma once

#include "engine/widget/ScrollView.h"
#include "net/bridge/KMarketplaceWire.h"

#include <map>

namespace engine {
class Button;
}

namespace ZqMarketplaceLocation {
std::string Coordinates(int x, int y);  ///< of a stall, as players name them
}

/// Tells one listing from the others of its page.
struct ListingKey {
    uint32_t listingId, itemId;

    bool operator==(const ListingKey&) const = default;
};

/// The marketplace's current page as cards, three to a line. Only those in view exist.
class MarketplaceCards : public engine::ScrollView {
public:
    static MarketplaceCards* create(engine::Size);
    bool init(engine::Size);

    engine::Callback<void(ListingKey, engine::Rect icon)> onIcon;
    engine::Callback<void(ListingKey)> onBuy;

    void rebuild();  ///< from the top, and with nothing armed
    void SetBuyEnabled(bool enabled);

    /// The button of one card may ask for a second tap.
    void Arm(std::optional<ListingKey>);
    bool IsArmed(ListingKey key) const { return m_armed == key; }

private:
    struct Card {
        engine::Node* node;
        ListingKey key;
        engine::Button* buy = nullptr;  ///< none on a card without its picture
    };

    void ShowCardsInView();
    Card addItemCard(const KMarketplaceWire::Row&, size_t index);
    void AddIcon(const Card&, const KStallPriceWire::ViewRow&);
    void setBuyButtonState(const Card&) const;

    std::map<size_t, Card> m_cards;  ///< by their rows
    std::optional<ListingKey> m_armed;
    bool m_buyEnabled = false;
};
