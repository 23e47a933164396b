#pragma once

#include "engine/input/Touch.h"
#include "engine/node/Object.h"
#include "engine/node/Types.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Action;
class Renderer;
class Task;

/// A place on the screen that holds other places: the base of everything that is shown.
/// A parent holds its children. Any callback may add, move, hide and remove any node.
class Node : public Object {
public:
    static Node* create();
    Node();
    ~Node() override;
    bool init() { return true; }

    // --- The tree -------------------------------------------------------------------------------------------------
    // In a view that scrolls, these mean its inner node (see `content`).

    void add(Node* child);  ///< keeps the child's own z, tag and name; moves it when it has a parent
    void add(Node* child, int z);
    void add(Node* child, int z, int tag);
    void add(Node* child, int z, std::string_view name);
    Node* child(int tag) const;  ///< direct children only, the first in drawing order, else null
    Node* child(std::string_view name) const;
    template <class T, class Key>
    T* child(Key key) const {
        return dynamic_cast<T*>(child(key));
    }
    void remove();  ///< leaves the parent; timers, actions and touch listeners of the whole branch end
    void detach();  ///< leaves the parent; they sleep and wake when it is added again
    void removeChild(int tag);
    void removeChild(std::string_view name);
    void removeChild(Node* child);
    void removeChildren();

    Node* parent() const { return m_parent; }
    std::span<Node* const> children() const;  ///< in drawing order; valid until the tree changes

    // --- What every node carries for its users ----------------------------------------------------------------------

    int tag() const { return m_tag; }
    void setTag(int tag);
    const std::string& name() const;
    void setName(std::string_view name);
    int64_t number() const;
    void setNumber(int64_t number);
    bool mark() const;
    void setMark(bool mark);

    // --- Place ------------------------------------------------------------------------------------------------------

    Vec2 position() const { return m_position; }
    void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
    float scaleX() const { return m_scaleX; }
    float scaleY() const { return m_scaleY; }
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    float rotation() const { return m_rotation; }  ///< degrees clockwise
    void setRotation(float degrees);
    virtual Size contentSize() const { return m_contentSize; }  ///< before scaling
    virtual void setContentSize(Size size);
    Vec2 anchor() const { return m_anchor; }  ///< the fraction of the content size that lies on `position`
    void setAnchor(Vec2 anchor);              ///< also the point about which the node scales and turns

    int z() const { return m_z; }
    void setZ(int z);  ///< last among its equals; below 0: behind the parent's own picture

    bool isVisible() const { return m_visible; }
    void setVisible(bool visible);  ///< hides the whole branch
    uint8_t opacity() const { return m_opacity; }
    void setOpacity(uint8_t opacity);  ///< the node's own, not inherited
    Color color() const { return m_color; }
    void setColor(Color color);  ///< multiplied, without alpha; not inherited
    bool tintsBranch() const { return m_tintsBranch; }
    void setTintsBranch(bool tints);  ///< multiplies opacity and colour into all descendants
    bool isAdditive() const { return m_additive; }
    void setAdditive(bool additive);  ///< adds light

    // --- Measuring --------------------------------------------------------------------------------------------------

    Affine transform() const;              ///< node to parent
    const Affine& worldTransform() const;  ///< node to screen; worked out again only below what moved
    Vec2 toWorld(Vec2 local) const;
    Vec2 toLocal(Vec2 world) const;
    Rect bounds() const;       ///< in the parent's space
    Rect worldBounds() const;  ///< on the screen
    virtual bool hit(Vec2 world) const;
    bool isRunning() const { return m_running; }  ///< in the running scene
    bool isShown() const;                         ///< running, and visible with all ancestors
    bool insideClips(Vec2 world) const;           ///< not clipped away there by any ancestor

    // --- Time -------------------------------------------------------------------------------------------------------

    void setUpdating(bool updating);  ///< `update` in each frame, also while invisible
    /// Timers belong to the node and run while it is in the running scene. The same name again replaces the old one.
    void every(std::string_view name, Seconds interval, std::function<void(Seconds)> fn);
    void once(std::string_view name, Seconds delay, std::function<void()> fn);
    void cancel(std::string_view name);
    void run(const Action& action);
    void stopActions();

    // --- Input ------------------------------------------------------------------------------------------------------

    void setTouchListener(TouchListener listener);
    void clearTouchListener();
    void onWheel(std::function<bool(const Wheel&)> fn);  ///< true ends it, false lets the next one have it
    void onKey(std::function<bool(const KeyEvent&)> fn);

    // --- Hooks ------------------------------------------------------------------------------------------------------

    virtual void onEnter() {}  ///< the running scene: parents first
    virtual void onExit() {}   ///< children first
    virtual void update(Seconds) {}
    virtual void draw(Renderer&) {}  ///< at the node's own turn, in its own space; may change the tree
    virtual std::string shownText() const { return {}; }  ///< the text a reader sees, exactly as it was handed in

    // --- Between the node and the engine: overridden by widgets, called by touches and drawing ------------------------

    /// One by one: `touchBegan` answers whether it claims the touch. A touch listener is asked apart, and before these.
    virtual bool touchBegan(const Touch&) { return false; }
    virtual void touchMoved(const Touch&) {}
    virtual void touchEnded(const Touch&) {}
    virtual void touchCancelled(const Touch&) {}
    virtual void touchesBegan(std::span<const Touch>) {}
    virtual void touchesMoved(std::span<const Touch>) {}
    virtual void touchesEnded(std::span<const Touch>) {}
    virtual void touchesCancelled(std::span<const Touch>) {}

    TouchMode touchMode() const { return m_touchMode; }
    bool swallowsTouch() const { return m_swallows; }
    bool takesTouches() const;  ///< itself or by a touch listener

    /// A scrolling view watches the touches that its descendants claimed, innermost view first. `watchMoved` answers true
    /// to take the touch over: the claimer is cancelled and the view gets the touch from then on. `watchEnded` comes in
    /// any case, however the touch ended. A claimer that does not hand up is never watched.
    virtual bool watchesTouches() const { return false; }
    virtual bool handsTouchUp() const { return true; }
    virtual void watchBegan(const Touch&, Node* /*claimer*/) {}
    virtual bool watchMoved(const Touch&) { return false; }
    virtual void watchEnded(const Touch&) {}

    /// True: children show and are touched only inside the content size, or inside the drawing of `clipShape`.
    virtual bool clipsChildren() const { return false; }
    virtual Node* clipShape() const { return nullptr; }
    /// The children worth a visit in this frame, in drawing order. Lists leave out the rows that are out of view.
    /// Whoever calls foreign code on the way goes through them with a `ChildWalk`.
    virtual std::span<Node* const> shownChildren() { return children(); }

protected:
    /// The node that `add`, `child` and `removeChild` mean.
    virtual Node* content() { return this; }
    /// Adds to this very node, whatever `content` says.
    void addOwn(Node* child, int z);
    void setTouchMode(TouchMode mode);
    void setSwallows(bool swallows) { m_swallows = swallows; }
    /// Stands apart from the anchor only in a layer whose anchor was never set.
    void setPivot(Vec2 pivot);
    /// What happens to the children, for those who lay them out. Moved: changed its place, size or z.
    virtual void childCame(Node* /*child*/) {}
    virtual void childMoved(Node* /*child*/) {}
    virtual void childLeft(Node* /*child*/) {}
    /// Somebody is about to ask where a child is: lists that wait with their layout do it now.
    virtual void placeChildren() {}
    /// Places are remembered. Whoever overrides `contentSize` calls this whenever the answer has changed.
    void placeChanged();

private:
    friend class ChildWalk;
    friend class FrameLoop;
    friend class Input;
    friend class Task;
    // Allocated when first needed, see NodeParts.h.
    struct Children;
    struct Extras;
    struct Handlers;
    using Tasks = std::vector<Ref<Task>>;

    Extras& extras();
    Handlers& handlers();
    void enter();
    void exit();
    void endBranch();
    void unlink();
    bool covers(Vec2 world) const;
    bool clipsAway(Vec2 world) const;  // its children neither show nor are touched there
    bool hears() const;
    void countReceivers(int difference);
    std::span<Node* const> hearingChildren();  // those whose branch hears anything, in drawing order

    Node* m_parent = nullptr;
    std::unique_ptr<Children> m_children;
    std::unique_ptr<Extras> m_extras;
    std::unique_ptr<Handlers> m_handlers;
    std::unique_ptr<Tasks> m_tasks;
    Vec2 m_position, m_anchor, m_pivot;
    Size m_contentSize;
    float m_scaleX = 1, m_scaleY = 1, m_rotation = 0;
    int m_z = 0, m_tag = -1;
    uint64_t m_order = 0;  // among siblings of the same z
    uint32_t m_slot = 0;   // in the parent's list
    uint32_t m_metBy = 0;  // the number of the last walk that came by
    int m_receivers = 0;   // how many nodes of this branch, itself included, hear touches, wheel or keys

    // The world transform stands as long as nothing anywhere has moved since it was checked, or else as long as neither
    // this node nor its parent's transform has changed.
    mutable Affine m_world;
    mutable uint32_t m_checkedAt = 0, m_worldVersion = 0, m_parentVersion = 0;
    mutable bool m_moved = true;

    Color m_color;
    uint8_t m_opacity = 255;
    TouchMode m_touchMode = TouchMode::None;
    bool m_visible = true, m_tintsBranch = false, m_additive = false, m_running = false, m_swallows = true;

    // Nothing calls these yet.
public:
    const std::string& note() const;
    void setNote(std::string_view note);
    int64_t number2() const;
    void setNumber2(int64_t number);
    struct Cell {
        int x = 0, y = 0;
        bool operator==(const Cell&) const = default;
    };
    Cell cell() const;
    void setCell(Cell cell);
    Object* userObject() const;
    void setUserObject(Object* object);  ///< kept alive by the node
    void* userData() const;
    void setUserData(void* data);  ///< a record that somebody else owns
    bool hasActions() const;
};

/// Goes through the children of a node in drawing order while any of them may be added, moved and removed: what was removed
/// is skipped, what was added is met if its turn has not passed, and nobody is met twice.
class ChildWalk {
public:
    enum Which { All, Shown };
    ChildWalk(Node& parent, Which which) : m_parent(parent), m_which(which), m_number(++s_walks) {}

    Node* nextBehind() { return next(0); }  ///< only those that lie behind the parent's own picture
    Node* next() { return next(int64_t{1} << 32); }

private:
    Node* next(int64_t belowZ);
    Node* nextOfOwn(int64_t belowZ);
    Node* nextOfView(int64_t belowZ);

    inline static uint32_t s_walks = 0;

    Node& m_parent;
    Which m_which;
    uint32_t m_number;
    bool m_started = false;
    bool m_ownList = true;  // not a view that its `shownChildren` makes
    std::size_t m_index = 0;
    uint32_t m_arrangement = 0;
    int m_lastZ = 0;  // with `m_lastOrder` the place of the last one met
    uint64_t m_lastOrder = 0;
};

/// The root of the tree: what `app().show` takes. What is added to the running scene lies above its layers.
class Scene : public Node {
public:
    static Scene* create(Node* child = nullptr);
};

}  // namespace engine
