/*
 * Reads sound files found through FlareFile and passes their bytes on unchanged: effects into
 * sound.pak, music published under fixed names. The music names also make up the published list,
 * so a new track needs only a row in its table.
 */
#include "sample/world/Contents.h"
#include "sample/world/FlareArt.h"
#include "sample/world/WorldFiles.h"

// The source has no extension and is relative to soundfx/ or music/. The name has its extension
// for music but not for effects, where the loop adds ".ogg".
struct SoundSource {
    const char *name, *source;
};

void MakeSounds(WorldFiles& files) {
    constexpr SoundSource kEffects[] = {
        {"open", "inventory/inventory_page"},
        {"close", "inventory/inventory_book"},
        {"click", "inventory/inventory_wood"},
        {"assign", "inventory/inventory_gem"},
        {"pickup", "flying_loot"},
        {"drop", "inventory/inventory_object"},
        {"coins", "inventory/inventory_coins"},
        {"potion", "powers/potion"},
        {"levelup", "level_up"},
        {"quickitem", "inventory/inventory_potion"},
    };
    for (const auto& [name, source] : kEffects)
        files.Pack("sound.pak", std::string("\\sound\\ui\\") + name + ".ogg",
                   engine::readFile(FlareFile(std::string("soundfx/") + source + ".ogg")));

    // The client takes music by these names only; what is inside decides how it is read.
    constexpr SoundSource kMusic[] = {
        {"music001.mp3", "title_theme"}, {"music002.mp3", "magical_theme"}, {"music003.mp3", "safe_room_theme"},
        {"start.mp3", "dungeon_theme"},  {"village.mp3", "town_theme"},     {"field.mp3", "overworld_theme"},
        {"mine.mp3", "cave_theme"},
    };
    std::string list;
    for (const auto& [name, source] : kMusic) {
        files.Publish(std::string("music/") + name,
                      engine::readFile(FlareFile(std::string("music/") + source + ".ogg")));
        // Each name ends with CR LF, the last one too.
        list += std::string(name) + "\r\n";
    }
    files.Publish("data/musiclist.txt", {list.begin(), list.end()});
}
