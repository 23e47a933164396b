#pragma once

#include "base/text/Literals.h"

#include <algorithm>
#include <string>

template <size_t N>
struct Utf8Literal {
    constexpr Utf8Literal(const char (&literal)[N]) { std::copy_n(literal, N, text); }
    char text[N];
};

/// "等级"_gbk is Gbk("等级"), converted on its first use.
template <Utf8Literal kLiteral>
const std::string& operator""_gbk() {
    static const std::string s_text = Gbk(kLiteral.text);
    return s_text;
}
