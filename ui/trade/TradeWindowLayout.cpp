/*
 * Reads the places, sizes and fonts of the trade window from an ini file, with a fallback for each
 * value. Small helpers turn a section and key into a number, point, text, grid or list, and the
 * constructor applies them one after another. The result is made once and shared.
 */
#include "ui/trade/TradeWindowLayout.h"

#include "base/data/KIniFile.h"

#include <algorithm>

using namespace engine;

const TradeWindowLayout& TradeWindowLayout::Current() {
    // Read at the first call only; later changes to the file show after a restart.
    static const TradeWindowLayout layout = [] {
        KIniFile file;
        file.Load("\\ui\\ui3\\player_trade.ini");
        return TradeWindowLayout(file);
    }();
    return layout;
}

TradeWindowLayout::TradeWindowLayout(const KIniFile& file) {
    constexpr int kLargest = 10'000, kMostCells = 100, kUsualCell = 28, kFormerMiddle = 214;
    const auto number = [&](std::string_view section, const std::string& key, float fallback) {
        // Whole numbers only, held within 10000 either way, so 25000 becomes 10000. A fallback
        // loses its fraction too.
        return float(std::clamp(file.GetInteger(section, key, int(fallback)), -kLargest, kLargest));
    };
    const auto point = [&](std::string_view section, const std::string& name, Vec2 fallback) {
        return Vec2{number(section, name + "X", fallback.x), number(section, name + "Y", fallback.y)};
    };
    const auto text = [&](std::string_view section, Text fallback) {
        return Text{number(section, "X", fallback.x), number(section, "YFromTop", fallback.fromTop),
                    number(section, "FontSize", fallback.fontSize), number(section, "Width", fallback.width)};
    };
    const float cell = number("Grid", "Cell", kUsualCell);
    const auto grid = [&](std::string_view section, Vec2 corner, int columns, int rows) {
        // From 1 to 100 columns and rows, whatever the file says, so a grid is never without
        // cells. A cell size below 1 gives way to 28.
        return GridGeometry{std::clamp(int(number(section, "Cols", columns)), 1, kMostCells),
                            std::clamp(int(number(section, "Rows", rows)), 1, kMostCells),
                            number(section, "X", corner.x), number(section, "TopY", corner.y),
                            cell < 1 ? kUsualCell : cell};
    };
    const auto list = [&](const std::string& name, const std::string& heightKey, Rect fallback) {
        // The name is a prefix: "Inventory" reads InventoryX, InventoryY, InventoryW and, with its
        // own height key, InventoryHFromBottom.
        return Rect{point("LegacyListView", name, fallback.origin),
                    {number("LegacyListView", name + "W", fallback.size.width),
                     number("LegacyListView", name + heightKey, fallback.size.height)}};
    };

    bag = grid("InventoryGrid", {250, 40}, 6, 10);
    ownOffer = grid("SelfTradeGrid", {8, 211}, 8, 4);
    partnerOffer = grid("OtherTradeGrid", {8, 99}, 8, 4);
    cellInset = std::max(number("Grid", "CellInset", 1), 0.f);
    bagList = list("Inventory", "HFromBottom", {{414, 77}, {287, 119}});
    ownOfferList = list("Self", "H", {{30, 75}, {345, 120}});
    partnerOfferList = list("Other", "H", {{30, 279}, {345, 120}});

    partnerName = text("PlayerName", {86, 48, 12, 118});
    partnerInfo = text("PartnerInfo", {8, 65, 9, 224});
    infoLineHeight = number("PartnerInfo", "LineHeight", 11);
    partnerMoney = text("OtherMoney", {100, 203, 16});
    status = text("StatusText", {86, 203, 12});

    // Two sections describe the bag's money; the second holds where it speaks.
    constexpr std::string_view kFirst = "InventoryMoneyLabel", kSecond = "MoneyLabel";
    // An empty name leaves the plain keys X and Y.
    const Vec2 first = point(kFirst, "", {324, 53});
    // The second section gives x as an offset from 214. If it is silent, the first one's x comes
    // back unchanged: 324 - 214 + 214. An offset of 50 gives 264, whatever the first says.
    bagMoney = {number(kSecond, "XOffsetFromCenter", first.x - kFormerMiddle) + kFormerMiddle,
                number(kSecond, "Y", first.y)};
    // Asked in turn: the second section, the first, then 16. The input's font below follows the
    // same order.
    bagMoneyFontSize = number(kSecond, "FontSize", number(kFirst, "FontSize", 16));

    constexpr std::string_view kInput = "SelfMoneyInput";
    moneyInput = {point(kInput, "", {91, 53}),
                  {number(kInput, "Width", 92), number(kInput, "Height", 18)},
                  file.GetString(kSecond, "Font", file.GetString(kFirst, "Font", "fonts/VNCOUR_TCVN3.ttf")),
                  number(kInput, "FontSize", 12),
                  int(number(kInput, "MaxLength", 9))};

    const Vec2 menu{0, number("Buttons", "MenuY", 21)};
    // MenuY lifts the three buttons together: with the fallbacks they lie at 21 - 2 = 19. The
    // ticks are not shifted by it, so a new MenuY may call for new tick places.
    ok = menu + point("Buttons", "Ok", {-154, -2});
    confirm = menu + point("Buttons", "Confirm", {-17, -2});
    close = menu + point("Buttons", "Close", {132, -2});
    okTick = point("Buttons", "OkTick", {111, 17});
    confirmTick = point("Buttons", "ConfirmTick", {244, 17});
}
