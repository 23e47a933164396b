/*
 * Puts a character with known skills into a world and opens the assistant's window from a layout
 * that the test writes. AddFiles supplies the tables and pictures while GameRig is constructed;
 * the constructor then enters the world and names the profile whose file Stored reads. A test acts
 * through hand and looks at settings or at the stored file. The core and the parsed layout are
 * global, so the destructor leaves the world and clears the layout for the next test.
 */
#pragma once

#include "assistant/core/KAutoPlayCore.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"
#include "tests/game/GameRig.h"
#include "tests/ui/assistant/AssistantHand.h"
#include "tests/ui/assistant/TestLayout.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/KuiAutoPlayVN.h"

using Lines = std::vector<std::string>;

/// A character in the world who knows the attacks 20 to 37 and the usual skills, and the window in a layout of the test's own.
class AutoWindowTest : public testing::Test, public GameRig {
protected:
    // The attacks run from 20 to 20 + 18 - 1 = 37. Number 40 is learned too, but its table entry
    // asks for level 50.
    static constexpr int kFirstAttack = 20, kAttacks = 18, kAttackForLater = 40;

    AutoWindowTest() : GameRig(AddFiles) {
        std::vector<ServerSays::LearnedSkill> skills{
            {SkillTables::kVigour}, {SkillTables::kAura}, {SkillTables::kBlessing, 2}, {kAttackForLater}};
        for (int skill = kFirstAttack; skill < kFirstAttack + kAttacks; skill++) skills.push_back({skill});
        Play({}, skills);
        core.SetCharacterProfile("/auto.ini", "Ann");
    }
    ~AutoWindowTest() override {
        core.OnWorldLeave();
        g_ruAutoUiIni = {};
    }

    /// Null when the layout is refused.
    KuiAutoPlayVN* Open(const std::string& layout) {
        folder.AddPackaged("ui/ui3/auto.ini", layout);
        // The layout parsed for an earlier Open is dropped, so that the one just written is read.
        g_ruAutoUiIni = {};
        auto* const window =
            static_cast<KuiAutoPlayVN*>(g_GameWorld->windows().Open(WorldWindowTag::AutoPlay, KuiAutoPlayVN::create));
        Frames();
        return window;
    }
    KuiAutoPlayVN* Open(const TestLayout& layout) { return Open(layout.Text()); }

    std::string Stored() const { return std::string(engine::asText(engine::readFile(engine::storage() + "auto.ini"))); }
    bool IsStored(std::string_view line) const { return Stored().find(line) != std::string::npos; }
    Lines Rows(const engine::test::Target& list) const {
        // A target is a name or a number; both lead to the same list of captions.
        return AssistantHand::Rows(list.index() == 0 ? stage.find(std::get<std::string>(list))
                                                     : stage.find(std::get<int>(list)));
    }

    KAutoPlayCore& core = KAutoPlayCore::getInstance();
    // A reference into the core, so a test's settings = {} resets the core's own settings and not
    // a copy.
    AutoSettings& settings = core.Settings();
    AssistantHand hand{stage};

private:
    // Static because GameRig's constructor gets it, before the members of this class exist.
    static void AddFiles(GameFolder& folder) {
        SkillTables tables = SkillTables::Usual();
        for (int skill = kFirstAttack; skill < kFirstAttack + kAttacks; skill++)
            tables.Skill(skill, {{"SkillName", "Blow" + std::to_string(skill)}, {"Attrib", 2}});
        tables.Skill(kAttackForLater, {{"Attrib", 2}, {"ReqLevel", 50}})(folder);
        AddItemTables(folder);
        AddPicture(folder, "ui/panel.png", 8, 8);
        AddPicture(folder, "ui/editbg.png", 9, 9);
        AddPicture(folder, "ui/auto/style_a/checkbox_off.png", 30, 30);
        folder.AddLoose("ui/box.spr", TestSprite{30, 30, {}, 3}.Bytes());
        folder.AddPackaged("auto/autobasic.ini", "[AAAA]\nBuyItems=1\n");
        folder.AddLoose("settings/ai/skill.txt", "skill_1\n13\n");
        // The two attributes that rules can name, 85 and 89; a rule with another number has no
        // caption.
        folder.AddLoose("settings/autobluelootattributes.txt", "Id\tName\n85\tSinh lực\n89\tNội lực\n");
    }
};
