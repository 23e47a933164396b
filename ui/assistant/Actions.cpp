// What tabs, switches and buttons do. Each hands the typed texts over first: the page that it builds shows the settings. Most
// save these, while a switch only tells a running assistant.

#include "ui/assistant/Actions.h"

#include "assistant/ItemKinds.h"
#include "core/npc/KNpc.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/AssistantMirror.h"
#include "game/KgameWorldVN.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/KuiAutoPlayVN.h"
#include "ui/assistant/ResetDialog.h"
#include "ui/assistant/Toggles.h"

using namespace engine;
using enum AutoAction;

// Two keys, `loot.cycle_pick_type` and `loot.select_pick_type`, lead to the same action.
static constexpr std::pair<std::string_view, AutoAction> kActions[] = {
    {"ui.offline", GoOffline},
    {"ui.restore", Restore},
    {"ui.start_stop", StartOrStop},
    {"ui.save_close", SaveAndClose},
    {"ui.toggle_support", OtherView},
    {"route.add_point", AddRoutePoint},
    {"route.clear", ClearRoute},
    {"route.delete", DeleteRoutePoint},
    {"route.up", RoutePointUp},
    {"route.down", RoutePointDown},
    {"loot.add_pick_name", AddPickName},
    {"loot.clear_pick_names", ClearPickNames},
    {"loot.add_skip_name", AddSkipName},
    {"loot.clear_skip_names", ClearSkipNames},
    {"loot.cycle_pick_type", ChoosePickType},
    {"loot.select_pick_type", ChoosePickType},
    {"npc.select_name", ChooseNpc},
    {"movement.select_name", ChooseFollowName},
    {"party.select_name", ChoosePartyName},
    {"party.type_name", TypePartyName},
    {"party.add_name", AddPartyName},
    {"party.clear_names", ClearPartyNames},
    {"party.delete_name", DeletePartyName},
    {"medicine.select_hp", ChooseLifeMedicine},
    {"medicine.select_mana", ChooseManaMedicine},
};

// An unknown key gives `None`. With it `ruAutoActionCallback` still commits the typed texts, but
// then passes through `EditList` without further effect.
AutoAction ZqRuAutoActionIdForKey(std::string_view key) {
    for (const auto& [name, action] : kActions)
        if (name == key) return action;
    return None;
}

static void TellScene() {
    // Without a game world there is nothing to bring up to date.
    if (g_GameWorld) g_GameWorld->assistant().syncMobileAutoStateFromCore();
}

void KuiAutoPlayVN::ruAutoTabCallback(int page) {
    commitAutoDraftToCore(false);
    m_nCurrentPage = page;
    // A page opens in its ordinary view, whatever view the last one was left in.
    m_bDetailView = false;
    once("auto-tab-view", {}, [this] { addRuAutoDialogData(); });
}

void KuiAutoPlayVN::ruAutoToggleCallback(int toggle) {
    commitAutoDraftToCore(false);
    setRuAutoToggleState(toggle, !ruAutoToggleState(toggle));
    // Of the switches, only the fight one makes the scene read the core's state anew.
    if (toggle == kFightToggle) TellScene();
    rebuildRuAutoContent();
}

// Carries out what concerns the whole window, or opens something to choose from or type in.
// Whatever is left over is an edit of a list and goes to `EditList`.
void KuiAutoPlayVN::ruAutoActionCallback(AutoAction action, const Node& sender) {
    commitAutoDraftToCore(false);
    switch (action) {
        case OtherView:
            m_bDetailView = !m_bDetailView;
            return once("auto-support-view", {}, [this] { rebuildRuAutoContent(); });
        case GoOffline: g_pCoreShell->OperationRequest(OperationKind::GoOffline{}); return;
        case Restore: return showRuAutoResetDialog();
        // Passes the state as it is now, not the one wanted: true stops the assistant.
        case StartOrStop: setAutoPlay(m_core.IsRunning()); return addRuAutoDialogData();
        case SaveAndClose: m_core.SaveSettings(); return buttonCallBackFunc();

        case ChooseLifeMedicine: return ShowMedicines(AutoItemKind::Life, sender);
        case ChooseManaMedicine: return ShowMedicines(AutoItemKind::Mana, sender);
        case ChoosePickType: return ShowPickTypes(sender);
        case ChooseNpc: return ShowNpcs(sender);
        case ChooseFollowName: return ShowPlayersToFollow(sender);
        case ChoosePartyName: return ShowPlayersForParty(sender);
        case TypePartyName: return OpenPartyNameBox();
        default: return EditList(action);
    }
}

void KuiAutoPlayVN::EditList(AutoAction action) {
    ListEdits lists(m_core.Settings(), m_selected);
    // `toList` is the member function for one list. If it accepts the name, the box is emptied; if
    // not, the typed text stays.
    const auto add = [&](std::string_view box, bool (ListEdits::*toList)(std::string_view)) {
        if ((lists.*toList)(m_edits.TypedName(box))) m_edits.ShowName(box, "");
    };
    // Deleting or moving a route point can report false. Then saving is left out, but the content
    // is built anew all the same.
    bool save = true;
    switch (action) {
        case AddRoutePoint:
            // When no place was added, nothing is saved or rebuilt.
            if (!lists.AddOwnPlace()) return;
            break;
        case ClearRoute: lists.ClearRoute(); break;
        case DeleteRoutePoint: save = lists.DeleteRoutePoint(); break;
        case RoutePointUp: save = lists.MoveRoutePoint(-1); break;
        case RoutePointDown: save = lists.MoveRoutePoint(1); break;
        case AddPickName: add(kPickNameInput, &ListEdits::AddPickName); break;
        case ClearPickNames: lists.ClearPickNames(); break;
        case AddSkipName: add(kSkipNameInput, &ListEdits::AddSkipName); break;
        case ClearSkipNames: lists.ClearSkipNames(); break;
        case AddPartyName: add(kPartyNameInput, &ListEdits::AddPartyName); break;
        case ClearPartyNames: lists.ClearPartyNames(); break;
        case DeletePartyName: lists.DeletePartyName(); break;
        default: return;
    }
    if (save) m_core.SaveSettings();
    rebuildRuAutoContent();
}

void KuiAutoPlayVN::SaveAndRebuild() {
    m_core.SaveSettings();
    rebuildRuAutoContent();
}

// `running` is the state before the tap. The settings are saved first in both directions, and the
// scene is told last, when the core has already been started or stopped.
void KuiAutoPlayVN::setAutoPlay(bool running) {
    m_core.SaveSettings();
    if (running) {
        // There may be no own character whose target could be cleared; the assistant stops
        // regardless.
        if (KNpc* const own = OwnNpc()) own->m_nAttackTarget = 0;
        m_core.StopAuto();
    } else {
        m_core.StartAuto();
    }
    TellScene();
}

void KuiAutoPlayVN::showRuAutoResetDialog() {
    constexpr int kDialogZ = 20;
    // A second tap must not stack another dialog on the first.
    if (IsDialogOpen(AutoTag::ResetDialog)) return;
    m_drag.End();
    // False tells the dialog that the core did not reset, and the window stays as it was. After a
    // reset the old selection no longer fits the lists, so it is cleared before the page is built.
    // The dialog is given `this`, so the window must still exist when it calls.
    const auto reset = [this] {
        if (!m_core.ResetSettings()) return false;
        m_selected = {};
        addRuAutoDialogData();
        TellScene();
        return true;
    };
    OpenDialog(AutoTag::ResetDialog, CreateResetDialog(reset), kDialogZ);
}
