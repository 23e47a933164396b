/*
 * Shows shop goods with their price, and buys a number of them. Opening it looks the offer up,
 * lays out its lines from the bottom up and remembers a key of what was shown. The buy button
 * opens a quantity box as a child of the tooltip, and its answer comes back to
 * closesavemonybiaoPadCallback. There the offer is looked up again, and the request goes out only
 * if its key is still the one remembered.
 */
#include "ui/item/ShopTooltip.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/RichTags.h"
#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "ui/common/Captions.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/item/ItemLook.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/TooltipLines.h"
#include "widgets/ZqActionButton.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr float kMargin = 10, kLineGap = 1;
static constexpr int kMenuTag = 1001, kQuantityTag = 1005;
static constexpr Vec2 kQuantityShift{-120, 0};

std::string GoodsKey(const ShopOffer& offer) {
    if (!offer.goods) return {};
    const KItem& goods = *offer.goods;
    return FormatText("%d/%d/%d/%d/%d/%d/%d/%s/%s", static_cast<int>(goods.m_Genre), goods.m_DetailType,
                      goods.m_ParticularType, goods.m_Level, goods.m_Width, goods.m_Height, goods.m_StackCount,
                      goods.m_Name, ItemLook::PicturePath(goods)) +
           FormatText("/%d/%d/%d/%d", offer.goodsIndex, offer.unitPrice, offer.currencySelector, offer.currencyKind);
}

void ShopTooltip::Open(Node& window, int goodsId, Rect cell, int width, int z) {
    KUiItemdObject goods;
    goods.obj = {UiObjKind::ShopGoods, goodsId};
    goods.container = kShopGoodsContainer;
    goods.width = width;
    goods.rect = cell;
    // The older tooltip has to go first, because both use the same tag.
    window.removeChild(kItemTooltipTag);
    window.add(make<ShopTooltip>(goods), z, kItemTooltipTag);
}

bool ShopTooltip::init(const KUiItemdObject& goods) {
    if (!KuiItemdesc::init(goods, {}, ItemTooltipMode::Container, ItemTooltipOptions::kNoOpener)) return false;
    // Without the core shell the tooltip still opens, but gets neither a description nor a button.
    if (!g_pCoreShell) return true;
    addshopdesc();
    if (!g_GameWorld || !g_GameWorld->windows().IsOpen(WorldWindowTag::DynamicShop)) AddBuyButton();
    return true;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void ShopTooltip::addshopdesc() {
    const ShopOffer offer = ShopOffer::Find(object().obj.id);
    if (!offer.goods) {
        RefuseInBox("Item_Dest_NULL");
        return;
    }
    // Kept for the moment of buying, when the offer may have changed under the open tooltip.
    m_shownKey = GoodsKey(offer);
    AddLines(GoodsLines(offer), AddMountPicture(*offer.goods));
    Place();
}

static Node* LineNode(const TooltipLine& line, float width) {
    using namespace ServerTextNormalize;
    return ZqLegacyRichBitmapText::create(ToTcvn3RichText(line.text, ZqSourceEncoding::Utf8), _FontSize, {width, 0},
                                          line.color);
}

// Lines are first built with width 0 to measure them, and those above the limit are built again at
// the limit. With a limit of 300 and lines of 420 and 180, the first is rebuilt at 300, the box is
// 310 wide with its margin, and the second starts 65 from the left edge.
void ShopTooltip::AddLines(const TooltipLines& lines, float left) {
    std::vector<Node*> nodes;
    float widest = 0;
    for (const TooltipLine& line : lines)
        widest = std::max(widest, nodes.emplace_back(LineNode(line, 0))->contentSize().width);
    widest = std::min(widest, kFirstSize.width);

    Size size{widest + kMargin, 0};
    // Heights add up from the bottom, so the last line is placed first and the first one ends on
    // top.
    for (size_t i = lines.size(); i-- > 0;) {
        Node* const node = nodes[i]->contentSize().width > widest ? LineNode(lines[i], widest) : nodes[i];
        node->setPosition(left + std::floor((size.width - node->contentSize().width) / 2), size.height);
        panel().add(node, 1, lines[i].name);
        size.height += node->contentSize().height + kLineGap;
    }
    // The room at the left, which the mount's picture takes, is added to the width of the text.
    panel().setContentSize({left + size.width, size.height});
}

void ShopTooltip::Place() {
    const Rect visible = screen().visible;
    const Size size = panel().contentSize();
    Vec2 place = TooltipPlacement::BesideCell(size, object(), mode(), visible);
    // Where the tooltip does not fit left of the cell it goes to the right, beyond the width to be
    // kept clear. KeptOnScreen then corrects what still sticks out.
    if (object().rect.left() - size.width < visible.left()) place.x = object().rect.left() + object().width;
    setLayerPos(TooltipPlacement::KeptOnScreen(place, size, visible));
}

// --- Buying ----------------------------------------------------------------------------------------------------------

void ShopTooltip::AddBuyButton() {
    MenuItem* const button =
        ZqActionButton::CreateForLegacyPath("\\ui\\btn_equip\\buy.spr", [this](MenuItem&) { BuyCallBackFunc(); });
    if (!button) return;
    button->setName("Mua");
    Menu* const menu = Menu::create({button});
    add(menu, 3, kMenuTag);
    ZqActionButton::DockTooltipMenu(menu, &panel());
}

void ShopTooltip::BuyCallBackFunc() {
    constexpr int kGoodsIds = 1024;
    // Keeps a second press from opening another quantity box, or from asking again while the
    // tooltip is about to close.
    if (m_answered || child(kQuantityTag)) return;
    if (object().obj.id >= kGoodsIds) {
        RefuseInLine("Item_Error");
        return;
    }
    const InputRequest digits{.title = KeyText("ITEM_DESC_QUANTITY"),
                              .minimum = 1,
                              .maximum = 999,
                              .kind = InputRequest::kNumber,
                              .mode = InputMode::Local};
    auto* const input =
        KuigetStringVN::create(digits, [this](const auto& typed) { closesavemonybiaoPadCallback(typed); });
    if (!input) return;
    // The box is added under kQuantityTag, by which the next press finds it.
    input->setPosition(position() + kQuantityShift);
    add(input, 6, kQuantityTag);
}

void ShopTooltip::closesavemonybiaoPadCallback(const std::optional<std::string>& typed) {
    // Set before anything else, so that one tooltip gives at most one answer. Closing goes through
    // once, because the quantity box is a child of this tooltip and its callback is still running.
    // A cancelled box closes the tooltip as well.
    m_answered = true;
    once("close", {}, [this] { Close(); });
    if (!typed || !g_pCoreShell) return;

    // The offer is fetched anew, as the shop can change while the player types. Goods that have
    // gone give an empty key, which differs from the one shown. The typed number is clamped, so 0
    // buys one piece.
    const int id = object().obj.id;
    if (GoodsKey(ShopOffer::Find(id)) != m_shownKey)
        RefuseInLine("Item_Error");
    else
        g_pCoreShell->OperationRequest(
            OperationKind::ShopBuy{id, std::clamp(TypedNumber(*typed), 1, ShopOffer::kMostPieces)});
}
