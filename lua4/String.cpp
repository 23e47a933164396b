/*
 * Keeps one object for each text and converts between texts and numbers. newString hashes a text
 * and looks in the pool before it allocates, while draftString hands out unfinished memory that
 * finishString hashes and either adds to the pool or drops for a known twin. Two hashes are
 * stored: one fixes the order of tables, the other finds the string in the pool. A string must not
 * change once it is in the pool, as both hashes depend on its bytes.
 */
#include "lua4/String.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <locale.h>

namespace lua4 {

namespace {

/// The hash that decides the order of tables. Of a long text it reads some of the first bytes only.
uint32_t orderHash(std::string_view text) {
    // The count goes down by step but the pointer moves by one. Up to 63 bytes the step is 1 and
    // the whole text is read; with 100 bytes the step is 3, so the loop runs 33 times and reads
    // the first 33 bytes.
    uint32_t hash = static_cast<uint32_t>(text.size());
    const size_t step = text.size() / 32 | 1;
    const char* byte = text.data();
    for (size_t left = text.size(); left >= step; left -= step) {
        hash ^= (hash << 5) + (hash >> 2) + static_cast<uint8_t>(*byte++);
    }
    return hash;
}

/// Long texts often begin alike, so the pool also looks at bytes from all over them.
uint32_t poolHash(std::string_view text, uint32_t hash) {
    const size_t step = text.size() / 32 | 1;
    // With step 1 orderHash has read every byte already, so both hashes are the same.
    if (step == 1) return hash;
    for (size_t i = text.size(); i >= step; i -= step) {
        hash ^= (hash << 5) + (hash >> 2) + static_cast<uint8_t>(text[i - 1]);
    }
    return hash;
}

String* findInPool(lua_State* L, std::string_view text, uint32_t hash) {
    for (Object* object = L->strings.find(hash); object; object = object->next) {
        String* string = static_cast<String*>(object);
        if (string->poolHash == hash && string->view() == text) return string;
    }
    return nullptr;
}

/// Infinity or zero, for numerals beyond what a number can hold.
double parseExtreme(std::string_view text) {
    // The C locale keeps the point as decimal sign whatever locale the host has set. It is made
    // once and kept.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return strtod_l(std::string(text).c_str(), nullptr, plain);
}

}  // namespace

String* draftString(lua_State* L, size_t length) {
    if (length > kMaxString) raise(L, "string size overflow");
    // Room is made before the draft exists; add() gets no state that it could allocate with. The
    // draft itself is in no pool until it is handed in.
    L->strings.makeRoom(L);
    String* draft = new (allocate(L, sizeof(String) + length + 1)) String(L->mark, static_cast<uint32_t>(length));
    draft->data()[length] = 0;
    return draft;
}

String* finishString(lua_State* L, String* draft) {
    draft->hash = orderHash(draft->view());
    draft->poolHash = poolHash(draft->view(), draft->hash);
    if (String* known = findInPool(L, draft->view(), draft->poolHash)) {
        // The size must be the one that draftString allocated. The draft is gone after this, so
        // callers go on with the returned string.
        release(L, draft, sizeof(String) + draft->length + 1);
        return known;
    }
    L->strings.add(draft);
    return draft;
}

String* newString(lua_State* L, std::string_view text) {
    const uint32_t hash = orderHash(text);
    const uint32_t inPool = poolHash(text, hash);
    if (String* known = findInPool(L, text, inPool)) return known;
    String* string = draftString(L, text.size());
    text.copy(string->data(), text.size());
    string->hash = hash;
    string->poolHash = inPool;
    L->strings.add(string);
    return string;
}

std::optional<double> parseNumber(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\n\v\f\r";
    const size_t start = text.find_first_not_of(kBlanks);
    if (start == text.npos) return std::nullopt;
    text = text.substr(start, text.find_last_not_of(kBlanks) + 1 - start);
    const bool negative = text[0] == '-';
    if (negative || text[0] == '+') text.remove_prefix(1);
    // One sign was removed above, so a second one fails here: "-5" passes, "--5" does not.
    if (text.empty() || !((text[0] >= '0' && text[0] <= '9') || text[0] == '.'))
        return std::nullopt;  // no "inf", "nan"

    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "0x10" stops at the x and is refused. For a numeral out of
    // range, end still lies behind it, so "1e400" passes on to parseExtreme and "1e400x" does not.
    if (error == std::errc::invalid_argument || end != text.data() + text.size()) return std::nullopt;
    if (error == std::errc::result_out_of_range) number = parseExtreme(text);
    return negative ? -number : number;
}

NumberText formatNumber(double number) {
    NumberText out;
    // The bound comes first because casting a huge number or NaN to an integer is undefined; NaN
    // fails it too. Negative zero takes the other branch below and keeps its sign. With 16 digits,
    // 0.1 + 0.2 becomes "0.3".
    const bool isWhole = std::fabs(number) < 1e15 && number == static_cast<double>(static_cast<int64_t>(number));
    const auto result =
        isWhole && (number != 0 || !std::signbit(number))
            ? std::to_chars(out.text, out.text + sizeof out.text, static_cast<int64_t>(number))
            : std::to_chars(out.text, out.text + sizeof out.text, number, std::chars_format::general, 16);
    out.length = result.ptr - out.text;
    return out;
}

bool lessThan(const String& a, const String& b) {
    // strcoll stops at a zero byte: compare from zero to zero.
    const char *left = a.data(), *leftEnd = left + a.length;
    const char *right = b.data(), *rightEnd = right + b.length;
    for (;;) {
        if (const int order = std::strcoll(left, right)) return order < 0;
        left += std::strlen(left);
        right += std::strlen(right);
        // The right end is tested first so that equal texts give false. If just the left one has
        // ended, it is a prefix and so the lesser: "a" comes before "a", zero, "b".
        if (right == rightEnd) return false;
        if (left == leftEnd) return true;
        ++left, ++right;
    }
}

}  // namespace lua4
