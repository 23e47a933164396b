#pragma once

#include "base/text/ServerTextNormalize.h"

#include <string>
#include <string_view>

class EncodedText;

// Servers, scripts and data files mark colours, pictures and line ends in many spellings. Drawing code knows one:
//   "<c=red>"  colour, one of the words in EncodedText.h     "<c>"  back to the colour before
//   "(:5)"     picture 4                                     "\n"   line end
namespace ServerTextNormalize {

/// Rewrites every known tag and escape of a text in any encoding. What is no tag stays as it is.
std::string NormalizeRichControlTags(std::string_view text);

/// TCVN3 bytes with normal tags. A plain text is read up to its first zero byte; of encoded text, colours and pictures
/// become tags. The encoding must be known: Auto gives an empty text.
std::string ToTcvn3RichText(std::string_view bytes, ZqSourceEncoding encoding);
std::string ToTcvn3RichText(const EncodedText&, ZqSourceEncoding encoding);

/// The colour word for the value of a colour tag: a word, "#ff8000", "0xff8000" or "255,128,0". Empty for anything
/// else.
std::string_view ColorValueToLegacyToken(std::string_view value);

}  // namespace ServerTextNormalize
