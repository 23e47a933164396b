#pragma once

#include "engine/widget/Menu.h"

#include <functional>
#include <vector>

/// A row of buttons of which one is chosen: it keeps its pressed look, and only its page is shown. A member of the window that
/// holds the buttons and the pages.
class Tabs {
public:
    Tabs() = default;
    Tabs(const Tabs&) = delete;
    Tabs& operator=(const Tabs&) = delete;

    /// Takes the button's callback over. Tabs count from 0; a null button or page still has its number.
    void Add(engine::MenuItem* button, engine::Node* page = nullptr);
    /// After each tap, also one on the tab that was chosen already.
    void OnChoose(std::function<void(int)> callback) { m_onChoose = std::move(callback); }

    void Choose(int tab);                    ///< does not call back
    int Chosen() const { return m_chosen; }  ///< -1 at first

private:
    struct Tab {
        engine::Ref<engine::MenuItem> button;
        engine::Ref<engine::Node> page, restingLook;
    };

    std::vector<Tab> m_tabs;
    engine::Callback<void(int)> m_onChoose;
    int m_chosen = -1;
};
