/*
 * Keeps the buttons' looks and the visible page in step with one chosen number. A tap runs Choose
 * before the callback, so the listener finds the new page already shown.
 */
#include "ui/common/Tabs.h"

using namespace engine;

void Tabs::Add(MenuItem* button, Node* page) {
    const int tab = std::ssize(m_tabs);
    // The resting look is stored because Choose overwrites it with the pressed one.
    m_tabs.push_back({button, page, button ? button->normal() : nullptr});
    if (page) page->setVisible(false);
    if (!button) return;
    button->setCallback([this, tab](MenuItem&) {
        Choose(tab);
        m_onChoose(tab);
    });
}

void Tabs::Choose(int chosen) {
    m_chosen = chosen;
    for (int index = 0; const Tab& tab : m_tabs) {
        const bool isChosen = index++ == chosen;
        if (tab.button && tab.button->pressedNode())
            tab.button->setNormal(isChosen ? tab.button->pressedNode() : tab.restingLook.get());
    }
    // Several tabs may share a page.
    const Node* const shown = chosen >= 0 && chosen < std::ssize(m_tabs) ? m_tabs[chosen].page.get() : nullptr;
    for (const Tab& tab : m_tabs)
        if (tab.page) tab.page->setVisible(tab.page == shown);
}
