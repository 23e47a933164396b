/*
 * Times a scrolled frame and the arrival of a row in a long list against the same in a short one.
 * Both lists live on one stage and do the same work, so a ratio near 1 means that the rows out of
 * view cost next to nothing.
 */
#include "engine/app/App.h"
#include "engine/draw/Renderer.h"
#include "engine/test/Stage.h"
#include "engine/text/Label.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Panel.h"
#include "tests/bench/Bench.h"

#include <GLES2/gl2.h>
#include <memory>

using namespace engine;

namespace {

/// A list of lines as a chat window has them.
class Chat {
public:
    explicit Chat(int rows) {
        m_list->setPosition(100, 100);
        for (int i = 0; i < rows; ++i) m_list->append(line(i));
    }

    /// One frame in which the list has moved on by a point.
    void scroll() {
        Node* const inner = m_list->inner();
        const float y = inner->position().y + 1;
        // The position climbs by a point up to -1 and then falls back to -50, so it differs in
        // each frame and the list can scroll for as many turns as needed.
        inner->setPosition(0, y < 0 ? y : -50);
        Node* const roots[] = {m_list};
        renderer().drawFrame(roots, screen().visible, screen().size);
        glFinish();
    }

    /// A new line comes, the oldest one goes.
    void addLine() {
        // One row comes and one goes, so the length stays at 1,000 or 10 however often this runs.
        m_list->append(Panel::create({400, 20}));
        m_list->jumpToBottom();
        m_list->removeRow(0);
        Object::emptyBin();
    }

private:
    static Node* line(int number) {
        auto* const row = Panel::create({400, 20});
        auto* const text = Label::create("line " + std::to_string(number % 7), "", 14);
        text->setAnchor({0, 0});
        row->add(text);
        return row;
    }

    // At 20 points a row, about 15 rows fit into the height of 300.
    const Ref<ListView> m_list = ListView::create({400, 300});
};

struct Chats {
    // Must stand before the lists: members are constructed in this order and destroyed in reverse.
    test::Stage stage;
    Chat many, few;
    Chats(int most, int least) : many(most), few(least) {}
};

}  // namespace

static const Bench frame("engine lists: a frame of 10,000 rows / of 20 rows", 1.1, [] {
    auto chats = std::make_shared<Chats>(10'000, 20);
    return BenchPair{[=] { chats->many.scroll(); }, [=] { chats->few.scroll(); }};
});

static const Bench append("engine lists: append to 1,000 rows / to 10 rows", 1.5, [] {
    auto chats = std::make_shared<Chats>(1000, 10);
    return BenchPair{[=] { chats->many.addLine(); }, [=] { chats->few.addLine(); }};
});
