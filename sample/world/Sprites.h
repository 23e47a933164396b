#pragma once

#include "sample/world/Canvas.h"

#include <initializer_list>

/// A sprite file of pictures that all fill its canvas.
engine::Bytes Sprite(std::initializer_list<const Canvas*> frames);

/// That of a button: as it rests, and pressed.
engine::Bytes ButtonSprite(int width, int height, std::string_view caption, double fontSize);
