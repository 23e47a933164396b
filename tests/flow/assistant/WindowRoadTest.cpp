/*
 * Fills in the assistant's window with taps and keys, at each display size, and checks that the
 * choices outlast a logout and that a confirmed reset brings back the defaults. The helpers go
 * through the window in turn and save pictures on the way. The fixture's settings are a reference
 * to those of the running assistant and change with every tap, so the test compares them with
 * copies taken at fixed moments.
 */
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "sample/Ids.h"
#include "tests/flow/Road.h"
#include "tests/ui/assistant/AssistantHand.h"
#include "ui/assistant/MedicineGoods.h"
#include "ui/assistant/SkillSlots.h"

using namespace engine;

namespace {

class AssistantWindowRoad : public Road, public testing::WithParamInterface<Size> {
protected:
    void SetUpFighting() {
        hand.Press("skill.attack");
        // The options exist only while the list opened by the press above is shown, so they are
        // looked for before one of them is chosen.
        for (const AutoSkillOption& option : ruAutoCollectSkillOptions(kAttackSlot))
            EXPECT_TRUE(stage.find("skill-option-" + std::to_string(option.id))) << "no room for " << option.id;
        SavePicture("auto-skills");
        hand.Press("skill-option-" + std::to_string(sample::SkillId::ManyAttack));
        hand.Switch("combat.enabled");
        hand.Press("combat.fight_radius");
        // End puts the caret behind the last digit, and four Backspaces then clear a number of up
        // to four digits, so that 800 replaces the old radius and is not added to it.
        stage.key(Key::End);
        for (int digit = 0; digit < 4; digit++) stage.key(Key::Backspace);
        stage.type("800");
        SavePicture("auto-combat");
        hand.ChooseSkill("support1", sample::SkillId::Shield);
        hand.ChooseSkill("aura1", sample::SkillId::Aura);
        SavePicture("auto-buffs");

        hand.Switch("recovery.life.enabled");
        hand.Type("recovery.life.amount", "0");
        SavePicture("auto-recovery");
    }

    void SetUpLoot() {
        hand.Type("loot.skip_name_input", "Mũ vải");
        hand.Press("loot.add_skip_name");
        hand.Press("Control.Loot.PickType");
        SavePicture("auto-picker");
        hand.TapRow(stage.find(AutoTag::Picker), "Trang bị");
        SavePicture("auto-loot");

        hand.Press("rules-enabled");
        const auto attributes = ZqAutoLootAttributes::Catalog().All();
        ASSERT_FALSE(attributes.empty());
        hand.AddRule(attributes.front().name, "greater", 5);
        hand.AddRule(attributes.back().name, "less", 30);
        // This last press on the add button comes without a chosen attribute and must store
        // nothing: the test later counts exactly the two rules added above.
        hand.Type("rule-search", "");
        hand.Press("rule-add");
        SavePicture("auto-rules");
    }

    void SetUpWays() {
        for (int point = 0; point < 2; point++) hand.Press("route.add_point");
        SavePicture("auto-movement");

        hand.Switch("logistics.buy_hp.enabled");
        // Takes the second medicine on offer; at() throws if there are fewer than two.
        hand.Choose("medicine.hp", ZqRuAutoCollectMedicineGoods(AutoItemKind::Life).at(1).Name);
        SavePicture("auto-town");
        hand.Press("medicine.hp");
        SavePicture("auto-medicines");

        hand.Press("party.type_name");
        stage.type("Lãng Khách");
        hand.Press("party.add_name");
        SavePicture("auto-party");
        hand.Choose("npc.select_name", "");
        SavePicture("auto-npc");
    }

    AssistantHand hand{stage};
    const AutoSettings& settings = KAutoPlayCore::getInstance().Settings();
};

}  // namespace

TEST_P(AssistantWindowRoad, WhatIsSetByTapsAndKeysIsThereAtTheNextLogin) {
    UseDisplay(GetParam());
    server.Calm();
    ASSERT_TRUE(EnterAsNew("VanPhong"));
    // Copied after the login and before the first tap, to be compared with the settings after the
    // reset.
    const AutoSettings defaults = settings;
    hand.Open();
    SetUpFighting();
    SetUpLoot();
    SetUpWays();
    hand.Press("ui.restore");
    SavePicture("auto-reset");
    // A cancelled reset must change nothing, which the values checked below confirm.
    hand.Press("reset-cancel");
    hand.Press("ui.save_close");

    const AutoSettings chosen = settings;
    EXPECT_EQ(chosen.Fight.RightHandSkill0, sample::SkillId::ManyAttack);
    EXPECT_EQ(chosen.Fight.FightRadius, 800);
    EXPECT_EQ(chosen.Recovery.LifeAmount, 0);
    EXPECT_EQ(chosen.RU.Loot.BlueLootRules.size(), 2u);
    EXPECT_EQ(chosen.RU.Support.PartyNames, std::vector<std::string>{"Lãng Khách"});
    EXPECT_NE(chosen.RU.Npc.NpcName, "");

    ASSERT_TRUE(LeaveWorld());
    // Leaving must drop the choices from memory. Otherwise the equality after the next login could
    // come from values left behind and would not prove that they were loaded.
    EXPECT_FALSE(settings == chosen);
    ASSERT_TRUE(EnterAgain());
    hand.Open();
    EXPECT_TRUE(settings == chosen);
    EXPECT_EQ(stage.textOf("combat.fight_radius"), "800");

    hand.Press("ui.restore");
    hand.Press("reset-confirm");
    EXPECT_TRUE(settings == defaults);
    hand.Press("close");
    EXPECT_FALSE(stage.find(AutoTag::Content));
    ExpectNoComplaints();
}
INSTANTIATE_TEST_SUITE_P(Displays, AssistantWindowRoad, testing::ValuesIn(kDisplays));
