/*
 * Draws the goods of a shop as a paged grid of pictures and passes the player's purchase on to
 * g_pCoreShell. The rows are read while the window opens and laid out into pages; turning a page
 * rebuilds the nodes from these kept rows. A touch picks one of the goods shown, and the buy
 * control works with the row id it leaves in m_selected. A page change drops that selection, so a
 * purchase names a row of the page in view.
 */
#include "ui/trade/KuiShopVN.h"

#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/records/ItemListRecords.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/node/Action.h"
#include "engine/widget/Menu.h"
#include "ui/common/Captions.h"
#include "ui/item/ItemLook.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/ShopTooltip.h"

#include <algorithm>

using namespace engine;

static constexpr char kFrame[] = "\\ui\\spr\\cuahang.spr";
static constexpr float kScale = 1.2f, kFromScreenEdge = 40;
// A piece of 2 by 3 cells gets a box of 56 by 84. The margin comes off the whole length of a side,
// so its picture may fill 52 by 80.
static constexpr int kCell = 28, kGridLeft = 24, kGridTop = 44, kPictureMargin = 4;
static constexpr Color kUnwearable{150, 80, 80};

KuiShopVN* KuiShopVN::create(int shop, OnClose onClose) { return make<KuiShopVN>(shop, std::move(onClose)); }

bool KuiShopVN::init(int shop, OnClose onClose) {
    const WindowStyle style{.scale = kScale, .backing = true, .claims = Claims::Everything, .dragBy = DragBy::Frame};
    if (!GameWindow::init(SprPicture(kFrame), style, std::move(onClose))) return false;
    const Rect visible = screen().visible;
    // frameSize() is unscaled, hence the factor. Half the scaled width is added so that the left
    // edge, not the middle, stays 40 units from the screen's.
    PlaceFrame({visible.left() + frameSize().width * kScale / 2 + kFromScreenEdge, visible.center().y});
    frame().add(m_goods = Node::create(), 1, "goods");
    AddControls();
    // m_goods has to exist by now, because UpdateData ends in SetPage, which empties it. Without a
    // core shell the window opens with no rows.
    if (g_pCoreShell) UpdateData(shop);
    return true;
}

/// The frame's picture shows them.
void KuiShopVN::AddControls() {
    const auto addControl = [this](std::string_view name, Vec2 middle, float width, std::function<void()> action) {
        const auto veil = [&](uint8_t alpha) { return ColorLayer::create({255, 255, 255, alpha}, {width, 24}); };
        AddButton(MenuItem::create(veil(0), veil(35), nullptr, [action](MenuItem&) { action(); }), middle)
            ->setName(name);
    };
    addControl("shop back", {52, 47}, 32, [this] { TurnPage(-1); });
    addControl("shop next", {180, 47}, 32, [this] { TurnPage(+1); });
    addControl("shop buy", {81, 18}, 44, [this] { buyCallBackFunc(); });
    addControl("shop close", {172, 18}, 48, [this] { buttonCallBackFunc(); });
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiShopVN::UpdateData(int shop) {
    const std::vector<KUiShopRow> rows = g_pCoreShell->GetDataDynamicShop(shop).rows;
    std::vector<ShopPages::Cells> sizes;
    for (const KUiShopRow& row : rows) sizes.push_back({row.width, row.height});
    // m_rows.size() is the running index that joins place n with row n. This needs m_rows to be
    // empty at the start and LayOut to answer in the order of `sizes`.
    for (const ShopPages::Place& place : ShopPages::LayOut(sizes))
        m_rows.push_back({rows[m_rows.size()].obj.id, place});
    SetPage(0);
}

void KuiShopVN::SetPage(int page) {
    m_goods->removeChildren();
    m_shown.clear();
    m_selected.reset();
    // The old page is cleared before this test, and m_page keeps its value if the test fails. The
    // last row stands for the highest page, so pages must not decrease along m_rows.
    if (m_rows.empty() || page < 0 || page > m_rows.back().place.page) return;
    m_page = page;
    for (const Row& row : m_rows)
        if (row.place.page == page) AddObject(row);
}

/// Goods that the table does not list are for game masters, but for some ores that high levels see.
static bool IsOnShow(const KItem& goods) {
    // The level is the lowest that sees the ore: at 120 the type 1642 shows, while 1644 stays
    // hidden until 150.
    constexpr struct { int particular, level; } kOres[] = {{1127, 120}, {1642, 120}, {1644, 150}, {1645, 150}};
    const KNpc* const own = ClientPlayer().Character();
    if (goods.m_Reserved9 || (own && own->m_bGameMaster)) return true;
    return own && goods.m_Genre == ItemGenre::Ore && goods.m_DetailType == 1 &&
           std::ranges::any_of(kOres, [&](const auto& ore) {
               return goods.m_ParticularType == ore.particular && own->m_nLevel >= ore.level;
           });
}

static Node* GoodsCell(const KItem& goods, Size size) {
    Node* const cell = Node::create();
    cell->setContentSize(size);
    if (ItemLook::ShowsCount(goods))
        AddCaption(*cell, {.name = "stack",
                           .place = {size.width - 2, 0},
                           .color = TextColor::kYellow,
                           .text = std::to_string(goods.m_StackCount),
                           .anchor = {1, 0},
                           .box = {37, 16},
                           .align = Align::Right});
    return cell;
}

void KuiShopVN::AddObject(const Row& row) {
    const ShopOffer offer = ShopOffer::Find(row.id);
    Sprite* const picture =
        offer.goods && IsOnShow(*offer.goods) ? Sprite::create(ItemLook::PictureOrStandIn(*offer.goods)) : nullptr;
    // A row that is skipped leaves a gap in the grid, as the places were laid out before.
    if (!picture) return;

    // Goods that are listed twice are shown once, for the later row.
    if (const auto twin = std::ranges::find(m_shown, offer.goodsIndex, &Shown::goodsIndex); twin != m_shown.end()) {
        twin->picture->remove();
        twin->cell->remove();
        m_shown.erase(twin);
    }

    const Size size{float(row.place.width * kCell), float(row.place.height * kCell)}, own = picture->contentSize();
    // Grid rows count downwards but node coordinates rise, so the height is subtracted too. For x
    // = 2, y = 1 and two cells of height the corner is 24 + 56 = 80 across and 44 + 28 + 56 = 128
    // below the frame's top.
    const Rect box{
        {float(kGridLeft + row.place.x * kCell), frameSize().height - kGridTop - row.place.y * kCell - size.height},
        size};
    // The 1.f keeps small pictures from being enlarged. A picture of 104 by 40 in a box of 56 by
    // 56 gets min(52 / 104, 52 / 40, 1) = 0.5 and becomes 52 by 20.
    const float fit =
        std::min({(size.width - kPictureMargin) / own.width, (size.height - kPictureMargin) / own.height, 1.f});
    picture->setContentSize({own.width * fit, own.height * fit});
    picture->setPosition(box.center());
    if (g_pCoreShell->GetGameData(GameDataKind::ItemCannotEquip{{UiObjKind::ShopGoods, row.id}}))
        picture->setColor(kUnwearable);

    Node* const cell = GoodsCell(*offer.goods, size);
    cell->setPosition(box.origin + Vec2{1, 1});
    m_goods->add(picture, 1, FormatText("item_%u", offer.goodsIndex + 1));
    m_goods->add(cell, 0, FormatText("color_%d", offer.goodsIndex + 1));
    m_shown.push_back({row.id, offer.goodsIndex, picture, cell});
}

// --- What the player does --------------------------------------------------------------------------------------------

bool KuiShopVN::touchBegan(const Touch& touch) {
    m_selected.reset();
    for (const Shown& shown : m_shown) {
        if (m_selected || !shown.cell->hit(touch.point)) {
            // The tint has to stop first, or it would go on changing the colour after the reset.
            // This branch also takes further hits once one of the goods is selected.
            shown.picture->stopActions();
            shown.picture->setColor(TextColor::kWhite);
            continue;
        }
        m_selected = shown.id;
        shown.picture->run(tintBy(Seconds{0.2}, 0, -255, -255));
        ShopTooltip::Open(*this, shown.id, getRect(*shown.cell), static_cast<int>(shown.picture->contentSize().width),
                          2);
    }
    return GameWindow::touchBegan(touch);
}

void KuiShopVN::TurnPage(int by) {
    CloseDialog(kItemTooltipTag);
    const int page = m_page + by;
    // SetPage would blank the grid for a page out of range, so the bounds are tested here and the
    // current page stays at either end.
    if (!m_rows.empty() && page >= 0 && page <= m_rows.back().place.page) SetPage(page);
}

void KuiShopVN::buyCallBackFunc() {
    if (m_selected)
        g_pCoreShell->OperationRequest(OperationKind::ShopBuy{*m_selected});
    else
        RefuseInBox("Item_Miss_Error");
}
