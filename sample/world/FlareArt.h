#pragma once

#include "engine/ImageFile.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

/// The free art of the package flare-game, by file names below its main folder.
std::string FlareFile(std::string_view name);
engine::Image FlarePicture(std::string_view name);

/// A person put together from body, clothes and weapon, each with its own sheet of frames.
class FlareFigure {
public:
    /// Sheets such as "male/plate_boots", the hindmost first.
    explicit FlareFigure(const std::vector<std::string>& sheets);

    /// One frame of an animation ("stance", "swing", "cast"), seen from the front, as large as given; the feet stand at
    /// (x, y).
    engine::Image Frame(std::string_view animation, int frame, int width, int height, int x, int y) const;
    int Frames(std::string_view animation) const;

private:
    struct Part {
        int x, y, width, height;  ///< in the sheet
        int footX, footY;         ///< the feet within the part
    };
    struct Sheet {
        engine::Image picture;
        std::map<std::string, std::vector<Part>, std::less<>> animations;
    };
    static Sheet Read(const std::string& name);

    std::vector<Sheet> m_sheets;
};
