/*
 * Makes all files of one map from its text. MakeMap builds the land first, writes the obstacles
 * and places for the server, and then packs what the client shows: ground, minimap, description,
 * building sprites and regions. The ground and the buildings are made from the same Things, so
 * what is cut from a building fits what is painted on the ground. Places are turned from tiles
 * into map pixels by the same Land throughout, which keeps both sides in agreement.
 */
#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "sample/MapFiles.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/map/Ground.h"
#include "sample/world/map/Minimap.h"
#include "sample/world/map/Obstacles.h"
#include "sample/world/map/Regions.h"

#include <algorithm>
#include <random>

namespace maps {

static engine::Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

static std::string PlacesForServer(const Land& land, const MapText& text) {
    constexpr int kExitRadius = 64;  // a little more than the circle
    std::string table = "Kind\tName\tX\tY\tRadius\tMap\n";
    for (const std::string kind : {"arrival", "exit", "person", "monster", "show", "player"})
        for (const Line& line : text.Lines(kind)) {
            const Point at = land.Middle(line.numbers.at(0), line.numbers.at(1));
            const bool isWay = kind == "arrival" || kind == "exit";
            // A person has no third number, and reading it would throw. For an exit or an arrival
            // it is the map, for the others the radius. So "exit 10 20 3" gets radius 64 and map
            // 3, while a monster with 300 gets radius 300 and map 0.
            const int third = kind == "person" ? 0 : line.Whole(2);
            const int radius = kind == "exit" ? kExitRadius : isWay ? 0 : third;
            table += kind + "\t" + (isWay ? kind : line.name);
            table += t_sprintf("\t%d\t%d\t%d\t%d\n", at.x, at.y, radius, isWay ? third : 0);
        }
    return table;
}

/// The assistant's graph of a town: where its services are, the waypoints, and the ways between those.
static std::string CityGraphText(const Land& land, const MapText& text) {
    // The position in this list decides the line in the graph, so the order must stay. A service
    // that nobody in the town offers still takes up its line, as "0,0".
    constexpr std::string_view kServices[] = {"keeper", "ferryman", "", "", "", "grocer", "healer"};
    const auto placeOf = [&](const Line& line) {
        const Point at = land.Middle(line.numbers.at(0), line.numbers.at(1));
        return t_sprintf("%d,%d\n", at.x, at.y);
    };
    const std::vector<Line> people = text.Lines("person");
    std::string graph;
    for (const std::string_view service : kServices) {
        const auto person = std::ranges::find(people, service, &Line::name);
        graph += person == people.end() ? "0,0\n" : placeOf(*person);
    }
    graph += "waypoints\n";
    for (const Line& waypoint : text.Lines("waypoint")) graph += placeOf(waypoint);
    graph += "ways\n";
    // The two numbers are positions among the waypoints above, which are written in the order of
    // the text.
    for (const Line& way : text.Lines("way")) graph += t_sprintf("%d,%d\n", way.Whole(0), way.Whole(1));
    return graph;
}

static std::string Description(const Land& land) {
    KIniFile file;
    // The last column and row belong to the rectangle, hence the - 1: 10 by 12 regions give
    // "100,100,109,111".
    file.WriteString("MAIN", "rect",
                     t_sprintf("%d,%d,%d,%d", kFirstRegion.x, kFirstRegion.y, kFirstRegion.x + land.Regions().x - 1,
                               kFirstRegion.y + land.Regions().y - 1));
    file.WriteInteger("MAIN", "IsInDoor", !land.IsOutdoors());
    return file.Text();
}

/// Thin enough that a fight below it can be followed.
static engine::Bytes CloudSprite(std::mt19937& chance) {
    Canvas cloud(320, 120);
    for (int puff = 0; puff < 9; puff++) {
        // Both values run from 45 to 74. The puffs lie from x = 80 to 240, so even the widest
        // stays within the 320 pixels: 80 - 74 = 6 and 240 + 74 = 314.
        const double y = 45 + chance() % 30, radius = 45 + chance() % 30;
        cloud.Glow(80 + 20 * puff, y, radius, Hex(0xFFFFFF), 0.09, 0.55);
    }
    return Sprite({&cloud});
}

static void AddClouds(WorldFiles& files, const std::string& pack, const std::string& folder, int map) {
    constexpr int kClouds = 6, kOverTheScene = 2;
    KIniFile settings;
    settings.WriteInteger("Main", "Count", 1);
    settings.WriteInteger("0", "Type", kOverTheScene);
    // Without a seed it starts the same way each time, so a map gets the same clouds on every run.
    // It is shared by all six, or they would look alike.
    std::mt19937 chance;
    for (int i = 0; i < kClouds; i++) {
        const std::string sprite = folder + t_sprintf("\\cloud%d.spr", i);
        files.Pack(pack, sprite, CloudSprite(chance));
        settings.WriteString("0", t_sprintf("Image%d", i), sprite);
    }
    files.Pack(pack, t_sprintf("\\maps\\scrollsetting\\%d_scroll.ini", map), ToBytes(settings.Text()));
}

}  // namespace maps

void MakeMap(WorldFiles& files, int map, const std::string& name) {
    using namespace maps;
    const MapText text = MapText::Of(name);
    const Land land(text);
    files.Write(ObstaclesFile(map), ObstaclesForServer(land));
    files.Write(PlacesFile(map), ToBytes(PlacesForServer(land, text)));
    // Only a map with waypoints gets a graph.
    if (!text.Lines("waypoint").empty())
        files.Package(t_sprintf("maps/CityMaps/City%d.map", map), ToBytes(CityGraphText(land, text)));

    const std::string pack = name + ".pak", folder = "\\maps\\" + name, groundPath = folder + "\\ground.spr";
    const Things things = ThingsOf(land);
    files.PackSplit(pack, groundPath, PaintGround(land, things));
    files.Pack(pack, folder + "24.jpg", DrawMinimap(land));
    files.Pack(pack, folder + ".wor", ToBytes(Description(land)));

    // This must be complete before the regions are written, because they refer to its records and
    // the frame numbers in them.
    const Buildings buildings(land, things, text, folder);
    for (const auto& [path, sprite] : buildings.Sprites()) files.Pack(pack, path, sprite);
    for (int row = 0; row < land.Regions().y; row++)
        for (int column = 0; column < land.Regions().x; column++)
            files.Pack(pack,
                       folder + t_sprintf("\\v_%03d\\%03d_Region_C.dat", kFirstRegion.y + row, kFirstRegion.x + column),
                       RegionBytes(land, buildings, groundPath, column, row));
    if (!text.Lines("clouds").empty()) AddClouds(files, pack, folder, map);
}
