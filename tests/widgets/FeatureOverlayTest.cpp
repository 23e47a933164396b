/*
 * Feeds server messages to the overlay and looks at the nodes that come of them. A text goes in
 * through `Tell`, a step of the stage lets the overlay take it up, and the test then reads the
 * children or finds notices by name. Texts beginning with "[LT]" become the combo, the others
 * notices. Sprites and layout files must be in the rig's folder before the message that needs
 * them.
 */
#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"
#include "tests/core/CoreRig.h"
#include "tests/scene/GlyphPictures.h"
#include "widgets/FeatureOverlay.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct FeatureOverlayTest : testing::Test {
    FeatureOverlayTest() {
        rig.EnterWorld();
        stage.show(overlay);
    }
    void Tell(std::string_view text) { rig.Receive(ServerSays::Message({182, 65}).Text(1, Tcvn3(text))); }
    void AddSprite(const std::string& name) {
        SprWriter sprite(2, 2);
        // One frame at four bytes a pixel: 2 x 2 x 4 = 16.
        sprite.AddFrame(Bytes(16, 200), 2, 2);
        rig.folder.AddLoose(name, asText(sprite.Finish()));
    }
    Node* Combo() const { return overlay->child(FeatureOverlay::kComboTag); }

    test::Stage stage;
    CoreRig rig;
    GlyphPictures glyphs{g_GetRootPath() + "/../packaged/"};
    Ref<FeatureOverlay> overlay = FeatureOverlay::create();
};

}  // namespace

TEST_F(FeatureOverlayTest, TheComboIsBuiltOfSpritesOrElseOfText) {
    AddSprite("spr/update/lientram/1.spr");
    AddSprite("spr/lientram/3.spr");
    Tell("[LT]123");
    stage.step();

    ASSERT_TRUE(Combo());
    EXPECT_EQ(Combo()->position(), (Vec2{1040 - 200 - 20, 585 - 110 - 90}));
    const auto parts = Combo()->children();
    // One background and three digits. Only the digits 1 and 3 were given sprites, so the
    // background and the 2 fall back to text.
    ASSERT_EQ(parts.size(), 4u);
    EXPECT_EQ(parts[0]->shownText(), "Liên trảm");
    EXPECT_TRUE(dynamic_cast<Sprite*>(parts[1]) && dynamic_cast<Sprite*>(parts[3]));
    EXPECT_EQ(parts[2]->shownText(), "2");
    for (int digit = 0; digit < 3; digit++) EXPECT_EQ(parts[1 + digit]->position(), (Vec2{113.f + 32 * digit, 45}));

    // The reference keeps the first node alive; otherwise a new one could take its address and
    // pass for it. The same combo must last another 1.5 s and be gone after 2.1 s.
    const Ref<Node> first = Combo();
    stage.step(100ms, 15);
    EXPECT_EQ(Combo(), first.get());
    stage.step(100ms, 6);
    EXPECT_FALSE(Combo());
}

TEST_F(FeatureOverlayTest, TheLayoutFileNamesTheCombosSpritesAndSize) {
    rig.folder.AddLoose("ui/ui3/combohitdisplay.ini", "[ComboBackground]\nImage=\\spr\\back.spr\nWidth=999\n");
    AddSprite("spr/back.spr");
    Tell("[LT]7");
    stage.step();

    ASSERT_TRUE(Combo());
    const Node* const background = Combo()->children()[0];
    EXPECT_TRUE(dynamic_cast<const Sprite*>(background));
    // The 999 of the file is held to 400.
    EXPECT_EQ(background->contentSize(), (Size{400, 90}));
    // The combo may fill 28 percent of the width: 1040 - 291.2 - 20 = 728.8. The 200 of the first
    // test fit within that.
    EXPECT_FLOAT_EQ(Combo()->position().x, 1040 * 0.72f - 20);  // shrunk to its share of the screen
}

TEST_F(FeatureOverlayTest, ANoticeIsBrokenIntoCentredLinesAndColours) {
    Tell("a<c=red>bc<c> <d\\nef");
    stage.step();
    const Node* const notice = stage.find(RisingNotices::kName);
    ASSERT_TRUE(notice);
    // Two lines of 16 make the height, the upper line makes the width. The lower one, 13 wide,
    // starts at (39 - 13) / 2 = 13.
    EXPECT_EQ(notice->contentSize(), (Size{39, 32}));

    const struct {
        const char* text;
        Vec2 place;
        uint8_t green;
    } pieces[] = {{"a", {0, 16}, 255}, {"bc", {6, 16}, 0}, {" <d", {19, 16}, 255}, {"ef", {13, 0}, 255}};
    ASSERT_EQ(notice->children().size(), std::size(pieces));
    for (int i = 0; const auto& piece : pieces) {
        const Node& node = *notice->children()[i++];
        EXPECT_EQ(node.shownText(), piece.text);
        EXPECT_EQ(node.position(), piece.place) << piece.text;
        EXPECT_EQ(node.color().g, piece.green) << piece.text;
    }
}

TEST_F(FeatureOverlayTest, FiveNoticesRiseAndGo) {
    for (const char* text : {"1", "2", "3", "4", "5", "6"}) {
        Tell(text);
        stage.step();
    }
    // The sixth notice drove out the first, so the list begins with "2".
    const auto notices = stage.findAll(RisingNotices::kName);
    ASSERT_EQ(notices.size(), 5u);
    EXPECT_EQ(notices.front()->children()[0]->shownText(), "2");
    EXPECT_FALSE(notices.front()->isVisible());  // pushed beyond the top

    const float y = notices.back()->position().y;
    stage.step(100ms, 10);
    EXPECT_NEAR(notices.back()->position().y - y, 0.035 * 585, 0.1);
    stage.step(100ms, 36);
    EXPECT_TRUE(overlay->children().empty());
}

TEST_F(FeatureOverlayTest, NothingOutlivesTheSceneOrTheCharacter) {
    Tell("old");
    stage.step();
    rig.EnterWorld({.id = 10009});
    stage.step();
    EXPECT_TRUE(overlay->children().empty());

    Tell("[LT]5");
    // No step comes between, and the test's own reference keeps the overlay alive, so it is
    // leaving the stage that must clear the count.
    overlay->remove();
    EXPECT_EQ(ZqExtensionFeatures::ComboCount(), 0);
}
