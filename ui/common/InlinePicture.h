#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Sprite;
}

/// The pictures that texts name, as in "(:12)" or "(:2|\spr\ui\a.spr)". Texts come from outside: no name leaves the root.
namespace InlinePicture {

/// The sprite of an emoticon, such as "12". Empty for a name that is empty or holds "/" or "\". One of a single digit that has no
/// file is tried with a leading 0.
std::string EmoticonPath(std::string_view name);

/// What stands between "(:" and ")".
struct Token {
    std::string path;          ///< a game path; empty when it is none that may be opened
    std::optional<int> frame;  ///< the number before a "|"
    bool emoticon = false;     ///< neither ".spr" in it nor a separator in front: a name in the emoticons' folder
};
Token Read(std::string_view token);

/// The frame that the token names, else the sprite's last one. Null when there is no such sprite or frame.
engine::Sprite* loadInlineImage(std::string_view token);

}  // namespace InlinePicture
