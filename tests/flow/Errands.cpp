/*
 * Turns a skill number, an item kind or a box of the sheet into a node name, and sends it through
 * one fixed round of taps.
 */
#include "tests/flow/Errands.h"

#include "core/item/KItem.h"
#include "tests/sample/BothSides.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using engine::test::Stage;
using engine::test::Target;

static void Tap(Stage& stage, const Target& target) {
    stage.tap(target);
    stage.step(16ms, 2);
}

static void Press(Stage& stage, const std::string& window, const std::string& entry, const std::string& button) {
    constexpr engine::Vec2 kBesideAll{2, 300};
    Tap(stage, window);
    const engine::Node* const picture = stage.find(entry);  // the window takes its touches
    // A missing entry ends the round here, with the window still open.
    ASSERT_TRUE(picture) << entry;
    Tap(stage, picture->worldBounds().center());
    Tap(stage, button);
    // The description is tapped away before "close" is tapped.
    if (stage.find("skill-description")) Tap(stage, kBesideAll);
    Tap(stage, "close");
}

void PressForSkill(Stage& stage, int skill, const std::string& button) {
    // Positions count from 0 and node names from 1: position 4 is "skill_5".
    Press(stage, "skills", "skill_" + std::to_string(OwnNpc()->m_SkillList.GetSkillPosition(skill) + 1), button);
}

void PressInBag(Stage& stage, sample::ItemKind kind, const std::string& button) {
    Press(stage, "items", "item_" + std::to_string(Item[InBag(kind).item].m_ID), button);
}

void PressOnSheet(Stage& stage, const std::string& box, const std::string& button) {
    Press(stage, "role", box, button);
}
