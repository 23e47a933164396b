#pragma once

#include "engine/test/Stage.h"
#include "engine/widget/ListView.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/Toggles.h"

#include <gtest/gtest.h>
#include <string>

/// Uses the assistant's window as a player does, by taps, wheel and keys. It looks for a control on all pages. In the sample world
/// a control is named like its setting or action (sample/world/windows/AutoPlayLayout.cpp):
///
///     AssistantHand hand(stage);
///     hand.Open();
///     hand.Switch("combat.enabled");
///     hand.ChooseSkill("attack", sample::SkillId::Fireball);
///     hand.Type("recovery.life.amount", "0");
///     hand.Type("loot.skip_name_input", "Mũ vải");
///     hand.Press("loot.add_skip_name");
///     hand.Choose("medicine.hp", "Thuốc trị thương");
///     hand.Press("route.add_point");
///     hand.Press("ui.start_stop");
///     hand.Press("ui.save_close");
class AssistantHand {
public:
    explicit AssistantHand(engine::test::Stage& stage) : m_stage(stage) {}

    /// By a long press on the HUD's button.
    void Open() {
        m_stage.down(m_stage.find("assistant")->worldBounds().center());
        m_stage.step(std::chrono::milliseconds(100), 8);
        m_stage.up();
        Settle();
        ASSERT_TRUE(m_stage.find(AutoTag::Content)) << "the window did not open";
    }

    void Press(const std::string& control) { Tap(Reach(control)); }

    void Switch(const std::string& key, bool on = true) {
        const int id = ZqRuAutoToggleIdForKey(key);
        if (ruAutoToggleState(id) != on) Press(key);
        EXPECT_TRUE(id && ruAutoToggleState(id) == on) << key;
    }

    /// In place of what stands there. Like all typing it reaches the settings with the next switch, tab or save.
    void Type(const std::string& box, std::string_view text) {
        Press(box);
        m_stage.setEdit(box, text);
        m_stage.key(engine::Key::Return);
        Settle();
    }

    void ChooseSkill(const std::string& slot, int skill) {
        Press("skill." + slot);
        Tap(m_stage.find("skill-option-" + std::to_string(skill)));
    }

    /// Opens a picker or a list of medicines, and taps the first row that begins with the text.
    void Choose(const std::string& control, std::string_view text) {
        Press(control);
        if (engine::Node* const content = m_stage.find(AutoTag::Content)) TapRow(content->children().back(), text);
    }

    /// The comparison is "less", "equal" or "greater". The rules count once "rules-enabled" is pressed.
    void AddRule(std::string_view attribute, const std::string& comparison, int value) {
        Type("rule-search", attribute);
        TapRow(m_stage.find("rule-suggestions"), attribute);
        Press("rule-" + comparison);
        Type("rule-value", std::to_string(value));
        Press("rule-add");
    }

    void TapRow(engine::Node* list, std::string_view text) {
        const std::vector<std::string> texts = Rows(list);
        for (size_t row = 0; row < texts.size(); row++)
            if (texts[row].starts_with(text))
                return Tap(static_cast<engine::ListView*>(list)->row(static_cast<int>(row)));
        ADD_FAILURE() << "no row \"" << text << "\" in " << testing::PrintToString(texts);
    }

    static std::vector<std::string> Rows(const engine::Node* node) {
        std::vector<std::string> texts;
        if (const auto* const list = dynamic_cast<const engine::ListView*>(node))
            for (int row = 0; row < list->count(); row++)
                texts.push_back(list->row(row)->child(AutoTag::RowCaption)->shownText());
        return texts;
    }

    /// Goes to the page and the view that has the control, and scrolls to it. Null when none has.
    engine::Node* Reach(const std::string& control) {
        constexpr int kOtherView = 24999;
        for (int tab = AutoTag::FirstTab; !m_stage.find(control) && m_stage.find(tab); tab++) {
            Tap(m_stage.find(tab));
            if (!m_stage.find(control) && m_stage.find(kOtherView)) Tap(m_stage.find(kOtherView));
        }
        engine::Node* const node = m_stage.find(control);
        EXPECT_TRUE(node) << "no control \"" << control << '"';
        if (node) ScrollTo(*node);
        return node;
    }

private:
    void Settle() { m_stage.step(std::chrono::milliseconds(16), 2); }

    void Tap(engine::Node* node) {
        ASSERT_TRUE(node);
        ScrollTo(*node);
        m_stage.tap(node);
        Settle();
    }

    void ScrollTo(const engine::Node& node) {
        const engine::Node* view = node.parent();
        while (view && !view->clipsChildren()) view = view->parent();
        for (int notch = 0; view && notch < 100 && !view->hit(node.worldBounds().center()); notch++) {
            const engine::Rect seen = view->worldBounds();
            m_stage.wheel({seen.left() + 1, seen.center().y}, node.worldBounds().center().y < seen.center().y ? 1 : -1);
            m_stage.step();
        }
    }

    engine::test::Stage& m_stage;
};
