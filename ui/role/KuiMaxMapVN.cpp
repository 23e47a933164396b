/*
 * Shows the open map with its people and sends the player walking to a chosen place. init builds
 * the board, the picture in its viewport, the list and the coordinate boxes, in that order.
 * Touches that begin on the picture go to the viewport, which tells a tap from a drag, and a tap
 * ends in handleMapTap. A person in the list takes the same way, while typed coordinates go
 * through startCoordinateSearch, which needs no picture. Both ways share the walk in g_fp and
 * start it through ZqMinimapPath, and both refuse while the assistant is playing.
 */
#include "ui/role/KuiMaxMapVN.h"

#include "assistant/nav/KPathFollower.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "base/ClientState.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "game/hud/MapPictures.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/RowList.h"
#include "ui/role/MapViewport.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr std::string_view kFrame = "ui/minimap/style_a_frame.png";
constexpr Size kFrameSize{618, 383};
constexpr float kScreenMargins = 16;
constexpr Color kGold{245, 218, 130}, kPale{245, 226, 156};

constexpr Caption kTitle{.name = "title", .place = {309, 360}, .size = 16, .color = kGold, .text = "Bản đồ", .z = 8};
// These are in the units of the unscaled frame; init scales the whole board, so they fit together
// on each screen.
constexpr Rect kViewport{{169, 82}, {425, 250}}, kList{{24, 94}, {111, 224}}, kIndicator{{143, 94}, {5, 224}};
constexpr float kRowPitch = 44.8f;
constexpr int kFirstRowTag = 1000;

constexpr Size kBoxSize{62, 28};
constexpr Vec2 kXBox{195, 44}, kYBox{298, 44}, kBoxCaption{-43, 0}, kSearchButton{391, 44}, kCloseButton{527.5f, 44};
constexpr int kMostDigits = 5;

// clang-format off
constexpr ButtonSkin
    kRow   {"ui/minimap/npc_normal.png",    "ui/minimap/npc_pressed.png",    {111, 37}, 12, kPale,           true},
    kSearch{"ui/minimap/search_normal.png", "ui/minimap/search_pressed.png", { 98, 34}, 14, { 72,  37,   7}, true},
    kClose {"ui/minimap/close_normal.png",  "ui/minimap/close_pressed.png",  { 93, 34}, 14, {255, 232, 184}, true};
// clang-format on

/// It acts when the finger lifts where it went down.
Button* MakeMinimapButton(std::string_view caption, const ButtonSkin& skin, Vec2 middle, ButtonAction action) {
    Button* const button = CaptionedWidget(caption, skin);
    button->setPosition(middle);
    button->onTouch([action = std::move(action)](Widget&, TouchPhase phase, const Touch& touch) {
        // The finger may have come down on a row in order to scroll the list. Measuring the way
        // from the start to the end keeps such a drag from starting a walk.
        const Vec2 way = touch.point - touch.start;
        if (phase == TouchPhase::Ended && std::hypot(way.x, way.y) < kMapTapSlack) action();
    });
    return button;
}

}  // namespace

KuiMaxMapVN* KuiMaxMapVN::create(OnClose onClose) { return make<KuiMaxMapVN>(std::move(onClose)); }

bool KuiMaxMapVN::init(OnClose onClose) {
    auto* const picture = Sprite::create(kFrame);
    if (!picture || !g_pCoreShell) return false;
    picture->setAnchor({0, 0});
    auto* const board = Node::create();
    // The size is fixed and not taken from the picture, since everything placed on the board
    // counts on it.
    board->setContentSize(kFrameSize);
    board->add(picture);

    const Size room = screen().visible.size;
    // The smallest of the three wins, so the board fits both ways and is never enlarged. On a
    // screen of 480 by 320 it is 464 / 618, about 0.75, rather than 304 / 383, about 0.79. On one
    // of 1280 by 720 it stays 1.
    const float scale = std::min(
        {(room.width - kScreenMargins) / kFrameSize.width, (room.height - kScreenMargins) / kFrameSize.height, 1.f});
    if (!GameWindow::init(board, {.scale = scale}, std::move(onClose))) return false;
    setName("world map");
    buildMap();
    buildList(collectNpcTargets());
    buildControls();
    return true;
}

void KuiMaxMapVN::buildMap() {
    // Without the picture m_viewport stays null, and the window still opens. Each use of it
    // further down has to allow for that.
    m_viewport = MapViewport::create(kViewport.size, ensureMapTexture(maxMapPicPath, _nbPicMapType));
    if (!m_viewport) return;
    auto* const backing = ColorLayer::create({0, 0, 0}, kViewport.size);
    backing->setPosition(kViewport.origin);
    frame().add(backing, 1);
    m_viewport->setPosition(kViewport.origin);
    frame().add(m_viewport, 2, "map viewport");
}

void KuiMaxMapVN::buildList(std::span<const MapTarget> targets) {
    // Never lower than the visible part, so that a short list hangs from the top. Three people
    // need 134.4 and get 224, ten get 448. Five rows fill the visible part exactly.
    const float height = std::max(kList.size.height, kRowPitch * targets.size());
    auto* const list = ScrollView::create(kList.size);
    list->setBounce(false);
    list->setInnerSize({kList.size.width, height});
    list->setPosition(kList.origin);
    frame().add(list, 9, "map people");
    for (int row = 0; const MapTarget& target : targets) {
        // Heights count from below, so the first row is placed from the top: in a list 448 high
        // its middle is at 448 - 22.4 = 425.6, and that of the next 44.8 lower.
        const Vec2 middle{kList.size.width / 2, height - kRowPitch * (row + 0.5f)};
        // The place is copied into the action, because the targets are only lent for this call
        // while the button lives on.
        list->add(MakeMinimapButton(target.name, kRow, middle, [this, at = target.at] { onNpcButton(at); }), 0,
                  kFirstRowTag + row++);
    }
    list->jumpToTop();

    auto* const indicator = ScrollIndicator::create(*list, kIndicator.size);
    indicator->setPosition(kIndicator.origin);
    frame().add(indicator, 10);
}

void KuiMaxMapVN::buildControls() {
    AddCaption(frame(), kTitle);
    m_x = AddCoordinateBox("map x", "X:", kXBox);
    m_y = AddCoordinateBox("map y", "Y:", kYBox);
    frame().add(MakeMinimapButton("Tìm", kSearch, kSearchButton, [this] { startCoordinateSearch(); }), 11, "search");
    frame().add(MakeMinimapButton("Đóng", kClose, kCloseButton, [this] { buttonCallBackFunc(); }), 11, "close");
}

EditBox* KuiMaxMapVN::AddCoordinateBox(std::string_view name, std::string_view caption, Vec2 middle) {
    AddCaption(frame(), {.place = middle + kBoxCaption, .size = 13, .color = kGold, .text = caption, .z = 10});
    auto* const box = EditBox::create(kBoxSize);
    box->setFont(_language_FontPath, 14, kPale);
    box->setPlaceholderFont(_language_FontPath, 14, {166, 166, 166});
    box->setPlaceholder("0");
    // Five digits keep a typed coordinate at 99999 or less.
    box->setMaxLength(kMostDigits);
    box->setMode(EditBox::Mode::Numeric);
    box->setPosition(middle);
    frame().add(box, 10, name);
    return box;
}

// --- Touches ---------------------------------------------------------------------------------------------------------

bool KuiMaxMapVN::BeganOnMap(const Touch& touch) const { return m_viewport && m_viewport->hit(touch.start); }

// Whose touch it is depends on where it began, not on where it is now. A drag that started on the
// map therefore stays with the viewport when the finger leaves it, and its end always reaches
// Release.
bool KuiMaxMapVN::touchBegan(const Touch& touch) {
    if (BeganOnMap(touch)) return m_viewport->Grab(touch.point);
    return GameWindow::touchBegan(touch);
}

void KuiMaxMapVN::touchMoved(const Touch& touch) {
    if (BeganOnMap(touch)) m_viewport->Drag(touch.point);
}

// The viewport must let go here too, but its answer is ignored: a cancelled touch is never a tap.
void KuiMaxMapVN::touchCancelled(const Touch& touch) {
    if (BeganOnMap(touch)) m_viewport->Release(touch.point);
}

void KuiMaxMapVN::touchEnded(const Touch& touch) {
    if (BeganOnMap(touch) && m_viewport->Release(touch.point)) handleMapTap(m_viewport->PointAt(touch.point));
}

// --- Walking ---------------------------------------------------------------------------------------------------------

static bool IsAssistantPlaying() { return g_pCoreShell->GetAutoplayid(true); }

/// During a walk a tap only ends it.
void KuiMaxMapVN::handleMapTap(MapPoint point) {
    using enum ZqMinimapPath::Result;
    // This comes before all checks, so a walk can be ended whatever else is going on. The point is
    // not used, and a new walk takes another tap.
    if (g_fp.active) {
        g_fp.reSet(true);
        return m_viewport->HideMarker();
    }
    if (!m_viewport->HasMarker()) return;
    if (!g_pAssistant->HasPathGrid()) return void(RefuseInBox("MaxMap_Is_Loading"));
    if (IsAssistantPlaying()) return void(RefuseInBox("MaxMap_Is_Finding"));

    m_viewport->HideMarker();
    // A point beside the picture counts as impossible without a search for a way. Only a started
    // walk gets a marker, and only an impossible one a message.
    const auto result = m_viewport->IsOnPicture(point) ? ZqMinimapPath::Start(point) : Impossible;
    if (result == Started) m_viewport->ShowMarker(point);
    if (result == Impossible) RefuseInBox("MaxMap_Dest_Invalid");
}

void KuiMaxMapVN::onNpcButton(MapPoint at) {
    if (!m_viewport) return;
    // The boxes show the place in display units, for the player to read. The walk itself goes to
    // the exact place in at.
    m_x->setText(std::to_string(at.x / kDisplayUnit.x));
    m_y->setText(std::to_string(at.y / kDisplayUnit.y));
    // The walk is ended here first. Otherwise handleMapTap would take the press for a wish to
    // stop, and the player would not set out for the person.
    if (g_fp.active) g_fp.reSet(true);
    handleMapTap(at);
}

void KuiMaxMapVN::startCoordinateSearch() {
    const std::optional<int> x = ExactNumber(m_x->text()), y = ExactNumber(m_y->text());
    // Both boxes must hold a number; if either does not, nothing happens and no message is shown.
    if (!x || !y) return;
    if (IsAssistantPlaying()) return void(RefuseInBox("MaxMap_Is_Finding"));
    // Unlike a tap on the map, a search does not end a walk under way but is refused.
    if (g_fp.active || !g_pAssistant->HasPathGrid()) return void(RefuseInBox("MaxMap_Is_Loading"));

    // What is typed is in display units and is turned back into map units, the reverse of what
    // onNpcButton does.
    const MapPoint target{*x * kDisplayUnit.x, *y * kDisplayUnit.y};
    // The place is shown before a way is looked for, so the player sees it even when there is
    // none. Without the picture this step is skipped and the walk can still start.
    if (m_viewport) m_viewport->ShowSearched(target, FormatText("%d/%d", *x, *y));
    if (ZqMinimapPath::Start(target) == ZqMinimapPath::Result::Impossible) RefuseInBox("MaxMap_Dest_Invalid");
}
