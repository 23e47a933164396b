#pragma once

#include "ui/dialog/KuiCometoMap.h"

class BattlePanel;
class BattleReportPage;

/// The activity window: either the server's rankings on a frame, or the battle report on a floating panel. Both can be dragged,
/// and no touch gets past them.
class KuiCometoMapVN : public KuiCometoMap {
public:
    static KuiCometoMapVN* create(OnClose onClose);
    static KuiCometoMapVN* createTongKim(OnClose onClose);
    bool init(bool campBattleMode, OnClose onClose);

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;

private:
    bool InitRankings(OnClose onClose);
    bool InitBattle(OnClose onClose);
    void addDialogData();
    bool AddClose();

    BattlePanel* m_battlePanel = nullptr;  ///< the frame; null in the window of the rankings
    BattleReportPage* m_report = nullptr;
    bool m_dragging = false;  ///< the battle panel
    engine::Seconds m_refreshAccum{};
};
