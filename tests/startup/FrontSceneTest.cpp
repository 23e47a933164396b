/*
 * Drives the front scene on a test stage through its buttons and checks what each one leads to:
 * the start of the core, the version check, registration, settings and exit. Files have to lie in
 * place before the scene is shown, so the fixture writes the shared ones first and Open adds the
 * button sprites just before it shows the scene. Tap then presses a node and lets two frames pass
 * for the effect. Much of what is checked is global state that outlives a test, so tests set the
 * flags they depend on.
 */
#include "base/ClientState.h"
#include "base/common/KRandom.h"
#include "base/text/CoreStrings.h"
#include "base/text/NpcNames.h"
#include "base/text/Translate.h"
#include "engine/app/FrameLoop.h"
#include "engine/test/Stage.h"
#include "net/CGameClient.h"
#include "startup/Scenes.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class FrontSceneTest : public testing::Test {
protected:
    FrontSceneTest() {
        _clientlanguage = 2;
        nIsGaldInit = false;  // an earlier test may have started the core without the texts below
        files.AddPackagedPicture("show.png", 400, 120);  // what message boxes are written on
        files.AddLoose("update10/stringtable_core.txt", "key\tvalue\r\nG_TEXT_WRONG_VERSION\twrong version\r\n");
        files.AddLoose("update10/settings/vn/npc.txt", "sourcename\ttargetname\r\nwolf\tsoi\r\n");
    }
    void Open(std::initializer_list<const char*> buttons = {"btn_start", "btn_setting", "btn_signup", "btn_signout"}) {
        // A name left out of the list gets no sprite, which is how the last tests make a button
        // missing.
        for (const char* name : buttons)
            files.AddSprite(std::string("\\ui\\btn_start\\") + name + ".spr", {100, 30, 3});
        stage.show(FrontScene());
        stage.step();
    }
    void Tap(const char* name) {
        stage.tap(name);
        stage.step(16ms, 2);
    }

    // Declared before the files because members are built in this order and LoginFiles needs the
    // stage to exist.
    test::Stage stage;
    LoginFiles files;
};

}  // namespace

TEST_F(FrontSceneTest, StartsTheCoreOnce) {
    // Both flags start at the opposite of what is expected below, so the checks prove that the
    // scene set them.
    nisgetinfo = false;
    m_bIsPlayerInGame = true;
    Open();
    EXPECT_TRUE(g_pClient);
    EXPECT_EQ(strCoreInfo["G_TEXT_WRONG_VERSION"], "wrong version");
    EXPECT_EQ(strNpcInfo["wolf"], "soi");
    EXPECT_EQ(g_GetRandomSeed(), 42u);
    EXPECT_TRUE(nisgetinfo);
    EXPECT_FALSE(m_bIsPlayerInGame);

    Open();  // as after leaving the game: another tune, and the random sequence goes on
    // Seeding the core a second time would bring back 42, the value checked after the first
    // opening.
    EXPECT_NE(g_GetRandomSeed(), 42u);
    EXPECT_EQ(stage.sounds().size(), 2u);
    EXPECT_TRUE(stage.sounds()[0].ends_with("music/music001.mp3") ||
                stage.sounds()[0].ends_with("music/music002.mp3") || stage.sounds()[0].ends_with("music/music003.mp3"));
}

TEST_F(FrontSceneTest, OnlyTheRightVersionGoesOn) {
    Open();
    const std::string mine = std::to_string(curMobileVer);
    // An empty file names no version, and the other puts a 1 before the right number: were
    // curMobileVer 25, it would say 125, so comparing only the last digits would not do.
    for (const auto& version : {std::string(), "[CilentVer]\r\nmobilever=1" + mine}) {
        files.AddLoose("settings/ver/xfsverzq.ini", version);
        Tap("btn_start");
        EXPECT_EQ(stage.find(KuiWarnInfo::kTag)->shownText(), "wrong version") << version;
        stage.tap(engine::Vec2{5, 5});  // beside the box, which closes
    }
    files.AddLoose("settings/ver/xfsverzq.ini", "[CilentVer]\r\nmobilever=" + mine);
    Tap("btn_start");
    EXPECT_FALSE(stage.find("btn_start"));  // another scene
}

TEST_F(FrontSceneTest, OneRegistrationAtATime) {
    Open();
    Tap("btn_signup");
    ASSERT_TRUE(stage.find("account"));
    // Hiding the button while the form is open keeps a second form from being opened; cancelling
    // brings it back.
    EXPECT_FALSE(stage.find("btn_signup")->isShown());
    Tap("cancel");
    EXPECT_FALSE(stage.find("account"));
    EXPECT_FALSE(stage.find(KuiWarnInfo::kTag));
    EXPECT_TRUE(stage.find("btn_signup")->isShown());
}

TEST_F(FrontSceneTest, TheButtonsStayWhenTheSettingsCannotOpen) {
    Open();
    Tap("btn_setting");
    EXPECT_TRUE(stage.find("btn_start")->isShown());
}

TEST_F(FrontSceneTest, ExitEndsTheProgram) {
    Open();
    Tap("btn_signout");
    // The frame loop is shared by the tests, so the flag is cleared as it is read; otherwise a
    // later test would find it set.
    EXPECT_TRUE(std::exchange(frameLoop().quitting, false));
}

TEST_F(FrontSceneTest, TheColumnEndsAtAMissingButton) {
    // The sprite of btn_signup exists, but btn_setting before it does not, and the column stops at
    // the gap.
    Open({"btn_start", "btn_signup", "btn_signout"});
    EXPECT_TRUE(stage.find("btn_start"));
    EXPECT_FALSE(stage.find("btn_signup"));
}

TEST_F(FrontSceneTest, NoButtonsWithoutAnExit) {
    // A missing btn_signout takes even the first button away, unlike a gap in the middle.
    Open({"btn_start", "btn_setting", "btn_signup"});
    EXPECT_FALSE(stage.find("btn_start"));
}
