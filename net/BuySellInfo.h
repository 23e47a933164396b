#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// The NPC shops on offer, one a tab, as the message OpenSaleBox carries them behind its id and the player keeps them open.
struct BuySellInfo {
    static constexpr size_t kTabs = 12;
    using Words = std::array<int32_t, kTabs>;

    static constexpr Words Filled(int32_t value) {
        Words words;
        words.fill(value);
        return words;
    }

    int32_t selectedTab = 0;
    Words shops = Filled(-1);  ///< rows of the shop table
    std::array<std::array<char, 32>, kTabs> names{};
    Words flags{};                        ///< not 0: the goods are those that the server defined at run time
    Words currencyKinds{};                ///< in the client's numbering
    Words currencySelectors = Filled(1);  ///< as the server sent them: each names a price column
    int32_t tabCount = 0;
    int32_t currencyKind = 0;  ///< of the current shop
    std::array<int32_t, 3> reserved{-1, 0, 0};
    int32_t currentShop = -1;

    int32_t SelectedShop() const {
        const auto tab = static_cast<size_t>(selectedTab);
        return tab < kTabs && selectedTab < tabCount ? shops[tab] : currentShop;
    }
    void Clear() { *this = {}; }
};
static_assert(sizeof(BuySellInfo) == 604);
