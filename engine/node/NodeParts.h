#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Node.h"

#include <string>
#include <unordered_map>
#include <vector>

// What a node allocates only when it needs it. For the sources of Node alone.

namespace engine {

struct Node::Extras {
    std::string name;
    int64_t number = 0;
    bool mark = false;

    // Nothing sets these yet.
    std::string note;
    int64_t number2 = 0;
    Cell cell;
    Ref<Object> userObject;
    void* userData = nullptr;
};

struct Node::Handlers {
    std::shared_ptr<const TouchListener> touch;  // may be exchanged while it runs
    Callback<bool(const Wheel&)> wheel;
    Callback<bool(const KeyEvent&)> key;
};

/// The children in drawing order. Each knows its slot, so that it leaves without a search; what leaves in the middle leaves a
/// null behind, what comes in the wrong place waits at the end. `arrange` puts both in order when somebody looks.
struct Node::Children {
    std::vector<Node*> list;
    std::size_t sorted = 0;  // so many are in order, the rest has come since
    std::size_t holes = 0;
    uint64_t added = 0;        // ever: the order among those of the same z
    uint32_t arrangement = 0;  // changes whenever slots do

    std::vector<Node*> hearing;  // see Node::hearingChildren
    bool hearingKnown = false;

    void append(Node* child);
    void take(Node* child);
    bool reorder(Node* child);  ///< its z has changed: it becomes the last among its equals. False: it stands right
    void renumber();            ///< the list is in order and without holes: each child learns its slot
    void sortNew();
    void arrange();
    std::size_t placeAfter(int z, uint64_t order) const;  ///< when arranged
    static bool inOrder(const Node* a, const Node* b);

    // Finds children by tag or name once there are many. An entry knows how many share the key, and the first of them in
    // drawing order, or null when that has to be found out again.
    struct Entry {
        Node* first = nullptr;
        int count = 0;

        void add(Node* child);
        void remove(Node* child);
    };
    struct NameHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    struct Index {
        std::unordered_map<int, Entry> tags;
        std::unordered_map<std::string, Entry, NameHash, std::equal_to<>> names;
    };
    std::unique_ptr<Index> index;

    Node* find(int tag);
    Node* find(std::string_view name);
    bool hasIndex();
    void addToIndex(Node* child);
    void removeFromIndex(Node* child);
    template <class Matches>
    Node* first(const Matches& matches);
    template <class Map, class Key, class Matches>
    Node* lookUp(Map& map, const Key& key, const Matches& matches);
};

}  // namespace engine
