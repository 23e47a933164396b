/*
 * Shows the goods of one player's stall, read from the core, and opens a tooltip for the one
 * touched. init builds the name and the grid from the layout file, then calls RefreshTypedSeller,
 * which sets the seller and has UpdateItem fill the grid. Later calls of these two replace the
 * contents in the same window. When it exits, the core is told that the stall is closed.
 */
#include "ui/trade/KuiPlayerShopVN.h"

#include "base/data/KResourceIniFile.h"
#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "core/item/KItem.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/Captions.h"
#include "ui/item/BagPage.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>

using namespace engine;

namespace {

const WindowStyle kStyle{.backing = true, .claims = Claims::Everything};
constexpr ItemStyle kItems{.inset = 1, .fitMargin = 2, .countFromCell = true, .standIn = false, .z = 1};
constexpr float kStripMargin = 5, kStripHeight = 30;

struct Layout {
    std::string frame;
    GridGeometry grid;
    // Its y counts down from the top edge, while the frame counts up from the bottom: in a frame
    // 400 high, 58 becomes 342.
    Vec2 nameFromTop;
    float nameSize;
    Color nameColor;
};

Layout LoadLayoutConfig() {
    constexpr long kFarthest = 10'000;
    KResourceIniFile ini;
    ini.Load("\\ui\\ui3\\player_store.ini");
    const auto number = [&](std::string_view section, std::string_view key, float usual) -> float {
        // The usual value stands in only for a missing key. Text without a number is read as 0,
        // and large numbers are held within 10,000 either way.
        const std::string* const text = ini.GetValue(section, key);
        return text ? std::clamp(std::strtol(text->c_str(), nullptr, 10), -kFarthest, kFarthest) : usual;
    };
    // Goes through int because converting a float outside the range of uint8_t directly is
    // undefined.
    const auto channel = [&](std::string_view key, float usual) { return uint8_t(int(number("Name", key, usual))); };
    return {.frame = ini.GetString("Frame", "Spr", "\\ui\\spr\\khungshopplayer.spr"),
            .grid = {.columns = BagPage::kColumns,
                     .rows = BagPage::kRows,
                     .left = number("Grid", "StartX", 23),
                     .top = number("Grid", "StartY", 59),
                     .cell = number("Grid", "Cell", 28),
                     .gap = number("Grid", "Gap", 0)},
            .nameFromTop = {number("Name", "X", 72), number("Name", "YFromTop", 58)},
            .nameSize = number("Name", "FontSize", 12),
            .nameColor = {channel("R", 255), channel("G", 255), channel("B", 0)}};
}

// Asks the core anew at each call, so the answer may differ from what the grid shows. Without a
// core there are no goods.
std::vector<KUiStallRow> Goods() {
    return g_pCoreShell ? g_pCoreShell->GetGameData(GameDataKind::ViewedStallItems{}) : std::vector<KUiStallRow>{};
}

/// A purchase empties the core's view at once, while the pictures stay until the new goods have come.
bool IsStillListed(const KUiItemdObject& shown) {
    // The index alone is not enough, as another item may have taken the same place in Item; its
    // m_ID tells them apart.
    return std::ranges::any_of(
        Goods(), [&](const KUiStallRow& row) { return row.obj == shown.obj && Item[row.obj.id].m_ID == shown.itemId; });
}

}  // namespace

KuiPlayerShopVN* KuiPlayerShopVN::create(const KUiPlayerItem& seller, OnClose onClose) {
    return make<KuiPlayerShopVN>(seller, std::move(onClose));
}

bool KuiPlayerShopVN::init(const KUiPlayerItem& seller, OnClose onClose) {
    const Layout layout = LoadLayoutConfig();
    if (!GameWindow::init(SprPicture(layout.frame), kStyle, std::move(onClose))) return false;
    m_name = AddCaption(frame(), {.name = "stall-seller",
                                  .place = {layout.nameFromTop.x, frameSize().height - layout.nameFromTop.y},
                                  .size = layout.nameSize,
                                  .color = layout.nameColor,
                                  .anchor = Caption::kLowerLeft});
    m_goods.emplace(frame(), layout.grid, kShopGoodsContainer, kItems);
    // Comes last, since it writes to m_name and fills m_goods, which must both exist by then.
    RefreshTypedSeller(seller);
    return true;
}

void KuiPlayerShopVN::RefreshTypedSeller(const KUiPlayerItem& seller) {
    m_sellerId = seller.id;
    m_name->setText(ServerTextNormalize::StripColorTags(PlayerNameToUtf8(seller.name)));
    UpdateItem();
}

void KuiPlayerShopVN::UpdateItem() {
    CloseDialog(kItemTooltipTag);  // its price may no longer be that of the goods
    m_goods->Clear();
    for (const KUiStallRow& row : Goods()) {
        // An item that covers no cell cannot be placed in the grid.
        if (row.width < 1 || row.height < 1) continue;
        if (ItemView* const view = m_goods->Add(row)) view->ShowFree(ItemLook::kUnwearableLater);
    }
}

bool KuiPlayerShopVN::InCloseStrip(Vec2 point) const {
    // In the frame's own coordinates: a frame 300 wide has the strip from x 5 to 295 and y 5 to
    // 35.
    const Rect strip{{kStripMargin, kStripMargin}, {frameSize().width - 2 * kStripMargin, kStripHeight}};
    return strip.contains(frame().toLocal(point));
}

bool KuiPlayerShopVN::touchBegan(const Touch& touch) {
    // The strip is tested first, so it wins over goods that lie beneath it.
    if (InCloseStrip(touch.point))
        buttonCallBackFunc();
    else if (const auto goods = m_goods->Select(touch.point); goods && IsStillListed(*goods))
        OpenItemTooltip(*this, *goods, {.mode = ItemTooltipMode::Bag, .openerValue = static_cast<int>(m_sellerId)});
    return true;
}

void KuiPlayerShopVN::onExit() {
    // Sent here and not in touchBegan, so that it goes out whichever way the window is closed.
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::ClosePlayerStall{});
    GameWindow::onExit();
}
