#pragma once

#include "sample/world/Canvas.h"

#include <initializer_list>
#include <string>
#include <string_view>

class WorldFiles;

/// A sprite file of pictures that all fill its canvas.
engine::Bytes Sprite(std::initializer_list<const Canvas*> frames);
