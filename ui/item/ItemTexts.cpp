/*
 * Builds the texts and colours of an item's tooltip from its fields, the language file and the
 * tables of the core. Some functions return one string and others a list of coloured lines, and
 * parts that do not apply come back empty. Several results depend on the present player, such as
 * whether a requirement is met, so they hold only for the moment they are built. Stored text may
 * be in TCVN3 and is converted to UTF-8 where it is known to need it.
 */
#include "ui/item/ItemTexts.h"

#include "base/ClientState.h"
#include "base/data/KIniFile.h"
#include "base/text/CXmlStream.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/ItemFigures.h"
#include "core/item/KItem.h"
#include "core/item/KMagicDesc.h"
#include "core/item/ZqFoundryItem.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/shell/Series.h"
#include "ui/common/Captions.h"
#include "ui/item/KUiItemdObject.h"

#include <algorithm>

using engine::Color;

static constexpr Color kGoods{140, 255, 255}, kPurple{255, 0, 255}, kBlue{100, 100, 255};
static constexpr Color kAsleep{166, 166, 166}, kBlueAsleep{120, 120, 120};

// The break goes before a line, never after it, so the text has no empty line at its end: "a", ""
// and "b" give "a", a break and "b".
static void AppendLine(std::string& text, std::string_view line) {
    if (!line.empty()) text.append(text.empty() ? "" : "\n").append(line);
}

namespace ItemTexts {

std::string UiText(const std::string& key) { return CXmlStream::GetStringByKeyFromFile(language_mobile, key); }

Color NameColor(const KItem& item) {
    if (!item.IsEquipment()) return kGoods;
    switch (item.getItemKind()) {
        case ItemQuality::Purple: return kPurple;
        case ItemQuality::Blue: return kBlue;
        case ItemQuality::Gold: return TextColor::kYellow;
        default: return TextColor::kWhite;
    }
}

bool IsLevelledOre(const KItem& item) {
    return item.m_Genre == ItemGenre::Ore && ZqFoundryItem::CarriesAttribute(item.m_ParticularType);
}

// The equipment kind Mask is what counts as a mount; the series, the durability label and the
// colours of magic lines all rest on this test.
bool IsMount(const KItem& item) { return item.IsEquipment() && item.GetEquipmentKind() == EquipmentKind::Mask; }

bool ShowsSeries(const KItem& item) {
    constexpr int kScriptOres[] = {150, 152, 154, 201, 203, 205};  // their particular types
    // Comes first because SeriesText uses the series as an index without checking it.
    if (!IsSeries(item.m_Series)) return false;
    switch (item.m_Genre) {
        case ItemGenre::Equipment: return !IsMount(item);
        case ItemGenre::Script:
            return item.m_DetailType == 1 && std::ranges::count(kScriptOres, item.m_ParticularType) > 0;
        case ItemGenre::Ore: return ZqFoundryItem::HasOreSeries(item.m_ParticularType);
        default: return false;
    }
}

std::string SeriesText(const KItem& item) {
    constexpr const char* kKeys[] = {"CLIENT_UI_SEX_METAL", "CLIENT_UI_SEX_WOOD", "CLIENT_UI_SEX_WATER",
                                     "CLIENT_UI_SEX_FIRE", "CLIENT_UI_SEX_EARTH"};
    // Only for a valid series, which ShowsSeries makes sure of: 0 is metal, 4 is earth.
    return UiText(kKeys[item.m_Series]);
}

std::string Restriction(const KItem& item) {
    if (item.m_SoulLockId < 1) return {};
    const std::string head = UiText(item.IsEquipment() ? "CLIENT_UI_LOCK_0" : "CLIENT_UI_LOCK_1");
    const std::string number = std::to_string(item.m_SoulLockId);
    // The same number is either a level, shown as it is, or the key of a name: 7 is looked up as
    // "7_name", with "null data" when the list has none.
    if (item.m_SoulLockShowsLevel) return head + UiText("CLIENT_UI_Unit_1") + "<" + number + UiText("CLIENT_UI_Unit_2");
    return head + translate2(g_NpcMapDropRate.GetString("List", number + "_name", "null data"));
}

std::string Amount(const KItem& item, int price) {
    using namespace ZqMarketplaceCurrency;
    // Currency 2 means coins and 4 ingots; any other value, 0 included, is taken as money.
    const uint16_t type = item.m_StallCurrency == 2 ? kCoins : item.m_StallCurrency == 4 ? kIngots : kMoney;
    return ZqTextEncoding::Tcvn3ToUtf8(ZqMarketplaceCurrency::Amount(price, type));
}

static std::string Durability(const KItem& item, bool saysBroken) {
    const int left = item.m_Durability;
    // Tested before all else, because this value is a mark and not an amount left.
    if (left == KItem::kIndestructible) return UiText("CLIENT_UI_ITEM_FOREVER");
    // When the caller does not ask for the word, a broken piece goes on to the figures and shows 0
    // out of its maximum.
    if (left == 0 && saysBroken) return UiText("CLIENT_UI_ITEM_BROKEN");
    // A mount is tested first, so it keeps its own label however low the number falls.
    const char* const key = IsMount(item)       ? "CLIENT_UI_ITEM_COUNT"
                            : NeedsRepair(left) ? "CLIENT_UI_ITEM_NEEDFIX"
                                                : "CLIENT_UI_ITEM_LIFE";
    return FormatText("%s%d/%d", UiText(key), left, item.GetMaxDurability());
}

std::string BaseAttributes(const KItem& item, bool saysBroken) {
    std::string text;
    for (const KMagicAttrib& attrib : item.m_BaseAttribs)
        AppendLine(text, attrib.attribId == MagicAttribId::durability_v ? Durability(item, saysBroken)
                                                                        : g_MagicDesc.GetDesc(attrib));
    return text;
}

TooltipLines Requirements(const KItem& item) {
    TooltipLines lines;
    // Runs from the last slot to the first, so the lines appear in reverse order of the slots.
    for (int slot = kRequireSlots - 1; slot >= 0; slot--) {
        const KMagicAttrib& requirement = item.m_RequireAttribs[slot];
        if (!requirement.IsSet()) continue;
        const bool met = ClientPlayer().m_ItemList.EnoughAttrib(requirement);
        lines.push_back({"requirement", g_MagicDesc.GetDesc(requirement), met ? TextColor::kWhite : TextColor::kRed});
    }
    return lines;
}

int ActiveHiddenAttributes(const KUiItemdObject& object, ItemTooltipMode mode) {
    // Hidden attributes wake only on a worn piece, and a linked item is not judged by what this
    // player wears.
    if (mode == ItemTooltipMode::Link || object.container != ItemContainerKind::Equipment) return 0;
    KItemList& list = ClientPlayer().m_ItemList;
    return list.GetIfActive() ? KItemList::kFullEnhance : list.GetActiveAttribNum(object.obj.id);
}

TooltipLines MagicAttributes(const KItem& item, int activeHidden, MagicColor colorOf) {
    TooltipLines lines;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        // Lines keep the order of the slots. An unset slot is skipped, unless it is one of a
        // purple item that still waits for its inlay, which gets a yellow line.
        if (const KMagicAttrib& attrib = item.m_MagicAttribs[slot]; attrib.IsSet())
            lines.push_back({"magic", g_MagicDesc.GetDesc(attrib), colorOf(item, slot, activeHidden, NameColor(item))});
        else if (item.IsPurpleMagicSlotUninlaid(slot))
            lines.push_back({"magic", UiText("CLIENT_UI_ITEM_NULL"), TextColor::kYellow});
    }
    return lines;
}

// Takes the four arguments that MagicAttributes passes to its colour function; the item itself
// does not matter here.
Color NameColorIfActive(const KItem&, int slot, int activeHidden, Color nameColor) {
    return KItem::IsMagicSlotActive(slot, activeHidden) ? nameColor : kAsleep;
}

}  // namespace ItemTexts

Color ZqItemMagicLineColor(const KItem& item, int slot, int activeHidden, Color nameColor) {
    // The lines of a mount always count as active.
    const bool active = KItem::IsMagicSlotActive(slot, activeHidden) || ItemTexts::IsMount(item);
    // Goods, gold and purple items use the colour of the name, other equipment the blue, each with
    // its own grey for a line that sleeps.
    if (!item.IsEquipment() || item.IsGold() || item.IsPurple()) return active ? nameColor : kAsleep;
    return active ? kBlue : kBlueAsleep;
}

std::string ZqBuildFoundryOreTooltip(const KItem& item, bool vietnamese) {
    const ZqFoundryItem::OreDetails details = ZqFoundryItem::GetOreDetails(item);
    // A level of 0 leaves the value empty, and the loop below then drops the whole row, label
    // included.
    const bool hasQuality = ZqFoundryItem::ShowsOreQuality(item) && item.m_Level > 0;
    const struct {
        const char *vietnamese, *chinese;
        std::string value;
    } rows[] = {
        {"Thuộc tính: ", "属性: ", details.attribute},
        {"Phẩm chất thuộc tính: ", "属性品质: ", hasQuality ? std::to_string(item.m_Level) : ""},
        {"Trang bị có thể khảm: ", "可镶嵌装备: ", details.fittingParts},
    };
    std::string text;
    for (const auto& row : rows) {
        if (row.value.empty()) continue;
        AppendLine(text, vietnamese ? row.vietnamese : row.chinese);
        // The values come in either encoding, so only one that is not valid UTF-8 is converted;
        // converting the others would garble them.
        text += ServerTextNormalize::IsValidUtf8(row.value) ? row.value : ZqTextEncoding::Tcvn3ToUtf8(row.value);
    }
    return text;
}

std::string ZqShopTooltipText::Price(int price, int divisor, std::string_view label, std::string_view unit,
                                     std::string_view word) {
    constexpr int kTenThousand = 10'000;
    // Also keeps the division below from dividing by zero.
    if (divisor <= 0) return {};
    // The division drops fractions. A price of 250000 with a divisor of 10 gives 25000, shown as
    // 2, the word, 5000 and the unit; 20000 leaves no rest and shows as 2, the word and the unit.
    const int value = price / divisor, rest = value % kTenThousand;
    if (value < kTenThousand) return FormatText("%s %d %s", label, value, unit);
    if (rest == 0) return FormatText("%s %d %s %s", label, value / kTenThousand, word, unit);
    return FormatText("%s %d %s %d %s", label, value / kTenThousand, word, rest, unit);
}
