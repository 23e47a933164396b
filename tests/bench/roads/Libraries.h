#pragma once

#include "tests/bench/roads/Stopwatch.h"

// This program stands between the client and some functions of its libraries, to tell their work from the client's own.

/// Off: the renderer is given textures, vertices and states as ever, but no order to clear or to draw.
void LetRendererDraw(bool draws);

/// What all threads have spent so far on reading files, and on unpacking pack elements, pictures and sounds.
Work ReadingWork();
