// Nothing calls these yet.

#pragma once

#include "base/common/KList.h"

#include <cstdio>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// A named thing in a KCache. Its data is null when loading failed.
template <class Data>
struct KCacheNode : KNode {
    std::string name;
    std::unique_ptr<Data> data;
    bool used = false;  // loaded or asked for since the last Prepare()
};

/// Keeps the things used last, loaded by name. What is in use is never dropped: the cache rather grows beyond its size, and
/// Prepare() then lets go of what nobody has used since the time before.
template <class Data>
class KCache {
public:
    using Node = KCacheNode<Data>;
    using Loader = std::function<std::unique_ptr<Data>(const std::string& name)>;

    explicit KCache(Loader load) : m_load(std::move(load)) {}
    ~KCache() { Release(); }

    void Init(int size) {
        m_size = m_limit = size;
        std::printf(" KCache::Init(%d) OK!!!..\n", size);
    }

    /// The node of that name, loaded when it is new. A later call may give the node to another name.
    Node* NewNode(std::string_view name) {
        if (Node* known = Find(name)) return known;
        const bool full = m_nodes.GetNodeCount() >= m_size;
        Node* node = Last();
        if (!full || !node || node->used) {
            node = new Node;
            m_size += full;
        }
        node->Remove();  // loading may ask for others, which must not reuse this one
        node->name = name;
        node->data.reset();
        node->data = m_load(node->name);
        return Use(node);
    }

    /// The same for a caller that kept the node it got: spares the search as long as the node still has that name.
    Node* GetNode(std::string_view name, Node* kept) { return kept && kept->name == name ? Use(kept) : NewNode(name); }

    void Prepare() {
        Node* node = Last();
        for (int size = m_size; size > m_limit && node && !node->used; size--) {
            node->data.reset();
            node->name.clear();  // so that it is loaded again when it is asked for
            node = static_cast<Node*>(node->GetPrev());
        }
        for (KNode* each = m_nodes.GetHead(); each; each = each->GetNext()) static_cast<Node*>(each)->used = false;
    }

    void ClearNode(std::string_view name) { delete Find(name); }
    void Release() {
        while (KNode* node = m_nodes.GetHead()) delete node;
    }

private:
    Node* Last() const { return static_cast<Node*>(m_nodes.GetTail()); }

    Node* Find(std::string_view name) const {
        KNode* node = name.empty() ? nullptr : m_nodes.GetHead();
        while (node && static_cast<Node*>(node)->name != name) node = node->GetNext();
        return static_cast<Node*>(node);
    }

    Node* Use(Node* node) {
        m_nodes.AddHead(node);
        node->used = true;
        return node;
    }

    Loader m_load;
    int m_size = 256;   // nodes to reach before one is reused
    int m_limit = 256;  // what Prepare() goes back to
    KList m_nodes;      // owned, the one used last first
};
