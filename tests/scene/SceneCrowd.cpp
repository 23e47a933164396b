#include "tests/scene/SceneCrowd.h"

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/world/KObjSet.h"
#include "tests/core/SkillTables.h"
#include "tests/scene/GlyphPictures.h"
#include "tests/scene/Pictures.h"

namespace {

constexpr int kSkill = 20;

MapPoint Spot(int i) { return {4900 + i * 97 % 880, 10250 + i * 331 % 1000}; }

void AddFiles(GameFolder& folder) {
    SkillTables()
        .Missle(1, {{"MoveKind", 0},
                    {"LifeTime", 2'000'000'000},
                    {"MissleHeight", 100},
                    {"LoopPlay", 1},
                    {"AnimFile2", "\\spr\\dart.spr"},
                    {"AnimFileInfo2", "32,8,1"}})
        .Skill(kSkill, {{"MisslesForm", 6}, {"BaseSkill", 1}, {"ChildSkillId", 1}, {"ChildSkillNum", 1}})(folder);
    folder.AddLoose("spr/dart.spr", TestSprite{12, 12, {255, 128, 0}, 32, 8}.Bytes());
    folder.AddLoose("spr/loot.spr", TestSprite{16, 8, {0, 255, 255}}.Bytes());
    folder.AddLoose("settings/obj/objdata.txt",
                    "Name\tId\tKind\tScript\tImage\tSound\tLife\nsword\t1\tItem\t\t\\spr\\loot.spr\t\t1000000\n");

    const GlyphPictures glyphs(engine::storage() + "../packaged/");
    for (const std::string bar : {"normal", "bg", "bg_null"})
        AddPicture(folder, "ui/state/life_" + bar + ".png", 40, 4);
    AddPicture(folder, "ui/selnpc/he_0.png", 16, 16);
}

}  // namespace

SceneCrowd::SceneCrowd(const Numbers& numbers) : rig(AddFiles) {
    rig.ShowWorld();
    const int own = rig.EnterWorld();
    rig.recording = false;
    for (int i = 1; i < numbers.players + numbers.monsters; i++) {
        const auto id = static_cast<uint32_t>(20000 + i);
        const MapPoint at = Spot(i);
        m_walkers.push_back(rig.Meet(i < numbers.players
                                         ? ServerSays::OtherPlayer(id, "Player" + std::to_string(i), at.x, at.y)
                                         : ServerSays::Npc{id, at.x, at.y}));
    }
    for (int i = 0; i < numbers.objects; i++)
        ObjSet.ClientAdd({.serverId = 30000 + i, .dataId = 1, .point = Spot(1000 + i)});
    KSkill& skill = *g_SkillManager.GetTableSkill(kSkill, 1);
    for (int i = 0; i < numbers.missles; i++) {
        skill.Cast(own, Spot(2000 + i).x, Spot(2000 + i).y);
        if (i % (numbers.missles / 8 + 1) == 0) Tick();  // so that they are at different frames
    }
    Tick();
}

void SceneCrowd::Tick() {
    OwnNpc()->MarkSynced();
    for (int i = 0; i < std::ssize(m_walkers); i++) {
        KNpc& npc = Npc[m_walkers[i]];
        npc.MarkSynced();
        const int step = (m_frame + i) % kRound;
        if (step % (kRound / 2) == 0) npc.SendSerCommand(NPCCMD::Walk, Spot(i + 1).x + (step ? 60 : 0), Spot(i + 1).y);
    }
    m_frame++;
    rig.Tick();
}

void SceneCrowd::Draw(engine::Size pixels) {
    engine::Node* const roots[] = {engine::app().scene()};
    engine::renderer().drawFrame(roots, {{}, pixels}, engine::screen().size);
}
