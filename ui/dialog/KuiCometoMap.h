#pragma once

#include "game/ports/DialogPort.h"
#include "ui/common/GameWindow.h"
#include "ui/dialog/RankingStore.h"

#include <array>

enum class ActivityPage { GetOnline = 1, Teleport, EventAnnounce, TopServer, WarReport };

/// What the activity window is in both of its modes: up to five pages on one frame, of which one is shown, and the rankings
/// that the server sends while it is open.
class KuiCometoMap : public GameWindow, public ActivityWindow {
public:
    void ShowPage(ActivityPage);
    void showRankPage() override;
    void showTongKimRankPage() override { ShowPage(ActivityPage::WarReport); }

    void NewIndexArrive(std::span<const KRankIndex> entries) override { m_store.NewIndexArrive(entries); }
    void NewRankArrive(int ladder, std::span<const KRankMessage> rows) override { m_store.NewRankArrive(ladder, rows); }
    RankingStore& store() { return m_store; }

    void onExit() override;

protected:
    void AddPage(ActivityPage, engine::Node* page);  ///< hidden
    void AddPageButtons();                           ///< hidden too, beside the window's caption
    ActivityPage CurrentPage() const { return m_page; }

private:
    static constexpr int kPages = 5;

    RankingStore m_store;
    std::array<engine::Node*, kPages> m_pageLayers{};  ///< children of the frame
    ActivityPage m_page = ActivityPage::GetOnline;
};
