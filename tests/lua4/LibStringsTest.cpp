/*
 * Checks the string functions of the interpreter: cutting and repeating, pattern search,
 * replacement and formatting, together with the errors for bad arguments and patterns. Each row is
 * a script with the text it must answer, run by expectResults in a state of its own. A call that
 * is not the last in a return list gives just its first result, which is why many expected texts
 * are shorter than the calls suggest.
 */
#include "tests/lua4/LibScript.h"

TEST(LibStrings, Simple) {
    // Lengths count zero bytes, so 'a\0b' has 3. A negative repeat count gives an empty string,
    // hence the space at the end of the expected text. Negative positions count from the end: -3
    // to -2 of 'hello' is 'll'. Positions outside are clipped, and a start behind the end gives
    // nothing.
    expectResults({
        {"return strlen('a\\0b'), strlower('aBC'), strupper('aBc'), strrep('ab', 3), strrep('ab', -1)",
         "3 abc ABC ababab "},
        {"return strsub('hello', 2), strsub('hello', -3, -2), strsub('hello', 0, 99), strsub('hello', 4, 2)",
         "ello ll hello "},
        {"strsub('hello', 2, nil)", "! bad argument #3 to `strsub' (number expected, got nil)"},
        {"return strbyte('abc'), strbyte('abc', -1), ascii('\\255'), strchar(72, 105)", "97 99 255 Hi"},
        {"strbyte('')", "! bad argument #2 to `strbyte' (out of range)"},
        {"strchar(256)", "! bad argument #1 to `strchar' (invalid value)"},
        {"strrep('ab', 2000000000)", "! string size overflow"},
    });
}

TEST(LibStrings, Find) {
    // A fourth argument, even nil, asks for a plain search, so '.' finds the point at 2. An empty
    // match ends one before its start: the empty pattern at 4 gives 4 and 3. Position 4 is still
    // allowed in a text of three characters, 5 is not. With a start of 2, '^' holds at that
    // position and not at the beginning of the text. Directly behind '[', a ']' is an ordinary
    // character of the set.
    expectResults({
        {"return strfind('hello', 'l+')", "3 4"},
        {"return strfind('key = value', '^(%w+)%s*=%s*(%w+)$')", "1 11 key value"},
        {"return strfind('hello', 'x')", "nil"},
        {"return strfind('a.b', '.', 1, nil)", "2 2"},
        {"return strfind('a)', 'a)')", "1 2"},
        {"return strfind('abc', '^b', 2), strfind('abc', '', 4)", "2 4 3"},
        {"strfind('abc', 'a', 5)", "! bad argument #3 to `strfind' (out of range)"},
        {"return strfind('f(a(b)c)d', '%b()')", "2 8"},
        {"return strfind('say \"hi\" now', '([\"])(.-)%1')", "5 8 \" hi"},
        {"return strfind('x]-y', '[]-]+'), strfind('b5', '[^%a]')", "2 2 2"},
        {"return strfind('aaab', 'a-b'), strfind('ac', 'ab?c'), strfind('a\\0b', '%z')", "1 1 2 2"},
        {"return strfind('abc', 'a()')", "1 1 "},
    });
}

TEST(LibStrings, Gsub) {
    // An empty match counts as well: 'b*' on 'abc' matches before a, at b, before c and at the
    // end, which makes 4 replacements. A function that returns nil removes the match, so in 'a1b2'
    // the 1 becomes 5 and the 2 disappears. Without captures in the pattern the function gets no
    // arguments. In the long text 3000 pairs of 2 characters grow to 4 each, 12000 in all.
    expectResults({
        {"return gsub('abc', 'b*', '-')", "-a--c- 4"},
        {"return gsub('hello world', '(%w+)', '<%1>', 1)", "<hello> world 1"},
        {"return gsub('abc', '%w', '%%%w')", "%w%w%w 3"},
        {"gsub('abc', 'b', '%1')", "! invalid capture index"},
        {"return gsub('abc', '^a', 'x'), gsub('aaa', '^a', 'x')", "xbc xaa 1"},
        {"return gsub('a1b2', '%d', function (...) return arg.n end)", "a0b0 2"},
        {"return gsub('a1b2', '(%d)', function (d) if d == '1' then return d * 5 end end)", "a5b 2"},
        {"gsub('abc', 'b', {})", "! bad argument #3 to `gsub' (string or function expected)"},
        {"local s = strrep('ab', 3000) local r, n = gsub(s, 'a', 'xyz') return strlen(r), n", "12000 3000"},
    });
}

TEST(LibStrings, MalformedAndHostilePatterns) {
    // The first rows are broken patterns, each with its own message. The later ones are well
    // formed but costly, and must end with an error instead of running on: twenty 'a*' before a
    // 'b' that is not there could divide 3000 letters in a vast number of ways. The effort counts,
    // not the length alone, since 100000 times 'a?' still matches. The last row is a plain search
    // and has to finish with nil, although text and needle are millions of bytes long.
    expectResults({
        {"strfind('a', '%')", "! malformed pattern (ends with `%')"},
        {"strfind('a', '[a')", "! malformed pattern (missing `]')"},
        {"strfind('a', '[%')", "! malformed pattern (missing `]')"},
        {"strfind('a', '(a')", "! unfinished capture"},
        {"strfind('a', 'a)+')", "! invalid pattern capture"},
        {"strfind('a', '(%1)')", "! invalid capture index"},
        {"strfind('a', '%b(')", "! unbalanced pattern"},
        {"strfind('a', strrep('()', 33))", "! too many captures"},
        {"return strfind(strrep('a', 100000), strrep('a?', 100000))", "1 100000"},
        {"return strfind(strrep('a', 2^19), strrep('a?', 2^19))", "! pattern too complex"},
        {"return strfind(strrep('a', 3000), strrep('a*', 20) .. 'b')", "! pattern too complex"},
        {"local t = strrep('a', 2^20) return strfind(t, '[' .. strrep('b', 2^20) .. ']')", "! pattern too complex"},
        {"local t = strrep('a', 2^20) return strfind(t, '[' .. strrep('b', 2^20) .. 'a]*')", "! pattern too complex"},
        {"return gsub(strrep('a', 2^20), '()', strrep('%1', 2^20))", "! pattern too complex"},
        {"return strfind(strrep('a', 2^22), strrep('a', 2^21) .. 'b', 1, 1)", "nil"},
    });
}

TEST(LibStrings, Format) {
    // Numbers are cut to integers for %d, so 3.9 gives 3. After '%2$s' the next option goes on
    // with the third argument. A short string ends at its zero byte under %s, while one of 100
    // bytes without a precision is passed on whole. The 409 characters of 1e308 are 309 digits,
    // the point and 99 decimals, the longest output that two-digit widths and precisions allow for
    // a number. Options that C knows but scripts may not use, such as %n and %ld, are refused.
    expectResults({
        {"return format('%d %5.1f %-4s| %x %c %%', 3.9, 2.25, 'ab', 255, 65)", "3   2.2 ab  | ff A %"},
        {"return format('%2$s %s', 'a', 'b', 'c'), format('%+05d', 42), format('%i', 1e10)", "b c +0042 -2147483648"},
        {"return format('%u %o', -1, 8), format('%g %e', 0.5, 1)", "4294967295 10 0.5 1.000000e+00"},
        {"return format('%q', 'a\"b\\\\c\\nd\\0')", "\"a\\\"b\\\\c\\\nd\\000\""},
        {"return format('%s', 'a\\0b'), format('%.2s', 'abc'), strlen(format('%5s', strrep('x\\0', 50)))", "a ab 100"},
        {"return strlen(format('%-99.99f', 1e308)), strlen(format('%099d', 1))", "409 99"},
        {"format('%s', nil)", "! bad argument #2 to `format' (string expected, got nil)"},
        {"format('%d')", "! bad argument #2 to `format' (number expected, got no value)"},
        {"format('%100d', 1)", "! invalid format (width or precision too long)"},
        {"format('%.123f', 1)", "! invalid format (width or precision too long)"},
        {"return format('%----------------------------5d|', 1)", "1    |"},
        {"format('%n', 1)", "! invalid option in `format'"},
        {"format('%5%')", "! invalid option in `format'"},
        {"format('%')", "! invalid option in `format'"},
        {"format('%ld', 1)", "! invalid option in `format'"},
    });
}
