#pragma once

#include "base/text/ServerTextNormalize.h"
#include "engine/node/Types.h"

#include <string>
#include <string_view>

class EncodedText;
namespace engine {
class MenuItem;
}

/// Turns texts into the TCVN3 bytes that `ZqLinuxBitmapFont::CreateLegacyByteTextNode` draws. All are read up to their first
/// zero byte; to read at most so many bytes, cut the view.
namespace ZqLegacyBitmapText {

std::string TextBytesForBitmap(std::string_view text, ServerTextNormalize::ZqSourceEncoding encoding);

/// A name without its colour tags.
std::string NameBytesForBitmap(std::string_view name);

/// A chat text with its markup in normal form.
std::string CanonicalChatTcvn3(const EncodedText&);

/// Odd blanks become plain ones between other letters and vanish at both ends.
std::string CleanNameBytes(std::string_view tcvn3);

// Nothing calls these yet.
/// A menu item without a callback that shows a system text (UTF-8, or any encoding that can be told) or a name. Its `number` is
/// `tag`, its name `key`. Null without glyph pictures.
engine::MenuItem* CreateSystemMenuText(std::string_view text, float size, engine::Color color, int tag,
                                       std::string_view key);
engine::MenuItem* CreateNameMenuText(std::string_view name, float size, engine::Color color, int tag,
                                     std::string_view key);

}  // namespace ZqLegacyBitmapText
