/*
 * Fills a BuySellInfo with one or more shops, a tab for each, and appends it as the record that
 * opens the sale box. Both kinds of message go through SetTab for each shop and then once through
 * Append, which takes the current shop and currency from tab 0, so that tab must be set by then. A
 * tab keeps the server's currency selector beside the client's kind made from it.
 */
#include "net/bridge/ShopRecords.h"

#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "net/BuySellInfo.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"

#include <algorithm>
#include <string>
#include <string_view>

// A shop's name as UTF-8.
static std::string ShopNameToDisplay(std::string_view name) {
    const auto letters = ZqTextEncoding::Tcvn3ToUtf8(name);
    // If the conversion changed nothing, a second decoder has its turn; should that yield an empty
    // text, the first result stands.
    if (letters != name) return letters;
    using namespace ServerTextNormalize;
    const auto plain = DecodeDisplayText(name, {ZqSourceEncoding::Tcvn3, ZqDecodeMode::Name, true}).text;
    return plain.empty() ? letters : plain;
}

static void SetTab(BuySellInfo& shops, size_t tab, int32_t shop, int32_t currencySelector, std::string_view name) {
    shops.shops[tab] = shop;
    shops.currencySelectors[tab] = currencySelector;
    shops.currencyKinds[tab] = ShopKindFromServer(currencySelector);
    if (name.empty()) return;
    const auto text = ShopNameToDisplay(name);
    auto& field = shops.names[tab];
    // The last byte of the field is left unwritten, however long the name is.
    size_t length = std::min(text.size(), field.size() - 1);
    while (length < text.size() && (text[length] & 0xC0) == 0x80) length--;  // half a letter would spoil the whole name
    std::copy_n(text.begin(), length, field.begin());
}

static void Append(BuySellInfo& shops, int32_t tabCount, std::vector<uint8_t>& out) {
    shops.tabCount = tabCount;
    shops.currencyKind = shops.currencyKinds[0];
    shops.currentShop = shops.shops[0];
    RecordWriter(out, ServerMessageId::OpenSaleBox, 1 + sizeof(BuySellInfo)).put(1, shops);
}

void AppendSaleBox(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    PacketReader in(message);
    const int32_t shop = in.at(1).i32(), currencySelector = in.at(9).i32();
    // A message of 13 bytes has no name: the offset becomes 13, nothing is left, and SetTab gets
    // an empty text.
    const auto name = in.at(std::min<size_t>(message.size(), 21)).text(in.left());
    BuySellInfo shops;
    SetTab(shops, 0, shop, currencySelector, name);
    Append(shops, 1, out);
}

void AppendSaleTabs(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    constexpr size_t kRow = 48;
    BuySellInfo shops;
    int32_t tab = 0;
    for (size_t i = 0; i < BuySellInfo::kTabs; i++) {
        PacketReader row(message.subspan(1 + kRow * i, kRow));
        const int32_t shop = row.i32(), currencySelector = row.i32();
        // Unused rows leave no gap, as tab counts only those taken: shops -1, 5, -1, 7 go to tabs
        // 0 and 1.
        if (shop < 0) continue;
        // Reading the flag moves the reader on to 16, where the name begins, so it must come
        // before SetTab.
        shops.flags[tab] = row.at(12).u32() != 0;
        SetTab(shops, tab, shop, currencySelector, row.text(31));
        tab++;
    }
    if (tab > 0) Append(shops, tab, out);
}

// Selectors can share a kind, and one not listed stays as it is: 5 and 9 both give 7, while 2
// gives 2.
int32_t ShopKindFromServer(int32_t currencySelector) {
    switch (currencySelector) {
        case 1: return 0;
        case 3: return 1;
        case 5:
        case 9:
        case 12:
        case 15: return 7;
        case 10: return 3;
        case 11: return 5;
        case 13: return 6;
        default: return currencySelector;
    }
}
