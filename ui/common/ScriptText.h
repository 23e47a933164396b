#pragma once

#include <string>
#include <string_view>

class EncodedText;

// What a script says, for windows: UTF-8 with tags in normal form (see RichTags.h), which InlineMarkup reads. Most scripts are
// TCVN3, some were left in Chinese.

std::string ScriptText(const EncodedText&);
std::string ScriptText(std::string_view markup);
