#include "tests/scene/FigureFiles.h"

#include "base/text/Literals.h"
#include "tests/scene/SceneRig.h"

#include <functional>

using std::string, std::to_string;

namespace {

constexpr int kActions = 15, kDoings = 14, kRide = 14;

string ActionName(int action) { return string(action < 10 ? "act0" : "act") + to_string(action); }

string Row(const string& key, int cells, const std::function<string(int)>& cell) {
    string row = key;
    for (int i = 0; i < cells; i++) row += "\t" + cell(i);
    return row + "\n";
}

string SameCells(const string& key, const string& cell) {
    return Row(key, kActions, [&](int) { return cell; });
}

void AddFigureSprite(GameFolder& folder, const string& name, int width, int height, engine::Color color) {
    folder.AddLoose("spr/" + name + ".spr", TestSprite{width, height, color, 16, 8}.Bytes());
}

void AddCreatures(GameFolder& folder) {
    const string titles = Row("Kind", kActions, ActionName);
    string sprites = titles, infos = titles;
    for (const string kind : {"goblin", "elder", "crow", "dog"}) {
        sprites += SameCells(kind, "body.spr");
        infos += SameCells(kind, "16,8,1");
        AddFigureSprite(folder, kind + "/body", 20, 60, {});
        AddFigureSprite(folder, kind + "/bodyb", 40, 6, {60, 60, 60});
    }
    AddFigureTable(folder, "NpcNormalRes.txt", sprites);
    AddFigureTable(folder, "NpcNormalSprInfo.txt", infos);
}

void AddPart(GameFolder& folder, const string& part,
             const std::function<string(const string& style, int action)>& file) {
    const string titles = Row("Style", kActions, ActionName);
    string sprites = titles, infos = titles;
    for (const string style : {"0", "1"}) {
        sprites += Row(style, kActions, [&](int action) { return file(style, action); });
        infos += SameCells(style, "16,8,1");
    }
    AddFigureTable(folder, part + ".txt", sprites);
    AddFigureTable(folder, part + "信息.txt", infos);
}

void AddHeroes(GameFolder& folder) {
    AddFigureTable(folder, "parts.txt",
                   "Group\tNote\tA\tB\tC\tD\nhelm\t\tHead\narmour\t\t\tBody\nweapon\t\tBlade\nhorse\t\tMount\n");
    AddPart(folder, "head", [](const string& style, int) { return "head" + style + ".spr"; });
    AddPart(folder, "body",
            [](const string& style, int action) { return (action == 10 ? "shoot" : "body") + style + ".spr"; });
    AddPart(folder, "blade", [](const string& style, int) { return style == "1" ? "weapon1.spr" : ""; });
    AddPart(folder, "mount",
            [](const string& style, int action) { return action == kRide ? "horse" + style + ".spr" : ""; });
    for (const string style : {"0", "1"}) {
        AddFigureSprite(folder, "hero/head" + style, 10, 80, {255, 0, 0});
        AddFigureSprite(folder, "hero/body" + style, 20, 60, {0, 255, 0});
        AddFigureSprite(folder, "hero/shoot" + style, 20, 60, {0, 255, 0});
        AddFigureSprite(folder, "hero/horse" + style, 50, 20, {255, 255, 0});
    }
    AddFigureSprite(folder, "hero/weapon1", 30, 30, {0, 0, 255});
    AddFigureSprite(folder, "hero/shadow", 40, 6, {60, 60, 60});

    const string doings = Row("Weapon", kDoings, [](int doing) { return to_string(doing); });
    const string standsOnly = "\t\t" + ActionName(kRide) + "\n";
    AddFigureTable(folder, "foot.txt", doings + Row("0", kDoings, ActionName) + Row("1", kDoings, [](int doing) {
                                           return ActionName(doing == 9 ? 10 : doing);
                                       }));
    AddFigureTable(folder, "ride.txt", doings + "0" + standsOnly + "1" + standsOnly);

    string order = "[DEFAULT]\n";
    for (int d = 1; d <= 16; d++) order += "Dir" + to_string(d) + (d == 5 ? "=-1,12,8,0,5\n" : "=-1,12,0,5,8\n");
    AddFigureTable(folder, "order.ini", order);

    const auto shadow = [](int cell) { return cell % 2 ? "16,8,1" : "shadow.spr"; };
    AddFigureTable(folder, "PlayerResShadow.txt",
                   Row("Kind", 2 * kActions, shadow) + Row("MainMan", 2 * kActions, shadow) +
                       Row("MainLady", 2 * kActions, shadow));
}

void AddEffects(GameFolder& folder) {
    const auto add = [&](const string& name) {
        folder.AddLoose("spr/" + name + ".spr", TestSprite{8, 8, {255, 0, 255}, 4}.Bytes());
        return "\\spr\\" + name + ".spr";
    };
    string states = "Id\tFile\tPlace\tLoop\tFirst\tEnd\tFrames\tDirections\tInterval\n", signs = "State\tFile\n";
    for (int id = 1; id <= 9; id++)
        states += to_string(id) + "\t" + add("state" + to_string(id)) +
                  (id < 8    ? "\tHead"
                   : id == 8 ? "\tBody"
                             : "\tFoot") +
                  "\tLoop\t0\t2\t4\t1\t1\n";
    for (int state = 1; state <= 4; state++) signs += to_string(state) + "\t" + add("sign" + to_string(state)) + "\n";
    AddFigureTable(folder, "状态图形对照表.txt", states);
    AddFigureTable(folder, "界面状态与图形对照表.txt", signs);
    AddFigureTable(folder, "瞬间特效.txt", "Id\tNote\tFile\n0\n1\t\t" + add("flash") + "\n");
}

}  // namespace

void AddFigureTable(GameFolder& folder, const string& name, const string& text) {
    folder.AddLoose("settings/npcres/" + Gbk(name), Gbk(text));
}

void AddFigureFiles(GameFolder& folder) {
    string actions = "Name\n";
    for (int action = 0; action < kActions; action++) actions += ActionName(action) + "\n";
    AddFigureTable(folder, "动作编号表.txt", actions);
    AddFigureTable(folder, "npc动作表.txt", actions);

    string kinds =
        "Kind\tCharacterType\tResFilePath\tPartFileName\tHead\tBody\tBlade\tMount\tWeaponActionTab1\t"
        "WeaponActionTab2\tActionRenderOrderTab\n";
    for (const string kind : {"MainMan", "MainLady"})
        kinds += kind +
                 "\tSpecialNpc\tspr\\hero\tparts.txt\thead.txt\tbody.txt\tblade.txt\tmount.txt\tfoot.txt\tride."
                 "txt\torder.ini\n";
    for (const string kind : {"goblin", "elder", "crow", "dog"}) kinds += kind + "\tNormalNpc\tspr\\" + kind + "\n";
    AddFigureTable(folder, "NpcResKind.txt", kinds);

    AddCreatures(folder);
    AddHeroes(folder);
    AddEffects(folder);
}
