/*
 * Runs the player's own stall from three buttons in the bag window: pricing items, naming the
 * stall, and opening or closing it. Pricing is a mode in which touches on the grid pick an item
 * and open a price dialog, whose answer is checked afresh before it is sent. The name is held in
 * m_stallName and copied to the character, the marketplace and the saved file. Pricing and
 * renaming are refused while the stall is open, and both other buttons end the pricing mode first.
 */
#include "ui/item/StallControls.h"

#include "base/text/ZqTextEncoding.h"
#include "core/item/KItem.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/item/ItemGrid.h"
#include "ui/item/SavedStallName.h"
#include "ui/trade/KuiStallPrice.h"

#include <cmath>

using namespace engine;
using ZqStallMarketplace::UsesPriceTypes;

namespace {

constexpr char kPricing[] = "\\ui\\item\\btn_pricing.spr", kAdvert[] = "\\ui\\item\\btn_title.spr",
               kSell[] = "\\ui\\item\\btn_sell.spr", kSelling[] = "\\ui\\item\\btn_selling.spr";
constexpr Vec2 kPricingAt{55, 70}, kAdvertAt{160, 70}, kStallAt{267, 70};
constexpr int kAdvertTag = 1004, kAdvertZ = 2, kPriceTag = 1005, kPriceZ = 10;

constexpr char kStillPricing[] = "<color=red>Dang dinh gia, hay huy dinh gia moi thao tac.<color>";

void Tell(std::string_view text) { KItemList::ClientShowMsg(text); }
void TellInBox(std::string_view text) { ccMessageBox_new(text, "Thong Bao"); }

}  // namespace

bool StallControls::IsSelling() { return OwnNpc() && OwnNpc()->m_cStallOpen; }

// The buttons call back into this object, so it has to live as long as they can be pressed.
StallControls::StallControls(GameWindow& bag, ItemGrid& grid, std::function<void()> letGo)
    : m_bag(bag), m_grid(grid), m_letGo(std::move(letGo)) {
    m_pricingButton = bag.AddButton(WindowButton(kPricing, [this] { biaoCallBackFunc(); }), kPricingAt);
    bag.AddButton(WindowButton(kAdvert, [this] { gaoCallBackFunc(); }), kAdvertAt);
    m_stallButton = bag.AddButton(WindowButton(kSell, [this] { tanCallBackFunc(); }), kStallAt);
    RefreshStallButton();
}

// --- Pricing ---------------------------------------------------------------------------------------------------------

void StallControls::biaoCallBackFunc() {
    if (IsSelling()) return Tell("Hay dung bay ban truoc khi dinh gia.");
    SetPricingMode(!m_pricing);
}

void StallControls::SetPricingMode(bool on) {
    // Stores the new mode and returns if it was already set, so that a repeated call neither lets
    // go of an item nor closes a dialog.
    if (std::exchange(m_pricing, on) == on) return;
    m_touchMoved = false;
    m_letGo();
    // Turning the mode on closes the name dialog and turning it off closes the price dialog, so
    // the two do not stand side by side.
    m_bag.CloseDialog(on ? kAdvertTag : kPriceTag);
    m_pricingButton->setTintsBranch(true);
    m_pricingButton->setColor(on ? TextColor::kYellow : TextColor::kWhite);
}

void StallControls::TouchMoved(const Touch& touch) {
    const Vec2 way = touch.point - touch.start;
    // Shifts below 1 on both axes are taken for a still finger: (0.5, 0.5) is ignored, (3, 0)
    // counts. The flag also limits the message to once per touch.
    if (m_touchMoved || (std::abs(way.x) < 1 && std::abs(way.y) < 1)) return;
    m_touchMoved = true;
    Tell(kStillPricing);
}

void StallControls::TouchEnded(const Touch& touch) {
    // A touch that moved was already answered by the message and selects nothing. The exchange
    // clears the flag for the next touch.
    if (std::exchange(m_touchMoved, false)) return;
    const auto item = m_grid.Select(touch.point);
    // An empty cell, or an item without a picture, drops the selection and repeats the reminder.
    if (item && ItemLook::HasPicture(Item[item->obj.id])) return OpenPricingDialogForCurrentItem(*item);
    m_grid.ClearSelection();
    Tell(kStillPricing);
}

void StallControls::OpenPricingDialogForCurrentItem(const KUiItemdObject& item) {
    const bool priceTypes = UsesPriceTypes();
    ZqStallMarketplace::PrepareStall();
    if (item.itemId == 0) return;
    // The item's id is captured and not its pool index, which may belong to another item by the
    // time the dialog is confirmed. The price mode is captured too, for comparison with the one
    // then in force. An answer after pricing has ended is refused.
    const auto confirm = [this, id = item.itemId, priceTypes](int price, StallPriceCurrency currency) {
        return m_pricing && ConfirmStallPrice(m_grid, id, priceTypes, price, currency);
    };
    if (!m_bag.OpenDialog(kPriceTag, KuiStallPrice::create(priceTypes, Item[item.obj.id], confirm), kPriceZ))
        Tell("Khong tai duoc giao dien dinh gia.");
}

// Everything is looked up again, since the bag may have changed while the dialog was open. The
// item must still be shown in the grid and lie in the bag's own place, and must be neither bound
// nor locked. False means that no price was set.
bool StallControls::ConfirmStallPrice(const ItemGrid& grid, uint32_t itemId, bool priceTypes, int price,
                                      StallPriceCurrency currency) {
    if (!g_pCoreShell || priceTypes != UsesPriceTypes()) return false;
    const KItemList& list = ClientPlayer().m_ItemList;
    const int index = list.SearchID(itemId);
    if (!IsItemIndex(index) || !grid.Views().contains(index)) return false;
    if (list.Slot(list.SearchItemsIdx(itemId)).pos.place != pos_equiproom) return false;
    if (Item[index].m_Bound > 0 || Item[index].m_SoulLockId > 0) return false;
    return g_pCoreShell->OperationRequest(OperationKind::StallSetPrice{index, price, currency});
}

// --- The stall's name ------------------------------------------------------------------------------------------------

void StallControls::gaoCallBackFunc() {
    if (!g_pCoreShell || !OwnNpc()) return;
    if (IsSelling()) return Tell("Hay dung bay ban truoc khi sua loi rao.");
    SetPricingMode(false);
    if (m_bag.IsDialogOpen(kAdvertTag)) return;

    // The saved file is read only while no name is known, so a name entered earlier is offered
    // again as it was.
    if (m_stallName.empty()) m_stallName = LoadSavedStallName();
    const InputRequest name{.title = KeyText("InputStoreName"),
                            .minimum = 1,
                            .maximum = 36,
                            .kind = InputRequest::kText,
                            .initial = ZqTextEncoding::Tcvn3ToUtf8(m_stallName),
                            .mode = InputMode::Local};
    auto* const input = KuigetStringVN::create(name, [this](const std::optional<std::string>& typed) {
        // A cancelled input arrives without text and leaves the name as it was.
        if (typed) closegaoPadCallback(*typed);
    });
    if (!m_bag.OpenDialog(kAdvertTag, input, kAdvertZ)) return Tell("Khong mo duoc khung nhap loi rao.");
    // Set only after the dialog has opened, for a failure returns above.
    input->convertToTcvn3 = input->allowInnerBlanks = true;
}

// The name is cut to the length that loading also uses, so that what is saved comes back whole.
// The same cut text goes to all its holders.
void StallControls::closegaoPadCallback(std::string_view name) {
    m_stallName = name.substr(0, kLongestStallName);
    SaveStallName(m_stallName);
    if (OwnNpc()) OwnNpc()->m_InfoStrings[NpcInfo::StallText] = m_stallName;
    ZqStallMarketplace::SetStallName(m_stallName);
}

// --- Opening and closing ---------------------------------------------------------------------------------------------

void StallControls::tanCallBackFunc() {
    // A held item is let go and pricing ends before anything is asked, whether the stall is to
    // open or to close.
    m_letGo();
    SetPricingMode(false);
    if (!g_pCoreShell || !OwnNpc()) return;
    if (!IsSelling()) return OpenStall();
    // Closing does not wait for an answer: the button changes back at once.
    g_pCoreShell->OperationRequest(OperationKind::StallStart{false, m_stallName});
    ShowStallButton(false);
}

// Needs at least one priced item and a name. The name is taken from this object, then from the
// character, then from the saved file, and the first that is not empty is used. The caller has
// already checked the core shell and the character.
void StallControls::OpenStall() {
    if (g_pCoreShell->GetGameData(GameDataKind::PricedItemCount{}) < 1) return TellInBox("Chua dinh gia vat pham!");
    if (m_stallName.empty())
        m_stallName = OwnNpc()->GetstrInfo(NpcInfo::StallText).value_or("").substr(0, kLongestStallName);
    if (m_stallName.empty()) m_stallName = LoadSavedStallName();
    if (m_stallName.empty()) return TellInBox("Chua nhap ten cua hang!");
    // Written back to the character because the name may have come from the file.
    OwnNpc()->m_InfoStrings[NpcInfo::StallText] = m_stallName;

    const bool isAsked = g_pCoreShell->OperationRequest(OperationKind::StallStart{true, m_stallName});
    if (UsesPriceTypes()) return;  // the button waits for the server, and refusals have been told
    if (isAsked)
        ShowStallButton(true);
    else
        TellInBox("Khong the buon ban vat pham!");
}

void StallControls::RefreshStallButton() {
    // The exchange returns the state seen last, so the pictures are replaced only when it has
    // changed. Without a character the remembered state is left alone.
    if (OwnNpc() && std::exchange(m_seenSelling, IsSelling()) != IsSelling()) ShowStallButton(IsSelling());
}

void StallControls::ShowStallButton(bool selling) {
    Sprite* const normal = SprPicture(selling ? kSelling : kSell);
    // If the picture cannot be loaded, the button keeps its old look.
    if (!m_stallButton || !normal) return;
    m_stallButton->setNormal(normal);
    m_stallButton->setPressedNode(SprPicture(selling ? kSelling : kSell, 1));
}
