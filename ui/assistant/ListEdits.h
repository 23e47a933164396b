#pragma once

#include <cstddef>
#include <string_view>

struct AutoSettings;

/// The rows that are selected in the window's two lists; -1: none.
struct AutoSelection {
    int routePoint = -1, partyName = -1;
};

/// The last row counts as selected while no other is; -1 in an empty list.
constexpr int SelectedOf(int selected, size_t rows) {
    return static_cast<size_t>(selected) < rows ? selected : static_cast<int>(rows) - 1;
}

/// What the window's buttons do to the lists of the settings, and to the switches that go with them. False: nothing has changed.
class ListEdits {
public:
    ListEdits(AutoSettings& settings, AutoSelection& selected) : m_settings(settings), m_selected(selected) {}

    // --- The route ---
    bool AddOwnPlace();
    bool MoveRoutePoint(int rows);  ///< the selected one; -1 up, 1 down
    bool DeleteRoutePoint();
    void ClearRoute();

    // --- Names. One that is empty or there already is not added, nor any to a full list. An empty list of party names lets
    // nobody in who is accepted only by it ---
    bool AddPickName(std::string_view);
    void ClearPickNames();
    bool AddSkipName(std::string_view);
    void ClearSkipNames();
    bool AddPartyName(std::string_view);
    void DeletePartyName();
    void ClearPartyNames();

private:
    AutoSettings& m_settings;
    AutoSelection& m_selected;
};
