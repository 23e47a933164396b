#include "core/DisplayOptions.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/player/KPlayer.h"
#include "core/ports/DrawPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/CoreDraw.h"
#include "core/world/KObjSet.h"
#include "tests/core/Allocations.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

namespace {

// One string for both ports, because the order of calls across them is part of what is checked.
std::string l_drawn;

// The space after each word explains the one at the end of the expected texts.
void Note(std::string_view what) { (l_drawn += what) += ' '; }

struct Screen : DrawPort {
    // level is what the port answers as the level of detail. distance keeps what it was asked
    // with, and -1 means it wasn't asked.
    int level = 0, distance = -1;
    bool due = false, cheapWayWorks = true, overTextureCap = false;

    void DrawObject(int, const KSprControl& image, MapPoint) override { Note(image.FileName()); }
    void DrawPrimitives_obj(int, MapPoint, std::string_view name, const ObjNameColor&) override { Note(name); }
    void ClearObjNode(int, ObjNodeEnd) override { Note("cleared"); }
    void ClearOtherNode(int) override { Note("cleared"); }
    void ShowAttackMarker(int) override { Note("marker"); }
    void HideAttackMarker() override { Note("unmarked"); }
    // The comma stores the distance first and then returns the level.
    int ResolveMobilePlayerRenderLod(int, int away, bool) override { return distance = away, level; }
    bool ShouldSkipMobilePlayerBodyForTextureCap(int, bool important) override { return overTextureCap && !important; }
    bool ShouldUpdateMobilePlayerOverlay(int, int) override { return due; }
    bool ShouldUpdateMobilePlayerBody(int, int) override { return due; }
    // The attempt is noted before it succeeds or fails, so a failed cheap way is visible in the
    // text in front of its fallback.
    bool UpdateNpcOtherPositionOnly(int) override { return Note("moved"), cheapWayWorks; }
    bool SubmitCachedMobilePlayerBody(int) override { return Note("cached"), cheapWayWorks; }
    void DrawMissle(int, const WorldImage&) override { Note("missle"); }
};

struct Figures : NpcPicturePort {
    void Draw(int, NpcAction, int, int, int) override { Note("body"); }
    void DrawPrimitives_NpcOther(int, NPCKIND) override { Note("name"); }
    void DrawBlur(int, int layer) override { Note("blur" + std::to_string(layer)); }
};

struct Drawing : testing::Test {
    Drawing() {
        rig.Plug<RecordingGameWorld>(g_pGameWorld);
        rig.Plug<Figures>(g_pNpcPicture);
        SubWorld.LookAt(kHome);
    }
    // The switch is global and the missile test turns it on; left on, it would hide missiles in
    // later tests.
    ~Drawing() override { nIsHideMis = false; }

    /// In the scene's two passes.
    static const std::string& Drawn(SceneObjectKind kind, int index) {
        l_drawn.clear();
        CoreDrawGameObj(kind, index, kDrawBody);
        CoreDrawGameObj(kind, index, kDrawBody | kDrawInfo);
        return l_drawn;
    }

    /// Moves the view until the point lies so many pixels beyond its left edge.
    static void LeaveBehind(MapPoint point, int pixels) {
        // Half the visible width puts the point on the left edge, and the pixels push it further
        // out.
        SubWorld.LookAt({point.x + static_cast<int>(engine::screen().visible.size.width / 2) + pixels, point.y});
    }

    // The template has a picture for the flying state alone, so the missile is put into that state
    // to have something to draw.
    int AddArrow() {
        arrow.rules.LifeTime = 10;
        arrow.states[0][static_cast<int>(eMissleStatus::Fly)] = MissleStateRecord::From("arrow.spr", "1,1,1", "");
        const int index = MissleSet.Add(kHome);
        Missle[index].TakeTemplate(arrow);
        Missle[index].m_eStatus = eMissleStatus::Fly;
        return index;
    }

    MissleTemplate arrow;
    CoreRig rig{AddObjectTable};
    const int own = rig.EnterWorld();
    Screen& screen = rig.Plug<Screen>(g_pDraw);
};

}  // namespace

TEST_F(Drawing, GroundObjects) {
    // A name or second image in the object's own info wins over the table: "Edge" replaces "sword"
    // and flash.spr replaces sword.spr.
    const struct {
        NewObject object;
        const char* drawn;
    } rows[] = {
        {{.dataId = kTree}, "tree.spr "},
        {{.dataId = kSword}, "sword.spr sword "},
        {{.dataId = kSword, .info = {.secondImage = true, .name = "Edge"}}, "flash.spr Edge "},
        {{.dataId = kHerb, .state = 1}, ""},
        {{.dataId = kSecret}, ""},
    };
    for (auto r : rows) {
        r.object.point = kHome;
        EXPECT_EQ(Drawn(SceneObjectKind::Object, ObjSet.ClientAdd(r.object)), r.drawn);
    }
    // Indexes that are out of range or unused bring no call whatsoever, not even a clearing one.
    for (const auto kind : {SceneObjectKind::Object, SceneObjectKind::Npc, SceneObjectKind::Missle})
        for (const int nothing : {-1, 0, 200, kMaxMissle}) EXPECT_EQ(Drawn(kind, nothing), "");
}

TEST_F(Drawing, ZoomingOutWidensTheWindow) {
    const int tree = ObjSet.ClientAdd({.dataId = kTree, .point = kHome});
    const int half = static_cast<int>(engine::screen().visible.size.width / 2);
    // lastSeen is the furthest distance beyond the left edge that is still drawn. At zoom 0.25 it
    // is half a screen, so the window reaches a full screen width from the centre, twice as far as
    // at 1. Zooming in to 2 doesn't narrow it.
    for (const auto& [zoom, lastSeen] : {std::pair{1.0f, 0}, {2.0f, 0}, {0.25f, half}}) {
        SubWorld.SetZoom(zoom);
        LeaveBehind(kHome, lastSeen);
        EXPECT_EQ(Drawn(SceneObjectKind::Object, tree), "tree.spr ") << zoom;
        LeaveBehind(kHome, lastSeen + 1);
        EXPECT_EQ(Drawn(SceneObjectKind::Object, tree), "cleared cleared ") << zoom;
    }
}

TEST_F(Drawing, FarPlayersAreDrawnCheaply) {
    // Bo stands 30 to the side and 70 up. The port is told 70, the larger of the two and not their
    // sum.
    const int bo = rig.Meet(ServerSays::OtherPlayer(1, "Bo", kHome.x + 30, kHome.y - 70));
    const auto drawn = [&] { return Drawn(SceneObjectKind::Npc, bo); };
    EXPECT_EQ(drawn(), "body name ");
    EXPECT_EQ(screen.distance, 70);

    screen.level = 2;
    EXPECT_EQ(drawn(), "cached moved ");
    // The creature is drawn in full at the same level: the cheap way is for players.
    EXPECT_EQ(Drawn(SceneObjectKind::Npc, rig.Meet()), "body name ");
    screen.cheapWayWorks = false;
    // Each half falls back on its own, the cached body to a drawn one and the moved name to a new
    // one.
    EXPECT_EQ(drawn(), "cached body moved name ");
    screen.due = true;
    EXPECT_EQ(drawn(), "body name ");
    // The cap takes away the body and leaves the name.
    screen.overTextureCap = true;
    EXPECT_EQ(drawn(), "name ");

    screen.due = false;
    // Casting makes the player important: the body returns despite the cap, and the cheap way
    // isn't tried although nothing is due.
    Npc[bo].m_nAction = NpcAction::Magic;
    EXPECT_EQ(drawn(), "body name ");
}

TEST_F(Drawing, TheLockedTargetIsMarkedWhileItCanBeSeen) {
    const int goblin = Npc[own].m_nAttackTarget = rig.Meet();
    EXPECT_EQ(Drawn(SceneObjectKind::Npc, goblin), "body name marker ");
    // Both are hidden now. The goblin loses body and marker but keeps its name, while the player
    // still sees himself.
    Npc[goblin].State(NormalState::Hidden).time = Npc[own].State(NormalState::Hidden).time = 1;
    EXPECT_EQ(Drawn(SceneObjectKind::Npc, goblin), "name ");
    EXPECT_EQ(Drawn(SceneObjectKind::Npc, own), "body name ");
    LeaveBehind(Npc[goblin].GetMpsPos(), 1);
    EXPECT_EQ(Drawn(SceneObjectKind::Npc, goblin), "unmarked cleared unmarked cleared ");

    // Emptied by hand, since the blur is drawn without Drawn. Layer 6 reaches the port and 7 does
    // not.
    l_drawn.clear();
    for (const int layer : {6, 7}) CoreDrawBlurLayer(own, layer);
    EXPECT_EQ(l_drawn, "blur6 ");
}

TEST_F(Drawing, Missles) {
    const int index = AddArrow();
    const auto isDrawn = [&] { return !Drawn(SceneObjectKind::Missle, index).empty(); };

    // Missiles get a margin of 128 pixels beyond the edge, where ground objects get none.
    LeaveBehind(kHome, 129);
    EXPECT_FALSE(isDrawn());
    LeaveBehind(kHome, 128);
    EXPECT_TRUE(isDrawn());
    nIsHideMis = true;
    EXPECT_FALSE(isDrawn());
    // The switch hides the missiles of others; the player's own stay until the flag on his
    // character hides them too.
    Missle[index].m_nLauncher = own;
    EXPECT_TRUE(isDrawn());
    Npc[own].m_bHideMissiles = true;
    EXPECT_FALSE(isDrawn());
}

TEST_F(Drawing, AllocatesNothingInViewOrOutOfIt) {
    const std::string longName(30, 'n');  // a copy of a short one would not show
    const std::pair<SceneObjectKind, int> things[] = {
        {SceneObjectKind::Npc, own},
        {SceneObjectKind::Npc, rig.Meet(ServerSays::OtherPlayer(1, longName))},
        {SceneObjectKind::Npc, Npc[own].m_nAttackTarget = rig.Meet({.name = longName})},
        {SceneObjectKind::Object, ObjSet.ClientAdd({.dataId = kSword, .point = kHome, .info = {.name = longName}})},
        {SceneObjectKind::Missle, AddArrow()},
    };
    const auto drawAll = [&] {
        for (const auto& [kind, index] : things) Drawn(kind, index);
    };
    // Room for the log in advance, or its own growth would be counted. The longest entry is the
    // sword's, about 41 characters.
    l_drawn.reserve(100);
    // Level 0 takes the full way and level 2 the cheap one for the other player.
    for (const int level : {0, 2}) {
        screen.level = level;
        EXPECT_EQ(AllocationsIn(drawAll), 0u) << level;
    }
    // 500 is past the missiles' margin of 128 as well, so this measures the clearing.
    LeaveBehind(kHome, 500);
    EXPECT_EQ(AllocationsIn(drawAll), 0u);
}
