#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"
#include "engine/node/Layer.h"
#include "sample/Ids.h"
#include "scene/draw/DrawQueue.h"
#include "scene/npc/KNpcRes.h"
#include "tests/sample/SampleRig.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using namespace sample;

namespace {

/// The sample world's figures on a lawn, as the client composes them. The pictures are left in the build folder.
class SampleFigures : public testing::Test {
protected:
    struct Pose {
        int row = kMalePlayerRow;
        NpcFeature feature;
        NpcAction action = NpcAction::Stand;
        int dir = 0;  ///< of 8
        bool rides = false;
        uint8_t state = 0;
    };
    static constexpr int kColumns = 14;

    SampleFigures() {
        rig.ShowWorld().parent()->add(engine::ColorLayer::create({96, 128, 80}), WorldView::kZ - 2);
        SubWorld.LookAt({520, 2 * 293});
    }

    /// Half way through their actions. Each must show its shadow and so many parts at the least.
    void Show(const std::vector<Pose>& poses, size_t parts, const std::string& name) {
        rig.Paint([&] {
            for (int i = 0; i < std::ssize(poses); i++) {
                const size_t before = g_pWorldView->queue().Size();
                Draw(poses[i], {45 + i % kColumns * 73, 2 * (105 + i / kColumns * 115)});
                EXPECT_GT(g_pWorldView->queue().Size() - before, parts) << name << " " << i;
            }
        });
        std::filesystem::create_directories(BuildFolder() + "/pictures");
        rig.stage.savePicture(BuildFolder() + "/pictures/" + name + ".png");
        EXPECT_EQ(rig.stage.alerts(), std::vector<std::string>{});
    }

    SceneRig rig{SampleRig::OpenTheWorld};

private:
    static void Draw(const Pose& pose, MapPoint at) {
        KNpc& npc = Npc[1];
        npc.m_nPoolIndex = 1;
        npc.Load(pose.row, 1);
        npc.InitRes();
        npc.m_cKind = NPCKIND::Fighter;  // a player's body would be shown where the record stands
        KNpcRes& picture = NpcRes(1);
        picture.SetAction(pose.action);
        picture.SetRideHorse(pose.rides);
        picture.ChangeFeature(npc.m_szResKind, pose.feature);
        picture.SetState({&pose.state, 1});
        picture.SetPos(1, at, 0, false);
        picture.Draw(npc, pose.dir * 8, 10, 5);
        npc.Remove();
    }
};

}  // namespace

TEST_F(SampleFigures, HeroesShowEveryLookDirectionAndAction) {
    for (const int row : {kMalePlayerRow, kFemalePlayerRow}) {
        std::vector<Pose> poses;
        for (int weapon = LookId::NoWeapon; weapon <= LookId::Bow; weapon++)
            for (int column = 0; column < kColumns; column++) {
                Pose pose{row, {.helm = weapon % 4, .armor = weapon % 4, .weapon = weapon}};
                if (column < 8) pose.dir = column, pose.action = weapon % 2 ? NpcAction::FightStand : NpcAction::Run;
                constexpr NpcAction kOthers[] = {NpcAction::Attack1, NpcAction::Magic, NpcAction::Sit,
                                                 NpcAction::Death};
                if (column >= 8 && column < 12) pose.dir = 7, pose.action = kOthers[column - 8];
                if (column == 12) pose.rides = true, pose.action = NpcAction::Run;
                if (column == 13) pose.state = weapon % 2 ? StateGraphicId::Aura : StateGraphicId::Shield;
                poses.push_back(pose);
            }
        Show(poses, 2, row == kMalePlayerRow ? "figures-man" : "figures-woman");
    }
}

TEST_F(SampleFigures, CreaturesShowTheirActions) {
    std::vector<Pose> poses;
    for (const NpcAction action :
         {NpcAction::Stand, NpcAction::Walk, NpcAction::Attack1, NpcAction::Hurt, NpcAction::Death})
        for (int column = 0; column < kColumns; column++)
            poses.push_back({.row = column % (TemplateId::UniformWoman + 1),
                             .action = action,
                             .dir = static_cast<int>(action) % 8});
    Show(poses, 1, "figures-creatures");
}
