// Nothing calls these yet.

#pragma once

/// Base of what can stand in a KList. A node is in one list at most and leaves it when it is destroyed.
class KNode {
public:
    KNode() = default;
    KNode(const KNode&) = delete;
    KNode& operator=(const KNode&) = delete;
    virtual ~KNode() { Remove(); }

    KNode* GetNext() const { return m_next && m_next->m_next ? m_next : nullptr; }  ///< null after the last node
    KNode* GetPrev() const { return m_prev && m_prev->m_prev ? m_prev : nullptr; }  ///< null before the first node

    void Remove() {
        if (m_prev) m_prev->m_next = m_next;
        if (m_next) m_next->m_prev = m_prev;
        m_prev = m_next = nullptr;
    }

private:
    friend class KList;
    KNode* m_next = nullptr;  // null in the list's tail and outside a list
    KNode* m_prev = nullptr;  // null in the list's head and outside a list
};

/// A chain of nodes that belong to someone else. Linking and unlinking cost no memory and no search.
///     for (KNode* node = list.GetHead(); node; node = node->GetNext()) ...
class KList {
public:
    KList() {
        m_head.m_next = &m_tail;
        m_tail.m_prev = &m_head;
    }
    KList(const KList&) = delete;
    KList& operator=(const KList&) = delete;
    ~KList() {
        while (KNode* node = GetHead()) node->Remove();
    }

    void AddHead(KNode* node) { Link(&m_head, node); }
    void AddTail(KNode* node) { Link(m_tail.m_prev, node); }

    KNode* GetHead() const { return m_head.GetNext(); }
    KNode* GetTail() const { return m_tail.GetPrev(); }
    bool IsEmpty() const { return !GetHead(); }
    int GetNodeCount() const {  ///< walks the list
        int count = 0;
        for (KNode* node = GetHead(); node; node = node->GetNext()) count++;
        return count;
    }

private:
    static void Link(KNode* before, KNode* node) {
        if (before == node) return;  // it stands there already
        node->Remove();
        node->m_prev = before;
        node->m_next = before->m_next;
        before->m_next->m_prev = node;
        before->m_next = node;
    }

    KNode m_head, m_tail;  // sentinels: every real node has two neighbours
};
