// What the sample world's tables name is in its packs, and as they describe it.

#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/text/Literals.h"
#include "sample/Ids.h"
#include "tests/sample/SampleRig.h"

#include <gtest/gtest.h>
#include <regex>
#include <sstream>

static KTabFile Table(const std::string& name) {
    KTabFile table;
    EXPECT_TRUE(table.Load(Gbk("\\settings\\" + name)) && table.GetHeight() > 1) << name;
    return table;
}

/// `info` begins with the frames and the directions: "32,8,1".
static void ExpectSprite(const std::string& path, const std::string& info) {
    const SPRHEAD head = SpriteHead(path);
    const std::string counts = std::to_string(head.frames) + "," + std::to_string(head.directions) + ",";
    EXPECT_TRUE(info.starts_with(counts)) << path << " has " << counts << " not " << info;
    EXPECT_TRUE(head.centreX || head.centreY) << path;
}

static void ExpectSounds(const KTabFile& table) {
    for (int row = 2; row <= table.GetHeight(); row++) {
        for (int column = 2; column <= table.GetWidth(); column++) {
            const std::string sound = table.GetString(row, column);
            EXPECT_TRUE(sound.empty() || KPakFile::ReadBytes("\\sound\\" + sound)) << sound;
        }
    }
}

TEST(Art, EveryFileThatATextNamesIsThere) {
    SampleRig rig;
    const std::regex path(R"(\\[\w\\]+\.(spr|ogg|lua))");
    int named = 0;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(SourceFolder() + "/sample/world/texts/game")) {
        if (!file.is_regular_file()) continue;
        const std::string text(engine::asText(engine::readFile(file.path())));
        for (std::sregex_iterator name(text.begin(), text.end(), path), end; name != end; ++name, named++)
            EXPECT_TRUE(KPakFile::ReadBytes(name->str())) << name->str() << " in " << file.path();
    }
    EXPECT_GT(named, 100);
    EXPECT_GT(SpriteHead(Gbk("\\spr\\skill\\补充\\mag_spe_眩晕.spr")).frames, 1);  // the core's own name for a stun
}

TEST(Art, EffectsAndLootHaveTheFramesThatTheirTablesState) {
    SampleRig rig;
    const KTabFile missles = Table("missles.txt"), theft = Table("thiefskill.txt");
    for (int row = 2; row <= missles.GetHeight(); row++) {
        ExpectSprite(missles.GetString(row, "AnimFile2"), missles.GetString(row, "AnimFileInfo2"));
        if (missles.GetValue(row, "AnimFile4"))
            ExpectSprite(missles.GetString(row, "AnimFile4"), missles.GetString(row, "AnimFileInfo4"));
    }
    ExpectSprite(theft.GetString(2, "TargetMovie"), theft.GetString(2, "TargetMovieInfo"));

    const auto expectFrames = [](const KTabFile& table, int image, int frames) {
        for (int row = 2; row <= table.GetHeight(); row++)
            ExpectSprite(table.GetString(row, image), table.GetString(row, frames) + ",1,");
    };
    expectFrames(Table("npcres\\状态图形对照表.txt"), 2, 7);
    expectFrames(Table("obj\\objdata.txt"), 5, 22);
    expectFrames(Table("obj\\objdata.txt"), 44, 45);
}

TEST(Art, EveryCreatureHasASpriteAndAShadowForAllThatItDoes) {
    SampleRig rig;
    const KTabFile kinds = Table("npcres\\NpcResKind.txt"), actions = Table("npcres\\npc动作表.txt");
    const KTabFile sprites = Table("npcres\\NpcNormalRes.txt"), infos = Table("npcres\\NpcNormalSprInfo.txt");
    ASSERT_EQ(actions.GetHeight(), 1 + 14);
    for (int row = 2; row <= kinds.GetHeight(); row++) {
        if (kinds.GetString(row, "CharacterType") == "SpecialNpc") continue;
        const std::string kind = kinds.GetString(row, 1), folder = "\\" + kinds.GetString(row, "ResFilePath") + "\\";
        ASSERT_EQ(sprites.GetString(kind, 1), kind);
        for (int action = 2; action <= actions.GetHeight(); action++) {
            const std::string name = actions.GetString(action, 1), file = folder + sprites.GetString(kind, name);
            ASSERT_EQ(sprites.FindColumn(name), action);
            ExpectSprite(file, infos.GetString(kind, name));
            ExpectSprite(file.substr(0, file.rfind('.')) + "b.spr", infos.GetString(kind, name));
        }
    }
    ExpectSounds(Table("npcres\\npc动作声音表.txt"));
}

TEST(Art, PlayersHaveTheirPartsInEveryActionAndDirection) {
    SampleRig rig;
    const KTabFile kinds = Table("npcres\\NpcResKind.txt"), actions = Table("npcres\\动作编号表.txt");
    const KTabFile shadows = Table("npcres\\主角动作阴影对应表.txt");
    for (const char* hero : {"MainMan", "MainLady"}) {
        const auto named = [&](const std::string& column) { return "npcres\\" + kinds.GetString(hero, column); };
        const KTabFile parts = Table(named("PartFileName"));
        std::set<int> numbers;
        for (int part = 0; part < 24; part++) {
            const std::string name = parts.GetString(part / 4 + 2, part % 4 + 3);
            if (name.empty()) continue;
            numbers.insert(part);
            const std::string file = named(name);
            const KTabFile sprites = Table(file), infos = Table(file.substr(0, file.find(".txt")) + "信息.txt");
            for (int look = 2; look <= sprites.GetHeight(); look++) {
                for (int action = 2; action <= actions.GetHeight(); action++) {
                    const bool mayBeEmpty = part >= 8;  // weapons and the mount
                    if (mayBeEmpty && !sprites.GetValue(look, action)) continue;
                    ExpectSprite("\\" + kinds.GetString(hero, "ResFilePath") + "\\" + sprites.GetString(look, action),
                                 infos.GetString(look, action));
                }
            }
        }
        for (int action = 0; action < actions.GetHeight() - 1; action++)
            ExpectSprite(shadows.GetString(hero, 2 + 2 * action), shadows.GetString(hero, 3 + 2 * action));

        for (const char* column : {"WeaponActionTab1", "WeaponActionTab2"}) {
            const KTabFile byWeapon = Table(named(column));
            for (int weapon = sample::LookId::NoWeapon; weapon <= sample::LookId::Bow; weapon++) {
                for (int doing = 0; doing < 14; doing++) {
                    const std::string action = byWeapon.GetString(weapon + 2, doing + 2, "none");
                    EXPECT_EQ(actions.GetString(action, 1), action);
                }
            }
        }

        KIniFile order;
        ASSERT_TRUE(order.Load("\\settings\\" + named("ActionRenderOrderTab")));
        for (int direction = 1; direction <= 16; direction++) {
            std::istringstream line(order.GetString("DEFAULT", "Dir" + std::to_string(direction)));
            std::set<int> drawn;
            for (int number; line.ignore(9, ',') >> number;) drawn.insert(number);
            EXPECT_EQ(drawn, numbers) << direction;
        }
    }
    ExpectSounds(Table("npcres\\PlayerSound.txt"));
}
