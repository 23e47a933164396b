/*
 * Puts one centred frame on a layer and gives the windows built on it their buttons, dialogs,
 * closing and dragging. init has to succeed first, since the methods that fill, place or drag the
 * frame use m_frame unchecked. A touch runs from touchBegan, which may take hold of the frame,
 * through touchMoved to LetGo, tied together by the finger in m_finger. Both ways of closing set
 * m_closed before the window is removed.
 */
#include "ui/common/GameWindow.h"

#include "engine/app/App.h"
#include "scene/draw/Kgetinidata.h"
#include "ui/common/Buttons.h"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr int kBackingZ = -1000, kMenuZ = 4;

Sprite* SprPicture(std::string_view path, int frame) {
    return Sprite::create(_getinidata.findinidata_one(path, frame));
}

Node* PlainFrame(Color color, Size size) { return ColorLayer::create(color, size); }

bool GameWindow::init(Node* frame, const WindowStyle& style, OnClose onClose) {
    // Calling Layer::init directly skips the check for room that CCLayerUI::init makes.
    if (!frame || !(style.needsRoom ? CCLayerUI::init() : Layer::init())) return false;
    m_style = style;
    m_onClose = std::move(onClose);
    m_frame = frame;
    if (frame->name().empty()) frame->setName("frame");
    frame->setAnchor({0.5f, 0.5f});
    frame->setScale(style.scale);
    add(frame);
    PlaceFrame(screen().visible.center() + style.offset);
    if (style.backing) AddBacking({0, 0, 0});
    setTouch(TouchMode::OneByOne);
    return true;
}

void GameWindow::PlaceFrame(Vec2 middle) {
    m_home = middle;
    m_frame->setPosition(middle);
}

void GameWindow::AddBacking(Color color, float inset) {
    const Size size = frameSize();
    // The backing is a child of the frame and scales with it, so it takes the unscaled size. A
    // frame 100 wide with an inset of 10 gets 80; an inset of 60 would give -20 and is held at 1.
    auto* const backing =
        ColorLayer::create(color, {std::max(size.width - 2 * inset, 1.f), std::max(size.height - 2 * inset, 1.f)});
    backing->setPosition({inset, inset});
    m_frame->add(backing, kBackingZ);
}

// --- Buttons ---------------------------------------------------------------------------------------------------------

Menu& GameWindow::menu() {
    if (!m_menu) m_frame->add(m_menu = Menu::create(), kMenuZ);
    return *m_menu;
}

MenuItem* GameWindow::AddButton(MenuItem* button, Vec2 middle) {
    if (!button) return nullptr;
    button->setPosition(middle);
    menu().add(button);
    return button;
}

MenuItem* GameWindow::AddCloseButton(std::string_view spritePath, Vec2 middle) {
    auto* const button = AddButton(WindowButton(spritePath, [this] { buttonCallBackFunc(); }), middle);
    if (button) button->setName("close");
    return button;
}

// --- Closing ---------------------------------------------------------------------------------------------------------

void GameWindow::buttonCallBackFunc() {
    m_closed = true;
    // The callback is moved out before it runs, so closing again from inside it finds nothing to
    // call. The window is removed last, as the callback may still use it.
    if (const OnClose onClose = std::exchange(m_onClose, {})) onClose();
    remove();
}

void GameWindow::closePopLayer() {
    m_closed = true;
    remove();
}

Node* GameWindow::OpenDialog(int tag, Node* dialog, int z) {
    CloseDialog(tag);
    add(dialog, z, tag);
    return dialog;
}

// --- Touches ---------------------------------------------------------------------------------------------------------

bool GameWindow::InTitleBand(Vec2 point) const {
    // Heights grow upwards in unscaled units: in a frame 200 high with a band of 30, the band
    // begins at y 170.
    return m_frame->hit(point) && m_frame->toLocal(point).y >= frameSize().height - m_style.titleBand;
}

bool GameWindow::touchBegan(const Touch& touch) {
    const bool onFrame = m_frame->isVisible() && m_frame->hit(touch.point);
    const bool holds = onFrame && (m_style.dragBy == DragBy::Frame ||
                                   (m_style.dragBy == DragBy::TitleBand && InTitleBand(touch.point)));
    // A finger whose end we never heard of holds nothing when it comes down again.
    if (!m_finger || m_finger == touch.id) {
        // A second finger changes nothing while another one holds the frame.
        m_finger = holds ? std::optional(touch.id) : std::nullopt;
        m_dragged = false;
    }
    return onFrame || m_style.claims == Claims::Everything;
}

void GameWindow::touchMoved(const Touch& touch) {
    if (m_finger != touch.id || !m_draggable || touch.delta() == Vec2{}) return;
    // Both points are turned into the layer's own units, in which the frame's position is given.
    m_frame->setPosition(m_frame->position() + toLocal(touch.point) - toLocal(touch.previous));
    m_dragged = true;
}

void GameWindow::touchEnded(const Touch& touch) { LetGo(touch); }
void GameWindow::touchCancelled(const Touch& touch) { LetGo(touch); }

void GameWindow::LetGo(const Touch& touch) {
    if (m_finger != touch.id) return;
    m_finger.reset();
    // Just the middle counts, so a frame may stay partly off the screen.
    if (m_style.returnsHome && !screen().visible.contains(toWorld(m_frame->position()))) m_frame->setPosition(m_home);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void GameWindow::CloseAtNextUpdate() {
    once("close", {}, [this] { buttonCallBackFunc(); });
}
