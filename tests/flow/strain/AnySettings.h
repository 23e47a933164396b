#pragma once

#include "tests/flow/strain/Chance.h"
#include "tests/ui/assistant/AssistantHand.h"
#include "ui/assistant/AutoLayout.h"

#include <map>
#include <string>
#include <vector>

/// A player who ticks, types and picks in the assistant's open window, and so stays within its bounds: first what many want
/// together, then anything that it offers. Only points of the route are for others to add.
class AnySettings {
public:
    AnySettings(engine::test::Stage& stage, Chance& chance) : m_stage(stage), m_chance(chance) {}

    void Choose();
    std::string Describe() const;  ///< all that is ticked, and what was typed and picked

private:
    static std::vector<std::vector<AutoSection>> Pages();  ///< their controls
    void Use(const AutoSection& control);
    void Pick(const std::string& control, std::string_view row = {});
    void PickSkill(const std::string& slot);
    void Type(const std::string& box, const std::string& text);
    std::string AnyNumber(int least, int most);

    engine::test::Stage& m_stage;
    Chance& m_chance;
    AssistantHand m_hand{m_stage};
    std::map<std::string, std::string> m_values;  ///< by controls
};
