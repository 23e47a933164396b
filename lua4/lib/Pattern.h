#pragma once

#include "lua4/lua.h"

#include <cstddef>
#include <cstdint>
#include <vector>

/// Matches one subject against one pattern of the script language. It backtracks without recursion and gives up with a
/// script error when a hostile pattern would keep it busy for seconds. Subject and pattern must outlive it.
class Pattern {
public:
    Pattern(lua_State* L, const char* subject, size_t length, const char* pattern);

    bool anchored() const { return m_anchored; }
    const char* matchAt(const char* start);  ///< end of the match that begins right there, or null

    /// About the last match.
    int captures() const { return m_captures; }
    void pushCapture(int index) const;
    int pushCaptures() const;  ///< all of them; their number

private:
    struct Span {
        const char *begin, *end;
    };
    /// A place to go back to when the rest of the pattern does not match: the item at `item` took the subject up to
    /// `taken`, and may give back down to `least` (greedy) or take more (lazy).
    struct Choice {
        const char *item, *itemEnd, *next;
        const char *least, *taken;
        uint32_t open;
        int captures;
        bool greedy;
    };

    bool step(const char*& s, const char*& p);
    bool goBack(const char*& s, const char*& p);
    bool repeat(const char*& s, const char*& p, const char* itemEnd);
    bool closeCapture(const char* s);
    bool matchCapture(const char*& s, char digit);
    bool matchBalanced(const char*& s, const char* pair);
    const char* itemEnd(const char* item) const;
    bool takes(const char* s, const char* item, const char* itemEnd) const;
    void spend(size_t work);

    lua_State* L;
    const char* m_end;
    const char* m_pattern;
    bool m_anchored;
    int m_captures = 0;
    uint32_t m_open = 0;  // bit i: capture i has no end yet
    Span m_spans[32];
    std::vector<Choice> m_choices;  // at most one for each item of the pattern
    int64_t m_patience;
};
