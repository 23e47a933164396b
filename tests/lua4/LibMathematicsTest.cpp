/*
 * Runs short scripts against the interpreter's mathematics functions, power operator and random
 * numbers, and compares the text of their results or errors. Every row goes through expectResults,
 * which gives it a fresh state, so a seed or global set by one row is gone in the next.
 */
#include "tests/lua4/LibScript.h"

TEST(LibMathematics, Functions) {
    // Angles are in degrees, so sin(30) is 0.5. The result of mod has the sign of its first
    // operand: mod(-7, 3) is -1 and mod(7, -3) is 1. Strings that hold numbers count as numbers.
    expectResults({
        {"return format('%.3f %.3f %.3f', sin(30), cos(60), tan(45))", "0.500 0.500 1.000"},
        {"return format('%.3f %.3f %.3f %.3f', asin(1), acos(0), atan(1), atan2(1, -1))",
         "90.000 90.000 45.000 135.000"},
        {"return format('%.4f %.4f %.4f', deg(PI), rad(180), PI)", "180.0000 3.1416 3.1416"},
        {"return abs(-2), ceil(1.2), floor(-1.2), sqrt(9), mod(-7, 3), mod(7, -3)", "2 2 -2 3 -1 1"},
        {"return exp(0), log(1), log10(1000), ldexp(3, 4)", "1 0 3 48"},
        {"return frexp(8)", "0.5 4"},
        {"return min(3, 1, '2'), max(3, 1, '4')", "1 4"},
        {"min()", "! bad argument #1 to `min' (number expected, got no value)"},
    });
}

TEST(LibMathematics, PowerBelongsToNumbers) {
    // The power binds tighter than the minus sign, so -2^2 is -4. A string is converted on the
    // right of the operator but not on the left.
    expectResults({
        {"return 2^10, 2^-1, 2^'2', -2^2", "1024 0.5 4 -4"},
        {"return '2'^2", "! undefined operation"},
        {"return {}^2", "! undefined operation"},
    });
}

TEST(LibMathematics, RandomNumbersStayInTheirInterval) {
    // The loop returns the three numbers that left their intervals, so a failure shows them.
    expectResults({
        {"for i = 1, 1000 do local r, n, m = random(), random(6), random(-3, 3)"
         " if r < 0 or r >= 1 or n < 1 or n > 6 or m < -3 or m > 3 or m ~= floor(m) then return r, n, m end end return "
         "'fine'",
         "fine"},
        {"randomseed(7) local a = random(1000000) randomseed(7) return a == random(1000000)", "1"},
        {"random(0)", "! bad argument #1 to `random' (interval is empty)"},
        {"random(3, 2)", "! bad argument #2 to `random' (interval is empty)"},
        {"random(1, 2, 3)", "! wrong number of arguments"},
    });
}
