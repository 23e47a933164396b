#pragma once

namespace engine {

/// Several windows of one program open in the same place. This moves the program's own to the side by so many steps, and makes it
/// smaller by as much, so that all of it stays on the desktop.
void stepWindow(int steps);

}  // namespace engine
