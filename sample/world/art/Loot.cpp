#include "sample/world/Contents.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Clip.h"
#include "sample/world/art/Things.h"

// The two images of each row of "obj/objdata.txt": the thing as it lies, and its fall.
void MakeLoot(WorldFiles& files) {
    for (const std::string name :
         {"coins25", "longsword", "greatsword", "staff", "longbow", "clothes", "leather_armor", "steel_armor", "boots",
          "belt", "ring", "gem", "hp_potion", "mp_potion", "scroll", "book"}) {
        const bool tiny = name == "ring" || name == "gem";
        const Clip fall = ArtClip({"loot/" + name}, "power", {.scale = tiny ? 2 : kFigureScale, .shadow = kKeepShadow});
        files.Pack(kThingPack, "\\spr\\obj\\" + name + ".spr", Sprite(Clip{{fall[0].back()}}));
        files.Pack(kThingPack, "\\spr\\obj\\" + name + "_fall.spr", Sprite(Slowed(fall, 2)));
    }
}
