/*
 * Sets up the folder, the world and the place that the scene tests share. The constructor writes
 * two maps and the coloured sprites before it shows the world; a test then adds region files with
 * AddRegion(), calls Open() and reads colours back with Seen(). Regions come from a loader, so
 * Look() breathes until none is waiting. `place` is the global scene and not one made per test.
 */
#pragma once

#include "core/world/KSubWorld.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/RegionWindow.h"
#include "tests/scene/SceneRig.h"
#include "tests/scene/place/RegionBytes.h"

#include <gtest/gtest.h>

/// The place on a stage, with a town of 3 x 3 regions and nobody in it. Each colour has a sprite of 100 x 100, such as
/// "red.spr".
struct PlaceRig : testing::Test, SceneRig {
    static constexpr RegionIndex kHere{10, 10};
    // A region is 512 by 1024 map units, which puts the centre of kHere at (5376, 10752).
    static constexpr MapPoint kMiddle{10 * 512 + 256, 10 * 1024 + 512};
    static constexpr std::pair<const char*, engine::Color> kColours[] = {{"red", {255, 0, 0}},
                                                                         {"green", {0, 255, 0}},
                                                                         {"blue", {0, 0, 255}},
                                                                         {"yellow", {255, 255, 0}},
                                                                         {"white", {255, 255, 255}}};

    KScenePlaceC& place = g_ScenePlace;

    PlaceRig() {
        folder.AddLoose("maps/town.wor", "[MAIN]\nrect=9,9,11,11\n");
        folder.AddLoose("maps/field.wor", "[MAIN]\nrect=9,9,10,10\n");
        for (const auto& [name, colour] : kColours)
            folder.AddLoose(std::string(name) + ".spr", TestSprite{100, 100, colour}.Bytes());
        ShowWorld();
    }

    static MapPoint At(int right, int down) { return {kMiddle.x + right, kMiddle.y + 2 * down}; }  ///< screen pixels

    // Ground is section 4 of the file and buildings section 5; the four before them stay empty, so
    // nothing is blocked.
    void AddRegion(const std::string& ground, const std::string& buildings = {}, RegionIndex index = kHere) {
        folder.AddLoose(RegionBytes::Path(index), RegionBytes::Combined({"", "", "", "", ground, buildings}));
    }
    void Open(MapPoint focus = kMiddle, int map = 1) {
        place.ClosePlace();
        place.OpenPlace(map);
        Look(focus);
        place.StartPainting();
    }
    void Look(MapPoint focus) {
        place.SetFocusPosition(focus.x, focus.y, false);
        do place.Breathe();
        while (!place.Regions().Waiting().empty());
    }

    /// The name of the colour that the last frame shows there, else "none".
    std::string Seen(MapPoint point) const {
        const ViewPoint seen = SubWorld.GetLocalPositionByMps(point);
        // The local y is turned over against 585, because the world root counts it the other way.
        return SeenOnScreen(g_pWorldView->worldRootToScreenPoint({float(seen.x), 585.f - float(seen.y)}));
    }
    std::string SeenOnScreen(engine::Vec2 point) const {
        const engine::Color pixel = stage.pixel(point);
        // Two of these colours differ by 255 or more in this sum, so a tolerance of 30 cannot
        // match both.
        for (const auto& [name, colour] : kColours)
            if (std::abs(pixel.r - colour.r) + std::abs(pixel.g - colour.g) + std::abs(pixel.b - colour.b) < 30)
                return name;
        return "none";
    }
};
