#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Node.h"

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

/// Shows one of three nodes: normal, pressed, disabled. Works in a menu, under any other node, and without a parent.
class MenuItem : public Node {
public:
    using Callback = std::function<void(MenuItem&)>;
    static MenuItem* create(Node* normal, Node* pressed, Node* disabled, Callback callback);
    /// Missing pictures are left out.
    static MenuItem* create(std::string_view normalFile, std::string_view pressedFile, std::string_view disabledFile,
                            Callback callback);
    static MenuItem* create(Size size, Callback callback);  ///< the children are the caller's
    bool init(Node* normal, Node* pressed, Node* disabled, Callback callback);

    void setNormal(Node* node) { setFace(Normal, node); }        ///< null: nothing is shown
    void setPressedNode(Node* node) { setFace(Pressed, node); }  ///< null: the normal one
    void setDisabledNode(Node* node) { setFace(Disabled, node); }
    Node* normal() const { return m_faces[Normal]; }
    Node* pressedNode() const { return m_faces[Pressed]; }
    Node* disabledNode() const { return m_faces[Disabled]; }
    void setCallback(Callback callback) { m_callback = std::move(callback); }

    bool isEnabled() const { return m_enabled; }
    void setEnabled(bool enabled);
    bool isPressed() const { return m_pressed; }
    void setPressed(bool pressed);  ///< changes the look only
    virtual void activate();        ///< runs the callback if the item is enabled
    /// The finger flips the look, lifting runs the callback, and the look stays; cancelling flips it back.
    void setLatching(bool latching) { m_latching = latching; }
    bool isLatching() const { return m_latching; }

    /// Changes the tap area and leaves the pictures alone.
    void setContentSize(Size size) override;

protected:
    virtual void showFace();  ///< after anything about the look has changed

private:
    enum Face : uint8_t { Normal, Pressed, Disabled };
    void setFace(Face which, Node* node);
    void childMoved(Node* child) override;

    Ref<Node> m_faces[3];  // one node may serve as several
    engine::Callback<void(MenuItem&)> m_callback;
    bool m_enabled = true, m_pressed = false, m_latching = false, m_sizeByHand = false;

    // Nothing calls these yet.
public:
    static MenuItem* createText(std::string_view text, std::string_view font, float size, Callback callback);
};

/// Has two or more faces. A tap shows the next one, then calls back; `setState` does not.
class ToggleItem : public MenuItem {
public:
    static ToggleItem* create(std::vector<MenuItem*> faces, Callback callback);
    bool init(std::vector<MenuItem*> faces, Callback callback);

    int state() const { return m_state; }
    void setState(int state);
    void activate() override;

private:
    void showFace() override;

    std::vector<Ref<MenuItem>> m_faces;
    int m_state = 0;
};

/// Holds items, placed from its own position. While enabled it takes touches one by one and swallows them; otherwise the
/// items still show their looks and the owner may drive them.
class Menu : public Node {
public:
    static Menu* create(std::vector<MenuItem*> items = {});
    bool init(const std::vector<MenuItem*>& items);

    bool isEnabled() const { return m_enabled; }
    virtual void setEnabled(bool enabled);
    virtual void setTouch(bool touch);

    /// Side by side, first left; or below each other, first on top: centred on the menu's position.
    void alignRow(float gap);
    void alignColumn(float gap);

    void onExit() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;
    bool handsTouchUp() const override { return false; }  ///< a drag on a menu does not scroll the list around it

protected:
    MenuItem* itemAt(const Touch& touch) const;  ///< the front-most visible, enabled one
    MenuItem* pressedItem() const { return m_pressed.get(); }
    void press(MenuItem* item);  ///< null: none is pressed any more

private:
    Weak<MenuItem> m_pressed;
    std::optional<int> m_finger;  // the one that holds the menu; others are swallowed, but do nothing
    bool m_enabled = true, m_touch = true;
};

}  // namespace engine
