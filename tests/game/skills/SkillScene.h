/*
 * Gives the skill tests a running game whose character has learned a known set of skills, and
 * reads back the casts that were sent. The rig is built with AddFiles, so the skill tables and
 * pictures exist before the constructor starts play. Tests then act through skills(), range() and
 * the rig's stage, and compare Casts() with what they expect.
 */
#pragma once

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillInputMode.h"
#include "game/skills/SkillRange.h"
#include "net/PacketReader.h"
#include "tests/core/SkillTables.h"
#include "tests/game/GameRig.h"

#include <gtest/gtest.h>

using engine::Vec2;

/// The game scene with a character that has learned a few skills.
struct SkillScene : testing::Test {
    // kUnlearned is in the skill tables but not in the list given to Play(), so the game knows the
    // skill and the character does not.
    static constexpr int kBlow = 53, kFireball = SkillTables::kFireball, kVigour = SkillTables::kVigour;
    static constexpr int kAura = SkillTables::kAura, kBlessing = SkillTables::kBlessing, kUnlearned = 14;
    static constexpr int kTrap = 15;  ///< laid on the ground
    static constexpr std::string_view kIcon = "\\spr\\icon.spr";
    static constexpr MapPoint kHome{ServerSays::Own().x, ServerSays::Own().y};

    static void AddFiles(GameFolder& folder) {
        SkillTables::Usual()
            .Skill(kBlow, {{"SkillIcon", std::string(kIcon)}, {"TargetOnly", 1}})
            .Skill(kBlessing, {{"AttackRadius", 60}})
            .Skill(kUnlearned)
            .Skill(kTrap, {{"MisslesForm", 1}, {"BaseSkill", 1}, {"ChildSkillId", 1}, {"ChildSkillNum", 1}})(folder);
        // Tests rely on these pictures: the plate's colour comes from the pure red icon, and the
        // marker's turning from the three frames.
        folder.AddLoose("spr/icon.spr", TestSprite{32, 32, {255, 0, 0}}.Bytes());
        folder.AddLoose("spr/ui3/world/targetfoot.spr", TestSprite{.frames = 3}.Bytes());
        AddPicture(folder, "ui/state/life_normal.png", 40, 4);
        AddPicture(folder, "ui/at/mr-1.png", 70, 70);
        AddPicture(folder, "ui/buttons/skill_backplate.png", 8, 8);
    }

    SkillScene() {
        // The modes are cached globally and would carry over from the test before. They are reread
        // once the rig has set up its files and before play begins.
        _refreshSkillModeCache();
        rig.Play({}, {{kBlow}, {kFireball}, {kVigour}, {kAura}, {kBlessing}, {kTrap}});
    }

    // Looked up on each call, because a new login may bring another world; do not keep the
    // reference across one.
    static SkillButtons& skills() { return g_GameWorld->skills(); }
    static SkillRange& range() { return g_GameWorld->skillRange(); }
    static void PutOnRing(int skill) { skills().setaauxiliaryskillInfo(skill, 7, kIcon, false); }
    Vec2 MiddleOf(std::string_view name) const { return rig.stage.find(name)->worldBounds().center(); }

    /// As the server hears of them. At a character x is -1 and y its id.
    struct Cast {
        int skill, x, y;
    };
    std::vector<Cast> Casts() const {
        std::vector<Cast> casts;
        for (const CoreRig::Bytes& message : rig.Wire(77)) {
            PacketReader in(message);
            in.u8();
            // The message holds y, then the skill, then x. The reads advance the reader, so their
            // order must stay as it is.
            const int y = in.i32(), skill = in.i32();
            casts.push_back({skill, in.i32(), y});
        }
        return casts;
    }

    GameRig rig{AddFiles};
};
