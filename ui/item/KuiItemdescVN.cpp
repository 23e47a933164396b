/*
 * Fills and runs the tooltip that windows and chat links open. addDialogData() lays out the lines,
 * then Place() scales and positions the panel, and outside links a menu of actions is docked to
 * it. A tap on a button runs through Act(), which only notes that the tooltip should close;
 * update() closes it later. A panel with a drag range follows one finger up and down, and
 * setLayerPos() takes the buttons along on every move.
 */
#include "ui/item/KuiItemdescVN.h"

#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "base/text/RichTags.h"
#include "core/item/KItem.h"
#include "core/wager/ZqOtt.h"
#include "engine/app/App.h"
#include "engine/node/Shapes.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "ui/common/KuigetStringVN.h"
#include "ui/common/ZqLegacyRichBitmapText.h"
#include "ui/item/ItemActions.h"
#include "ui/item/ItemLook.h"
#include "ui/item/OttNativeItemTooltip.h"
#include "ui/item/TooltipButtons.h"
#include "ui/item/TooltipLines.h"
#include "widgets/ZqActionButton.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr float kPadding = 36, kScreenMargin = 6;
static constexpr int kMenuTag = 1001, kSplitInputTag = 1006;
static constexpr Vec2 kSplitInputShift{-120, 0};

// The form for links: opaque, between two borders, with the item's picture in a box at the upper left.
static constexpr Color kLinkPanel{2, 38, 23};
static constexpr char kLinkBorder[] = "ui/spr/border_tooltip.png";
static constexpr int kTopBorderTag = 93110, kBottomBorderTag = 93111;
static constexpr float kLinkPictureColumn = 94, kLinkGap = 4, kLinkBox = 62;
static constexpr ColorF kLinkBoxLine{0.549f, 1, 1, 0.72f};
static constexpr Rect kUsualChat{{8, 42}, {430, 170}};

KuiItemdescVN* KuiItemdescVN::create(const KUiItemdObject& object, OnClose onClose, ItemTooltipMode mode,
                                     int openerValue) {
    // The staking form needs both the opener value and the container to name the bag. IsItemIndex
    // is asked before Item is read below.
    const bool isInBag = openerValue == ItemTooltipOptions::kFromBag && object.container == ItemContainerKind::Bag;
    if (isInBag && IsItemIndex(object.obj.id) && ZqOtt::Current().state.phase == ZqOtt::OttPhase::Playing)
        return OttNativeItemTooltip::createForOtt(object, std::move(onClose), mode, Item[object.obj.id].m_ID,
                                                  OttTooltipAction::Stake);
    return make<KuiItemdescVN>(object, std::move(onClose), mode, openerValue);
}

// The object has no cell to stand beside, which does no harm: in Link mode Place() goes by the
// chat panel instead.
KuiItemdescVN* KuiItemdescVN::createForLink(int item, OnClose onClose) {
    KUiItemdObject object;
    object.obj = {UiObjKind::Item, item};
    return create(object, std::move(onClose), ItemTooltipMode::Link);
}

KuiItemdescVN* OpenItemTooltip(Node& window, const KUiItemdObject& object, ItemTooltipOptions options) {
    // The older tooltip goes first, as both use the same tag and a window is to have one at a
    // time.
    window.removeChild(kItemTooltipTag);
    auto* const tooltip = KuiItemdescVN::create(object, std::move(options.onClose), options.mode, options.openerValue);
    window.add(tooltip, options.z, kItemTooltipTag);
    return tooltip;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiItemdescVN::addDialogData(const KItem& item) {
    const bool isLink = mode() == ItemTooltipMode::Link;
    // Made early because it decides the left column, but added to the panel only in
    // FinishLinkFrame(), which needs the final height.
    Sprite* const picture = isLink ? Sprite::create(ItemLook::Picture(item)) : nullptr;
    const float mount = AddMountPicture(item), left = picture ? std::max(mount, kLinkPictureColumn) : mount;
    const float border = isLink ? AddLinkBorders() : 0, bottom = border > 0 ? border + kLinkGap : 0;

    const Size lines = AddLines(EditionLines(object(), mode()), {left, bottom});
    // A border of 12 gives a bottom of 16, kept free below and above the lines: lines of height
    // 200 make a panel of 233.
    panel().setContentSize({left + lines.width, lines.height + 1 + 2 * bottom});
    if (isLink) FinishLinkFrame(picture, border);
    // Comes before the menu, since AddActionMenu() docks the buttons to the panel where it then
    // stands.
    Place();
    if (!isLink) AddActionMenu();
}

static Node* LineNode(const TooltipLine& line, float width) {
    const std::string text =
        ServerTextNormalize::ToTcvn3RichText(line.text, ServerTextNormalize::ZqSourceEncoding::Utf8);
    // A reduction that would leave nothing is ignored: 14 less 2 gives 12, but 14 less 20 stays
    // 14.
    const float size = _FontSize > line.smaller ? _FontSize - line.smaller : _FontSize;
    return ZqLegacyRichBitmapText::create(text.empty() ? " " : text, static_cast<int>(size), {width, 0}, line.color);
}

/// Only a line that is wider than the screen is broken.
Size KuiItemdescVN::AddLines(const TooltipLines& lines, Vec2 corner) {
    // Works in two passes: each line is first built unbroken to learn its width, then those too
    // wide for the panel are built again with a limit.
    std::vector<Node*> nodes;
    float widest = kFirstSize.width;
    for (const TooltipLine& line : lines)
        widest = std::max(widest, nodes.emplace_back(LineNode(line, 0))->contentSize().width);

    // With a visible width of 800 the panel's limit is 794. A widest line of 300 gives 336; one of
    // 900 gives 794 and is rebuilt to break there. Short texts still give 306, as `widest` starts
    // at 270.
    Size size{std::min(widest + kPadding, screen().visible.size.width - kScreenMargin), 0};
    // Runs from the last line to the first, because rows are stacked upwards from `corner`. The
    // test comes before the decrement, so the unsigned index ends properly at 0 and an empty list
    // is skipped.
    for (size_t i = lines.size(); i-- > 0;) {
        Node* const node = nodes[i]->contentSize().width > size.width ? LineNode(lines[i], size.width) : nodes[i];
        // Rounded down so that a centred line starts on a whole unit: 336 less 271 leaves 65, and
        // the line starts at 32.
        node->setPosition(corner + Vec2{std::floor((size.width - node->contentSize().width) / 2), size.height});
        panel().add(node, 1, lines[i].name);
        size.height += node->contentSize().height;
    }
    return size;
}

/// Answers the height of one; 0 without their picture.
float KuiItemdescVN::AddLinkBorders() {
    for (const int tag : {kTopBorderTag, kBottomBorderTag}) panel().add(Sprite::create(kLinkBorder), 6, tag);
    const Node* const top = panel().child(kTopBorderTag);
    // Without the border picture the panel also keeps its translucent colour, as the two calls
    // below are skipped.
    if (!top) return 0;
    panel().setColor(kLinkPanel);
    panel().setOpacity(255);
    return top->contentSize().height;
}

void KuiItemdescVN::FinishLinkFrame(Node* picture, float border) {
    const Size size = panel().contentSize();
    // `side` serves as anchor and as factor of the height: 1 hangs a strip by its upper edge from
    // the panel's top, 0 stands it on the bottom. The strips are stretched in width only.
    for (const auto& [tag, side] : {std::pair{kTopBorderTag, 1.f}, {kBottomBorderTag, 0.f}}) {
        Node* const strip = panel().child(tag);
        if (!strip) continue;
        strip->setAnchor({0, side});
        strip->setPosition(0, side * size.height);
        strip->setScale(size.width / strip->contentSize().width, 1);
    }
    if (!picture) return;

    const Size own = picture->contentSize();
    // The inner width is 54. A picture of 27 by 54 would be 108 high at that width, so the box
    // wants 116 with its gaps.
    const float inner = kLinkBox - 2 * kLinkGap, wanted = inner / own.width * own.height + 2 * kLinkGap;
    // The box gets the wanted height if the panel has room between its borders, but is not made
    // lower than 62.
    const float height = std::max(std::min(size.height - 2 * border - 10, wanted), kLinkBox);
    // In a panel of 233 with borders of 12, a box of 116 starts at 102, just under the upper
    // border. The max keeps it above the lower border when the panel is short.
    const Rect box{{kLinkGap, std::max(size.height - border - height - 3, border + kLinkGap)}, {kLinkBox, height}};
    // The limit of 1 keeps a small picture at its own size; a larger one shrinks evenly until both
    // sides fit.
    picture->setScale(std::min({inner / own.width, (height - 2 * kLinkGap) / own.height, 1.f}));
    picture->setPosition(box.center());
    panel().add(picture, 1, "picture");

    Shapes* const outline = Shapes::create();
    outline->lineWidth = 1;
    outline->rect(box, kLinkBoxLine, false);
    panel().add(outline, 2);
}

// --- Where it stands -------------------------------------------------------------------------------------------------

static Rect ChatPanelRect() {
    if (g_GameWorld) return g_GameWorld->chat().history().GetMainChatPanelRect();
    return {screen().visible.origin + kUsualChat.origin, kUsualChat.size};
}

void KuiItemdescVN::Place() {
    using namespace TooltipPlacement;
    const Rect visible = screen().visible;
    // The scale must be set first: bounds() below gives the scaled size, and the placing and the
    // drag range count with that.
    panel().setScale(Scale(panel().contentSize().height, visible));
    const Size size = panel().bounds().size;
    Vec2 place = mode() == ItemTooltipMode::Link
                     ? BesideChat(size, ChatPanelRect(), visible)
                     : KeptOnScreen(BesideCell(size, object(), mode(), visible), size, visible);
    m_dragRange = DragRangeOf(size.height, visible);
    // Starts a draggable panel inside its range, so that the first drag does not make it jump.
    if (m_dragRange) place.y = std::clamp(place.y, m_dragRange->lowest, m_dragRange->highest);
    setLayerPos(place);
}

// setLayerPosY() of the base comes through here too, so the buttons also follow a drag.
void KuiItemdescVN::setLayerPos(Vec2 position) {
    KuiItemdesc::setLayerPos(position);
    ZqActionButton::DockTooltipMenu(m_menu, &panel());
}

// On a panel that can be dragged, a touch inside begins a drag and does not close it; one beside
// it still does.
bool KuiItemdescVN::touchBegan(const Touch& touch) { return BeginDrag(touch) || KuiItemdesc::touchBegan(touch); }

bool KuiItemdescVN::BeginDrag(const Touch& touch) {
    if (!m_dragRange || !panel().hit(touch.point)) return false;
    m_drag = Drag{touch.id, panel().position().y};
    return true;
}

void KuiItemdescVN::touchMoved(const Touch& touch) {
    // Other fingers are ignored. A drag exists only if BeginDrag() found a range, so m_dragRange
    // may be read below.
    if (!m_drag || m_drag->finger != touch.id) return;
    // Counts from where the drag began, not from the last event, so clamping adds up no error: a
    // panel at -50 and a finger gone from 100 to 130 give -20.
    setLayerPosY(std::clamp(m_drag->panelY + touch.point.y - touch.start.y, m_dragRange->lowest, m_dragRange->highest));
}

void KuiItemdescVN::touchCancelled(const Touch& touch) {
    if (m_drag && m_drag->finger == touch.id) m_drag.reset();
}

// --- What its buttons do ---------------------------------------------------------------------------------------------

void KuiItemdescVN::AddActionMenu() {
    std::vector<MenuItem*> items;
    for (const TooltipButton& button : TooltipButtonsFor(object())) {
        // The action is copied into the callback, because `button` belongs to a list that ends
        // with this loop.
        auto* const item =
            ZqActionButton::CreateUtf8(button.caption, [this, action = button.action](MenuItem&) { Act(action); });
        if (item) items.emplace_back(item)->setName(button.caption);
    }
    if (items.empty()) return;
    m_menu = Menu::create(items);
    add(m_menu, 3, kMenuTag);
    ZqActionButton::DockTooltipMenu(m_menu, &panel());
    // Needed for closing: Act() merely sets a flag, and update() is what acts on it. Without
    // buttons there is nothing to wait for.
    setUpdating(true);
}

void KuiItemdescVN::Act(const std::function<bool(const ItemActions&)>& action) {
    if (m_closeRequested) return;  // two fingers in one frame
    // The action's answer decides whether to close. Close() is not called here, since the button
    // whose callback is running belongs to this tooltip and would be removed with it.
    m_closeRequested = action(ItemActions({object(), openerValue(), parent(), [this] { return AskSplitCount(); }}));
}

bool KuiItemdescVN::AskSplitCount() {
    // A second tap while the input is open adds no other one and counts as success.
    if (child(kSplitInputTag)) return true;
    const InputRequest digits{.title = Tcvn3("Số lượng tách"),
                              .minimum = 1,
                              .maximum = 9,
                              .kind = InputRequest::kNumber,
                              .initial = "1",
                              .mode = InputMode::Local};
    auto* const input = KuigetStringVN::create(digits, [this](const std::optional<std::string>& typed) {
        // No value means that nothing was entered, and the tooltip stays as it is. A typed count
        // goes through Act(), so it is dropped if closing was already requested.
        if (typed) Act([&](const ItemActions& actions) { return actions.splitCountCallBackFunc(*typed); });
    });
    if (!input) return false;
    input->setPosition(position() + kSplitInputShift);
    add(input, 6, kSplitInputTag);
    return true;
}

void KuiItemdescVN::update(Seconds) {
    if (m_closeRequested) Close();
}
