#pragma once

#include <string_view>

namespace engine {
class Node;
class Sprite;
}  // namespace engine

/// What the scenes between update and game have in common: the background that the layout file names, a butterfly, drifting
/// leaves and the logo. Each is left out when its picture is missing, but for the background, which falls back to a
/// packaged picture.
namespace LoginBackdrop {

/// Fills the visible area. `section` is that of the layout file: "Login" or "Login2".
engine::Sprite* AddBackground(engine::Node* layer, std::string_view section, std::string_view fallback, int z);
void AddButterfly(engine::Node* layer);
void AddLogo(engine::Node* layer);
void AddLeaves(engine::Node* layer);          ///< an endless animation beside the middle
void AddDriftingLeaves(engine::Node* layer);  ///< the same picture as a sprite node over the whole width

}  // namespace LoginBackdrop
