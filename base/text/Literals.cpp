/*
 * Turns UTF-8 constants into GBK or TCVN3 bytes; plain ASCII is the same in GBK and is copied.
 */
#include "base/text/Literals.h"

#include "base/text/Iconv.h"
#include "base/text/ZqTextEncoding.h"

std::string Gbk(std::string_view utf8) {
    if (ZqTextEncoding::IsPlainAscii(utf8)) return std::string(utf8);
    return ConvertEncoding(utf8, "UTF-8", "GBK").value_or("");
}

std::string Tcvn3(std::string_view utf8) { return ZqTextEncoding::Utf8ToTcvn3(utf8); }
