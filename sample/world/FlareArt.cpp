#include "sample/world/FlareArt.h"

#include "engine/Files.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <fstream>
#include <stdexcept>

std::string FlareFile(std::string_view name) { return "/usr/share/games/flare/mods/fantasycore/" + std::string(name); }

engine::Image FlarePicture(std::string_view name) {
    auto picture = engine::readImage(engine::readFile(FlareFile(name)));
    if (!picture) throw std::runtime_error("missing picture: " + FlareFile(name));
    return std::move(*picture);
}

FlareFigure::FlareFigure(const std::vector<std::string>& sheets) {
    for (const auto& sheet : sheets) m_sheets.push_back(Read(sheet));
}

/// Sections "[stance]" with lines "frame=index,direction,x,y,width,height,footX,footY".
FlareFigure::Sheet FlareFigure::Read(const std::string& name) {
    constexpr int kFront = 6;  // of eight directions
    Sheet sheet{FlarePicture("images/avatar/" + name + ".png"), {}};
    std::ifstream file(FlareFile("animations/avatar/" + name + ".txt"));
    std::string line, section;
    while (std::getline(file, line)) {
        if (line.starts_with('[')) section = line.substr(1, line.find(']') - 1);
        int index, direction;
        Part part;
        if (std::sscanf(line.c_str(), "frame=%d,%d,%d,%d,%d,%d,%d,%d", &index, &direction, &part.x, &part.y,
                        &part.width, &part.height, &part.footX, &part.footY) == 8 &&
            direction == kFront)
            sheet.animations[section].push_back(part);
    }
    return sheet;
}

int FlareFigure::Frames(std::string_view animation) const {
    return static_cast<int>(m_sheets.front().animations.find(animation)->second.size());
}

engine::Image FlareFigure::Frame(std::string_view animation, int frame, int width, int height, int x, int y) const {
    engine::Image out{width, height, std::vector<uint8_t>(size_t{4} * width * height)};
    for (const Sheet& sheet : m_sheets) {
        const Part& part = sheet.animations.find(animation)->second.at(static_cast<size_t>(frame));
        for (int py = 0; py < part.height; py++) {
            for (int px = 0; px < part.width; px++) {
                const int tx = x - part.footX + px, ty = y - part.footY + py;
                if (tx < 0 || ty < 0 || tx >= width || ty >= height) continue;
                const uint8_t* from =
                    &sheet.picture.rgba[(size_t(part.y + py) * sheet.picture.width + part.x + px) * 4];
                uint8_t* to = &out.rgba[(size_t(ty) * width + tx) * 4];
                const int below = to[3] * (255 - from[3]) / 255, alpha = from[3] + below;
                for (int i = 0; i < 3 && alpha; i++)
                    to[i] = static_cast<uint8_t>((from[i] * from[3] + to[i] * below) / alpha);
                to[3] = static_cast<uint8_t>(alpha);
            }
        }
    }
    return out;
}
