#pragma once

#include <vector>

/// Chains the slots of a fixed pool by their numbers, the one linked last coming first. Slot 0 is nobody.
///     for (int i = used.GetFirst(); i; i = used.GetNext(i)) ...
class KLinkArray {
public:
    void Init(int slots) {
        m_links.assign(slots, {});
        m_count = 0;
    }

    void Insert(int i) {
        if (!IsSlot(i) || Contains(i)) return;
        Link& head = m_links[0];
        m_links[i] = {0, head.next};
        m_links[head.next].previous = i;
        head.next = i;
        m_count++;
    }

    void Remove(int i) {
        if (!Contains(i)) return;
        const Link link = m_links[i];
        m_links[link.previous].next = link.next;
        m_links[link.next].previous = link.previous;
        m_links[i] = {};
        m_count--;
    }

    bool Contains(int i) const { return IsSlot(i) && (m_links[i].previous || m_links[i].next || m_links[0].next == i); }
    int GetFirst() const { return m_links.empty() ? 0 : m_links[0].next; }
    int GetNext(int i) const { return m_links[i].next; }  ///< 0 after the last
    int GetCount() const { return m_count; }

private:
    struct Link {
        int previous = 0, next = 0;
    };
    bool IsSlot(int i) const { return i > 0 && i < static_cast<int>(m_links.size()); }

    std::vector<Link> m_links;  // link 0 joins both ends of the chain
    int m_count = 0;
};
