/*
 * Builds a tooltip panel from an item's text lines and closes it at a touch. init() stores the
 * object and the callback, makes an empty panel and passes a pool item to addDialogData(), which
 * is virtual, so a derived tooltip can fill the same panel its own way. The filling stacks rows
 * from the bottom up and sizes and places the panel last, when its extent is known.
 */
#include "ui/item/KuiItemdesc.h"

#include "base/ClientState.h"
#include "core/item/KItem.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/text/Label.h"
#include "ui/item/MountPicture.h"
#include "ui/item/TooltipInFront.h"
#include "ui/item/TooltipLines.h"
#include "ui/item/TooltipPlacement.h"

#include <algorithm>
#include <ranges>
#include <utility>

using namespace engine;

static constexpr Color kPanel{0, 30, 19, 180};
static constexpr float kMargin = 10, kLineGap = 1;

KuiItemdesc* KuiItemdesc::create(const KUiItemdObject& object, OnClose onClose, ItemTooltipMode mode, int openerValue) {
    return make<KuiItemdesc>(object, std::move(onClose), mode, openerValue);
}

bool KuiItemdesc::init(const KUiItemdObject& object, OnClose onClose, ItemTooltipMode mode, int openerValue) {
    if (!Layer::init()) return false;
    // These four are stored before addDialogData() is called below, because it and its overrides
    // read them.
    m_object = object;
    m_onClose = std::move(onClose);
    m_mode = mode;
    m_openerValue = openerValue;

    m_panel = ColorLayer::create(kPanel, kFirstSize);
    // With the anchor at the lower left corner, a position given to the panel is that corner, and
    // the panel grows up and to the right.
    m_panel->setAnchor({0, 0});
    m_panel->setPosition(screen().visible.right() / 2, screen().visible.top() / 2);
    add(m_panel, -1, "tooltip");
    setTouch(TouchMode::OneByOne);
    // The id of shop goods does not count as an index into Item. Both tests come before Item is
    // read.
    const bool isOfPool = object.obj.kind != UiObjKind::ShopGoods && IsItemIndex(object.obj.id);
    if (g_pCoreShell && isOfPool) addDialogData(Item[object.obj.id]);
    return true;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

static Label* AddLabel(Node& panel, const TooltipLine& line, Vec2 place) {
    Label* const label = Label::create(line.text, _language_FontPath, _FontSize);
    label->setAlign(Align::Center);
    label->setOutline({0, 0, 0}, 1);
    label->setColor(line.color);
    label->setAnchor({0, 0});
    label->setPosition(place);
    panel.add(label, 1, line.name);
    return label;
}

void KuiItemdesc::addDialogData(const KItem& item) {
    const float left = AddMountPicture(item);
    const TooltipLines lines = PlainLines(m_object, m_mode);
    std::vector<Label*> labels;
    Size size;
    // y grows upwards, so the last line is laid first. Two lines of height 20 stand at 0 and 21,
    // and the panel becomes 42 high.
    for (const TooltipLine& line : lines | std::views::reverse) {
        // This row is made of two labels and places itself. It is kept out of `labels`, so it
        // neither widens the panel nor gets a box below.
        if (line.name == kStallPriceLine) {
            size.height += AddStallPrice(line, size.height) + kLineGap;
            continue;
        }
        Label* const label = labels.emplace_back(AddLabel(*m_panel, line, {left, size.height}));
        // The width is read before the label gets its box, to learn what the text itself needs;
        // the height is read after, so that it is the boxed label's.
        size.width = std::max(size.width, label->contentSize().width);
        label->setBox({kFirstSize.width, 0});
        size.height += label->contentSize().height + kLineGap;
    }
    // A widest line of 180 gives 190, one of 320 gives 280. Each label then gets this common
    // width, so that the centred lines share one middle.
    size.width = std::min(size.width, kFirstSize.width) + kMargin;
    for (Label* const label : labels) label->setBox({size.width, 0});

    // Added only now, because the labels' boxes must not include the column of the mount picture.
    size.width += left;
    m_panel->setContentSize(size);
    m_leftEdge = m_object.rect.left() - size.width;
    m_panel->setPosition(TooltipPlacement::BesideCell(size, m_object, m_mode, screen().visible));
}

/// Centred on the first width, whatever the panel's will be. Answers the row's height.
float KuiItemdesc::AddStallPrice(const TooltipLine& amountLine, float y) {
    Label* const head = AddLabel(*m_panel, {"stall price head", ItemTexts::UiText("CLIENT_UI_Unit_7") + " "}, {});
    Label* const amount = AddLabel(*m_panel, amountLine, {});
    const Size first = head->contentSize(), second = amount->contentSize();
    // Widths of 100 and 60 put the head at 55 and the amount at 155. A pair wider than 270 starts
    // at 0 instead of left of the panel.
    const float x = std::max((kFirstSize.width - first.width - second.width) / 2, 0.f);
    head->setPosition(x, y);
    amount->setPosition(x + first.width, y);
    return std::max(first.height, second.height);
}

float KuiItemdesc::AddMountPicture(const KItem& item) {
    MountPicture* const picture = MountPicture::create(item);
    if (!picture) return 0;
    picture->setAnchor({0, 0});
    picture->setPosition(kMargin / 2, 0);
    m_panel->add(picture, 2, "mount picture");
    // The picture begins at 5 and the answer adds 10, which leaves 5 on each side: a picture 40
    // wide takes 50.
    return picture->contentSize().width + kMargin;
}

void KuiItemdesc::onEnter() {
    Layer::onEnter();
    KeepTooltipInFront(*this);
}

// --- Closing ---------------------------------------------------------------------------------------------------------

bool KuiItemdesc::touchBegan(const Touch&) {
    if (m_mode == ItemTooltipMode::Link && g_pCoreShell)
        g_pCoreShell->OperationRequest(OperationKind::ClosePlayerStall{.secondList = true});
    Close();
    return true;
}

void KuiItemdesc::Close() {
    // The member is emptied before the call, so the callback runs at most once even if it leads
    // back here, and it runs from a local copy that outlives the member.
    if (const OnClose onClose = std::exchange(m_onClose, {})) onClose();
    remove();
}
