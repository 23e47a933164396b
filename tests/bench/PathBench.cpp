/*
 * Times path searches on open land: a short one on a large and a small map, and one without a way
 * to its target against a plain flood fill. OpenLand builds the map and checks the length of each
 * path found, so a search that gives up early can't pass for a fast one.
 */
#include "assistant/nav/KPathFollower.h"
#include "tests/bench/Bench.h"

#include <memory>
#include <stdexcept>

namespace {

/// Open land of so many regions each way, but for a ring round the cell `walledIn`.
struct OpenLand {
    explicit OpenLand(int regions) : width(regions * kRegionColumns), height(regions * kRegionRows) {
        const auto blocked = std::make_unique<bool[]>(width * height);
        // MapCell counts from 1 and the array from 0, column after column: a step of {1, 0} from
        // {3, 3} blocks the cell at `3 * height + 2`.
        for (const MapCell step : PathSearch::kDirections)
            blocked[(walledIn.x - 1 + step.x) * height + walledIn.y - 1 + step.y] = true;
        follower = KPathFollower({blocked.get(), size_t(width * height)}, width, height);
    }

    void Search(MapCell to, size_t cells) {
        if (follower.FindPath(middle, to).size() != cells) throw std::logic_error("not the expected path");
    }

    // Must stay before `middle`, which is computed from them in the order of declaration.
    const int width, height;
    const MapCell middle{width / 2, height / 2}, walledIn{3, 3};
    KPathFollower follower;
};

/// Marks all that can be reached from the middle, and nothing more.
void Fill(std::vector<uint8_t>& cells, std::vector<MapCell>& queue, int width, int height) {
    // assign() keeps the memory of the last turn, so later fills need not allocate.
    cells.assign(width * height, 0);
    queue.assign(1, {width / 2, height / 2});
    // Nothing is taken out of the queue; the index moves on instead. push_back may move the
    // elements, which is why `here` is a copy and not a reference.
    for (size_t oldest = 0; oldest < queue.size(); oldest++) {
        const MapCell here = queue[oldest];
        for (const MapCell step : PathSearch::kDirections) {
            const int x = here.x + step.x, y = here.y + step.y;
            if (x < 0 || x >= width || y < 0 || y >= height || cells[y * width + x]) continue;
            cells[y * width + x] = 1;
            queue.push_back({x, y});
        }
    }
}

}  // namespace

static const Bench nearby("paths: search over 20 cells on 60 x 60 regions / on 3 x 3", 2, [] {
    const auto search = [](int regions) {
        return [land = std::make_shared<OpenLand>(regions)] {
            // 21 cells are the start and the 20 steps to the target.
            land->Search({land->middle.x + 20, land->middle.y}, 21);
        };
    };
    return BenchPair{search(60), search(3)};
});

static const Bench unreachable("paths: search in vain on 60 x 60 regions / plain fill of as many bytes", 1.5, [] {
    const auto land = std::make_shared<OpenLand>(60);
    // For a target that can't be reached, the path is expected to have one cell.
    return BenchPair{[=] { land->Search(land->walledIn, 1); },
                     [=, cells = std::vector<uint8_t>(), queue = std::vector<MapCell>()]() mutable {
                         Fill(cells, queue, land->width, land->height);
                     }};
});
