#pragma once

namespace engine {
class Node;
class Program;
class Texture;
}  // namespace engine

/// The face of a skill's button: its icon cut to a circle, on a plate that takes on the icon's colour.
namespace ZqSkillButtonVisual {

engine::Node* Create(engine::Texture* icon, float size);  ///< stands on its middle; null without an icon or a size
engine::Program* BackplateProgram();                      ///< null when it cannot be built

}  // namespace ZqSkillButtonVisual
