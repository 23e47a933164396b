#include "sample/world/FlareArt.h"

#include "engine/io/Files.h"

#include <stdexcept>

std::string FlareFile(std::string_view name) { return "/usr/share/games/flare/mods/fantasycore/" + std::string(name); }

engine::Image FlarePicture(std::string_view name) {
    auto picture = engine::readImage(engine::readFile(FlareFile(name)));
    if (!picture) throw std::runtime_error("missing picture: " + FlareFile(name));
    return std::move(*picture);
}
