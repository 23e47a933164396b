// The tables of "\settings\npcres" that tell the client which sprite and sound a figure has for what it does.

#include "base/text/Literals.h"
#include "sample/Ids.h"
#include "sample/world/Contents.h"
#include "sample/world/FlareArt.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Figures.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace {

using Cells = std::vector<std::string>;

std::string Line(const Cells& cells) {
    std::string line;
    for (const std::string& cell : cells) line += cell + '\t';
    line.back() = '\n';
    return line;
}

/// The key, and a cell for each of the things.
template <class Things, class CellOf>
std::string Line(std::string_view key, const Things& things, CellOf cellOf) {
    Cells cells = {std::string(key)};
    for (const auto& thing : things) cells.emplace_back(std::invoke(cellOf, thing));
    return Line(cells);
}

void Pack(WorldFiles& files, const std::string& name, const std::string& text) {
    files.Pack(kFigurePack, Gbk("\\settings\\npcres\\" + name), {text.begin(), text.end()});
}

/// All frames, the directions, and an interval that the client does not heed.
std::string Info(MoveSize size) {
    return std::to_string(size.directions * size.frames) + "," + std::to_string(size.directions) + ",1";
}

/// Packs one of the art's sounds, and answers its name below "\sound".
std::string Sound(WorldFiles& files, const std::string& source) {
    const std::string name = "figure\\" + source.substr(source.find('/') + 1) + ".ogg";
    files.Pack(kFigurePack, "\\sound\\" + name, engine::readFile(FlareFile("soundfx/" + source + ".ogg")));
    return name;
}

// --- People and monsters ---

void MakeCreatureTables(WorldFiles& files) {
    std::string doings = "Action\n";
    for (const Doing& doing : kDoings) doings += Line({std::string(doing.name)});
    Pack(files, "npc动作表.txt", doings);

    const auto make = [&](const char* name, auto cellOf) {
        std::string table = Line("Kind", kDoings, &Doing::name);
        for (const Creature& creature : kCreatures)
            table +=
                Line(creature.kind, kDoings, [&](auto& doing) { return cellOf(creature, creature.MoveFor(doing)); });
        Pack(files, name, table);
    };
    make("NpcNormalRes.txt", [](const Creature&, const Move& move) { return move.name + ".spr"; });
    make("NpcNormalSprInfo.txt", [](const Creature& who, const Move& move) { return Info(SizeOf(who.art, move)); });
    make("npc动作声音表.txt", [&](const Creature& who, const Move& move) {
        return who.voice.empty() || move.sound.empty() ? "" : Sound(files, "enemies/" + who.voice + "_" + move.sound);
    });
}

// --- Players ---

const std::string kPartNames = "parts.txt", kOnFoot = "on_foot.txt", kRiding = "riding.txt", kOrder = "order.ini";

std::string PartTable(const Hero& hero, const std::string& part) { return hero.sex + "_" + part; }

/// A part's two tables, with a row for each look. `cellsOf` gives a sprite's name and its size.
template <class CellsOf>
void MakePartTables(WorldFiles& files, const std::string& name, size_t looks, CellsOf cellsOf) {
    std::string sprites = Line("Look", kHeroActions, &HeroAction::Name), infos = sprites;
    for (size_t look = 0; look < looks; look++) {
        const std::string key = std::to_string(look);
        sprites += Line(key, kHeroActions, [&](auto& action) { return cellsOf(action, look).first; });
        infos += Line(key, kHeroActions, [&](auto& action) { return Info(cellsOf(action, look).second); });
    }
    Pack(files, name + ".txt", sprites);
    Pack(files, name + "信息.txt", infos);
}

/// Answers the hero's row of the table of shadows.
std::string MakeHeroTables(WorldFiles& files, const Hero& hero) {
    std::map<const Move*, MoveSize> sizes;  // the same for all parts
    Cells shadows = {hero.kind};
    for (const HeroAction& action : kHeroActions) {
        const MoveSize size = sizes[action.move] = SizeOf(hero.Art(hero.hair), *action.move);
        shadows.insert(shadows.end(), {"\\" + hero.Folder() + "\\" + action.ShadowFile(), Info(size)});
    }
    for (const HeroPart& part : PartsOf(hero))
        MakePartTables(files, PartTable(hero, part.name), part.looks.size(),
                       [&](const HeroAction& action, size_t look) {
                           return std::pair(action.File(part, look), sizes[action.move]);
                       });
    MakePartTables(files, PartTable(hero, "mount"), 1, [](const HeroAction& action, size_t) {
        return std::pair(action.riding ? kMountFile : "", MoveSize{kClipDirections, kMountFrames});
    });
    return Line(shadows);
}

/// A rider stands on the cloud while it moves, and comes down only to die.
HeroAction ActionFor(const Move& move, bool riding) {
    if (!riding || &move == &kDie) return {&move};
    return {&move == &kRun || &move == &kSit ? &kStand : &move, true};
}

std::string ActionsByWeapon(bool riding) {
    std::string table = Line("Weapon", kDoings, &Doing::name);
    for (int weapon = sample::LookId::NoWeapon; weapon <= sample::LookId::Bow; weapon++)
        table += Line(std::to_string(weapon), kDoings, [&](const Doing& doing) {
            return ActionFor(doing.With(weapon == sample::LookId::Bow), riding).Name();
        });
    return table;
}

/// Six groups of four parts.
std::string PartNames(const std::vector<HeroPart>& parts) {
    std::map<int, std::string> names = {{kMountPart, "mount"}};
    for (const HeroPart& part : parts) names[part.number] = part.name;
    std::string table = "Group\tFirst\tPart0\tPart1\tPart2\tPart3\n";
    for (int first = 0; const char* group : {"Helm", "Armor", "Weapon", "Horse", "Cloak", "Wings"}) {
        table +=
            Line({group, std::to_string(first), names[first], names[first + 1], names[first + 2], names[first + 3]});
        first += 4;
    }
    return table;
}

/// The art's order of layers in each direction, over the mount. The client wants sixteen lines, each with a key in front.
std::string DrawingOrder(const std::vector<HeroPart>& parts) {
    std::map<int, std::string> orders;
    for (const FlareLine& line : FlareLines("engine/hero_layers.txt")) {
        std::string& order = orders[line.Numbers().at(0)] = "-1," + std::to_string(kMountPart);
        std::istringstream layers(line.value);
        for (std::string layer; std::getline(layers, layer, ',');)
            if (const auto part = std::ranges::find(parts, layer, &HeroPart::layer); part != parts.end())
                order += "," + std::to_string(part->number);
    }
    std::string text = "[DEFAULT]\n";
    for (int line = 0; line < 16; line++)
        text += "Dir" + std::to_string(line + 1) + "=" + orders[ArtDirection(line)] + "\n";
    return text;
}

std::string HeroSounds(WorldFiles& files) {
    std::string table = Line("Action", kHeroes, &Hero::kind);
    for (const HeroAction& action : kHeroActions)
        table += Line(action.Name(), kHeroes, [&](const Hero& hero) {
            if (action.move->sound.empty()) return std::string();
            return Sound(files, action.move == &kSwing ? "melee_attack" : hero.sex + "_" + action.move->sound);
        });
    return table;
}

void MakePlayerTables(WorldFiles& files) {
    std::string actions = "Action\n";
    Cells shadowTitles = {"Kind"};
    for (const HeroAction& action : kHeroActions) {
        actions += Line({action.Name()});
        shadowTitles.insert(shadowTitles.end(), {action.Name(), action.Name() + "_info"});
    }
    std::string shadows = Line(shadowTitles);
    for (const Hero& hero : kHeroes) shadows += MakeHeroTables(files, hero);

    const auto parts = PartsOf(kHeroes[0]);
    Pack(files, "动作编号表.txt", actions);
    Pack(files, "主角动作阴影对应表.txt", shadows);
    Pack(files, "PlayerSound.txt", HeroSounds(files));
    Pack(files, kPartNames, PartNames(parts));
    Pack(files, kOrder, DrawingOrder(parts));
    Pack(files, kOnFoot, ActionsByWeapon(false));
    Pack(files, kRiding, ActionsByWeapon(true));
}

std::string Kinds() {
    Cells parts = {"mount"};
    for (const HeroPart& part : PartsOf(kHeroes[0])) parts.push_back(part.name);
    std::string table = Line(
        "CharacterName\tCharacterType\tResFilePath\tPartFileName\tWeaponActionTab1\t"
        "WeaponActionTab2\tActionRenderOrderTab",
        parts, std::identity());
    for (const Hero& hero : kHeroes) {
        Cells cells = {hero.kind, "SpecialNpc", hero.Folder(), kPartNames, kOnFoot, kRiding, kOrder};
        for (const std::string& part : parts) cells.push_back(PartTable(hero, part) + ".txt");
        table += Line(cells);
    }
    for (const Creature& creature : kCreatures) table += Line({creature.kind, "NormalNpc", creature.Folder()});
    return table;
}

}  // namespace

void MakeFigureTables(WorldFiles& files) {
    Pack(files, "NpcResKind.txt", Kinds());
    MakeCreatureTables(files);
    MakePlayerTables(files);
}
