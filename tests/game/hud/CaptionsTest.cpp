#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KObjSet.h"
#include "game/hud/Captions.h"
#include "game/windows/WorldWindowTag.h"
#include "tests/core/world/WorldFiles.h"
#include "tests/game/GameRig.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct CaptionScene : testing::Test {
    int Drop(int id, MapPoint away, const std::string& name) {
        return ObjSet.ClientAdd(
            {.serverId = id, .dataId = kSword, .point = {kHome.x + away.x, kHome.y + away.y}, .info = {.name = name}});
    }
    std::string Caption(std::string_view name) const {
        return rig.stage.find(name)->isShown() ? rig.stage.textOf(name) : "hidden";
    }
    const Node* FrameFor(int target) {
        OwnNpc()->m_nAttackTarget = target;
        captions.updateTargetInfo();
        return rig.stage.find(static_cast<int>(WorldWindowTag::NpcTargetInfo));
    }

    GameRig rig{[](GameFolder& folder) {
        AddObjectTable(folder);
        AddPicture(folder, "ui/buttons/btn_pick_item.png", 72, 72);
    }};
    Captions& captions = rig.Play().captions();
};

}  // namespace

TEST(ZqPickupCaption, IsShortAndNeverEmpty) {
    const struct {
        std::string name;
        int count;
        std::string_view caption;
    } rows[] = {
        {"sixteen letters!", 0, "sixteen letters!"},
        {"twelve bytes and5", 0, "twelve bytes..."},
        {"Kiếm", 0, "Kiếm"},
        {Tcvn3("<color=red>Kiếm gỗ"), 0, "Kiếm gỗ"},
        {"", 250, "250 lượng"},
        {"", 0, "Vật phẩm"},
    };
    for (const auto& row : rows) EXPECT_EQ(ZqPickupCaption::Text(row.name, row.count), Tcvn3(row.caption));
}

TEST_F(CaptionScene, NamesWhomOneCanTalkTo) {
    rig.Meet({.id = 20001, .x = kHome.x + 32, .y = kHome.y});
    rig.Meet(ServerSays::OtherPlayer(10002, "Bob"));
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, true), 0);

    const int elder =
        rig.Meet({.id = 20002, .x = kHome.x + 64, .y = kHome.y, .row = 1, .kind = 3, .camp = 6, .name = "Elder"});
    EXPECT_EQ(captions.updateNearbyTalkNpc(150ms, false), 0);
    EXPECT_EQ(captions.updateNearbyTalkNpc(60ms, false), elder);
    EXPECT_EQ(Caption("talk_caption"), "Elder");

    rig.Meet({.id = 20003, .x = kHome.x + 32, .y = kHome.y, .row = 1, .kind = 4, .camp = 6, .name = "Crow"});
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, true), elder) << "and no bird before him";
    Npc[elder].m_bClientOnly = true;
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, true), elder);
    OwnNpc()->m_nActionState = NpcActionState::Death;
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, true), 0) << "the dead are no enemies, but they do not talk either";
    OwnNpc()->m_nActionState = NpcActionState::Stand;
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, true), elder);

    Npc[elder].State(NormalState::Hidden).time = 5;
    EXPECT_EQ(captions.updateNearbyTalkNpc({}, false), 0) << "without waiting";
    EXPECT_EQ(Caption("talk_caption"), "hidden");
}

TEST_F(CaptionScene, OffersTheNearestLootOnTheScreenAndStaysWithIt) {
    Drop(1001, {600, 0}, "out of sight");
    rig.Frames();
    EXPECT_FALSE(rig.stage.find("pick")->isVisible());

    const int first = Drop(1002, {100, 0}, "a rather wide name");
    Drop(1003, {-100, 0}, "as near");
    rig.Frames();
    Drop(1004, {32, 0}, "nearer");
    rig.Frames();
    EXPECT_EQ(captions.PickCandidate(), (Captions::Loot{first, 1002}));
    EXPECT_EQ(Caption("pick_caption"), "a rather wide...");
    EXPECT_NEAR(rig.stage.find("pick_caption")->bounds().size.width, 72, 0.01);

    Object_[first].Remove(false);
    rig.Frames();
    EXPECT_EQ(Caption("pick_caption"), "nearer");
    EXPECT_TRUE(rig.stage.find("pick")->isVisible());

    m_bIsPlayerInGame = false;
    captions.updatePickItemName();
    EXPECT_EQ(Caption("pick_caption"), "hidden");
    EXPECT_EQ(captions.PickCandidate(), Captions::Loot{});
}

TEST_F(CaptionScene, TheLootsNameStepsAsideForASkillButton) {
    Drop(1001, {100, 0}, "a rather wide name");
    rig.Frames();
    const Node *const caption = rig.stage.find("pick_caption"), *const skill = rig.stage.find("ring_2");
    rig.stage.find("ring_2")->setPosition(skill->parent()->toLocal(caption->position()));
    rig.Frames();
    EXPECT_NEAR(caption->worldBounds().right(), skill->worldBounds().left() - 2, 0.01);
}

TEST_F(CaptionScene, OnlyLivingMonstersAndEnemiesGetATargetFrame) {
    const int goblin = rig.Meet(), other = rig.Meet({.id = 20002}),
              elder = rig.Meet({.id = 20003, .row = 1, .kind = 3});
    const int player = rig.Meet(ServerSays::OtherPlayer(10002, "Bob"));
    const Node* const frame = FrameFor(goblin);
    ASSERT_TRUE(frame);
    EXPECT_EQ(FrameFor(goblin), frame);
    EXPECT_NE(FrameFor(other), frame);
    EXPECT_TRUE(captions.isTargetInfoOpen());
    Npc[other].m_nCurLife = 0;
    for (const int target : {other, elder, player, 0, 499}) EXPECT_FALSE(FrameFor(target)) << target;

    ClientPlayer().m_PK.SetEnmityPKState(EnmityState::Open, 10002, "Bob");
    Npc[player].m_cFightMode = true;
    Npc[player].m_cCurrentCamp = OwnNpc()->m_cCurrentCamp = NpcCamp::Free;
    EXPECT_TRUE(FrameFor(player));
    Npc[player].m_cStallOpen = true;
    EXPECT_FALSE(FrameFor(player));
}
