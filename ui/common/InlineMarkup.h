#pragma once

#include "engine/node/Types.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Texture;
}

/// Reads texts whose tags are in normal form (see RichTags.h), in TCVN3 or UTF-8: "Take <c=red>this<c> (:12)".
namespace InlineMarkup {

struct Piece {
    enum class Kind { Text, Picture, LineEnd };

    Kind kind = Kind::Text;
    std::string_view text;  ///< a part of what was read: a run's letters, or what stands between "(:" and ")"
    engine::Color color;    ///< of a run

    bool operator==(const Piece&) const = default;
};

/// No run and no picture is empty. A colour lasts until "<c>" or the next picture. A "(:" that is never closed is text.
std::vector<Piece> Read(std::string_view text, engine::Color plain = {});

/// Its runs and line ends, for where neither colours nor pictures are shown.
std::string PlainText(std::string_view text);

/// Of a colour word or its row in the table; cyan for anything else.
engine::Color ColorOfName(std::string_view name);

/// Rewrites the scripts' own spelling of a picture, "image[0,3]:\spr\a.spr", as "(:3|\spr\a.spr)".
std::string ExpandImageReferences(std::string_view text);

/// What a picture shows in a dialog: an emoticon its last frame, any other sprite the frame that is named, as far as it has
/// frames, or else its first. Null without the sprite.
engine::Texture* StillPicture(std::string_view token);

}  // namespace InlineMarkup
