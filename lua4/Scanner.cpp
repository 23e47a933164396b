#include "lua4/Scanner.h"

#include "lua4/Calls.h"
#include "lua4/Function.h"

#include <algorithm>
#include <cstdio>

namespace lua4 {

namespace {

constexpr std::string_view kTokenNames[] = {"and",   "break", "do",  "else", "elseif", "end",    "for",    "function",
                                            "if",    "local", "nil", "not",  "or",     "repeat", "return", "then",
                                            "until", "while", "..",  "...",  "==",     ">=",     "<=",     "~="};
constexpr int kReserved = kWhile - kAnd + 1;

// The same in every locale.
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }
bool isControl(char c) { return static_cast<unsigned char>(c) < ' ' || c == 0x7F; }

}  // namespace

Scanner::Scanner(lua_State* L, std::string_view text, const char* source) : L(L), m_text(text), m_source(source) {
    if (text.starts_with('#')) m_position = std::min(text.find('\n'), text.size());
    next();
    m_lineBefore = m_current.line;
}

std::string Scanner::nameOf(int token) {
    if (token < kAnd) return std::string(1, static_cast<char>(token));
    return std::string(kTokenNames[token - kAnd]);
}

void Scanner::next() {
    m_lineBefore = m_current.line;
    m_current = m_hasAhead ? m_ahead : read();
    m_hasAhead = false;
}

int Scanner::peek() {
    if (!m_hasAhead) m_ahead = read();
    m_hasAhead = true;
    return m_ahead.kind;
}

void Scanner::fail(const std::string& message) const {
    const Entry& last = m_hasAhead ? m_ahead : m_current;
    fail(message, last.kind == kEndOfText ? "<eof>" : last.text, last.line);
}

void Scanner::failHere(const std::string& message) const {
    fail(message, m_text.substr(m_start, m_position - m_start), m_line);
}

void Scanner::fail(const std::string& message, std::string_view token, int line) const {
    char chunk[80];
    describeChunk(m_source, chunk, sizeof chunk);
    raise(L,
          message + ";\n  last token read: `" + std::string(token.substr(0, 30)) + "' at line " + std::to_string(line) +
              " in " + chunk,
          LUA_ERRSYNTAX);
}

Scanner::Entry Scanner::read() {
    Entry entry;
    skipBlanks();
    m_start = m_position;
    entry.kind = atEnd() ? static_cast<int>(kEndOfText) : readKind(entry);
    entry.line = m_line;
    entry.text = m_text.substr(m_start, m_position - m_start);
    return entry;
}

void Scanner::skipBlanks() {
    for (; !atEnd(); ++m_position) {
        const char c = m_text[m_position];
        if (c == '\n') {
            ++m_line;
        } else if (c == '-' && at(1) == '-') {
            m_position = std::min(m_text.find('\n', m_position), m_text.size()) - 1;
        } else if (c != ' ' && c != '\t' && c != '\r') {
            return;
        }
    }
}

int Scanner::readKind(Entry& entry) {
    const char c = m_text[m_position];
    if (isLetter(c)) return readWord(entry);
    if (isDigit(c) || (c == '.' && isDigit(at(1)))) return readNumber(entry);
    if (c == '"' || c == '\'') return readQuoted(entry);
    if (c == '[' && at(1) == '[') return readLong(entry);
    if (c == '$') fail("unexpected `$' (pragmas are no longer supported)", "$", m_line);
    if (isControl(c)) {
        char code[8];
        std::snprintf(code, sizeof code, "0x%02X", static_cast<unsigned char>(c));
        fail("invalid control char", code, m_line);
    }
    ++m_position;
    switch (c) {
        case '=': return take('=') ? static_cast<int>(kEqual) : c;
        case '<': return take('=') ? static_cast<int>(kLessEqual) : c;
        case '>': return take('=') ? static_cast<int>(kGreaterEqual) : c;
        case '~': return take('=') ? static_cast<int>(kUnequal) : c;
        case '.':
            if (!take('.')) return c;
            return take('.') ? kDots : kJoin;
        default: return static_cast<unsigned char>(c);
    }
}

int Scanner::readWord(Entry& entry) {
    while (isLetter(at(0)) || isDigit(at(0))) ++m_position;
    const std::string_view word = m_text.substr(m_start, m_position - m_start);
    const auto reserved = std::lower_bound(kTokenNames, kTokenNames + kReserved, word);
    if (reserved != kTokenNames + kReserved && *reserved == word)
        return kAnd + static_cast<int>(reserved - kTokenNames);
    entry.string = newString(L, word);
    return kName;
}

int Scanner::readNumber(Entry& entry) {
    const auto skipDigits = [this] {
        while (isDigit(at(0))) ++m_position;
    };
    skipDigits();
    if (take('.')) {
        if (take('.')) failHere("ambiguous syntax (decimal point x string concatenation)");
        skipDigits();
    }
    if (take('e') || take('E')) {
        if (!take('+')) take('-');
        skipDigits();
    }
    const std::optional<double> number = parseNumber(m_text.substr(m_start, m_position - m_start));
    if (!number) failHere("malformed number");
    entry.number = *number;
    return kNumber;
}

int Scanner::readQuoted(Entry& entry) {
    const char quote = m_text[m_position++];
    std::string text;
    while (!take(quote)) {
        if (atEnd() || at(0) == '\n') failHere("unfinished string");
        const char c = m_text[m_position++];
        text += c == '\\' ? readEscape() : c;
    }
    entry.string = newString(L, text);
    return kText;
}

char Scanner::readEscape() {
    if (atEnd()) failHere("unfinished string");
    if (isDigit(at(0))) {
        int code = 0;
        for (int digits = 0; digits < 3 && isDigit(at(0)); ++digits) code = code * 10 + (m_text[m_position++] - '0');
        if (code > 255) failHere("escape sequence too large");
        return static_cast<char>(code);
    }
    const char c = m_text[m_position++];
    switch (c) {
        case 'a': return '\a';
        case 'b': return '\b';
        case 'f': return '\f';
        case 'n': return '\n';
        case 'r': return '\r';
        case 't': return '\t';
        case 'v': return '\v';
        case '\n': ++m_line; return c;
        default: return c;
    }
}

int Scanner::readLong(Entry& entry) {
    int depth = 0;
    do {
        if (atEnd()) failHere("unfinished long string");
        const char c = m_text[m_position];
        if (c == '\n') ++m_line;
        const bool isPair = (c == '[' || c == ']') && at(1) == c;
        if (isPair) depth += c == '[' ? 1 : -1;
        m_position += isPair ? 2 : 1;
    } while (depth > 0);
    entry.string = newString(L, m_text.substr(m_start + 2, m_position - m_start - 4));
    return kText;
}

}  // namespace lua4
