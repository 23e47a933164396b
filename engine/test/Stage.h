#pragma once

#include "engine/app/App.h"
#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine::test {

struct RealTimeTag {};
inline constexpr RealTimeTag RealTime;  ///< lets the clock run, for tests with a server at the other end

/// A name, a tag, a node or a point on the screen.
using Target = std::variant<std::string, int, const Node*, Vec2>;

/// The engine without screen, sound card and real time: 1040 x 585 points of one pixel each, a clock that stands still between
/// steps, and a fresh folder for stored files. Make it first in a test: pictures need its GL context.
class Stage {
public:
    Stage();
    explicit Stage(RealTimeTag);
    ~Stage();

    void show(Scene* scene);
    void show(Node* node);  ///< at once, in a scene of its own
    void step(Seconds time = 16ms, int frames = 1);
    bool until(const std::function<bool()>& condition, Seconds longest = 10s);
    /// From now on the clock stands still between steps, and after each frame this is done: a server takes its turn.
    void holdTime(std::function<void()> afterFrame);

    // --- Input waits for the next step --------------------------------------------------------------------------------

    void down(Vec2 point, int finger = 1);
    void move(Vec2 point, int finger = 1);
    void up(int finger = 1);
    void cancel(int finger = 1);
    void tap(const Target& target);  ///< fails the test when something else would get it
    void drag(Vec2 from, Vec2 to, int steps = 5);
    void wheel(Vec2 point, float notches);
    void key(Key key);
    void type(std::string_view text);                            ///< as by hand: filters, limit, events
    void compose(std::string_view text);                         ///< an input method at work
    void setEdit(std::string_view name, std::string_view text);  ///< puts a text into a box and calls its `onChange`

    // --- Reading the tree -----------------------------------------------------------------------------------------------

    Node* find(std::string_view name) const;
    Node* find(int tag) const;
    std::vector<Node*> findAll(std::string_view name) const;
    std::vector<Node*> findAll(int tag) const;
    std::string textOf(std::string_view name) const;  ///< its own, else the first one shown in its branch
    bool shows(std::string_view text) const;          ///< some shown node shows this text
    Node* whoGets(Vec2 point) const;                  ///< puts a finger there and takes it away again
    std::string dump() const;                         ///< the tree with places and texts

    // --- The machine around ---------------------------------------------------------------------------------------------

    std::vector<std::string> alerts() const;
    std::vector<std::string> sounds() const;  ///< asked for, in order
    std::string storage() const;              ///< of stored and packaged files alike; ends with "/"
    void setScreen(Size size, Rect safe = {});
    void setDisplay(Size pixels);  ///< as a phone has it: 1040 points wide, and as high as its shape gives
    /// Off: frames do all their work but change no pixel, which is most of what they cost without a graphics card.
    void setPainting(bool paints);
    void setWall(std::chrono::system_clock::time_point time);
    void seed(unsigned n);

    void savePicture(const std::string& file) const;  ///< the last frame that was painted, as PNG
    Color pixel(Vec2 point) const;
    const Renderer::Counters& counters() const;
    std::size_t objects() const;  ///< alive, but for pictures and sounds; a closed window leaves none behind

private:
    struct Machine;
    std::unique_ptr<Machine> m_machine;
};

}  // namespace engine::test
