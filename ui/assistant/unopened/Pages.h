// Nothing calls these yet.

#pragma once

#include "engine/node/Layer.h"
#include "ui/assistant/unopened/EarlierState.h"

#include <array>

namespace engine {
class MenuItem;
class Switch;
}  // namespace engine

namespace earlier {

/// Five tabbed pages of switches, boxes and drop-downs, which write what they show into the state. Who builds the pages says
/// where each control stands; a control is named like its key.
class Pages : public engine::Layer {
public:
    static constexpr int kPages = 5;

    static Pages* create(State& state);  ///< which must outlive it
    bool init(State& state);

    engine::Node& Page(int page) const { return *m_pages[page - 1]; }
    engine::Switch* AddSwitch(std::string_view key, engine::Vec2 middle);
    void AddBox(int page, std::string_view key, engine::Rect place);
    /// `binding` names the value, in the pages' own spelling; with any other the choice is only shown.
    engine::Node* AddComboBox(engine::Node& layer, std::span<const std::string> options, engine::Size size,
                              engine::Vec2 left, std::string_view caption, std::string_view binding);

    void touchPageBtnEvent(int page);

private:
    void valueChanged(std::string_view key, bool on);

    State* m_state = nullptr;

    // Its descendants.
    std::array<engine::Node*, kPages> m_pages{};
    std::array<engine::MenuItem*, kPages> m_tabs{};  ///< null without the picture
};

}  // namespace earlier
