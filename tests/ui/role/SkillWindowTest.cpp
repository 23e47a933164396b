/*
 * Checks the skill window, its description panel, the buttons offered there and the older chooser.
 * The fixture writes a small skill table and its own dictionary, starts a game with three skills
 * and gives the player two points. Taps go from an icon to the description and from its buttons to
 * the attack slots, the input mode or a request to the server. DescribeSkill and
 * SkillActions::OfferedFor are also called directly, with references made up for levels that the
 * character does not have.
 */
#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/SkillTables.h"
#include "tests/game/GameRig.h"
#include "ui/role/KuiSkilldescVN.h"
#include "ui/role/KuiskillVN.h"
#include "ui/role/SkillActions.h"
#include "ui/role/SkillTexts.h"
#include "ui/role/unopened/KuiSortSkill.h"
#include "ui/role/unopened/PopupLayer.h"

#include <gtest/gtest.h>
#include <regex>

using namespace engine;

namespace {

constexpr int kBolt = 20, kLeftOnly = 21, kRightOnly = 22, kTrained = 380, kSteal = 400, kBareHanded = 53;
constexpr uint8_t kSpendRequest = 88;

void AddFiles(GameFolder& folder) {
    // Collects the tables in a builder; the call with the folder at the end writes them. The texts
    // for levels are expressions, so 'rank ' .. level gives "rank 5" at level 5.
    SkillTables::Usual()
        .Skill(kBolt, {{"SkillName", "Bolt"},
                       {"SkillDesc", "Burns"},
                       {"DoHurt", 35},
                       {"Attrib", 3},
                       {"Series", 3},
                       {"MaxLevel", 4},
                       {"EqtLimit", -2},
                       {"HorseLimit", 1},
                       {"IsExpSkill", 1}})
        .Level(kBolt, "skill_skillexp_v", "1000")
        .Level(kBolt, "skill_desc", "'rank ' .. level")
        .Skill(kLeftOnly, {{"Attrib", 2}, {"LRSkill", 1}})
        .Skill(kRightOnly, {{"Attrib", 2}, {"LRSkill", 2}})
        .Skill(kTrained, {{"Attrib", 2}})
        .Thief()
        .File("update10/gamesetting.ini", "[SkillAttrib]\n3=Magic\n")(folder);
    std::string words;
    // The dictionary translates each key to its own short name, which lets the tests look for
    // words such as LEVEL whatever the language.
    for (const std::string key : {"FIRE", "LEVEL", "ENC", "EXP", "NOHORSE", "NEXTLEVEL"})
        words += "<key>CLIENT_UI_SK_" + key + "</key><string>" + key + "</string>";
    folder.AddPackaged("skill_words.xml", "<plist><dict>" + words + "</dict></plist>");
}

bool Matches(const std::string& text, const char* pattern) { return std::regex_match(text, std::regex(pattern)); }

class SkillWindowTest : public testing::Test, public GameRig {
protected:
    SkillWindowTest() : GameRig(AddFiles) {
        folder.AddLoose("ui/skill/skillbox.spr", TestSprite{390, 350}.Bytes());
        folder.AddLoose("ui/item/btn_close_big.spr", TestSprite{100, 28}.Bytes());
        folder.AddLoose("ui/interaction/button_a.spr", TestSprite{40, 40}.Bytes());
        folder.AddLoose(Gbk("spr/ui/技能图标/枪法.spr"), TestSprite{66, 66}.Bytes());
        AddPicture(folder, "ui/state/plus_two_frames.png", 48, 24);
        AddPicture(folder, "sel_mask.png", 8, 8);
        // The files have to be in the folder before the game starts. The order of the skills gives
        // the icons their numbers: kBolt is skill_1, kLeftOnly skill_2 and kTrained skill_3.
        Play({}, {{kBolt, 3}, {kLeftOnly}, {kTrained}});
        ClientPlayer().m_nSkillPoints = 2;
    }
    ~SkillWindowTest() override { language_mobile = m_dictionary; }

    KuiskillVN& Open() {
        Node* const window = g_GameWorld->windows().Open(WorldWindowTag::Skills, KuiskillVN::create);
        Frames();
        return static_cast<KuiskillVN&>(*window);
    }
    // A failed ASSERT leaves this helper but not the test that called it, so the name is added to
    // the message.
    void Press(std::string_view name) {
        ASSERT_TRUE(stage.find(name)) << name;
        Tap(stage.find(name)->worldBounds().center());
    }
    // While a description is open, a tap merely closes it. One beside it comes first, so that the
    // second reaches the icon and the panel is built with the buttons that now apply.
    void DescribeAnew(std::string_view icon) {
        if (stage.find("skill-description")) Tap({5, 300});
        Press(icon);
    }
    static KSkillListItem& Bolt() { return *OwnNpc()->m_SkillList.Find(kBolt); }

private:
    // Runs before the constructor's body, and so before Play, which lets the game start with the
    // test's dictionary. The destructor puts the former one back.
    const std::string m_dictionary = std::exchange(language_mobile, "skill_words.xml");
};

}  // namespace

TEST_F(SkillWindowTest, ListsSkillsThenTheWeaponsAttackAndFollowsChanges) {
    Bolt().AddPoint = 2;
    // Three skills are known, so the fourth icon is the attack of the weapon and the fifth stays
    // hidden. The bonus of two shows in the colour of point_1, while point_2 is white.
    KuiskillVN& window = Open();
    EXPECT_EQ(stage.textOf("point_1"), "3");
    EXPECT_EQ(stage.find("point_1")->color(), (Color{78, 124, 255}));
    EXPECT_EQ(stage.find("point_2")->color(), (Color{255, 255, 255}));
    EXPECT_TRUE(stage.find("skill_4")->isShown());
    EXPECT_FALSE(stage.find("skill_5")->isShown());

    // Level 7 with a bonus of 2 reads "5+2". The shortcut at the same place and the entries at -1
    // and 50 are ignored, or point_1 would have changed. Positions run from 0 to 49 and names from
    // 1, so 49 is skill_50.
    window.UpdateSkill({{UiObjKind::SkillEntry, kBolt}, 7}, 0);
    window.UpdateSkill({{UiObjKind::SkillShortcut, kLeftOnly}, 9}, 0);
    for (const int position : {-1, 50}) window.UpdateSkill({{UiObjKind::SkillEntry, kLeftOnly}, 9}, position);
    EXPECT_EQ(stage.textOf("point_1"), "5+2");
    EXPECT_EQ(stage.textOf("skill-info"), "Bolt (lv 7) ");

    window.UpdateSkill({{UiObjKind::SkillEntry, kRightOnly}, 1}, 49);
    EXPECT_TRUE(stage.find("skill_50")->isShown());
    EXPECT_FALSE(stage.find("plus_50")->isShown());
}

TEST_F(SkillWindowTest, ARefusedPointComesBackAndTrainedSkillsTakeNone) {
    KuiskillVN& window = Open();
    window.addSkillPoint(kBolt);
    // The window takes the point off at once, without waiting for an answer. The player still has
    // two, so the next frame shows 2 again.
    EXPECT_EQ(stage.textOf("skill-points"), "1");
    Frames();
    EXPECT_EQ(stage.textOf("skill-points"), "2");
    Press("plus_2");
    // The first request came from addSkillPoint above, the second from the plus button.
    ASSERT_EQ(Wire(kSpendRequest).size(), 2u);
    EXPECT_EQ(Wire(kSpendRequest)[1][1], kLeftOnly);

    Forget();
    Press("skill_3");
    // A trained skill answers with a message to the player and sends nothing, and neither does an
    // unknown id.
    Press("addpoint.spr");
    EXPECT_EQ(SystemMessages().size(), 1u);
    window.addSkillPoint(2000);
    EXPECT_TRUE(Wire(kSpendRequest).empty());
}

TEST_F(SkillWindowTest, ATapDescribesTheDrawnIconAndTheNextOneOnlyClosesThePanel) {
    const auto visit = [this] {
        Open();
        const Rect icon = stage.find("skill_2")->worldBounds();
        Tap(icon.origin + Vec2{2, 2});  // the unscaled picture of its neighbour would reach here
        ASSERT_EQ(stage.findAll("skill-description").size(), 1u);
        EXPECT_EQ(stage.find("skill-mask")->worldBounds(), icon);
        EXPECT_NEAR(stage.find("skill-description")->worldBounds().right(), icon.left(), 0.01);
        // The first press on the close button is spent on the description; the window itself goes
        // with the second.
        Press("close");
        EXPECT_FALSE(stage.find("skill-description"));
        Press("close");
        EXPECT_FALSE(g_GameWorld->windows().IsOpen(WorldWindowTag::Skills));
        Frames();
    };
    // The first visit may load things that stay, so the objects are counted after it.
    visit();
    const size_t objects = stage.objects();
    visit();
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(SkillWindowTest, TheDescriptionHasItsBlocksInOrder) {
    const auto text = [](const SkillReference& skill, bool withExperience = true) {
        std::string all;
        for (const SkillTextBlock& block : DescribeSkill(skill, withExperience)) all += block.text + '|';
        // Spaces and line breaks are taken out so that the patterns need not know the layout, and
        // because the dot in a std::regex does not match a line break.
        std::erase_if(all, [](char c) { return c == ' ' || c == '\n'; });
        return all;
    };
    // 259 of 1000 is shown as 25 percent, cut off and not rounded. In the reference below a level
    // of 5 with -2 added points reads 3+2: the sign of the bonus is dropped.
    Bolt().CurSkillExp = 259;
    const SkillReference raised{.id = kBolt, .level = 5, .enhancement = 30, .addedPoints = -2};
    EXPECT_PRED2(Matches, text(raised),
                 (R"(Bolt\(FIRE\)\|Burns\|Magic\|LEVEL5\(3\+2\)ENC30%EXP25%\|[^|]*\|)"
                  R"(rank5\|NOHORSE\|NEXTLEVEL[^|]*\|rank6\|)"));
    // Level 0 has no rank of its own, so the text goes straight to the next level, rank 1.
    EXPECT_PRED2(Matches, (text({.id = kBolt}, false)), (R"(.*\|LEVEL0\|NOHORSE\|NEXTLEVEL[^|]*\|rank1\|)"));
    // A shortcut has no line for the level, level 63 announces no next one, and an unknown skill
    // yields no text at all.
    EXPECT_EQ(text({.kind = UiObjKind::SkillShortcut, .id = kBolt, .level = 1}).find("LEVEL"), std::string::npos);
    EXPECT_EQ(text({.id = kBolt, .level = 63}).find("NEXT"), std::string::npos);
    EXPECT_EQ(text({.id = 2000, .level = 1}), "");
}

TEST_F(SkillWindowTest, ThePanelStaysBelowTheTopAndIsEmptyForAnUnknownSkill) {
    const Node& high = KuiSkilldescVN::create({.id = kBolt, .level = 1, .icon = {{400, 560}, {33, 33}}})->frame();
    // The icon is so high up that the panel would pass the top of the screen, so it is held 10
    // below it.
    EXPECT_EQ(high.worldBounds().top(), screen().visible.top() - 10);
    const Node& unknown = KuiSkilldescVN::create({.id = 1500})->frame();
    EXPECT_EQ(unknown.contentSize(), (Size{250, 200}));
    EXPECT_TRUE(unknown.children().empty());
}

TEST_F(SkillWindowTest, OffersWhatTheSkillAllows) {
    const struct {
        SkillReference skill;
        std::string_view buttons;
    } cases[] = {
        {{.id = kBolt, .level = 0}, "addpoint "},
        {{.id = kBolt, .level = 4}, "main extra tutim chidinh dieuhuong "},
        {{.id = kBolt, .level = 5, .addedPoints = 2}, "main extra addpoint tutim chidinh dieuhuong "},
        {{.id = kBolt, .level = 64, .addedPoints = 63}, ""},
        {{.id = kLeftOnly, .level = 1}, "addpoint "},
        {{.id = kRightOnly, .level = 1}, "extra addpoint tutim chidinh dieuhuong "},
        {{.id = kSteal, .level = 1}, "extra tutim chidinh dieuhuong "},
    };
    for (const auto& [skill, buttons] : cases) {
        std::string offered;
        for (const auto& [sprite, perform] : SkillActions::OfferedFor(skill)) {
            // Takes the bare file name: what follows the last backslash, up to the first dot.
            const std::string_view file = sprite.substr(sprite.rfind('\\') + 1);
            offered += std::string(file.substr(0, file.find('.'))) + ' ';
        }
        EXPECT_EQ(offered, buttons) << skill.id << " at " << skill.level;
    }
}

TEST_F(SkillWindowTest, SkillsGoOnTheAttackButtonsAndOffAgain) {
    const SkillButtons& buttons = g_GameWorld->skills();
    Open();
    Press("skill_1");
    Press("main.spr");
    Press("extra.spr");
    Press("dieuhuong.spr");
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, kBolt);
    EXPECT_TRUE(buttons.InAuxiliary(kBolt));
    EXPECT_EQ(ZqGetSkillInputMode(kBolt), SkillInputMode::Navigation);

    DescribeAnew("skill_1");
    Press("remove_main.spr");
    Press("remove_extra.spr");
    // Taken off the main button, the skill gives way to the attack of the weapon in hand, so the
    // button is not left empty.
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, OwnNpc()->GetCurActiveWeaponSkill());
    EXPECT_FALSE(buttons.InAuxiliary(kBolt));

    SkillActions::extraCallBackFunc({.id = 2, .level = 1});  // without a bow
    EXPECT_EQ(buttons.GetAuxiliarySkill(0), kBareHanded);
}

TEST_F(SkillWindowTest, TheOlderChooserPutsASkillOnItsButtonAndDescribesIt) {
    // The icons are put at the paths the skills name, in lower case, before the chooser opens.
    for (const int skill : {kBolt, kLeftOnly})
        folder.AddLoose(g_StrLower(std::string(g_SkillManager.GetSkill(skill, 1)->getIconPath())),
                        TestSprite{30, 30}.Bytes());
    g_GameWorld->windows().Open(WorldWindowTag::SkillSortLeft, KuiSortSkill::createLeft);
    // The second choice replaces the first: one description remains, and the mark moves to skill
    // 20.
    for (const char* icon : {"skill 21", "skill 20"}) Press(icon);
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, kBolt);
    ASSERT_EQ(stage.findAll("skill-description").size(), 1u);
    EXPECT_TRUE(stage.shows("35%\n"));
    EXPECT_EQ(stage.find("chosen skill")->position(), stage.find("skill 20")->position());
    // It takes two touches beside the windows, as the description is open on top of the chooser.
    for (int touch = 0; touch < 2; touch++) Tap({700, 400});
    EXPECT_FALSE(stage.find("skill 20"));

    g_GameWorld->windows().Open(WorldWindowTag::SkillSort, KuiSortSkill::createRight);
    Press("skill 20");
    EXPECT_TRUE(g_GameWorld->skills().InAuxiliary(kBolt));
    EXPECT_TRUE(uiskill::create("sel_mask.png", false)->child<Sprite>("skill icon")->texture());
}
