/*
 * Settles which buttons the tooltip of a pool item offers. The rule table is read from the top
 * against the open windows and the item's container, and the first rule that matches ends the
 * search with one button or with none. Only an item that passes the whole table gets the general
 * menu, built from its record in the pool. The order of the rules therefore matters: a narrow rule
 * has to stand before the catch-all of the same window.
 */
#include "ui/item/TooltipButtons.h"

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "ui/item/ItemActions.h"
#include "ui/item/ItemTooltipMode.h"

#include <optional>

namespace {

using Tag = WorldWindowTag;
using In = ItemContainerKind;

constexpr std::string_view kPutIn = "Đặt vào", kRemove = "Tháo ra", kTakeOut = "Lấy ra";

// Without a game world no window counts as open, so the rules bound to a window are skipped.
bool IsOpen(Tag tag) { return g_GameWorld && g_GameWorld->windows().CheckOpenUI(tag); }

bool Any(const KUiItemdObject&) { return true; }
template <In... containers>
bool LiesIn(const KUiItemdObject& item) {
    return ((item.container == containers) || ...);
}
bool IsForSale(const KUiItemdObject& item) {
    return item.obj.kind == UiObjKind::StallGoods || item.container == kShopGoodsContainer;
}
// Needs a game world. Its rule names a window, so IsOpen has tested the pointer before this runs.
// A negative slot means that the item does not fit.
bool FitsFoundry(const KUiItemdObject& item) {
    return g_GameWorld->windows().getPadTargetSlot(item.obj.id, false) >= 0;
}

/// The first rule that holds gives the only button, or none.
constexpr struct Rule {
    // When empty, the rule applies whatever is open.
    std::optional<Tag> whileOpen;
    bool (*holdsFor)(const KUiItemdObject&);
    std::string_view caption{};
    // Null means that a match gives no button, which also keeps the item from the later rules and
    // from the menu.
    bool (ItemActions::*action)() const = nullptr;
} kRules[] = {
    {{}, LiesIn<In::None>},
    {Tag::ViewRoleState, Any},
    {Tag::Compound, LiesIn<In::ExtraSlots>, kRemove, &ItemActions::FoundryTakeOutCallBackFunc},
    {Tag::Compound, FitsFoundry, kPutIn, &ItemActions::FoundryPutInCallBackFunc},
    {Tag::Compound, Any},
    {Tag::Give, LiesIn<In::GiveBox>, kRemove, &ItemActions::ThaoDaTauCallBackFunc},
    {Tag::Give, Any, kPutIn, &ItemActions::ThemDaTauCallBackFunc},
    {Tag::PlayerShop, IsForSale, "Mua", &ItemActions::BuyPlayerCallBackFunc},
    {Tag::PlayerShop, Any},
    {Tag::NpcShop, IsForSale, "Mua", &ItemActions::BuyPlayerCallBackFunc},
    {Tag::NpcShop, Any, "Bán", &ItemActions::maiCallBackFunc},
    {Tag::PlayerTrade, LiesIn<In::Bag>, kPutIn, &ItemActions::ThemTradeCallBackFunc},
    {Tag::PlayerTrade, LiesIn<In::OwnOffer>, kRemove, &ItemActions::ThaoTradeCallBackFunc},
    {Tag::PlayerTrade, Any},
    {Tag::PartnerBag, LiesIn<In::PartnerBag>, kTakeOut, &ItemActions::GetCallBackFunc},
    {Tag::Inventory, LiesIn<In::PartnerBag>, kTakeOut, &ItemActions::GetCallBackFunc},
    {Tag::StoreBox, LiesIn<In::Bag>, "Cất vào", &ItemActions::kuoExCallBackFunc},
    {Tag::StoreBox, Any, kTakeOut, &ItemActions::GetCallBackFunc},
    {{}, LiesIn<In::Expansion1, In::Expansion2, In::Expansion3>, kTakeOut, &ItemActions::GetCallBackFunc},
    {{}, LiesIn<In::Equipment>, kRemove, &ItemActions::ThaoCallBackFunc},
};

/// For an item of which no rule speaks.
std::vector<TooltipButton> ItemMenu(const KUiItemdObject& object) {
    const KItem& item = Item[object.obj.id];
    std::vector<TooltipButton> buttons{{"Sử dụng", &ItemActions::chuanCallBackFunc},
                                       {"Rao", &ItemActions::lianCallBackFunc}};
    if (item.m_GoldId < 1) buttons.push_back({"Ném", &ItemActions::diuCallBackFunc});

    if (item.m_Stackable && !item.IsEquipment() && item.m_Genre != ItemGenre::TownPortal) {
        const TooltipButton split{"Tách", &ItemActions::chaiCallBackFunc}, merge{"Gộp", &ItemActions::GopCallBackFunc};
        // Both buttons appear either way; the genre only decides which stands higher.
        const bool splitFirst = item.m_Genre == ItemGenre::Medicine || item.m_Genre == ItemGenre::Ore;
        buttons.push_back(splitFirst ? split : merge);
        buttons.push_back(splitFirst ? merge : split);
    }
    if (KPlayer::CanBindItemRef(object.obj.id)) {
        // The capture copies the counter before raising it, so the three captions pass slots 0, 1
        // and 2.
        for (int slot = 0; const std::string_view caption : {"Phím 1", "Phím 2", "Phím 3"})
            buttons.push_back({caption, [slot = slot++](const ItemActions& on) { return on.kuaiCallBackFunc(slot); }});
    }
    // The table's rules for the partner's bag match only items lying in that bag, so one in the
    // own bag can still get here.
    if (object.container == In::Bag && IsOpen(Tag::PartnerBag))
        buttons.push_back({"Chuyển qua", &ItemActions::transferToPartnerBagCallback});
    return buttons;
}

}  // namespace

std::vector<TooltipButton> TooltipButtonsFor(const KUiItemdObject& object) {
    for (const Rule& rule : kRules) {
        // The window is tested before the predicate, which FitsFoundry relies on.
        if ((rule.whileOpen && !IsOpen(*rule.whileOpen)) || !rule.holdsFor(object)) continue;
        if (!rule.action) return {};
        return {{rule.caption, rule.action}};
    }
    return ItemMenu(object);
}
