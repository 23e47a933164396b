#pragma once

#include "engine/node/Node.h"

#include <functional>

/// Opens the list of a slot's skills beside its control, on the window's content; while one is open it only closes that. The list
/// does not scroll: below "no skill" it shows as many as it has room for, the slot's own among them.
void ToggleSkillDropdown(engine::Node& content, const engine::Node& source, int slot,
                         const std::function<void(int skill)>& onChoice);
