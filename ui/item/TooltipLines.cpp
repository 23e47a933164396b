/*
 * Builds the text of an item's tooltip as an ordered list of named lines, in three forms. Two of
 * them look the item up in the pool by the object's id, while the third reads the goods of a shop
 * offer. The plain form and that of goods share the helpers for title, terms and attributes; the
 * edition's form has its own name line and details. Lines are appended in the order in which they
 * are returned, so moving a call moves its line.
 */
#include "ui/item/TooltipLines.h"

#include "base/data/KTabFile.h"
#include "base/text/EncodedText.h"
#include "base/text/NameFold.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/ItemFigures.h"
#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "core/player/KPlayer.h"
#include "ui/common/Captions.h"
#include "ui/item/KUiItemdObject.h"
#include "ui/item/SetPieces.h"

#include <algorithm>
#include <ctime>

using engine::Color;
using namespace ItemTexts;
using namespace TextColor;

static constexpr Color kOrange{255, 90, 0};

static void Append(TooltipLines& lines, const TooltipLines& more) {
    lines.insert(lines.end(), more.begin(), more.end());
}

// Drops a line without text, so helpers can return an empty string for "nothing to say".
static void AddUnlessEmpty(TooltipLines& lines, TooltipLine line) {
    if (!line.text.empty()) lines.push_back(std::move(line));
}

// Puts the line break only between two texts that both exist, so a missing part leaves no blank
// row.
static std::string Below(const std::string& upper, const std::string& lower) {
    return upper.empty() || lower.empty() ? upper + lower : upper + "\n" + lower;
}

static bool ShowsStallPrice(const KItem& item, ItemTooltipMode mode) {
    return mode == ItemTooltipMode::Bag && item.m_StallPrice > 0;
}

static std::string ShopPrice(const KUiItemdObject& object, ItemTooltipMode mode) {
    const KItem& item = Item[object.obj.id];
    // Yields to the stall price, so a tooltip does not show two prices.
    if (object.container != kShopGoodsContainer || ShowsStallPrice(item, mode)) return {};
    return UiText("CLIENT_UI_Unit_8") + " " + Amount(item, item.m_Price);
}

// --- The edition's form ----------------------------------------------------------------------------------------------

static std::string DisplayName(const KItem& item) {
    using namespace ServerTextNormalize;
    const std::string gold = GoldName(item);
    // A gold name takes precedence over the item's own. The tags are stripped while the text is
    // still TCVN3, and the conversion to UTF-8 comes last.
    const std::string name = StripColorTags(ToTcvn3Bytes(gold.empty() ? item.m_Name : gold, ZqSourceEncoding::Auto));
    // A single space stands in for a missing name, so the line is not empty.
    return name.empty() ? " " : ZqTextEncoding::Tcvn3ToUtf8(name);
}

static std::string NameLine(const KItem& item) {
    const std::string name = DisplayName(item);
    // A levelled ore of level 6 without enhancement reads "name[6]Lv". Equipment enhanced by 3
    // with shown level 5 reads "name+3[Lv5]". If there is no shown level, the enhancement is left
    // out too, unlike in Title.
    if (IsLevelledOre(item) && item.m_EnhanceLevel == 0) return FormatText("%s[%d]Lv", name, item.m_Level);
    const auto level = ShownLevel(item.m_Level);
    if (!item.IsEquipment() || !level) return name;
    if (item.m_EnhanceLevel > 0) return FormatText("%s+%d[Lv%d]", name, item.m_EnhanceLevel, *level);
    return FormatText("%s[Lv%d]", name, *level);
}

static std::string LockState(const KItem& item) {
    // The four listed values win over the bound flag. Any other nonzero word counts as locked only
    // together with m_WireFlag3 or m_Bound; an empty result drops the line.
    switch (item.m_WireWord1) {
        case 1: return "Vat pham dang cho mo khoa";
        case 0xFFFD: return "Vat pham dinh kem theo nhan vat";
        case 0xFFFE: return "Vat pham nay da khoa bao hiem vinh vien";
        case 0xFFFF: return "Vat pham nay da khoa bao hiem";
        default: return item.m_Bound || (item.m_WireFlag3 && item.m_WireWord1) ? "Vat pham da khoa" : "";
    }
}

static std::string Expiry(const KItem& item) {
    constexpr time_t kEpoch = 1451581200;  // the start of 2016 where the game is played; a smaller stamp counts from it
    constexpr int kFirstYear = 2016, kLastYear = 2099;
    // A stamp below 1 means that the separate date fields apply, and a year below 1 there means no
    // expiry.
    if (item.m_StackKey < 1) {
        if (item.m_ExpireYear < 1) return {};
        return FormatText("Han su dung: %02d:%02d %02d-%02d-%04d", item.m_ExpireHour, item.m_ExpireMinute,
                          item.m_ExpireDay, item.m_ExpireMonth, item.m_ExpireYear);
    }
    // A stamp of 86400 is below kEpoch and becomes 1451667600, one day after it; a stamp of kEpoch
    // or more is taken as it is.
    const time_t end = item.m_StackKey + (item.m_StackKey < kEpoch ? kEpoch : 0);
    std::tm local{};
    if (!localtime_r(&end, &local)) return {};
    // tm_year counts from 1900 and tm_mon from 0, hence the additions here and below.
    const int year = local.tm_year + 1900;
    if (year < kFirstYear || year > kLastYear) return {};
    return FormatText("Han su dung: %02d:%02d:%02d %02d-%02d-%04d", local.tm_hour, local.tm_min, local.tm_sec,
                      local.tm_mday, local.tm_mon + 1, year);
}

static TooltipLines EditionDetails(const KUiItemdObject& object, ItemTooltipMode mode) {
    const KItem& item = Item[object.obj.id];
    TooltipLines lines;
    AddUnlessEmpty(lines, {"description", translate(item.m_Intro)});
    if (ShowsSeries(item)) lines.push_back({"series", SeriesText(item)});
    AddUnlessEmpty(lines, {"ore", ZqBuildFoundryOreTooltip(item, true), kYellow});
    AddUnlessEmpty(lines, {"base", BaseAttributes(item, true)});
    Append(lines, Requirements(item));
    // Appended unfiltered, so blank attribute lines keep their room; the plain form drops them.
    Append(lines, MagicAttributes(item, ActiveHiddenAttributes(object, mode), ZqItemMagicLineColor));
    AddUnlessEmpty(lines, {"expiry", Expiry(item), kOrange});
    Append(lines, SetPieceLines(item, object.container));
    // Done once after all the lines are gathered, so it also overrides what the helpers set.
    for (TooltipLine& line : lines) line.smaller = 2;
    return lines;
}

TooltipLines EditionLines(const KUiItemdObject& object, ItemTooltipMode mode) {
    const KItem& item = Item[object.obj.id];
    TooltipLines lines{{"name", NameLine(item), NameColor(item), 1}};
    AddUnlessEmpty(lines, {"lock", LockState(item), kGreen});
    if (mode == ItemTooltipMode::Beside) lines.push_back({"worn", UiText("CLIENT_UI_HAVE_EQ"), kYellow});
    const std::string price = ShowsStallPrice(item, mode)
                                  ? "Giá bán: <c=yellow>" + Amount(item, item.m_StallPrice) + "<c>"
                                  : ShopPrice(object, mode);
    // Added even when both parts are empty, unlike the lock line above.
    lines.push_back({"terms", Below(Restriction(item), price)});
    Append(lines, EditionDetails(object, mode));
    return lines;
}

// --- The plain form, and that of goods -------------------------------------------------------------------------------

static TooltipLine Title(const KItem& item) {
    std::string text = translate(item.m_Name);
    if (item.IsEquipment()) {
        if (item.m_EnhanceLevel != 0) text += FormatText("+%d", item.m_EnhanceLevel);
        if (const auto level = ShownLevel(item.m_Level)) text += FormatText("[Lv%d]", *level);
    } else if (item.m_EnhanceLevel == 0 && (IsLevelledOre(item) || text.find("玄晶") != text.npos)) {
        text += FormatText("[%d]Lv", item.m_Level);
    }
    return {"name", text, NameColor(item)};
}

static TooltipLine Terms(const KItem& item, const std::string& price) {
    const std::string binding = UiText(item.m_Bound > 0 ? "CLIENT_UI_BANG" : "CLIENT_UI_NOBANG");
    // Binding, restriction and price stand below each other; only the binding is there for every
    // item.
    return {"terms", Below(Below(binding, Restriction(item)), price)};
}

static TooltipLine ColoredSeries(const KItem& item) {
    constexpr std::pair<const char*, Color> kSeries[] = {
        {"CLIENT_UI_SERIAL_METAL", {246, 255, 117}}, {"CLIENT_UI_SERIAL_WOOD", {0, 255, 120}},
        {"CLIENT_UI_SERIAL_WATER", {78, 124, 255}},  {"CLIENT_UI_SERIAL_FIRE", kOrange},
        {"CLIENT_UI_SERIAL_EARTH", {254, 207, 179}},
    };
    // The series is used as an index without a check and must be 0 to 4. PlainLines asks
    // ShowsSeries before it calls this.
    const auto& [key, color] = kSeries[item.m_Series];
    return {"series", UiText("CLIENT_UI_SERIAL_HEAD") + " " + UiText(key), color};
}

static void AddPlainAttributes(TooltipLines& lines, const KItem& item, int activeHidden, MagicColor colorOf) {
    AddUnlessEmpty(lines, {"ore", ZqBuildFoundryOreTooltip(item, _clientlanguage != 1), kYellow});
    AddUnlessEmpty(lines, {"base", BaseAttributes(item, false)});
    Append(lines, Requirements(item));
    // Other items end with their requirements and get no magic attributes.
    if (!item.IsEquipment()) return;
    for (const TooltipLine& line : MagicAttributes(item, activeHidden, colorOf)) AddUnlessEmpty(lines, line);
}

/// This form trusts the item's own words alone.
static void AddPlainSetPieces(TooltipLines& lines, const KItem& item) {
    constexpr int kMostListed = 10;
    constexpr Color kLackingOwnedWorn[] = {{110, 110, 0}, {234, 189, 11}, kOrange};
    if (item.getItemKind() != ItemQuality::Gold) return;
    // Counts down, so the highest piece is listed first. With more than ten pieces the list starts
    // at the tenth.
    for (int piece = std::min(item.m_SetPieces, kMostListed); piece >= 1; piece--) {
        // With gold id 12, first row 10 and piece 3 the row is 12 - 10 + 2 + 3 = 7. The id is
        // widened first, so the sum is done in 64 bits.
        const int64_t row = int64_t{item.m_GoldId} - item.m_SetFirstRow + 2 + piece;
        // The state of the piece picks the colour and has to be 0, 1 or 2.
        lines.push_back({"set", translate(SetTableOf(item).GetString(row, 1, " ")),
                         kLackingOwnedWorn[ClientPlayer().m_ItemList.GetGoldColor(item.m_SetId, piece)]});
    }
}

TooltipLines PlainLines(const KUiItemdObject& object, ItemTooltipMode mode) {
    const KItem& item = Item[object.obj.id];
    TooltipLines lines{Title(item)};
    if (mode == ItemTooltipMode::Beside) lines.push_back({"worn", UiText("CLIENT_UI_HAVE_EQ"), kYellow});
    // Here the stall price is a line of its own under a fixed name, not a part of the terms as in
    // EditionLines.
    if (ShowsStallPrice(item, mode)) lines.push_back({kStallPriceLine, Amount(item, item.m_StallPrice), kYellow});
    lines.push_back(Terms(item, ShopPrice(object, mode)));
    AddUnlessEmpty(lines, {"description", TRemoveCtrlInEncodedText(TEncodeText(translate(item.m_Intro)))});
    if (ShowsSeries(item)) lines.push_back(ColoredSeries(item));
    AddPlainAttributes(lines, item, ActiveHiddenAttributes(object, mode), ZqItemMagicLineColor);
    AddPlainSetPieces(lines, item);
    return lines;
}

TooltipLines GoodsLines(const ShopOffer& offer) {
    const KItem& goods = *offer.goods;
    // The price is that of a single unit. The currency's name arrives as TCVN3 and is converted,
    // while the other texts are passed on as they are.
    const std::string price =
        ZqShopTooltipText::Price(offer.unitPrice, 1, UiText("CLIENT_UI_Unit_8"),
                                 ZqTextEncoding::Tcvn3ToUtf8(offer.CurrencyName()), UiText("CLIENT_UI_Unit_6"));
    TooltipLines lines{Title(goods), Terms(goods, price)};
    AddUnlessEmpty(lines, {"description", translate(goods.m_Intro)});
    if (ShowsSeries(goods)) lines.push_back({"series", SeriesText(goods)});
    // Goods are no pool object that could be asked for its active hidden attributes, so the count
    // is 0.
    AddPlainAttributes(lines, goods, 0, NameColorIfActive);
    return lines;
}
