#include "sample/world/art/Cloud.h"

#include "sample/world/art/Clip.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr Rgb kLit = Hex(0xfffdf4), kShade = Hex(0xbcc8e6), kLine = Hex(0xc9a15c);

struct Puff {
    double x, y, radius;
};

/// From the back to the front.
std::vector<Puff> Puffs(int direction, double time) {
    std::vector<Puff> puffs = {{0, 0, 13}};
    constexpr int kAround = 7, kInTail = 4;
    for (int i = 0; i < kAround; i++) {
        const double angle = kTurn * (i + 0.3) / kAround;
        puffs.push_back({18 * std::cos(angle), 7 * std::sin(angle), 9.5 + i % 2 + std::sin(kTurn * time + 2 * i)});
    }
    const double ahead = kTurn * direction / kClipDirections;
    for (int i = 0; i < kInTail; i++) {
        const double behind = 29 + 6 * i, sway = i * 0.7 * std::sin(kTurn * time - i);
        puffs.push_back({behind * std::sin(ahead), -behind * std::cos(ahead) / 2 + sway, 6.5 - 1.3 * i});
    }
    std::ranges::sort(puffs, {}, &Puff::y);
    return puffs;
}

}  // namespace

void DrawCloud(Canvas& canvas, int direction, double time) {
    const auto puffs = Puffs(direction, time);
    for (const auto& [x, y, radius] : puffs) {
        cairo_arc(canvas.pen(), x, y, radius + 1, 0, kTurn);
        canvas.Fill(kLine);
    }
    for (const auto& [x, y, radius] : puffs) {
        cairo_arc(canvas.pen(), x, y, radius, 0, kTurn);
        canvas.FillDown(y - radius * 0.2, y + radius, kLit, kShade);
        if (radius < 8) continue;
        for (double angle = 0; angle < kTurn * 1.3; angle += 0.3)  // a curl, as on painted clouds
            cairo_line_to(canvas.pen(), x + angle * 0.7 * std::cos(angle + x), y + angle * 0.55 * std::sin(angle + x));
        canvas.Stroke(0.9, kLine, 0.75);
    }
}
