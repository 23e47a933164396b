#include "sample/world/Contents.h"
#include "sample/world/Parallel.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Figures.h"

#include <set>

static void MakeCreature(WorldFiles& files, const Creature& creature) {
    std::set<const Move*> moves;
    for (const Doing& doing : kDoings) moves.insert(&creature.MoveFor(doing));
    for (const Move* move : moves) {
        const std::string name = "\\" + creature.Folder() + "\\" + move->name;
        const auto [directions, frames] = SizeOf(creature.art, *move);
        files.Pack(kFigurePack, name + ".spr", Sprite(ClipOf({creature.art}, *move, creature.scale)));
        files.Pack(kFigurePack, name + "b.spr", Sprite(ShadowClip(creature.shadow, directions, frames)));
    }
}

void MakeCreatures(WorldFiles& files) {
    InParallel(std::size(kCreatures), [&](size_t i) { MakeCreature(files, kCreatures[i]); });
}
