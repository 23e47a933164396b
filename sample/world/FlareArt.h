#pragma once

#include "engine/draw/ImageFile.h"

#include <string>
#include <string_view>

/// The free art of the package flare-game, by file names below its main folder.
std::string FlareFile(std::string_view name);
engine::Image FlarePicture(std::string_view name);
