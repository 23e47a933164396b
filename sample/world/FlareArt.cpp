/*
 * Reads the pictures and texts of the installed art package and turns them into brightened tiles
 * and lists of animation frames. FlareLines splits a text into keys and values, and FlareTileSet
 * and FlareAnimationOf go through those lines in order, remembering what earlier ones have set.
 * Tiles are cut out of their sheet at once, while an animation gives only the sheet's name and
 * rectangles in it. Decoded pictures are shared by all threads and kept to the end of the program.
 */
#include "sample/world/FlareArt.h"

#include "engine/io/Files.h"

#include <array>
#include <charconv>
#include <cmath>
#include <future>
#include <mutex>
#include <sstream>
#include <stdexcept>

std::string FlareFile(std::string_view name) { return "/usr/share/games/flare/mods/fantasycore/" + std::string(name); }

static engine::Image Decode(const std::string& file) {
    auto picture = engine::readImage(engine::readFile(file));
    if (!picture) throw std::runtime_error("missing picture: " + file);
    return std::move(*picture);
}

const engine::Image& FlarePicture(std::string_view name) {
    static std::mutex lock;
    static std::map<std::string, std::shared_future<engine::Image>> pictures;
    const std::string file = FlareFile(name);
    std::unique_lock locked(lock);
    // With std::launch::deferred nothing is decoded until the first get(), after the lock is
    // released. Different pictures can thus be decoded at the same time, while threads that want
    // the same one wait for it. If the name is known already, the new future is dropped without
    // having run. A failure is kept too and is thrown again at each later call.
    const auto picture = pictures.try_emplace(file, std::async(std::launch::deferred, Decode, file)).first->second;
    locked.unlock();
    // The reference stays good because the static map holds the same shared state and nothing is
    // erased from it.
    return picture.get();
}

// Tries to read a number at each place and skips whatever is none: "12,-3,x4" gives 12, -3 and 4.
// A decimal such as "1.5" falls into 1 and 5.
std::vector<int> FlareLine::Numbers() const {
    std::vector<int> numbers;
    for (const char *at = value.data(), *end = at + value.size(); at < end;) {
        int number = 0;
        const auto [behind, error] = std::from_chars(at, end, number);
        if (error == std::errc()) numbers.push_back(number);
        // After a number this goes on behind it. Where none begins, from_chars does not move, and
        // at + 1 keeps the loop from standing still. A number too large for int is passed over
        // without being added.
        at = std::max(behind, at + 1);
    }
    return numbers;
}

std::vector<FlareLine> FlareLines(std::string_view name) {
    std::istringstream text(std::string(engine::asText(engine::readFile(FlareFile(name)))));
    std::vector<FlareLine> lines;
    for (std::string line; std::getline(text, line);) {
        if (line.ends_with('\r')) line.pop_back();
        if (line.empty() || line.starts_with('#')) continue;
        const size_t sign = line.find('=');
        // Splits at the first "=", so further ones stay in the value. Headings such as "[run]" get
        // an empty key, by which FlareAnimationOf knows them.
        lines.push_back(sign == line.npos ? FlareLine{"", line}
                                          : FlareLine{line.substr(0, sign), line.substr(sign + 1)});
    }
    // A text with nothing but blank lines and remarks counts as missing too.
    if (lines.empty()) throw std::runtime_error("missing text: " + FlareFile(name));
    return lines;
}

engine::Image BrightPart(const engine::Image& picture, int x, int y, int width, int height) {
    // A table for all 256 values, computed once. The exponent below 1 lifts dark values most: 64
    // becomes 97, while 0 and 255 stay.
    static const auto bright = [] {
        constexpr double kGamma = 0.7;
        std::array<uint8_t, 256> values;
        for (int i = 0; i < 256; i++) values[i] = static_cast<uint8_t>(std::lround(255 * std::pow(i / 255., kGamma)));
        return values;
    }();
    if (x < 0 || y < 0 || x + width > picture.width || y + height > picture.height)
        throw std::runtime_error("a part beyond its picture");
    engine::Image part{width, height, std::vector<uint8_t>(size_t{4} * width * height)};
    uint8_t* to = part.rgba.data();
    for (int row = y; row < y + height; row++) {
        const uint8_t* from = &picture.rgba[size_t{4} * (row * picture.width + x)];
        // Each fourth byte is alpha and is copied as it is, so edges keep their transparency.
        for (int i = 0; i < 4 * width; i++) *to++ = i % 4 == 3 ? from[i] : bright[from[i]];
    }
    return part;
}

// The order of the lines matters: "img" has to come before the tiles cut from it, and a tile
// before its animation, or at() throws. Lines with too few numbers throw as well.
FlareTiles FlareTileSet(std::string_view name) {
    FlareTiles tiles;
    std::string sheet;
    for (const FlareLine& line : FlareLines(name)) {
        const auto n = line.Numbers();
        if (line.key == "img") sheet = line.value;
        if (line.key == "tile")  // number, x, y, width, height, middle
            tiles[n.at(0)] = {{BrightPart(FlarePicture(sheet), n.at(1), n.at(2), n.at(3), n.at(4))}, n.at(5), n.at(6)};
        if (line.key != "animation") continue;
        FlareTile& tile = tiles.at(n.at(0));  // number, then x, y and time of each frame
        // The animation names no size for its frames, so it is taken from the still picture,
        // before that is cleared away.
        const int width = tile.frames[0].width, height = tile.frames[0].height;
        tile.frames.clear();
        // The time of the first frame serves for the whole tile.
        tile.interval = n.at(3);
        // Takes three numbers at a time: with seven numbers i is 1 and 4. An incomplete group at
        // the end is left out.
        for (size_t i = 1; i + 2 < n.size(); i += 3)
            tile.frames.push_back(BrightPart(FlarePicture(sheet), n[i], n[i + 1], width, height));
    }
    return tiles;
}

FlareAnimation FlareAnimationOf(std::string_view name, std::string_view action) {
    FlareAnimation animation;
    // Frames may come in any order, as both lists grow when needed. Numbers that are skipped leave
    // frames of zeros, and a repeated one replaces the earlier frame.
    const auto put = [&](size_t number, size_t direction, FlareFrame frame) {
        if (direction >= animation.directions.size()) animation.directions.resize(direction + 1);
        auto& frames = animation.directions[direction];
        if (number >= frames.size()) frames.resize(number + 1);
        frames[number] = frame;
    };
    std::vector<int> cell, feet;  // of a sheet that is a plain grid
    bool wanted = false, returns = false;
    for (const FlareLine& line : FlareLines("animations/" + std::string(name) + ".txt")) {
        const auto n = line.Numbers();
        if (line.key == "image") animation.sheet = line.value;
        if (line.key == "render_size") cell = n;
        if (line.key == "render_offset") feet = n;
        // Each heading switches the reading on or off. The sheet and the grid are read above this
        // test, so they count wherever they stand.
        if (line.key.empty()) wanted = line.value == "[" + std::string(action) + "]";
        if (!wanted) continue;
        if (line.key == "type") returns = line.value == "back_forth";
        // The numbers are frame, direction, x, y, width, height and the two of the feet.
        if (line.key == "frame") put(n.at(0), n.at(1), {n.at(2), n.at(3), n.at(4), n.at(5), n.at(6), n.at(7)});
        // Without single frames, the action is taken from the top row of the grid, as direction 0:
        // with cells 64 wide, frame 2 begins at x 128.
        if (line.key == "frames" && !cell.empty())
            for (int i = 0; i < n.at(0); i++) put(i, 0, {i * cell[0], 0, cell[0], cell.at(1), feet.at(0), feet.at(1)});
    }
    if (animation.directions.empty()) throw std::runtime_error(std::string(name) + " has no " + std::string(action));
    // Adds the way back without repeating either end: 0 1 2 3 becomes 0 1 2 3 2 1, so no frame
    // shows twice in a row when it loops. The signed size keeps lists of one or no frame out of
    // the inner loop.
    for (auto& frames : animation.directions)
        for (auto i = std::ssize(frames) - 2; returns && i > 0; i--) frames.push_back(frames[i]);
    return animation;
}
