/*
 * Checks how the text tables in the settings folder become the sprites, shadows, sounds and
 * drawing orders of character kinds. The fixture fills a folder with a working set of files; a
 * test then overwrites single tables and asks the list for a kind, or reads an order table or
 * effect table directly. Tables are read when a kind is first added, so a table has to be replaced
 * before its kind is requested. Alerts are recorded along the way, which lets a test compare the
 * reasons given for failures.
 */
#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "engine/app/Alert.h"
#include "scene/npc/KInstantSpecial.h"
#include "scene/npc/KNpcResList.h"
#include "tests/scene/FigureFiles.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

class FigureTables : public testing::Test {
protected:
    // Recording is on before Init, so alerts raised while the list is set up would be in the
    // record as well.
    FigureTables() {
        AddFigureFiles(folder);
        engine::alerts().clear();
        engine::alerts().setRecording(true);
        EXPECT_TRUE(list.Init());
    }
    // The alerts are global, so recording left on would carry over into later tests.
    ~FigureTables() override { engine::alerts().setRecording(false); }

    void Table(const std::string& name, const std::string& text) { AddFigureTable(folder, name, text); }

    // Declared before the list, so that the folder exists first and is removed last.
    GameFolder folder;
    KNpcResList list;
};

// Drops entries such as -1 that are no parts. A missing order gives an empty result, just like an
// order without parts.
std::vector<int> Parts(const PartOrder* order) {
    std::vector<int> parts;
    if (order) std::ranges::copy_if(*order, std::back_inserter(parts), IsPart);
    return parts;
}

}  // namespace

// Each ".." takes away one folder. When more are taken than there are, the bare file name remains,
// without a leading backslash, as it does for an empty folder. An empty file name gives an empty
// path.
TEST(FigurePaths, AFileLiesBelowItsFolderUnlessItLeavesIt) {
    const char* rows[][3] = {
        {"spr\\npc", "a.spr", "\\spr\\npc\\a.spr"},
        {"\\spr\\npc\\", "a.spr", "\\spr\\npc\\a.spr"},
        {"spr\\npc", "..\\b\\a.spr", "\\spr\\b\\a.spr"},
        {"spr\\npc", "..\\..\\..\\..\\a.spr", "a.spr"},
        {"", "a.spr", "a.spr"},
        {"spr", "", ""},
    };
    for (const auto& row : rows) EXPECT_EQ(KNpcResNode::ComposePathAndName(row[0], row[1]), row[2]);
}

// Columns are found by their heading, so act01 may stand before act00, while the "-" rows of the
// other two tables are matched by position. In "24,,3" the gap keeps the default of 8 directions;
// a missing cell gives 16 frames, 8 directions and interval 0. The shadow's name has a "b" before
// the last dot only.
TEST_F(FigureTables, AnOrdinaryKindHasOneSpriteShadowAndSoundAnAction) {
    Table("NpcNormalRes.txt", "Kind\tact01\tact00\tact02\ncrow\ngoblin\tStand.x.spr\tfight.spr\n");
    Table("NpcNormalSprInfo.txt", "Kind\tact01\tact00\n-\n-\t24,,3\n");
    Table("npc动作声音表.txt", "Kind\tact01\n-\n-\tgrunt.wav\n");
    const auto goblin = list.AddNpcRes("goblin");
    ASSERT_TRUE(goblin);
    const auto facts = [](const SpriteEntry& s) {
        return std::tuple(s.name.text(), s.frames, s.directions, s.interval);
    };
    EXPECT_EQ(facts(goblin->GetSprite(5, 1, 7, 0)), std::tuple("\\spr\\goblin\\stand.x.spr", 24, 8, 3));
    EXPECT_EQ(facts(goblin->GetShadow(1)), std::tuple("\\spr\\goblin\\stand.xb.spr", 24, 8, 3));
    EXPECT_EQ(facts(goblin->GetSprite(5, 0, 0, 0)), std::tuple("\\spr\\goblin\\fight.spr", 16, 8, 0));
    EXPECT_TRUE(goblin->GetShadow(2).name.empty());
    EXPECT_EQ(goblin->GetActionSoundName(1), "\\sound\\grunt.wav");
    EXPECT_EQ(Parts(goblin->GetnSort(3, 40, 0)), std::vector{5});
    EXPECT_EQ(list.AddNpcRes("goblin"), goblin);
}

// Both the row wolfking and the column act001 come first and begin with the name sought. Matching
// by beginnings would end at one of the other three files.
TEST_F(FigureTables, AWholeNameGoesBeforeALongerOneThatBeginsWithIt) {
    Table("NpcResKind.txt", "Kind\tResFilePath\nwolfking\tthrone\nwolf\tden\n");
    Table("NpcNormalRes.txt", "Kind\tact001\tact00\nwolfking\ta.spr\tb.spr\nwolf\tc.spr\td.spr\n");
    EXPECT_EQ(list.AddNpcRes("wolf")->GetSprite(kOrdinaryPart, 0, 0, 0).name.text(), "\\den\\d.spr");
}

// The five kinds fail in different ways: an empty name, no sprite row, no part file named, a part
// file that does not exist, and a kind that is not listed. Since a failure is not kept, wolf
// succeeds as soon as it has a row, even one without sprites.
TEST_F(FigureTables, AKindThatCannotBeReadIsNotKeptAndSaysWhy) {
    Table("NpcResKind.txt", "Kind\t人物类型\tPartFileName\nwolf\nbare\tSpecialNpc\nlost\tSpecialNpc\tnone.txt\n");
    for (const char* kind : {"", "wolf", "bare", "lost", "ghost"}) EXPECT_FALSE(list.AddNpcRes(kind)) << kind;
    Table("NpcNormalRes.txt", "Kind\nwolf\n");
    EXPECT_TRUE(list.AddNpcRes("wolf"));
    // Without this the list would hand out the wolf it holds and never look at the emptied table.
    list.ClearOneNpcRes("wolf");
    Table("NpcResKind.txt", "");
    EXPECT_FALSE(list.AddNpcRes("wolf"));

    std::vector<std::string> titles;
    for (const auto& alert : engine::alerts().recorded()) titles.push_back(alert.title);
    EXPECT_EQ(titles, (std::vector<std::string>{"00000", "KNpcResNode::Init", "KindFile"}));
}

TEST_F(FigureTables, PartsNeedBothTablesMayBorrowSpritesAndHaveAnEffectLayer) {
    Table("parts.txt", "G\tN\tA\tB\n-\t\tHead\n-\t\t\tBody\n-\n-\n-\t\tBlade\n");  // the third is a cloak here
    Table("blade.txt", "Style\tA\n0\tc0.spr\n1\tc1.spr\n");
    // The fifteen tabs in both lines put the 1 under the last heading. That mark makes the man
    // take his head from the woman's folder, and the lady hers from the man's.
    Table("head.txt", "Style\tA" + std::string(15, '\t') + "内部调用\n0\th.spr" + std::string(15, '\t') + "1\n");
    Table("head_effect.txt", "Style\tA\n0\tglow.spr\n");
    Table("head信息_effect.txt", "Style\tA\n0\t4\n");
    // With its second table emptied, part 5 has no sprite although parts.txt names it.
    Table("body信息.txt", "");
    const auto man = list.AddNpcRes("MainMan"), lady = list.AddNpcRes("MainLady");
    ASSERT_TRUE(man && lady);
    const struct {
        const KNpcResNode& kind;
        int part, style, layer;
        const char* file;
    } rows[] = {
        {*man, 0, 0, 0, "\\spr\\npcres\\woman\\h.spr"},
        {*lady, 0, 0, 0, "\\spr\\npcres\\man\\h.spr"},
        {*man, 0, 1, 0, ""},
        {*man, 0, 0, 1, "\\spr\\hero\\glow.spr"},
        {*man, 5, 0, 0, ""},
        {*man, 16, 1, 0, "\\spr\\hero\\c1.spr"},
        {*lady, 16, 1, 0, "\\spr\\hero\\c0.spr"},
        {*lady, 16, 0, 0, "\\spr\\hero\\c0.spr"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(row.kind.GetSprite(row.part, 0, row.style, row.layer).name.text(), row.file) << &row - rows;
}

// Action 5 matches the first row by name. Action 1 matches no name and takes the second row,
// counted from action 0. The older table, used once PlayerSound.txt is empty, goes by name alone,
// so its unnamed row is not found.
TEST_F(FigureTables, APlayersSoundIsFoundByTheActionsNameElseByItsNumber) {
    Table("PlayerSound.txt", "Action\tMainLady\tMainMan\nact05\t\trun.wav\n-\t\tsecond.wav\n");
    Table("主角动作声音表.txt", "Action\tMainLady\nact05\told.wav\n-\tunnamed.wav\n");
    EXPECT_EQ(list.AddNpcRes("MainMan")->GetActionSoundName(5), "\\sound\\run.wav");
    EXPECT_EQ(list.AddNpcRes("MainMan")->GetActionSoundName(1), "\\sound\\second.wav");
    Table("PlayerSound.txt", "");
    EXPECT_EQ(list.AddNpcRes("MainLady")->GetActionSoundName(5), "\\sound\\old.wav");
    EXPECT_EQ(list.AddNpcRes("MainLady")->GetActionSoundName(1), "");
}

// Direction 0 reads Dir1. A Line entry begins with its frame: "7,2" means part 2 at frame 7. Lines
// are read until a number is missing, so Line3 without Line2 is ignored and frame 8 of act02 falls
// back to the default.
TEST_F(FigureTables, TheOrderIsTheFramesElseTheActionsElseTheDefault) {
    CActionName actions;
    actions.Init(Gbk("动作编号表.txt"));
    KIniFile ini;
    ini.LoadText(
        "[DEFAULT]\nDir1=-1,0,1,2,3\nDir2=-1; 2 1 0\n[act01]\nDir2=-1,1\nLine1=7,2\n[act02]\nLine1=7,0\nLine3=8,1\n");
    CSortTable table;
    ASSERT_TRUE(table.GetkTable(ini, actions, 3));
    const struct {
        int action, direction, frame;
        std::vector<int> parts;
    } rows[] = {
        {0, 0, 7, {0, 1, 2}}, {0, 1, 7, {2, 1, 0}}, {0, 2, 7, {}},        {1, 0, 0, {0, 1, 2}},   {1, 1, 0, {1}},
        {1, 1, 7, {2}},       {2, 1, 7, {0}},       {2, 1, 8, {2, 1, 0}}, {127, 1, 0, {2, 1, 0}},
    };
    for (const auto& row : rows)
        EXPECT_EQ(Parts(table.GetSort(row.action, row.direction, row.frame)), row.parts) << &row - rows;
    EXPECT_FALSE(table.GetSort(0, 16, 0));
    EXPECT_FALSE(table.GetSort(128, 0, 0));

    ini.EraseSection("act01");
    EXPECT_FALSE(table.GetkTable(ini, actions, 3)) << "fewer than 16 lines";
    // A failed load also discards the earlier contents, as this order was there before.
    EXPECT_FALSE(table.GetSort(0, 0, 0));
}

// Reading happens at the first question, not at construction: the second object is made while the
// table is intact but asked after it was emptied. That empty result is kept even when the files
// are back.
TEST_F(FigureTables, InstantEffectsAreReadOnce) {
    KInstantSpecial effects, missing;
    EXPECT_EQ(effects.GetSprName(1), "\\spr\\flash.spr");
    for (const int none : {-1, 0, 19, 20}) EXPECT_EQ(effects.GetSprName(none), "");
    Table("瞬间特效.txt", "");
    EXPECT_EQ(missing.GetSprName(1), "");
    AddFigureFiles(folder);
    EXPECT_EQ(missing.GetSprName(1), "");
}
