#include "ui/assistant/ListEdits.h"

#include "assistant/core/AutoSettings.h"
#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

/// The row that takes its place is selected then, or else the last.
template <class Entry>
static bool DeleteSelected(std::vector<Entry>& list, int& selected) {
    if (list.empty()) return false;
    const int row = SelectedOf(selected, list.size());
    list.erase(list.begin() + row);
    selected = SelectedOf(row, list.size());
    return true;
}

// --- The route -------------------------------------------------------------------------------------------------------

bool ListEdits::AddOwnPlace() {
    RUAutoTrainSettings& train = m_settings.RU.Train;
    const KNpc* const own = OwnNpc();
    if (train.Route.size() >= AutoLimits::kRoutePoints || !own || !own->IsPlaced() || SubWorld.m_nMapId < 1)
        return false;
    m_selected.routePoint = static_cast<int>(train.Route.size());
    train.Route.push_back({own->GetMpsPos().x, own->GetMpsPos().y, SubWorld.m_nMapId});
    train.MapId = SubWorld.m_nMapId;
    train.Enable = true;
    m_settings.Fight.FightVicinity = false;
    return true;
}

bool ListEdits::MoveRoutePoint(int rows) {
    auto& route = m_settings.RU.Train.Route;
    const int from = SelectedOf(m_selected.routePoint, route.size()), to = from + rows;
    if (from < 0 || static_cast<size_t>(to) >= route.size()) return false;
    std::swap(route[from], route[to]);
    m_selected.routePoint = to;
    return true;
}

bool ListEdits::DeleteRoutePoint() { return DeleteSelected(m_settings.RU.Train.Route, m_selected.routePoint); }

void ListEdits::ClearRoute() {
    m_settings.RU.Train.Route.clear();
    m_selected.routePoint = -1;
}

// --- Names -----------------------------------------------------------------------------------------------------------

static bool ZqRuAutoAddListName(std::vector<std::string>& names, std::string_view text, size_t longest) {
    const std::string_view name = CutSettingText(text, longest);
    if (name.empty() || names.size() >= AutoLimits::kNames || std::ranges::find(names, name) != names.end())
        return false;
    names.emplace_back(name);
    return true;
}

bool ListEdits::AddPickName(std::string_view name) {
    RUAutoLootSettings& loot = m_settings.RU.Loot;
    const bool added = ZqRuAutoAddListName(loot.Names, name, AutoLimits::kName);
    loot.PickQuestByName |= added;
    return added;
}

void ListEdits::ClearPickNames() {
    m_settings.RU.Loot.Names.clear();
    m_settings.RU.Loot.PickQuestByName = false;
}

bool ListEdits::AddSkipName(std::string_view name) {
    RUAutoLootSettings& loot = m_settings.RU.Loot;
    const bool added = ZqRuAutoAddListName(loot.SkipNames, name, AutoLimits::kName);
    loot.SkipByName |= added;
    return added;
}

void ListEdits::ClearSkipNames() {
    m_settings.RU.Loot.SkipNames.clear();
    m_settings.RU.Loot.SkipByName = false;
}

bool ListEdits::AddPartyName(std::string_view name) {
    RUAutoSupportSettings& party = m_settings.RU.Support;
    if (!ZqRuAutoAddListName(party.PartyNames, name, AutoLimits::kPlayerName)) return false;
    party.AutoParty = party.AcceptPartyInvite = party.AcceptPartyByName = true;
    party.RejectPartyInvite = false;
    m_selected.partyName = static_cast<int>(party.PartyNames.size()) - 1;
    return true;
}

void ListEdits::DeletePartyName() { DeleteSelected(m_settings.RU.Support.PartyNames, m_selected.partyName); }

void ListEdits::ClearPartyNames() {
    m_settings.RU.Support.PartyNames.clear();
    m_selected.partyName = -1;
}
