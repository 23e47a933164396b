/*
 * Times the search for the node that gets a touch, the making and dropping of nodes, and the start
 * of a program. Each is set against a reference for the cost that can't be avoided: the same
 * search in a small tree, bare allocations of the same size, or a start with less to do.
 */
#include "engine/input/Input.h"
#include "engine/test/Stage.h"
#include "tests/bench/Bench.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <vector>

using namespace engine;
using engine::test::Stage;

// --- Touches ----------------------------------------------------------------------------------------------------------------

/// `count` nodes in branches of a hundred; ten of them take touches.
static Node* Crowd(int count) {
    Node* const root = Node::create();
    std::vector<Node*> leaves;
    // Branches are added whole, so a count of 250 would give 300 leaves.
    while (int(leaves.size()) < count) {
        Node* const branch = Node::create();
        root->add(branch);
        for (int i = 0; i < 100; i++) {
            leaves.push_back(Node::create());
            branch->add(leaves.back());
        }
    }
    // The listeners sit at even distances: leaves 0, 10, 20 and so on of 100, or 0, 10,000, 20,000
    // of 100,000. As both crowds have ten, the ratio shows what the other nodes cost.
    for (size_t i = 0; i < 10; i++)
        leaves[i * leaves.size() / 10]->setTouchListener({.began = [](const Touch&) { return false; }});
    return root;
}

static const Bench touches("engine: who gets a touch among 100,000 nodes / among 100", 2, [] {
    const auto stage = std::make_shared<Stage>();
    Node *const root = Node::create(), *const many = Crowd(100'000), *const few = Crowd(100);
    root->add(many);
    root->add(few);
    stage->show(root);
    const auto touch = [stage](Node* crowd) {
        return [stage, crowd] {
            Input input;
            // Both crowds hang in the same shown tree; the roots given here confine the search to
            // one of them.
            input.setRoots({crowd, nullptr});
            input.whoGets({50, 50});
        };
    };
    return BenchPair{touch(many), touch(few)};
});

// --- Nodes ------------------------------------------------------------------------------------------------------------------

static const Bench nodes("engine: make and drop 10,000 nodes / new and delete of the bytes", 3, [] {
    const auto make = [] {
        const Ref<Node> root = Node::create();
        for (int i = 0; i < 10'000; i++) root->add(Node::create());
        root->removeChildren();
        // Emptied within the timed work, so that the cost of the dropped nodes is not put off to a
        // later turn.
        Object::emptyBin();
    };
    const auto raw = [] {
        // The blocks live until the function returns, so all 10,000 exist at once, as the nodes
        // do. Their bytes are left uninitialised.
        std::vector<std::unique_ptr<char[]>> blocks(10'000);
        for (auto& block : blocks) block = std::make_unique_for_overwrite<char[]>(sizeof(Node));
    };
    return BenchPair{make, raw};
});

// --- The start --------------------------------------------------------------------------------------------------------------

static const Bench firstFrame("engine: first frame of an empty program / window and context", 1.2, [] {
    // The link leads to the running program, so `first_frame` is looked for beside it, whatever
    // the working directory is.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "first_frame";
    const auto start = [program](const char* what) {
        return [command = "SDL_VIDEODRIVER=offscreen " + program.string() + ' ' + what] {
            if (std::system(command.c_str()) != 0) std::puts("the program did not start");
        };
    };
    return BenchPair{start("engine"), start("window")};
});
