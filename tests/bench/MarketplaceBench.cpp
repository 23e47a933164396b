/*
 * Times frames of the marketplace window with a long and a short page of listings. Each measured
 * stretch needs its own preparation just before it, so Frames() holds the clock itself and returns
 * BenchTimes instead of a pair of functions. OpenMarketplace enters the world and opens the window
 * first, and its methods then build on one another: a page is fetched, shown, and scrolled
 * through.
 */
#include "tests/bench/Bench.h"
#include "tests/core/ItemTables.h"
#include "tests/core/MarketSays.h"
#include "tests/game/GameRig.h"
#include "ui/trade/KuiMarketplaceVN.h"

#include <stdexcept>

using namespace std::chrono_literals;

namespace {

struct OpenMarketplace {
    OpenMarketplace() {
        for (const std::string name : {"frame", "item"})
            AddPicture(rig.folder, "ui/marketplace/" + name + ".png", 8, 8);
        rig.EnterWorld();
        rig.recording = false;
        rig.stage.setPainting(false);
        rig.stage.show(KuiMarketplaceVN::create({}));
        rig.Receive(MarketSays::MarketOpen());
    }

    /// Up to the frame that shows it.
    void FetchPage(uint32_t listings) {
        rig.stage.step(1s);
        ZqStallMarketplace::QueryMarket(MarketSession::kEverything, 0, true);
        rig.Receive(MarketSays::Page(listings));
        // Without this check the frames of an earlier page could be measured under the wrong
        // number of listings.
        if (ZqStallMarketplace::Market().rows.size() != listings) throw std::runtime_error("the page was not taken");
    }
    void ShowPage(uint32_t listings) {
        FetchPage(listings);
        rig.stage.step();
    }
    void ScrollThrough(uint32_t listings) {
        ShowPage(listings);
        for (const float notches : {4.f, -4.f})
            for (int turn = 0; turn < 40; turn++) {
                rig.stage.wheel(engine::screen().visible.center(), notches);
                rig.stage.step(100ms);
            }
    }

    // Declared before the market, which is constructed from it.
    GameRig rig{AddItemTables};
    RealMarket market{rig, true};
};

/// A frame after each of the two preparations, in turns.
BenchTimes Frames(void (OpenMarketplace::*prepare)(uint32_t), int turns, int frames) {
    OpenMarketplace window;
    const auto measure = [&](uint32_t listings) -> std::chrono::duration<double> {
        (window.*prepare)(listings);
        // The clock starts after the preparation, which thus stays out of the result.
        const auto start = std::chrono::steady_clock::now();
        window.rig.stage.step(16ms, frames);
        return std::chrono::steady_clock::now() - start;
    };
    // An hour is more than any stretch will take, so the first turn replaces it. The smallest time
    // is kept, as disturbances can but lengthen one. Braces evaluate from left to right: 100
    // listings come before 9 in each turn, so the page changes size before each measurement.
    BenchTimes best{1h, 1h};
    while (turns--) best = {std::min(best.subject, measure(100)), std::min(best.against, measure(9))};
    return best;
}

}  // namespace

// FetchPage stops short of a step, so the single measured frame is the first one after the page
// has arrived.
static const Bench newPage("windows: the marketplace shows a page, 100 listings / 9", 2,
                           [] { return Frames(&OpenMarketplace::FetchPage, 50, 1); });
static const Bench laterFrame("windows: a marketplace frame after scrolling, 100 listings / 9", 1.2,
                              [] { return Frames(&OpenMarketplace::ScrollThrough, 10, 20); });
