#pragma once

#include <string_view>

namespace engine {
class Node;
}

/// What the scenes between update and game have in common. A decoration without its picture is left out.
namespace LoginBackdrop {

/// The background, which fills the visible area behind all else, and a butterfly on it. The layout file names the pictures:
/// `section` is "Login" or "Login2". Without such a picture a packaged one is the background.
void AddBackground(engine::Node* layer, std::string_view section, std::string_view packaged);
void AddLogo(engine::Node* layer);
void AddLeaves(engine::Node* layer);          ///< an endless animation beside the middle
void AddDriftingLeaves(engine::Node* layer);  ///< the same picture as a sprite node over the whole width

}  // namespace LoginBackdrop
