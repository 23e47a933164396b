#pragma once

#include "engine/node/Sprite.h"
#include "game/ports/Window.h"
#include "widgets/LayerUI.h"

#include <optional>
#include <string_view>

namespace engine {
class Menu;
class MenuItem;
}  // namespace engine

/// Which touches a window keeps from what lies behind it: those on its frame, or all. Its buttons and lists get theirs in any case.
enum class Claims { Frame, Everything };

/// Where a finger can take hold of a window to move it.
enum class DragBy { Nothing, TitleBand, Frame };

struct WindowStyle {
    engine::Vec2 offset;  ///< of the frame's middle from that of the screen
    float scale = 1;
    bool backing = false;  ///< opaque black behind the frame's picture
    Claims claims = Claims::Frame;
    DragBy dragBy = DragBy::Nothing;
    float titleBand = 0;      ///< its height, at the top of the frame
    bool returnsHome = true;  ///< when it is let go with its middle off the screen
    bool needsRoom = false;   ///< does not open while two large windows are open
};

/// The base of every window: a layer as large as the screen with one frame on it, which holds all that the window shows.
///
///     bool KuiExample::init(OnClose onClose) {
///         if (!GameWindow::init(SprPicture(kFrame), {.backing = true, .dragBy = DragBy::Frame}, std::move(onClose))) return false;
///         m_captions.AddTo(frame(), kCaptions);
///         AddCloseButton(kClose, {268, 28});
///         return true;
///     }
class GameWindow : public CCLayerUI {
public:
    /// False without a frame: no picture, no window. The frame is named "frame" unless it has a name.
    bool init(engine::Node* frame, const WindowStyle& style, OnClose onClose = {});

    // --- The frame ---
    engine::Node& frame() const { return *m_frame; }
    engine::Size frameSize() const { return m_frame->contentSize(); }  ///< before scaling
    void PlaceFrame(engine::Vec2 middle);                              ///< which is its home from now on
    void AddBacking(engine::Color color, float inset = 0);
    /// The rectangle on the screen that a node is drawn in.
    static engine::Rect getRect(const engine::Node& node) { return node.worldBounds(); }

    // --- Buttons. Null is left out, and handed back ---
    engine::Menu& menu();  ///< on the frame's lower left corner, at z 4
    engine::MenuItem* AddButton(engine::MenuItem* button, engine::Vec2 middle);
    engine::MenuItem* AddCloseButton(std::string_view spritePath, engine::Vec2 middle);  ///< named "close"

    // --- Closing ---
    void setcoloseButton(OnClose onClose) { m_onClose = std::move(onClose); }
    void buttonCallBackFunc();  ///< tells the owner, once, and leaves
    void closePopLayer();       ///< leaves without a word
    bool IsClosed() const { return m_closed; }

    // --- Its own dialogs and tooltips, one for each tag: children of the window, so neither scaled nor dragged ---
    engine::Node* OpenDialog(int tag, engine::Node* dialog, int z = 3);  ///< in place of an older one; may be null
    bool IsDialogOpen(int tag) const { return child(tag) != nullptr; }
    void CloseDialog(int tag) { removeChild(tag); }

    // --- Touches. A window with touches of its own calls these for those that it leaves to the frame ---
    void SetDraggable(bool draggable) { m_draggable = draggable; }
    bool WasDragged() const { return m_dragged; }  ///< by the last touch that took hold of it
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

private:
    bool InTitleBand(engine::Vec2 point) const;
    void LetGo(const engine::Touch&);

    WindowStyle m_style;
    OnClose m_onClose;
    engine::Node* m_frame = nullptr;
    engine::Menu* m_menu = nullptr;
    engine::Vec2 m_home;
    std::optional<int> m_finger;  ///< that holds the frame
    bool m_draggable = true, m_dragged = false, m_closed = false;

    // Nothing calls these yet.
public:
    void CloseAtNextUpdate();  ///< as `buttonCallBackFunc`, once the touch or message at hand is over
};

/// One frame of a sprite in the packs; null when it is not there. For a picture file there is `Sprite::create`.
engine::Sprite* SprPicture(std::string_view path, int frame = 0);

/// A frame of one colour, for a window that can do without its picture.
engine::Node* PlainFrame(engine::Color color, engine::Size size);
