#pragma once

#include "assistant/core/KAutoPlayCore.h"
#include "game/ports/AssistantWindowPort.h"
#include "ui/assistant/Actions.h"
#include "ui/assistant/EditBindings.h"
#include "ui/assistant/LegacyLists.h"
#include "ui/assistant/ListEdits.h"
#include "ui/assistant/PanelDrag.h"
#include "ui/assistant/StatusLine.h"
#include "ui/common/GameWindow.h"

enum class AutoItemKind;
struct AutoChoices;

/// The window in which the player sets the assistant up, starts and stops it. All that it shows comes from a layout file
/// (AutoLayout.h). It works on the assistant's own settings and builds the page anew after each change; it holds back only
/// what was typed since the last `ruSyncInputsToCore`.
class KuiAutoPlayVN : public GameWindow, public AutoPlayWindow {
public:
    static KuiAutoPlayVN* create(OnClose onClose);  ///< null without a valid layout or the panel's picture
    bool init(OnClose onClose);

    // --- For the game scene ---
    void _removeDelegate(bool show) override;
    void syncAutoStateFromCore() override { updateRuAutoStatusLabel(); }
    void commitAutoDraftToCore(bool save) override;

    bool ruSyncInputsToCore();  ///< true: a setting has changed

    void onExit() override;  ///< stores what was set; what was only typed is dropped
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch& touch) override { m_drag.Move(frame(), touch); }
    void touchEnded(const engine::Touch&) override { m_drag.End(); }
    void touchCancelled(const engine::Touch&) override { m_drag.End(); }

private:
    // --- What it shows (WindowContent.cpp) ---
    void addRuAutoDialogData();   // all of it
    void rebuildRuAutoContent();  // the page
    void updateRuAutoStatusLabel();
    void AddTabs();
    void AddTitle();
    void AddFooters();
    engine::Node* Content() const;  // null before a page could be built

    // --- What its controls do (Actions.cpp) ---
    void ruAutoTabCallback(int page);
    void ruAutoToggleCallback(int toggle);
    void ruAutoActionCallback(AutoAction, const engine::Node& sender);
    void EditList(AutoAction);
    void setAutoPlay(bool running);
    void showRuAutoResetDialog();
    void SaveAndRebuild();

    // --- The lists that they open (Choices.cpp) ---
    void ruAutoSkillSelectCallback(int slot, const engine::Node& sender);
    void ShowMedicines(AutoItemKind, const engine::Node& sender);
    void ShowPicker(const engine::Node& sender, const AutoChoices&, const std::function<void(int row)>& onChoice);
    void ShowPickTypes(const engine::Node& sender);
    void ShowNpcs(const engine::Node& sender);
    void ShowPlayersToFollow(const engine::Node& sender);
    void ShowPlayersForParty(const engine::Node& sender);
    void OpenPartyNameBox();

    KAutoPlayCore& m_core = KAutoPlayCore::getInstance();
    int m_nCurrentPage = 0;
    bool m_bDetailView = false;  // the page's second view
    AutoSelection m_selected;
    EditBindings m_edits;
    StatusLine m_status;
    PanelDrag m_drag;
    LegacyLists m_legacy;
};
