#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/DisplayOptions.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KObj.h"
#include "core/world/Titles.h"
#include "engine/node/Sprite.h"
#include "scene/HudPort.h"
#include "scene/draw/KuiShowSprite.h"
#include "scene/draw/OverheadNode.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/WorldNodes.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "tests/core/Allocations.h"
#include "tests/scene/GlyphPictures.h"
#include "tests/scene/Pictures.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using namespace engine;
using enum OverheadTag;

namespace {

void AddFiles(GameFolder& folder) {
    GlyphPictures{packagedFolder()};
    // The bars are 40 wide, so one percent of life is 0.4 of width in the bar test.
    for (const std::string bar : {"bg", "normal", "deathmatch", "tusha", "pk", "killer"})
        AddPicture(folder, "ui/state/life_" + bar + ".png", 40, 4);
    AddPicture(folder, "ui/selnpc/he_0.png", 60, 60);
    AddPicture(folder, "fonts/digits.png", 8, 8);
    folder.AddPackaged("fonts/number_16_r.fnt", "common lineHeight=16\npage file=\"digits.png\"\n");
    for (const char* sprite : {"ui/spr/shopnameboxshadow", "ui/spr/logoshopname1", "ui/spr/logoshopname2",
                               "spr/gm/gm01", "spr/skill/others/medal", "spr/fortune", "spr/ui3/npc/actionicon_sit"})
        folder.AddLoose(std::string(sprite) + ".spr", TestSprite{.width = 10, .height = 24}.Bytes());
    folder.AddLoose("ui/auto/state_autofight.spr", TestSprite{.width = 10, .height = 24, .frames = 2}.Bytes());
    folder.AddLoose("settings/honorsetting.txt", "Name\tHONORLINK\nfirst\tmedal.spr\n");
    // Entry 11 is the one fortune sprite there is, so a fortune of 15 has to be brought down to it
    // to show anything.
    folder.AddLoose("ui/npcbobo.ini", "[FortuneRank]\nSpr_11=\\spr\\fortune.spr\n");
    folder.AddLoose("settings/playertitle.txt", "TitleName\tTitleId\nHero\t70\nSage\t71\n");
    folder.AddLoose("settings/ranksetting.txt", "RANKSTR\nPupil\n");
}

// Records what the overheads ask of the HUD. Its bubble is a bare node that takes the given
// position, so a test can read where a bubble would stand.
struct Hud : HudPort {
    int ownDrawn = 0;
    bool fights = false;

    void OwnCharacterDrawn() override { ownDrawn++; }
    bool ShowsFightMarker() const override { return fights; }
    Node* CreateBubble(const EncodedText&, std::string_view, Vec2) override { return Node::create(); }
    void ShowBubble(Node& bubble, const EncodedText&, std::string_view, Vec2 at) override { bubble.setPosition(at); }
};

class OverHeads : public testing::Test {
protected:
    // Both switches are globals that outlive the fixture, so what one test sets would otherwise
    // change the next.
    ~OverHeads() override { nIsShowTitle = true, nIsHideName = false; }

    OverheadNode& Draw(const KNpc& npc) {
        // Drawing creates the node if there is none yet, which is why the result of Find can be
        // dereferenced straight after.
        view.overheads().DrawPrimitives_NpcOther(npc.m_nPoolIndex, npc.m_cKind);
        return *view.overheads().Find(npc.m_nPoolIndex);
    }
    std::string Text(const KNpc& npc, OverheadTag tag) {
        // Draws first, so the text reflects fields changed just before. "none" means that the part
        // does not exist; a hidden part still gives its text.
        const Node* part = Draw(npc).Part(tag);
        return part ? part->shownText() : "none";
    }
    bool BarIs(const KNpc& npc, const std::string& image) {
        return Draw(npc).Part<Sprite>(LifeFill)->texture() == textures().find("ui/state/life_" + image + ".png");
    }

    SceneRig rig{AddFiles};
    WorldView& view = rig.ShowWorld();
    Hud& hud = rig.Plug<Hud>(g_pHud);
    KNpc& own = Npc[rig.EnterWorld()];
    KNpc& goblin = Npc[rig.Meet()];
    KNpc& other = Npc[rig.Meet(ServerSays::OtherPlayer(10002, "Bob"))];
};

TEST_F(OverHeads, TheNameTellsTheGravestState) {
    EXPECT_EQ(Text(goblin, Name), "goblin");
    goblin.State(NormalState::Poisoned).time = 1;
    EXPECT_EQ(Text(goblin, Name), "goblin(Độc)");
    // The poison is still running here, so the stun outranks it; the two are not listed together.
    goblin.State(NormalState::Stunned).time = 1;
    EXPECT_EQ(Text(goblin, Name), "goblin(Choáng)");
    goblin.ClearNormalState();
    goblin.m_szName = "<c=red>king<c>";
    EXPECT_EQ(Text(goblin, Name), "king");
    nIsHideName = true;
    EXPECT_FALSE(Draw(goblin).Part(Name)->isVisible());
}

TEST_F(OverHeads, ZoomingOutMakesNoLetters) {
    // Both sizes are shown and stepped once at the ordinary zoom, so that what their letters need
    // exists before the zoom changes. The step after zooming out must then make no texture.
    for (const int size : {int(_FontSize), int(_FontSize) - 2})
        view.root().add(ZqLinuxBitmapFont::CreateLegacyByteTextNode("Text", size, {}));
    rig.stage.step();
    view.setCameraZoom(WorldView::kLeastZoom);
    rig.stage.step();
    EXPECT_EQ(rig.stage.counters().texturesMade, 0);
}

TEST_F(OverHeads, ABarShrinksToTheLeftAndChangesItsColour) {
    // The width is 40 times the share of life: 70 of 100 gives 28 and 69 gives 27.6, where the
    // colour changes too. Life above the maximum fills the bar, while negative life or a maximum
    // of 0 empties it.
    const struct {
        int life, most;
        const char* image;
        float width;
    } rows[] = {{70, 100, "normal", 28},  {69, 100, "deathmatch", 27.6f}, {40, 100, "tusha", 16},
                {150, 100, "normal", 40}, {-5, 100, "tusha", 0},          {5, 0, "tusha", 0}};
    for (const auto& row : rows) {
        goblin.m_nCurLife = row.life, goblin.m_nCurLifeMax = row.most;
        EXPECT_TRUE(BarIs(goblin, row.image)) << row.life;
        const Rect fill = Draw(goblin).Part(LifeFill)->bounds();
        // The left end stays at -20, half the bar's width, so the bar loses length on its right.
        EXPECT_NEAR(fill.left(), -20, 0.01) << row.life;
        EXPECT_NEAR(fill.size.width, row.width, 0.01) << row.life;
    }
}

TEST_F(OverHeads, APlayersBarTellsItsStanding) {
    // The value of 10 turns the bar to "tusha" in state 2 but has no such effect in states 0 and
    // 1. An open duel wins over "pk" in state 1 and changes nothing in state 0.
    const struct {
        uint8_t state;
        int value;
        bool duel;
        const char* image;
    } rows[] = {{0, 10, true, "normal"}, {1, 0, false, "pk"},         {2, 9, false, "killer"},
                {2, 10, false, "tusha"}, {1, 10, true, "deathmatch"}, {3, 0, false, "normal"}};
    other.m_nCurLife = other.m_nCurLifeMax = 100;
    // The duel concerns a single opponent, found by server id, so the target has to be this
    // player.
    ClientPlayer().m_PK.m_dwEnmityTarget = other.m_dwServerId;
    for (const auto& row : rows) {
        other.m_nPKState = row.state, other.m_nPKValue = row.value;
        ClientPlayer().m_PK.m_EnmityState = row.duel ? EnmityState::Open : EnmityState::None;
        EXPECT_TRUE(BarIs(other, row.image)) << row.image;
    }
}

TEST_F(OverHeads, NamesTakeTheColourOfGoldTypeOrCamp) {
    // Type 0 gives the plain colour. It comes last and leaves the goblin at that type for the camp
    // checks below.
    for (const auto& [type, color] :
         {std::pair{1, Color{0, 255, 0}}, {4, {100, 100, 255}}, {5, {234, 189, 11}}, {16, {255, 62, 62}}, {0, {}}}) {
        goblin.m_Gold.SetGoldCurrentType(type);
        EXPECT_EQ(Draw(goblin).Part(Name)->color(), color) << type;
    }
    EXPECT_TRUE(Draw(goblin).Part(SeriesBadge)->isVisible());

    // As a companion the goblin is coloured by its camp, just like the other player, and its
    // series badge is hidden.
    goblin.m_cKind = NPCKIND::Companion;
    for (KNpc* npc : {&goblin, &other}) {
        npc->SetCurrentCamp(NpcCamp::Side1);
        EXPECT_EQ(Draw(*npc).Part(Name)->color(), (Color{255, 127, 0}));
        npc->SetCurrentCamp(NpcCamp::Novice);
        EXPECT_EQ(Draw(*npc).Part(Name)->color(), Color{});
    }
    EXPECT_FALSE(Draw(goblin).Part(SeriesBadge)->isVisible());
}

TEST_F(OverHeads, APersonHasANameAndABubbleButNoBar) {
    KNpc& elder = Npc[rig.Meet({.id = 20002, .row = 1, .kind = 3, .camp = 6, .name = "elder"})];
    elder.m_nStature = 81;
    elder.SetChatInfo(EncodedText("hello"));
    OverheadNode& node = Draw(elder);
    EXPECT_EQ(node.Part(Name)->position(), (Vec2{0, 90}));
    EXPECT_EQ(node.Part(Bubble)->position(), (Vec2{0, 100}));
    EXPECT_FALSE(node.Part(LifeFill)->isVisible());
    // The bubble goes at once, without another drawing, so the node reference from before can be
    // checked directly.
    view.overheads().removeShowMssg(elder.m_nPoolIndex);
    EXPECT_FALSE(node.Part(Bubble));
}

TEST_F(OverHeads, ATitleComesFromTheFirstSourceThatHasOne) {
    EXPECT_EQ(Text(other, Title), "none");
    // The sources are filled from the weakest to the strongest: rank, second title id, first title
    // id, then the title set for the server id. Each new one must hide those before it.
    other.m_nRankId = 1;
    EXPECT_EQ(Text(other, Title), "Pupil");
    other.m_nTitleId2 = 2;
    EXPECT_EQ(Text(other, Title), "Sage");
    other.m_nTitleId = 9;
    EXPECT_EQ(Text(other, Title), "Hero");
    ZqLinuxNpcIdentity::State().setTitle(other.m_dwServerId, 71);
    EXPECT_EQ(Text(other, Title), "Sage");
    nIsShowTitle = false;
    // Switching titles off removes the part, whereas hiding names leaves the name in place but
    // invisible.
    EXPECT_EQ(Text(other, Title), "none");
}

TEST_F(OverHeads, APlayersLinesBadgesAndSignStandOnEachOther) {
    // The tab in the guild's display name is shown as a space.
    other.m_nTongFigure = TongFigure::Member, other.m_szTongDisplay = "Red\tHand";
    other.m_nRankId = 1, other.m_nLevel = 5, other.m_nRankPosition = 3;
    other.m_nRebirthCount = 2;  // its totem has no sprite here, and takes no room
    other.m_nHonour = 2, other.m_nFortune = 15;
    other.m_bGameMaster = other.m_bElementIcon = other.m_bActionIcon = other.m_cStallOpen = true;
    other.m_nActionState = NpcActionState::Sit;
    other.SetChatInfo(EncodedText("cheap!"));
    OverheadNode& node = Draw(other);

    EXPECT_EQ(Text(other, GuildLine), "Red Hand");
    EXPECT_TRUE(Text(other, LevelLine).ends_with("/Lv:5/TS:2"));
    EXPECT_EQ(Text(other, RankLine), "Hạng:3");
    const auto boxOf = [&](OverheadTag tag) {
        Node* part = node.Part(tag);
        // A sprite's picture lies in a child of the KuiShowSprite, so the child's bounds are
        // taken; other parts give their own.
        return dynamic_cast<KuiShowSprite*>(part) ? part->children()[0]->bounds() : part->bounds();
    };
    // From the guild line on, the text lines are 17 apart. The sprites are 24 high with a gap of
    // 3, so from Honour at 169 the next stands at 169 + 24 + 3 = 196 and the one after at 223.
    const std::pair<OverheadTag, float> bottoms[] = {
        {Name, 82.5f}, {GuildLine, 100},  {Title, 117},      {LevelLine, 134},   {RankLine, 151},
        {Honour, 169}, {GameMaster, 196}, {SeriesIcon, 223}, {StallShadow, 257}, {Bubble, 336},
    };
    for (const auto& [tag, bottom] : bottoms) EXPECT_EQ(boxOf(tag).bottom(), bottom) << int(tag);
    EXPECT_EQ(boxOf(StallShadow).size.width, 48) << "the least, for an empty text";
    EXPECT_EQ(boxOf(StallLeft).right(), -23);
    EXPECT_EQ(node.Part(Name)->color(), (Color{255, 255, 0}));
    EXPECT_NEAR(boxOf(Fortune).right(), boxOf(LevelLine).left() - 8, 1);
    EXPECT_EQ(boxOf(Fortune).size.width, 10) << "the last of eleven";
    EXPECT_EQ(boxOf(ActionIcon).left(), boxOf(Name).right() + 5);
    // Drawing runs again and again for an unchanged character, so a repeat must not allocate.
    EXPECT_EQ(AllocationsIn([&] { Draw(other); }), 0u);

    // Assigning through the base classes resets just those groups of fields and leaves the
    // character's identity and place as they were. The next drawing must take away the parts that
    // no longer apply.
    static_cast<NpcStanding&>(other) = {};
    static_cast<NpcHeadTop&>(other) = {};
    other.m_cStallOpen = false, other.m_nLevel = 0;
    EXPECT_EQ(Draw(other).children().size(), 3u) << "name and bar";
    EXPECT_NE(node.Part(Name)->color(), (Color{255, 255, 0}));
}

TEST_F(OverHeads, OnlyTheOwnCharacterHasTheMarkerAndItsGuildAtOnce) {
    hud.fights = true;
    // The guild is set on the player and not on the character, yet the very first drawing of the
    // own character already shows it.
    KPlayerTong& guild = ClientPlayer().m_Tong;
    guild.m_bInTong = true, guild.m_dwNameId = 7, guild.m_szName = "Red", guild.m_szTitle = "Chief";
    EXPECT_FALSE(Draw(other).Part(FightMarker));
    const Node* const marker = Draw(own).Part(FightMarker);
    ASSERT_TRUE(marker);
    // The sprite is 10 wide, so centring it puts its left edge at -5.
    EXPECT_EQ(marker->children()[0]->children()[0]->position(), (Vec2{-5, 24})) << "by the sprite's centre";
    // One drawing of each character has happened so far, and the HUD was told of the own one
    // alone.
    EXPECT_EQ(hud.ownDrawn, 1);
    EXPECT_EQ(Text(own, GuildLine), "Red Chief");

    hud.fights = false;
    guild.Clear();
    own.m_nTongNameId = 0;
    EXPECT_FALSE(Draw(own).Part(FightMarker));
    EXPECT_EQ(Text(own, GuildLine), "none");
}

TEST_F(OverHeads, ANodeFollowsItsCharacterAndHidesWithIt) {
    const int index = other.m_nPoolIndex;
    // Without an earlier Draw there is no node to move, and the call says so by returning false.
    EXPECT_FALSE(view.overheads().UpdateNpcOtherPositionOnly(index));
    // The reference keeps the old node alive to the end, so its address can't be reused by the new
    // node it is compared with.
    const Ref<Node> node = &Draw(other);
    const Vec2 before = node->position();
    other.DoSpecial4(5340, 10700);
    // Moving the node counts as drawing it for that paint, so it stays visible; the empty paint
    // further down hides it.
    rig.Paint([&] { EXPECT_TRUE(view.overheads().UpdateNpcOtherPositionOnly(index)); });
    EXPECT_EQ(node->position() - before, (Vec2{40, 0}));
    EXPECT_TRUE(node->isVisible());
    rig.Paint([] {});
    EXPECT_FALSE(node->isVisible()) << "it was not drawn";

    other.State(NormalState::Hidden).time = 1;
    EXPECT_TRUE(Draw(other).isVisible()) << "no enemy";
    // Being hidden takes effect for an enemy, so the character is now given a hostile camp and put
    // in fight mode.
    other.m_cKind = NPCKIND::Companion;
    other.SetCurrentCamp(NpcCamp::Monster);
    other.SetFightMode(true);
    EXPECT_FALSE(Draw(other).isVisible());

    // A new server id means that the pool slot belongs to someone else: the old node leaves the
    // tree and a fresh one takes its place.
    other.m_dwServerId++;
    EXPECT_NE(&Draw(other), node.get());
    EXPECT_FALSE(node->parent());
}

TEST_F(OverHeads, NumbersComeAndGoBySlotAndAllLeavesWithTheCharacter) {
    const int index = goblin.m_nPoolIndex;
    Node& layer = view.container(WorldContainer::LifeBars);
    for (const KNpc* npc : {&goblin, &own}) {
        Draw(*npc);
        for (const int slot : {0, 2}) view.nodes().DrawDamage(npc->m_nPoolIndex, slot, 17, npc->GetMpsPos(), 50);
    }
    Node* numbers = layer.child("blood_" + std::to_string(index));
    // A number's tag is its slot plus one, so slot 2 is found as child 3.
    EXPECT_EQ(numbers->child(3)->shownText(), "17");
    EXPECT_EQ(numbers->child(3)->position(), Draw(goblin).position() + (Vec2{0, 50}));
    view.nodes().RemoveDamage(index, 2);
    EXPECT_EQ(numbers->children().size(), 1u);

    // Going out of view takes the goblin's overhead, but the own character keeps its one.
    for (const KNpc* npc : {&goblin, &own}) view.nodes().ClearOtherNode(npc->m_nPoolIndex, ObjNodeEnd::OutOfView);
    EXPECT_FALSE(view.overheads().Find(index));
    EXPECT_TRUE(view.overheads().Find(own.m_nPoolIndex));
    EXPECT_EQ(layer.children().size(), 1u);
}

TEST_F(OverHeads, LootIsCaptionedWithItsNameOrAmount) {
    const std::string name = Tcvn3("Kiếm");
    const auto caption = [&](ObjNameColor color = {}) {
        view.nodes().DrawPrimitives_obj(5, own.GetMpsPos(), name, color);
        return view.container(WorldContainer::Objects).child(5)->child(2);
    };
    EXPECT_EQ(caption()->shownText(), "Kiếm");
    // The caption was made by the call above; showing the same name again must cost no allocation.
    EXPECT_EQ(AllocationsIn([&] { caption(); }), 0u);
    EXPECT_EQ(caption({0, 0, 255})->color(), (Color{0, 0, 255}));

    Object_[5].m_Kind = ObjKind::Money;
    // From 10000 on the amount is split: 20345 is 2 times 10000 and 345 left over, and a remainder
    // of 0 is not written. An amount of 0 falls back to the name.
    for (const auto& [amount, text] : {std::pair{9999, "9999"}, {10000, "1 vạn"}, {20345, "2 vạn 345"}, {0, "Kiếm"}}) {
        Object_[5].m_Item.money = amount;
        EXPECT_EQ(caption()->shownText(), text);
        EXPECT_EQ(caption()->color(), (Color{255, 255, 0}));
    }
    view.nodes().ClearObjNode(5, ObjNodeEnd::OutOfView);
    EXPECT_TRUE(view.container(WorldContainer::Objects).children().empty());
}

TEST_F(OverHeads, CaptionsAndNumbersDoNotStayOnTheScreenWhenTheViewJumpsAway) {
    const auto paintBoth = [&] {
        view.nodes().DrawPrimitives_obj(5, own.GetMpsPos(), "sword", {});
        view.nodes().DrawDamage(goblin.m_nPoolIndex, 0, 17, goblin.GetMpsPos(), 50);
        Draw(goblin);
    };
    // The empty paint must hide the nodes without removing them, as children()[0] is read then
    // too. The third round shows that they come back.
    for (const bool inView : {true, false, true}) {
        rig.Paint([&] {
            if (inView) paintBoth();
        });
        for (const auto container : {WorldContainer::Objects, WorldContainer::LifeBars})
            EXPECT_EQ(view.container(container).children()[0]->isVisible(), inView) << int(container);
    }
}

}  // namespace
