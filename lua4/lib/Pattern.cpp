#include "lua4/lib/Pattern.h"

#include "lua4/lauxlib.h"

#include <bit>
#include <cctype>
#include <cstring>
#include <iterator>

// Characters looked at before a pattern counts as hostile: some tenths of a second.
static constexpr int64_t kPatience = int64_t{1} << 26;

static constexpr size_t kMostChoices = 1 << 18;  // their memory does not count for the state

Pattern::Pattern(lua_State* state, const char* subject, size_t length, const char* pattern)
    : L(state), m_end(subject + length), m_pattern(pattern), m_anchored(*pattern == '^'), m_patience(kPatience) {
    if (m_anchored) m_pattern++;
}

void Pattern::spend(size_t work) {
    m_patience -= static_cast<int64_t>(work);
    if (m_patience < 0) lua_error(L, "pattern too complex");
}

const char* Pattern::matchAt(const char* start) {
    m_captures = 0;
    m_open = 0;
    m_choices.clear();
    const char* s = start;
    const char* p = m_pattern;
    while (*p) {
        spend(1);
        if (!step(s, p) && !goBack(s, p)) return nullptr;
    }
    return s;
}

/// Matches the item at p and moves both on. False leaves them anywhere.
bool Pattern::step(const char*& s, const char*& p) {
    switch (*p) {
        case '(':
            if (m_captures == std::ssize(m_spans)) lua_error(L, "too many captures");
            m_open |= 1u << m_captures;
            m_spans[m_captures++] = {s, s};
            p++;
            return true;
        case ')': p++; return closeCapture(s);
        case '$':
            if (p[1]) break;
            p++;
            return s == m_end;
        case '%':
            if (isdigit(static_cast<unsigned char>(p[1]))) {
                p += 2;
                return matchCapture(s, p[-1]);
            }
            if (p[1] == 'b') {
                if (!p[2] || !p[3]) lua_error(L, "unbalanced pattern");
                p += 4;
                return matchBalanced(s, p - 2);
            }
            break;
        default: break;
    }
    const char* end = itemEnd(p);
    if (*p == '[') spend(end - p);
    if (*end == '*' || *end == '+' || *end == '-' || *end == '?') return repeat(s, p, end);
    if (!takes(s, p, end)) return false;
    s++;
    p = end;
    return true;
}

bool Pattern::repeat(const char*& s, const char*& p, const char* end) {
    const char* item = p;
    const char* start = s;
    const char kind = *end;
    p = end + 1;
    if (m_choices.size() == kMostChoices) lua_error(L, "pattern too complex");
    if (kind == '-') {
        m_choices.push_back({item, end, p, start, s, m_open, m_captures, false});
        return true;
    }
    const char* most = kind == '?' && s != m_end ? s + 1 : m_end;
    for (; s != most && takes(s, item, end); s++) spend(end - item);
    const char* least = kind == '+' ? start + 1 : start;
    if (s < least) return false;
    if (s > least) m_choices.push_back({item, end, p, least, s, m_open, m_captures, true});
    return true;
}

bool Pattern::goBack(const char*& s, const char*& p) {
    while (!m_choices.empty()) {
        Choice& last = m_choices.back();
        spend(last.itemEnd - last.item);
        const bool possible = last.greedy ? last.taken != last.least : takes(last.taken, last.item, last.itemEnd);
        if (!possible) {
            m_choices.pop_back();
            continue;
        }
        last.taken += last.greedy ? -1 : 1;
        s = last.taken;
        p = last.next;
        m_open = last.open;
        m_captures = last.captures;
        return true;
    }
    return false;
}

bool Pattern::closeCapture(const char* s) {
    if (!m_open) lua_error(L, "invalid pattern capture");
    const int innermost = std::bit_width(m_open) - 1;
    m_spans[innermost].end = s;
    m_open &= ~(1u << innermost);
    return true;
}

bool Pattern::matchCapture(const char*& s, char digit) {
    const int index = digit - '1';
    if (index < 0 || index >= m_captures || (m_open >> index & 1)) lua_error(L, "invalid capture index");
    const auto [begin, end] = m_spans[index];
    const size_t length = end - begin;
    spend(length);
    if (static_cast<size_t>(m_end - s) < length || memcmp(s, begin, length) != 0) return false;
    s += length;
    return true;
}

bool Pattern::matchBalanced(const char*& s, const char* pair) {
    if (s == m_end || *s != pair[0]) return false;
    const char* start = s;
    int depth = 1;
    while (depth && ++s != m_end) {
        if (*s == pair[1])
            depth--;
        else if (*s == pair[0])
            depth++;
    }
    spend(s - start);
    if (depth) return false;
    s++;
    return true;
}

/// Behind the single class that begins at `item`.
const char* Pattern::itemEnd(const char* item) const {
    const char* p = item + 1;
    if (*item == '%') {
        if (!*p) lua_error(L, "malformed pattern (ends with `%')");
        return p + 1;
    }
    if (*item != '[') return p;
    if (*p == '^') p++;
    do {  // the first character is an element even when it is a closing bracket
        if (*p == '%') p++;
        if (!*p) lua_error(L, "malformed pattern (missing `]')");
        p++;
    } while (*p != ']');
    return p + 1;
}

static bool inClass(unsigned char c, unsigned char letter) {
    bool inside;
    switch (tolower(letter)) {
        case 'a': inside = isalpha(c); break;
        case 'c': inside = iscntrl(c); break;
        case 'd': inside = isdigit(c); break;
        case 'l': inside = islower(c); break;
        case 'p': inside = ispunct(c); break;
        case 's': inside = isspace(c); break;
        case 'u': inside = isupper(c); break;
        case 'w': inside = isalnum(c); break;
        case 'x': inside = isxdigit(c); break;
        case 'z': inside = c == 0; break;
        default: return letter == c;
    }
    return inside != static_cast<bool>(isupper(letter));
}

/// `set` is what stands between the brackets.
static bool inSet(unsigned char c, const char* set, const char* end) {
    const bool wanted = *set != '^';
    if (!wanted) set++;
    while (set != end) {
        const unsigned char low = *set++;
        if (low == '%') {
            if (inClass(c, *set++)) return wanted;
        } else if (end - set >= 2 && *set == '-') {
            if (low <= c && c <= static_cast<unsigned char>(set[1])) return wanted;
            set += 2;
        } else if (low == c) {
            return wanted;
        }
    }
    return !wanted;
}

bool Pattern::takes(const char* s, const char* item, const char* end) const {
    if (s == m_end) return false;
    switch (*item) {
        case '.': return true;
        case '%': return inClass(*s, item[1]);
        case '[': return inSet(*s, item + 1, end - 1);
        default: return *s == *item;
    }
}

void Pattern::pushCapture(int index) const {
    if (index >= m_captures) lua_error(L, "invalid capture index");
    if (m_open >> index & 1) lua_error(L, "unfinished capture");
    lua_pushlstring(L, m_spans[index].begin, m_spans[index].end - m_spans[index].begin);
}

int Pattern::pushCaptures() const {
    luaL_checkstack(L, m_captures, "too many captures");
    for (int i = 0; i < m_captures; i++) pushCapture(i);
    return m_captures;
}
