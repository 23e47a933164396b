#pragma once

#include "lua4/String.h"

#include <string>
#include <string_view>

namespace lua4 {

/// Kinds of tokens. Symbols of one character stand for themselves. The words come in the order of kTokenNames in Scanner.cpp.
enum Token : int {
    kAnd = 256,
    kBreak,
    kDo,
    kElse,
    kElseIf,
    kEnd,
    kFor,
    kFunction,
    kIf,
    kLocal,
    kNil,
    kNot,
    kOr,
    kRepeat,
    kReturn,
    kThen,
    kUntil,
    kWhile,
    kJoin,
    kDots,
    kEqual,
    kGreaterEqual,
    kLessEqual,
    kUnequal,
    kName,
    kNumber,
    kText,
    kEndOfText
};

/// Cuts a text into tokens, one after the other.
class Scanner {
public:
    Scanner(lua_State* L, std::string_view text, const char* source);

    int token() const { return m_current.kind; }
    double number() const { return m_current.number; }   ///< of a kNumber
    String* string() const { return m_current.string; }  ///< of a kName or kText
    int line() const { return m_current.line; }          ///< where the token ends
    int lineBefore() const { return m_lineBefore; }      ///< where the token before it ended

    void next();
    int peek();  ///< the kind of the token behind this one

    /// A syntax error, with the last token read and its place.
    [[noreturn]] void fail(const std::string& message) const;

    static std::string nameOf(int token);

private:
    struct Entry {
        int kind = kEndOfText;
        double number = 0;
        String* string = nullptr;
        int line = 1;
        std::string_view text;
    };

    Entry read();
    int readKind(Entry& entry);
    void skipBlanks();
    int readWord(Entry& entry);
    int readNumber(Entry& entry);
    int readQuoted(Entry& entry);
    int readLong(Entry& entry);
    char readEscape();
    [[noreturn]] void failHere(const std::string& message) const;
    [[noreturn]] void fail(const std::string& message, std::string_view token, int line) const;

    char at(size_t ahead) const { return m_position + ahead < m_text.size() ? m_text[m_position + ahead] : '\0'; }
    bool atEnd() const { return m_position >= m_text.size(); }
    bool take(char expected) {
        if (atEnd() || m_text[m_position] != expected) return false;
        ++m_position;
        return true;
    }

    lua_State* L;
    std::string_view m_text;
    const char* m_source;
    size_t m_position = 0;
    size_t m_start = 0;  ///< of the token that is being read
    int m_line = 1;
    int m_lineBefore = 1;
    Entry m_current;
    Entry m_ahead;
    bool m_hasAhead = false;
};

}  // namespace lua4
