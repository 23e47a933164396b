#pragma once

#include "core/ports/DrawPort.h"

/// Hands what the core draws and asks to the parts of the world view. Without one it draws nothing.
DrawPort& WorldDrawing();
