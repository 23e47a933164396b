#pragma once

#include "base/text/ServerTextNormalize.h"

#include <string>
#include <string_view>
#include <vector>

// From the game's texts to what labels show, and back. Texts are read up to their first zero byte, so a fixed field of
// a record may be passed whole. A text that is UTF-8 already is recognised and stays as it is.

/// The client's language: 1 Chinese (texts are GBK), every other value Vietnamese (TCVN3). The start-up sets 2.
extern int _clientlanguage;

/// The display form, UTF-8, of a text in the client's language. The Vietnamese form ends with one blank; an empty text
/// stays empty. Compare such names with SameName.
std::string translate(std::string_view text);

/// As translate, without the blank.
std::string translate2(std::string_view text);
std::string translate3(std::string_view text);

/// The display form of a text in the given encoding.
std::string translateWithEncoding(std::string_view text, ServerTextNormalize::ZqSourceEncoding encoding);

/// Typed or dictionary text as the game keeps it: TCVN3 followed by one blank. For the Chinese client it stays UTF-8.
std::string translateUTF8ToTCVN3(std::string_view utf8);

/// Whether two names are the same but for the blanks that `translate` puts behind them.
bool SameName(std::string_view a, std::string_view b);

/// The parts between the delimiters: one more than there are delimiters, empty ones included.
std::vector<std::string> split_str(std::string_view text, std::string_view delimiter);

// Nothing calls these yet.

/// The display form of a Chinese text, whatever the client's language.
std::string translateChinaToUTF8(std::string_view gbk);
